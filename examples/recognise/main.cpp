// Prints a line for each feature that the library finds in a part. Faces are counted from 1.

#include <IFSelect_ReturnStatus.hxx>
#include <Message.hxx>
#include <Message_Messenger.hxx>
#include <STEPControl_Reader.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <cmath>
#include <iostream>
#include <sstream>

#include "../damaged_file.h"
#include "fr/cfl.h"
#include "fr/holes.h"
#include "fr/occt.h"
#include "fr/ribs.h"
#include "print.h"

Numbering::Numbering(const MOD_BODY& body, int facesBefore) {
  MODENT_LIST faces;
  body.all_faces(faces);
  for (const MOD_ENT& face : faces) numbers_.emplace(face.data(), facesBefore + numbers_.size() + 1);
}

std::string Numbering::operator()(const Faces& faces) const {
  std::vector<double> found;
  for (const FRFACE& face : faces) {
    const auto number = numbers_.find(MOD_ENT(face).data());
    if (number != numbers_.end()) found.push_back(number->second);
  }
  return Text(found);
}

std::string Text(const std::vector<double>& values) {
  std::ostringstream text;
  text.precision(10);
  for (const double value : values) text << (text.tellp() > 0 ? "," : "") << (std::abs(value) < 1e-9 ? 0 : value);
  return text.str();
}

std::string Text(const FRVector& v) {
  return Text(std::vector<double>{v.x(), v.y(), v.z()});
}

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

/// Blends and holes are seen on the part as it is, all else on a plain copy, from which each kind goes before the next
/// is looked for.
int PrintFeatures(const MOD_BODY& part, int facesBefore) {
  int failed = 0;
  const auto check = [&](const FROutcome& outcome) {
    if (!outcome.ok()) failed = Fail(std::string("A recogniser failed: ") + outcome.error_details());
  };
  const Numbering number(part, facesBefore);
  check(PrintBlends(part, number));
  check(PrintHoles(part, number));

  MOD_BODY plain = part.copy();
  const Numbering plainNumber(plain, facesBefore);
  const std::vector<Blend> rounds = RemoveBlends(plain);
  check(PrintRoundBosses(plain, plainNumber));
  RemoveHoles(plain);
  check(PrintRibs(plain, plainNumber));
  PrintFormFeatures(plain, plainNumber, rounds);
  plain.delete_body();
  return failed;
}

/// Each is looked at alone. Those that share faces can't be.
std::vector<MOD_BODY> SolidsOf(const TopoDS_Shape& shape) {
  TopTools_IndexedMapOfShape solids;
  TopExp::MapShapes(shape, TopAbs_SOLID, solids);
  MOD_BODY whole = BodyFromShape(shape);
  if (solids.Extent() < 2) return {whole};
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
  if (!TopExp_Explorer(shape, TopAbs_SOLID).More()) return Fail(file + " holds no solid.");

  CflInitializeSession();
  FRHoleInitializeSession();
  RfrInitialiseSession();
  std::cout.precision(10);
  int failed = 0, facesBefore = 0;
  for (MOD_BODY& solid : SolidsOf(shape)) {
    PrintPart(solid);
    failed |= PrintFeatures(solid, facesBefore);
    facesBefore += solid.num_faces();
    solid.delete_body();
  }
  RfrTerminateSession();
  FRHoleTerminateSession();
  CflTerminateSession();
  return failed;
}
