// The smallest honest host: reads a part, opens the sessions, runs the recognisers and
// prints a line for each feature. Faces are counted from 1.

#include <IFSelect_ReturnStatus.hxx>
#include <Message.hxx>
#include <Message_Messenger.hxx>
#include <STEPControl_Reader.hxx>
#include <TopAbs_ShapeEnum.hxx>
#include <TopExp_Explorer.hxx>
#include <algorithm>
#include <cmath>
#include <iostream>
#include <sstream>
#include <unordered_map>
#include <vector>

#include "fr/afr.h"
#include "fr/cfl.h"
#include "fr/holes.h"
#include "fr/interactive.h"
#include "fr/occt.h"
#include "fr/ribs.h"
#include "fr/suppression.h"
#include "fr/topology.h"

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
    for (const FRFACE& face : faces) {
      const auto number = numbers_.find(MOD_ENT(face).data());
      if (number != numbers_.end()) text += (text.empty() ? "" : ",") + std::to_string(number->second);
    }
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
  if (angle2 != 0)  // a piece with one support doesn't tell
    std::cout << " width=" << chamfer->GetWidth() * std::sin(angle2) / std::sin(angle1 + angle2);
  std::cout << " angle=" << angle1 * 180 / FR_PI << " type=edge";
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

// ---- holes and bosses

/// Coordinates with 0 in place of values that only rounding keeps from it.
std::string Text(const FRVector& v) {
  std::ostringstream text;
  const char* comma = "";
  for (double x : {v.x(), v.y(), v.z()}) {
    text << comma << (std::abs(x) < 1e-9 ? 0 : x);
    comma = ",";
  }
  return text.str();
}

/// A cylinder in a hole that is wider than both its neighbours is a groove, printed as one.
std::vector<double> WithoutGrooves(const std::vector<double>& diameters) {
  std::vector<double> left;
  for (std::size_t i = 0; i < diameters.size(); ++i) {
    const bool isInside = i > 0 && i + 1 < diameters.size();
    if (!isInside || diameters[i] <= diameters[i - 1] || diameters[i] <= diameters[i + 1]) left.push_back(diameters[i]);
  }
  return left;
}

/// The diameters of the cylinders along the chain; of a hole without any, the rims of its cones.
std::vector<double> Diameters(const FRHoleChain& chain) {
  std::vector<double> cylinders, rims;
  for (const FRHoleFeature* feature : chain.GetFeatures()) {
    const double r1 = feature->GetParam()->GetRadiusAtExtent1(), r2 = feature->GetParam()->GetRadiusAtExtent2();
    if (std::abs(r1 - r2) < 1e-6) cylinders.push_back(2 * r1);
    for (double radius : {r2, r1})
      if (radius > 1e-6) rims.push_back(2 * radius);
  }
  if (cylinders.empty()) return rims;
  return chain.GetVolumeType() == FRHoleVolumeType::Depression ? WithoutGrooves(cylinders) : cylinders;
}

using Chains = std::vector<const FRHoleChain*>;

FRVector Axis(const FRHoleChain& chain) {
  double axis[3];
  chain.GetFeatureChainAxis(axis);
  return FRVector(axis);
}
FRPosition Lower(const FRHoleChain& chain) {
  double lower[3];
  chain.GetChainLowerMaxExtent(lower);
  return FRPosition(lower);
}
FRPosition Upper(const FRHoleChain& chain) {
  double upper[3];
  chain.GetChainUpperMaxExtent(upper);
  return FRPosition(upper);
}

bool AreInLine(const FRHoleChain& a, const FRHoleChain& b) {
  return a.GetChainType() == FRChainType::Through && b.GetChainType() == FRChainType::Through &&
         IdenticalAxis(Lower(a), Axis(a), Lower(b), Axis(b), FR_KERN_RESABS) &&
         std::abs(Diameters(a)[0] - Diameters(b)[0]) < 1e-6;
}

