// Prints a line for each feature of a part. Faces are counted from 1.
//
// Fillets, chamfers and holes are seen on the part as it is. All else is seen the better the less is left of the part:
// on a plain copy of it one kind is printed and taken off before the next is looked for. The order tells who overrules
// whom, as the faces of what came first are known to what comes later:
// 1. Blends, seams and print go.
// 2. What the outline of the part shows: belts, ears, heads, and cuts from a bore.
// 3. Round bosses, holes and grooves, and the walls that lead from one to the other.
// 4. Slots that part what is left.
// 5. Ribs, then bosses, from those that stand free to those that are flush with the part.
// 6. Pockets, slots and steps in the rest.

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

void PrintPart(const MOD_BODY& body) {
  MODENT_LIST edges;
  std::cout << "part faces=" << body.num_faces() << " edges=" << body.all_edges(edges) << " volume=" << VolumeOf(body)
            << std::endl;
}

Blends MakePlain(const FRBODY& body, Numbering& number) {
  ErasePrint(body);
  JoinRoundWalls(body);
  number.FollowMerges(body);
  Blends blends = RemoveBlends(body);
  PrintRoundedChamfers(body, number, blends);
  return blends;
}

/// Gives the faces of what stays.
Faces PrintWhatOutlineShows(const FRBODY& plain, Numbering& number, const Blends& blends) {
  Faces known;
  PrintBelts(plain, number, blends);
  PrintArcGrooves(plain, number, known);
  PrintEars(plain, number, blends, known);
  PrintHeads(plain, number, blends, known);
  PrintSlits(plain, number, known);
  PrintKeyways(plain, number, known);
  PrintFlatBores(plain, number);
  PrintPadsAtEnds(plain, number, blends, known);
  return known;
}

/// They lead from one round to the other, or stiffen them. Gives their faces.
Faces PrintWallsBetweenRounds(const FRBODY& plain, Numbering& number, const Blends& blends) {
  Faces walls = PrintCrossingRibs(plain, number, blends), printed;
  walls.AddUniqueList(PrintThinWalls(plain, number, blends, printed));
  walls.AddUniqueList(PrintGussets(plain, number, blends, printed));
  walls.AddUniqueList(PrintFlushGussets(plain, number, blends));
  walls.AddUniqueList(PrintLugsOnRounds(plain, number, blends));
  number.FollowMerges(plain, walls);
  return walls;
}

/// Bosses stay until the holes in them and the walls beside them have gone. Gives the faces of all that goes: some
/// can't be removed.
Faces PrintRounds(const FRBODY& plain, Numbering& number, const Blends& blends) {
  Faces round = PrintFlutes(plain, number);
  const Faces bosses = PrintBosses(plain, number, blends);
  PrintRingRibs(plain, number, blends);
  round.AddUniqueList(PrintGrooves(plain, number, blends));
  PrintCrossingSlots(plain, number);
  round.AddUniqueList(PrintCrushRibs(plain, number, blends));
  PrintRidgesInBores(plain, number, blends, round);
  round.AddUniqueList(RemoveHoles(plain));
  const Faces walls = PrintWallsBetweenRounds(plain, number, blends);
  round.AddUniqueList(walls).AddUniqueList(RemoveRoundBosses(plain, number, blends, bosses));
  number.FollowMerges(plain, walls);
  return round;
}

/// Those that would part what is looked for later.
void PrintSlots(const FRBODY& plain, Numbering& number, const Blends& blends, Faces& known) {
  PrintCrossedLongHoles(plain, number, blends);
  PrintSealGrooves(plain, number, blends, known);
  PrintCrossingSlots(plain, number);  // a bore may have parted them
  PrintCrossingVees(plain, number);
  PrintGapsInWalls(plain, number);
  PrintNotches(plain, number, known);
}

/// What else stands on the part. Adds its faces to the known ones.
FROutcome PrintRibsAndBosses(const FRBODY& plain, Numbering& number, const Blends& blends, Faces& known) {
  PrintSlitBosses(plain, number, blends, known);
  const FROutcome ribs = PrintRibs(plain, number, blends, known);
  number.FollowMerges(plain, known);  // of walls that pins parted
  PrintFins(plain, number, blends);
  PrintIslands(plain, number, blends, known);
  PrintHalfSunkBosses(plain, number, blends, known);
  PrintClampEars(plain, number, blends, known);
  PrintPeninsulas(plain, number, blends, known);
  PrintBlocks(plain, number, blends, known);
  ErasePrint(plain);                  // what pins leave behind
  number.FollowMerges(plain, known);  // of floors that ribs and blocks parted
  return ribs;
}

/// The faces of the copy keep their places and so their numbers.
FROutcome PrintPlainShapes(const FRBODY& body, const Numbering& all, Blends&) {
  MOD_BODY plain = MOD_BODY(body).copy();
  Numbering number(plain, all.FacesBefore());
  Blends blends = MakePlain(plain, number);
  Faces known = PrintWhatOutlineShows(plain, number, blends);
  known.AddUniqueList(PrintRounds(plain, number, blends));
  PrintSlots(plain, number, blends, known);
  const FROutcome ribs = PrintRibsAndBosses(plain, number, blends, known);
  blends.FollowMerges(number);
  PrintSteppedBeds(plain, number, blends, known);
  PrintFormFeatures(plain, number, blends, known);
  plain.delete_body();
  return ribs;
}

struct Recogniser {
  FROutcome (*open)();
  FROutcome (*print)(const FRBODY&, const Numbering&, Blends& ofWholePart);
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
  Blends blends;
  for (const Recogniser& recogniser : kRecognisers) {
    recogniser.open();
    const FROutcome outcome = recogniser.print(body, number, blends);
    recogniser.close();
    if (!outcome.ok()) failed = Fail(std::string("A recogniser failed: ") + outcome.error_details());
  }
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
  PrintPart(part);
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
