// Prints a line for each feature of a part. Faces are counted from 1.
//
// Fillets, chamfers and holes are seen on the part as it is. All else is seen the better the less is left of the part:
// on a plain copy of it one kind is printed and taken off before the next is looked for. The order tells who overrules
// whom, as the faces of what came first are known to what comes later:
// 1. Blends, seams and print go.
// 2. What the outline of the part shows: belts, ears, heads, and cuts from a bore.
// 3. Round bosses, holes and grooves.
// 4. Ribs, which lead from one round to the other, and what else leans on these.
// 5. Slots that part what is left.
// 6. Bosses, from those that stand free to those that are flush with the part.
// 7. Pockets, slots and steps in the rest.

#include <IFSelect_ReturnStatus.hxx>
#include <Message.hxx>
#include <Message_Messenger.hxx>
#include <STEPControl_Reader.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <iostream>

#include "../damaged_file.h"
#include "fr/cfl.h"
#include "fr/holes.h"
#include "fr/occt.h"
#include "fr/ribs.h"
#include "print.h"

namespace {

void PrintSizeOf(const MOD_BODY& body) {
  MODENT_LIST edges;
  std::cout << "part faces=" << body.num_faces() << " edges=" << body.all_edges(edges) << " volume=" << VolumeOf(body)
            << std::endl;
}

/// The faces of the copy keep their places and so their numbers.
Part PlainCopyOf(const Part& whole) {
  const MOD_BODY body = MOD_BODY(whole.body).copy();
  Part plain{body, Numbering(body, whole.number.FacesBefore()), {}, {}, whole.lines};
  ErasePrint(body);
  JoinRoundWalls(body);
  plain.FollowMerges();
  plain.blends = RemoveBlends(body);
  PrintRoundedChamfers(plain);
  return plain;
}

void PrintWhatOutlineShows(Part& plain) {
  PrintBelts(plain);
  PrintArcGrooves(plain);
  PrintEars(plain);
  PrintHeads(plain);
  PrintSlits(plain);
  PrintKeyways(plain);
  PrintFlatBores(plain);
  PrintPadsAtEnds(plain);
}

/// Bosses stay until the holes in them and the walls beside them have gone.
void PrintRounds(Part& plain) {
  PrintFlutes(plain);
  PrintBosses(plain);
  PrintRingRibs(plain);
  PrintGrooves(plain);
  PrintCrossingSlots(plain);
  PrintCrushRibs(plain);
  PrintHeadRooms(plain);
  RemoveHoles(plain);
  plain.FollowMerges();
}

/// They lead from one round to the other, or stiffen them.
FROutcome PrintWalls(Part& plain) {
  PrintGapsInWalls(plain);
  PrintCrossingRibs(plain);
  PrintSlitBosses(plain);
  const FROutcome ribs = PrintRibs(plain);
  PrintLeaningOnRounds(plain);
  PrintFlushGussets(plain);
  plain.FollowMerges();
  return ribs;
}

/// Those that would part what is looked for later.
void PrintSlots(Part& plain) {
  PrintSealGrooves(plain);
  PrintCrossingVees(plain);
  PrintNotches(plain);
  plain.FollowMerges();
}

/// What else stands on the part.
void PrintOtherBosses(Part& plain) {
  PrintFins(plain);
  PrintIslands(plain);
  PrintHalfSunkBosses(plain);
  PrintClampEars(plain);
  PrintPeninsulas(plain);
  PrintBlocks(plain);
  ErasePrint(plain.body);  // what pins leave behind
  plain.FollowMerges();    // of floors that ribs and blocks parted
}

FROutcome PrintPlainShapes(Part& whole) {
  Part plain = PlainCopyOf(whole);
  PrintWhatOutlineShows(plain);
  PrintRounds(plain);
  const Faces bores = BoresAroundOthers(plain.body);
  const FROutcome ribs = PrintWalls(plain);
  RemoveRoundBosses(plain);
  PrintSlots(plain);
  PrintOtherBosses(plain);
  PrintBaredBores(plain, bores);
  plain.blends.FollowMerges(plain.number);
  PrintSteppedBeds(plain);
  PrintFormFeatures(plain);
  plain.body.delete_body();
  return ribs;
}

struct Recogniser {
  FROutcome (*open)();
  FROutcome (*print)(Part&);
  FROutcome (*close)();
};
const Recogniser kRecognisers[] = {
    {CflInitializeSession, PrintBlends, CflTerminateSession},
    {FRHoleInitializeSession, PrintHoles, FRHoleTerminateSession},
    {RfrInitialiseSession, PrintPlainShapes, RfrTerminateSession},
};

int Fail(const std::string& sentence) {
  std::cerr << sentence << '\n';
  return 1;
}

/// What lies beside a solid is none of its features, so each is looked at alone. Those that share faces can't be.
std::vector<MOD_BODY> BodiesOf(const TopTools_IndexedMapOfShape& solids, const MOD_BODY& whole) {
  if (solids.Extent() == 1) return {whole};
  std::vector<MOD_BODY> bodies;
  int faces = 0;
  for (int i = 1; i <= solids.Extent(); ++i) {
    bodies.push_back(BodyFromShape(solids(i)));
    faces += bodies.back().num_faces();
  }
  std::vector<MOD_BODY> unused{whole};
  if (faces != whole.num_faces()) bodies.swap(unused);
  for (MOD_BODY& body : unused) body.delete_body();
  return bodies;
}

int PrintFeatures(const MOD_BODY& body, const Numbering& number) {
  int failed = 0;
  Lines lines(body, number.FacesBefore());
  Part part{body, number, {}, {}, lines};
  for (const Recogniser& recogniser : kRecognisers) {
    recogniser.open();
    const FROutcome outcome = recogniser.print(part);
    recogniser.close();
    if (!outcome.ok()) failed = Fail(std::string("A recogniser failed: ") + outcome.error_details());
  }
  lines.PrintRest();
  return failed;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 2) return Fail("usage: recognise FILE.step");
  Message::DefaultMessenger()->ChangePrinters().Clear();
  STEPControl_Reader reader;
  if (reader.ReadFile(argv[1]) != IFSelect_RetDone)
    return Fail(std::string(argv[1]) + " can't be read as a STEP file.");
  if (IsDamaged(reader)) return Fail(std::string(argv[1]) + " is damaged.");
  if (reader.TransferRoots() == 0) return Fail(std::string(argv[1]) + " holds no shape.");
  const TopoDS_Shape shape = reader.OneShape();
  TopTools_IndexedMapOfShape solids;
  TopExp::MapShapes(shape, TopAbs_SOLID, solids);
  if (solids.IsEmpty()) return Fail(std::string(argv[1]) + " holds no solid.");
  const MOD_BODY part = BodyFromShape(shape);

  std::cout.precision(10);
  PrintSizeOf(part);
  int failed = 0, facesBefore = 0;
  for (MOD_BODY& solid : BodiesOf(solids, part)) {
    const Numbering number(solid, facesBefore);
    facesBefore += solid.num_faces();
    FillClosedHollows(solid);
    failed |= PrintFeatures(solid, number);
    solid.delete_body();
  }
  return failed;
}