/// Three or more equal holes in line are one that goes through several walls: only through
/// the outer walls does a drill reach the inner ones. Two may come from either side.
std::vector<Chains> JoinedAcrossWalls(Chains chains) {
  std::vector<Chains> joined;
  while (!chains.empty()) {
    const FRHoleChain* const first = chains.front();
    Chains row{first};
    std::copy_if(chains.begin() + 1, chains.end(), std::back_inserter(row),
                 [&](const FRHoleChain* chain) { return AreInLine(*first, *chain); });
    if (row.size() < 3) row = {first};
    const auto isTaken = [&](const FRHoleChain* chain) {
      return std::find(row.begin(), row.end(), chain) != row.end();
    };
    chains.erase(std::remove_if(chains.begin(), chains.end(), isTaken), chains.end());
    joined.push_back(row);
  }
  return joined;
}

void PrintChains(const Chains& row, const Numbering& number) {
  const FRHoleChain& first = *row.front();
  const FRVector axis = Axis(first);
  AFREntList<FRFACE> faces;
  FRPosition start = Lower(first), end = Upper(first);
  for (const FRHoleChain* chain : row) {
    chain->GetFeatureFaces(faces, 0);
    for (const FRPosition& point : {Lower(*chain), Upper(*chain)}) {
      if ((point - start) % axis < 0) start = point;
      if ((point - end) % axis > 0) end = point;
    }
  }
  std::cout << (first.GetVolumeType() == FRHoleVolumeType::Protrusion ? "boss" : "hole") << " faces=" << number(faces)
            << " diameters=";
  const char* comma = "";
  for (double diameter : Diameters(first)) {
    std::cout << comma << diameter;
    comma = ",";
  }
  std::cout << " depth=" << start.distance(end) << " through=" << (first.GetChainType() == FRChainType::Through)
            << " axis=" << Text(-axis) << " at=" << Text(start - FRPosition()) << '\n';
}

FROutcome PrintChains(const FRBODY& body, const Numbering& number, FRHoleVolumeType type) {
  FRHoleRecognizerControls controls;
  controls.SetRecognizeBossFlag(type == FRHoleVolumeType::Protrusion);
  AFRList<FRHoleFeature*> features;
  AFRList<FRHoleChain*> chains;
  FROutcome outcome = FRHoleRecognizeFeatures(body, features, controls);
  if (outcome.ok()) outcome = FRHoleChainFeatures(features, chains, FRHoleChainerControls());
  Chains wanted;
  for (const FRHoleChain* chain : chains)
    if (chain->GetVolumeType() == type) wanted.push_back(chain);
  for (const Chains& row : JoinedAcrossWalls(wanted)) PrintChains(row, number);
  FRHoleDeleteChains(chains);
  FRHoleDeleteFeatures(features);
  return outcome;
}

FROutcome PrintHoles(const FRBODY& body, const Numbering& number) {
  return PrintChains(body, number, FRHoleVolumeType::Depression);
}

// ---- grooves, pockets, slots, steps, ribs and bosses

/// The fillets and chamfers of a part, by the faces that they lean on.
class Blends {
 public:
  void Add(const CflFeatureData& blend) {
    AFREntList<FRFACE> supports = blend.GetSpringFaces1();
    supports.AddUniqueList(blend.GetSpringFaces2());
    if (supports.Count() == 0) supports = blend.GetCrossFaces();  // in a corner
    for (const FRFACE& support : supports) by_support_[MOD_ENT(support).data()].push_back(blends_.size());
    blends_.push_back({blend.GetFaceList(), supports});
  }

  /// The rounds between the walls of a pocket are the pocket's too.
  void AddThoseBetween(AFREntList<FRFACE>& faces) const {
    for (int i = 0; i < faces.Count(); ++i) {
      const auto leaning = by_support_.find(MOD_ENT(faces[i]).data());
      if (leaning == by_support_.end()) continue;
      for (const std::size_t j : leaning->second)
        if (AreAllIn(blends_[j].supports, faces)) faces.AddUniqueList(blends_[j].faces);
    }
  }

 private:
  struct Blend {
    AFREntList<FRFACE> faces, supports;
  };
  static bool AreAllIn(const AFREntList<FRFACE>& some, const AFREntList<FRFACE>& faces) {
    return std::all_of(some.begin(), some.end(), [&](const FRFACE& face) { return faces.Contains(face); });
  }

  std::vector<Blend> blends_;
  std::unordered_map<const MDLEntity*, std::vector<std::size_t>> by_support_;
};

