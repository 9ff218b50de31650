// Prints a line for each feature that the library finds in a part. Faces are counted from 1.

#include <IFSelect_ReturnStatus.hxx>
#include <Message.hxx>
#include <Message_Messenger.hxx>
#include <STEPControl_Reader.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <iostream>

#include "../damaged_file.h"
#include "fr/cfl.h"
#include "fr/occt.h"
#include "fr/ribs.h"
#include "print.h"

namespace {

int Fail(const std::string& sentence) {
  std::cerr << sentence << '\n';
  return 1;
}

void PrintPart(const MOD_BODY& part) {
  MODENT_LIST edges;
  double volume = 0;
  part.volume(volume);
  std::cout << "part faces=" << part.num_faces() << " edges=" << part.all_edges(edges) << " volume=" << volume
            << std::endl;
}

/// Blends and holes are seen on the part as it is, all else on a plain copy, from which blends, holes and ribs go
/// before the next is looked for. Round bosses stay, as slots may run along them.
int PrintFeatures(const MOD_BODY& part, int facesBefore) {
  int failed = 0;
  const auto check = [&](const FROutcome& outcome) {
    if (!outcome.ok()) failed = Fail(std::string("A recogniser failed: ") + outcome.error_details());
  };
  const Numbering number(part, facesBefore);
  check(PrintBlends(part, number));
  check(PrintRounds(part, FRHoleVolumeType::Depression, number));

  MOD_BODY plain = part.copy();
  const Numbering plainNumber(plain, facesBefore);
  const std::vector<Blend> rounds = RemoveBlends(plain);
  check(PrintRounds(plain, FRHoleVolumeType::Protrusion, plainNumber));
  RemoveHoles(plain);
  check(PrintRibs(plain, plainNumber));
  PrintFormFeatures(plain, plainNumber, rounds);
  plain.delete_body();
  return failed;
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

}  // namespace

int main(int argc, char** argv) {
  if (argc != 2) return Fail("usage: recognise FILE.step");
  const std::string file = argv[1];
  Message::DefaultMessenger()->ChangePrinters().Clear();
  STEPControl_Reader reader;
  if (reader.ReadFile(argv[1]) != IFSelect_RetDone) return Fail(file + " can't be read as a STEP file.");
  if (IsDamaged(reader)) return Fail(file + " is damaged.");
  if (reader.TransferRoots() == 0) return Fail(file + " holds no shape.");
  const TopoDS_Shape shape = reader.OneShape();
  TopTools_IndexedMapOfShape solids;
  TopExp::MapShapes(shape, TopAbs_SOLID, solids);
  if (solids.IsEmpty()) return Fail(file + " holds no solid.");
  const MOD_BODY part = BodyFromShape(shape);

  CflInitializeSession();
  FRHoleInitializeSession();
  RfrInitialiseSession();
  std::cout.precision(10);
  PrintPart(part);
  int failed = 0, facesBefore = 0;
  for (MOD_BODY& solid : BodiesOf(solids, part)) {
    failed |= PrintFeatures(solid, facesBefore);
    facesBefore += solid.num_faces();
    solid.delete_body();
  }
  RfrTerminateSession();
  FRHoleTerminateSession();
  CflTerminateSession();
  return failed;
}
