// The smallest honest host: reads a part, opens the sessions, runs the recognisers and
// prints a line for each feature. Faces are counted from 1.

#include <IFSelect_ReturnStatus.hxx>
#include <Message.hxx>
#include <Message_Messenger.hxx>
#include <STEPControl_Reader.hxx>
#include <TopAbs_ShapeEnum.hxx>
#include <TopExp_Explorer.hxx>
#include <cmath>
#include <iostream>
#include <unordered_map>

#include "fr/cfl.h"
#include "fr/occt.h"

namespace {

class Numbering {
 public:
  explicit Numbering(const MOD_BODY& body) {
    MODENT_LIST faces;
    body.all_faces(faces);
    for (int i = 0; i < faces.num_ents(); ++i) numbers_[faces[i].data()] = i + 1;
  }
  std::string operator()(const AFREntList<FRFACE>& faces) const {
    std::string text;
    for (const FRFACE& face : faces)
      text += (text.empty() ? "" : ",") + std::to_string(numbers_.at(MOD_ENT(face).data()));
    return text;
  }

 private:
  std::unordered_map<const MDLEntity*, int> numbers_;
};

void PrintPart(const MOD_BODY& body) {
  MODENT_LIST edges;
  double volume = 0;
  body.volume(volume);
  std::cout << "part faces=" << body.num_faces() << " edges=" << body.all_edges(edges) << " volume=" << volume << '\n';
}

// ---- fillets and chamfers

void PrintFillet(const CflGeom* geometry) {
  if (const auto* constant = dynamic_cast<const CflConstEdgeFillet*>(geometry))
    std::cout << " radius=" << std::abs(constant->GetRadius()) << " type=constant";
  if (const auto* variable = dynamic_cast<const CflVariableEdgeFillet*>(geometry))
    std::cout << " radius=" << std::abs(variable->GetRadiusSamples()[0]) << " type=variable";
  if (const auto* vertex = dynamic_cast<const CflVertexFillet*>(geometry))
    std::cout << " radius=" << std::abs(vertex->GetRadius()) << " type=vertex";
}

/// The width that a drawing gives is measured on the first support, not across the chamfer.
void PrintChamfer(const CflGeom* geometry) {
  const auto* chamfer = dynamic_cast<const CflEdgeChamfer*>(geometry);
  if (!chamfer) {
    std::cout << " type=vertex";
    return;
  }
  const double angle1 = std::abs(chamfer->GetAngle1()), angle2 = std::abs(chamfer->GetAngle2());
  std::cout << " width=" << chamfer->GetWidth() * std::sin(angle2) / std::sin(angle1 + angle2)
            << " angle=" << angle1 * 180 / FR_PI << " type=edge";
}

FROutcome PrintBlends(const FRBODY& body, const Numbering& number) {
  AFRList<CflFeature*> features;
  const FROutcome outcome = CflRecognizeFilletsAndChamfers(body, features);
  for (const CflFeature* feature : features) {
    const bool fillet = feature->GetType() == CflFeatureType::Fillet;
    std::cout << (fillet ? "fillet" : "chamfer") << " faces=" << number(feature->GetFeatureData()->GetFaceList());
    fillet ? PrintFillet(feature->GetGeom()) : PrintChamfer(feature->GetGeom());
    std::cout << '\n';
  }
  CflDeleteFeatures(features);
  return outcome;
}

// ---- all of them

struct Recogniser {
  FROutcome (*open)();
  FROutcome (*print)(const FRBODY&, const Numbering&);
  FROutcome (*close)();
};
const Recogniser kRecognisers[] = {
    {CflInitializeSession, PrintBlends, CflTerminateSession},
};

int Fail(const std::string& sentence) {
  std::cerr << sentence << '\n';
  return 1;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 2) return Fail("usage: recognise FILE.step");
  Message::DefaultMessenger()->ChangePrinters().Clear();
  STEPControl_Reader reader;
  if (reader.ReadFile(argv[1]) != IFSelect_RetDone)
    return Fail(std::string(argv[1]) + " can't be read as a STEP file.");
  if (reader.TransferRoots() == 0) return Fail(std::string(argv[1]) + " holds no shape.");
  const TopoDS_Shape shape = reader.OneShape();
  if (!TopExp_Explorer(shape, TopAbs_SOLID).More()) return Fail(std::string(argv[1]) + " holds no solid.");
  MOD_BODY body = BodyFromShape(shape);

  std::cout.precision(10);
  PrintPart(body);
  const Numbering number(body);
  int failed = 0;
  for (const Recogniser& recogniser : kRecognisers) {
    recogniser.open();
    const FROutcome outcome = recogniser.print(body, number);
    recogniser.close();
    if (!outcome.ok()) failed = Fail(std::string("A recogniser failed: ") + outcome.error_details());
  }
  body.delete_body();
  return failed;
}