Blends RemoveBlends(const FRBODY& body) {
  AFRList<CflFeature*> features;
  AFRList<CflChain*> chains;
  Blends blends;
  CflRecognizeFilletsAndChamfers(body, features);
  for (const CflFeature* feature : features) blends.Add(*feature->GetFeatureData());
  CflChainChamfils(features, chains);
  CflSuppressChamfils(body, chains);
  CflDeleteChains(chains);
  CflDeleteFeatures(features);
  return blends;
}

/// Holes, or round bosses.
void RemoveRoundFeatures(const FRBODY& body, FRHoleVolumeType type) {
  const bool is_boss = type == FRHoleVolumeType::Protrusion;
  FRHoleRecognizerControls controls;
  controls.SetRecognizeBossFlag(is_boss);
  AFRList<FRHoleFeature*> features;
  AFRList<FRHoleChain*> chains;
  FRHoleRecognizeFeatures(body, features, controls);
  FRHoleChainFeatures(features, chains, FRHoleChainerControls());
  for (const FRHoleChain* chain : chains) {
    if (chain->GetVolumeType() != type) continue;
    AFREntList<FRFACE> faces;
    chain->GetFeatureFaces(faces, 0);
    FRVolumeFeature feature(faces, {}, is_boss ? FRVolumeType::protrusion : FRVolumeType::depression);
    FRSuppressor().DeleteFaces(body, &feature, FRDeleteFacesControls());
  }
  FRHoleDeleteChains(chains);
  FRHoleDeleteFeatures(features);
}

const char* KindOf(const ATOMIC_FORM_FEATURE& feature) {
  const bool is_slot = feature.get_feature_type() == FEA_SLOT,
             is_corner = feature.get_feature_type() == FEA_CORNER_SLOT;
  if (feature.get_volume_type() == FEA_PROTRUSION) return is_slot || is_corner ? "rib" : "boss";
  return is_slot ? "slot" : is_corner ? "step" : "pocket";
}

/// Features that others cut into are only found by the extractors that are off at first.
void LookForCutFeatures() {
  for (const AFR_CONTROL_TYPE control :
       {AFR_CONTROL_NEW_VIRTUAL_FEATURE_TYPE_PREFERENCE, AFR_CONTROL_GEN_THRU_FEATURE_TYPE_PREFERENCE,
        AFR_CONTROL_VIRTUAL_THRU_HOLE_FEATURE_TYPE_PREFERENCE, AFR_CONTROL_ALLOW_ADVANCE_RECOGNITION_PHASE})
    afr_set_control_state(control, 1);
}

FROutcome PrintFormFeatures(const FRBODY& body, const Numbering& number, const Blends& blends) {
  LookForCutFeatures();
  FRBODY rest;
  void* set = nullptr;
  const int count = afr_recog_atomic_features(body, rest, set);
  for (int i = 0; i < count; ++i) {
    const AFS& shape = *static_cast<const FEAT_SET*>(set)->get_afs(i);
    AFREntList<FRFACE> faces;
    for (const FEA_FACE* face = shape.get_feature()->created_face(); face; face = face->next)
      if (!face->face.isNULL()) faces.AddUnique(face->face);
    if (shape.get_feature()->get_volume_type() == FEA_DEPRESSION) blends.AddThoseBetween(faces);
    std::cout << KindOf(*shape.get_feature()) << " faces=" << number(faces) << " depth=" << shape.get_depth()
              << " axis=" << Text(shape.get_axis()) << '\n';
  }
  afr_delete_atomic_features(set);
  return {};
}

/// Short walls with one top are the arms of a cross, which is a boss.
void LeaveOutArms(AFRList<FRRibFeature*>& ribs) {
  constexpr double kShort = 4;  // thicknesses
  std::unordered_map<const MDLEntity*, int> walls_under;
  for (const FRRibFeature* rib : ribs)
    for (const FRFACE& top : rib->GetRibShellFaces()) ++walls_under[MOD_ENT(top).data()];
  AFRList<FRRibFeature*> arms, others;
  for (FRRibFeature* rib : ribs) {
    const AFREntList<FRFACE>& tops = rib->GetRibShellFaces();
    const double square = std::pow(rib->GetRibParam()->GetRibThickness(), 2);
    const bool is_arm = std::any_of(tops.begin(), tops.end(), [&](const FRFACE& top) {
      const int count = walls_under[MOD_ENT(top).data()];
      return count > 1 && MOD_FACE(top).area(1e-3) < count * kShort * square;
    });
    (is_arm ? arms : others).Append(rib);
  }
  RfrCleanupList(arms);
  ribs = others;
}

/// Thin walls, which are removed, so that what lies between them is seen whole.
FROutcome PrintRibs(const FRBODY& body, const Numbering& number) {
  FRRibControls controls;
  controls.SetMaxAllowedRibThickness(5);
  AFRList<FRRibFeature*> ribs;
  const FROutcome outcome = RfrRecognizeRibs(body, ribs, controls);
  LeaveOutArms(ribs);
  for (const FRRibFeature* rib : ribs) {
    AFREntList<FRFACE> faces = rib->GetRibEndFaces();
    faces.AddUniqueList(rib->GetRibShellFaces());
    std::cout << "rib faces=" << number(faces) << " width=" << rib->GetRibParam()->GetRibThickness() << '\n';
  }
  FRRibSuppressionControls any;
  any.SetAllowSingleSupportFlag(1);
  any.SetAllowSharedFacesFlag(1);
  RfrSuppressRibs(body, ribs, any);
  RfrCleanupList(ribs);
  return outcome;
}

/// The round bottom of a groove meets a ring at each end, in a corner.
bool IsGrooveBottom(const MOD_FACE& face) {
  MODENT_LIST coedges;
  face.all_coedges(&coedges, nullptr);
  int corners = 0;
  for (const MOD_COEDGE coedge : coedges) {
    const bool is_corner = coedge.edge_mid_convexity() == mil_ed_convexity::concave;
    if (is_corner ? coedge.owner_face_partner().num_loops() != 2 : !FREdgeUtil::IsSmooth(coedge.edge())) return false;
    corners += is_corner;
  }
  return corners >= 2 && !face.is_planar();
}

void PrintGrooves(const FRBODY& body, const Numbering& number) {
  MODENT_LIST all;
  MOD_BODY(body).all_faces(all);
  AFREntList<FRFACE> known;
  for (const MOD_FACE face : all) {
    IfrRevolveFeature groove;
    if (known.Contains(face) || !IsGrooveBottom(face) || !RecognizeGroove(face, FEA_DEPRESSION, groove).ok()) continue;
    const FRUnitVector axis(groove.GetRevolveAxis());
    FRPosition end1, end2;
    double radius1 = 0, radius2 = 0;
    InterAFRUtils::GetAxialExtentsOfSplitHoleFaces(face, axis, end1, end2, radius1, radius2);
    const double width = end1.distance(end2);
    if (width > 2 * radius1) continue;  // the neck of a shaft
    MODENT_LIST around;
    face.get_adjacent_faces(around);
    AFREntList<FRFACE> faces;
    faces.Append(face);
    for (const MOD_FACE side : around) faces.Append(side);
    known.AddUniqueList(faces);
    std::cout << "groove faces=" << number(faces) << " width=" << width << " axis=" << Text(axis) << '\n';
  }
}

/// Shapes are told best on the plain part: a copy without fillets, chamfers and holes, whose faces keep
/// their places and so their numbers.
FROutcome PrintPlainShapes(const FRBODY& body, const Numbering&) {
  MOD_BODY plain = MOD_BODY(body).copy();
  const Numbering number(plain);
  const Blends blends = RemoveBlends(plain);
  PrintChains(plain, number, FRHoleVolumeType::Protrusion);
  PrintGrooves(plain, number);
  RemoveRoundFeatures(plain, FRHoleVolumeType::Depression);
  RemoveRoundFeatures(plain, FRHoleVolumeType::Protrusion);
  const FROutcome ribs = PrintRibs(plain, number), shapes = PrintFormFeatures(plain, number, blends);
  plain.delete_body();
  return ribs.ok() ? shapes : ribs;
}

// ---- all of them

struct Recogniser {
  FROutcome (*open)();
  FROutcome (*print)(const FRBODY&, const Numbering&);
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
