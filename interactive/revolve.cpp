#include <algorithm>

#include "foundation/entity_lists.h"
#include "foundation/guarded_call.h"
#include "fr/interactive.h"
#include "interactive/face_reach.h"
#include "interactive/revolution/chained_faces.h"
#include "interactive/revolution/clipping.h"
#include "suppression/undo_mark.h"
#include "topology/coedges.h"

namespace {

using Faces = AFREntList<FRFACE>;

Faces PiecesOf(const Faces& picked) {
  Faces faces;
  for (const MOD_FACE face : picked) faces.AddUniqueList(PiecesOf(face));
  return faces;
}
/// Each picked face before the pieces that go with it.
Faces WithPieces(const Faces& picked) {
  Faces faces;
  for (const MOD_FACE face : picked) {
    faces.AddUnique(face);
    faces.AddUniqueList(PiecesOf(face));
  }
  return faces;
}

/// Whatever there is of the volume.
void StoreVolume(const AFRRevFeature& volume, IfrRevolveFeature& feature) {
  const EAFRRevParam param = volume.getParam();
  double axis[3], angle = 0;
  param.getAxis(axis[0], axis[1], axis[2]);
  param.getRevAngle(angle);
  feature.SetRevolveAxis(axis);
  feature.SetRevolveAngle(angle);
  feature.SetSheetBody(volume.GetRevSheetBody());
  feature.SetSolid(volume.getSolid() ? volume.getSolid()->getSolid() : FRBODY());
}

void Store(const AFRRevFeature& volume, IfrRevolveFeature& feature) {
  StoreVolume(volume, feature);
  double onAxis[3];
  volume.getParam().getAxisRefPos(onAxis[0], onAxis[1], onAxis[2]);
  feature.SetRefPosOnAxis(onAxis);
}

bool IsGroove(const Faces& faces) {
  FRUnitVector direction;
  FRPosition onAxis;
  return std::any_of(
             faces.begin(), faces.end(),
             [&](const MOD_FACE& face) { return !face.is_planar() && GetFaceRevolveAxis(face, direction, &onAxis); }) &&
         IsGroove(faces, {onAxis, direction});
}

/// From these faces alone.
FROutcome Revolve(Faces faces, VOLUME_TYPE type, IfrRevolveFeature& feature, int isGroove) {
  AFRRevFeature volume;
  const Faces picked = faces;
  if (!volume.init2(faces, nullptr, nullptr, nullptr, nullptr, isGroove)) {
    volume.GetRevSheetBody().delete_body();
    return FRMsg::IFR_ERROR_boolean_failed;
  }
  Store(volume, feature);
  InterAFRUtils::ClassifyRevolveFetureFaces(feature, picked, type);
  return {};
}

/// From neighbour to neighbour, the pieces of one face together. Empty when they don't hang together.
Faces InOrderOfContact(const Faces& revolved, const Faces& shoulders) {
  Faces ordered;
  ordered.Append(revolved[revolved.Count() - 1]);
  for (int i = 0; i < ordered.Count(); ++i) {
    const MOD_FACE face = ordered[i];
    const MODENT_LIST around = FacesAround(face);
    const Faces pieces = PiecesOf(face);
    for (const FRFACE& piece : pieces) {
      if (revolved.Contains(piece)) ordered.AddUnique(piece);
    }
    for (const Faces* kind : {&revolved, &shoulders}) {
      for (const MOD_FACE neighbour : around) {
        if (kind->Contains(neighbour)) ordered.AddUnique(neighbour);
      }
    }
  }
  return ordered.Count() == revolved.Count() + shoulders.Count() ? ordered : Faces();
}

/// The hole in a boss may lead on into the part, where it stays.
Faces WithoutHolesThatLeadOn(const Faces& faces, const MOD_BODY& boss, const FRUnitVector& axis) {
  const CoedgeReach whole = FullReachOf(FacesOf(boss), axis);
  Faces kept;
  for (const MOD_FACE face : faces) {
    const CoedgeReach own = FullReachOf(face, axis);
    if (own.low > whole.low - FR_KERN_RESABS && own.high < whole.high + FR_KERN_RESABS) kept.Append(face);
  }
  return kept;
}

/// The lists keep what has a part in the outline. The record changes only when there is a volume.
bool RevolveChained(ChainedFaces& chain, const Faces& picked, const RevolveAxis& line, VOLUME_TYPE type,
                    IfrRevolveFeature& feature) {
  double axis[3], onAxis[3];
  line.direction.get(axis);
  line.point.get(onAxis);
  Faces faces = chain.revolved;
  faces.AddUniqueList(chain.shoulders);
  AFRRevFeature volume;
  const bool isGroove = type == FEA_DEPRESSION && IsGroove(faces, line);
  const int hasVolume = volume.init2(faces, &axis, &onAxis, &picked, &chain.caps, isGroove);
  const auto inOutline = [&](const Faces& all) {
    Faces used;
    for (const FRFACE& face : all) {
      if (faces.Contains(face)) used.Append(face);
    }
    return used;
  };
  chain.revolved = inOutline(chain.revolved);
  chain.shoulders = inOutline(chain.shoulders);
  if (!hasVolume) {
    volume.GetRevSheetBody().delete_body();
    return false;
  }
  Store(volume, feature);
  Faces all = chain.revolved;
  all.AddUniqueList(chain.shoulders).AddUniqueList(chain.caps);
  if (type == FEA_PROTRUSION) all = WithoutHolesThatLeadOn(all, feature.GetSolid(), line.direction);
  InterAFRUtils::ClassifyRevolveFetureFaces(feature, all, type);
  return true;
}

void Tell(const ChainedFaces& faces, IfrRevFaceChain& chain) {
  chain.SetRevFaceList(faces.revolved);
  chain.SetIntmPlanarFaceList(faces.shoulders);
  chain.SetCappingFaceList(faces.caps);
  chain.SetRevEndFaceList(faces.turnEnds);
}

/// The part stays as it is.
bool ComesOff(IfrRevolveFeature& feature, VOLUME_TYPE type) {
  if (feature.GetCreatedFaces().Count() == 0) return false;
  MOD_BODY body = MOD_FACE(feature.GetCreatedFaces()[0]).body();
  const FRUndoMark justToLook(body);
  return IfrSuppressor().SuppressRevolveFeature(body, feature, type).ok();
}

}  // namespace

FROutcome RevolveFromFaces(Faces picked, VOLUME_TYPE type, IfrRevolveFeature& feature) {
  return FRGuardedCall(FRMsg::IFR_ERROR_boolean_failed, [&] {
    const Faces faces = WithPieces(picked);
    return Revolve(faces, type, feature, type == FEA_DEPRESSION && IsGroove(faces));
  });
}

FROutcome IfrRecognizeGrooveFromFaces(const Faces& picked, IfrRevolveFeature& feature) {
  return FRGuardedCall(FRMsg::IFR_ERROR_boolean_failed,
                       [&] { return Revolve(PiecesOf(picked), FEA_DEPRESSION, feature, 1); });
}

/// The neighbours of the bottom are the groove's sides.
FROutcome RecognizeGroove(FRFACE picked, VOLUME_TYPE, IfrRevolveFeature& feature) {
  return FRGuardedCall(FRMsg::IFR_ERROR_boolean_failed, [&]() -> FROutcome {
    const Faces bottom = PiecesOf(picked);
    Faces faces = bottom;
    for (const MOD_FACE piece : bottom) {
      for (const MOD_FACE face : FacesAround(piece)) {
        if (ConvexityOf(piece.find_common_coedge(face).edge_mid_convexity()) == FRConvexity::concave)
          faces.AddUnique(face);
      }
    }
    AFRRevFeature volume;
    const int hasVolume = volume.init2(faces, nullptr, nullptr, nullptr, nullptr, 1);
    StoreVolume(volume, feature);
    return hasVolume ? FROutcome() : FRMsg::IFR_ERROR_boolean_failed;
  });
}

FROutcome RevolveFromFacesWithChaining(Faces picked, VOLUME_TYPE type, IfrRevolveFeature& feature,
                                       IfrRevFaceChain& chain) {
  return FRGuardedCall(FRMsg::IFR_ERROR_boolean_failed, [&]() -> FROutcome {
    AFRRevFaceChain grown;
    // Faces before the seed start no chain, such as flat ones.
    const auto seed = std::find_if(picked.begin(), picked.end(), [&](const MOD_FACE& face) {
      grown = AFRRevFaceChain(type == FEA_DEPRESSION);
      return type != FEA_UNDECIDED && grown.BuildChain2(face) != 0;
    });
    const Faces revolved = grown.GetRevFaceList();
    if (seed == picked.end() ||
        !std::all_of(seed, picked.end(), [&](const FRFACE& face) { return revolved.Contains(face); }))
      return FRMsg::IFR_ERROR_boolean_failed;

    ChainedFaces whole{revolved, grown.GetIntmPlanarFaceList(), grown.GetCappingFaceList(), grown.GetRevEndFaceList()};
    const RevolveAxis axis{grown.GetRefPos(), grown.GetAxis()};
    Faces seeds;
    for (auto face = seed; face != picked.end(); ++face) seeds.Append(*face);
    ChainedFaces plain = WithoutCorners(whole, seeds, axis);
    const bool hasCorners = type == FEA_DEPRESSION && plain.revolved.Count() < whole.revolved.Count();
    IfrRevolveFeature found, withoutCorners;
    const bool isFound = RevolveChained(whole, picked, axis, type, found);
    const bool isPlain = hasCorners && !(isFound && ComesOff(found, type)) &&
                         RevolveChained(plain, picked, axis, type, withoutCorners) && ComesOff(withoutCorners, type);
    Tell(isPlain ? plain : whole, chain);
    if (!isPlain && !isFound) return FRMsg::IFR_ERROR_boolean_failed;
    feature = isPlain ? withoutCorners : found;
    return {};
  });
}

FROutcome IfrBuildRevChain(FRFACE picked, VOLUME_TYPE type, Faces& faces) {
  return FRGuardedCall(FRMsg::IFR_ERROR_boolean_failed, [&]() -> FROutcome {
    if (MOD_FACE(picked).is_planar()) return FRMsg::IFR_ERROR_wrong_inputs;
    AFRRevFaceChain chain(type == FEA_DEPRESSION);
    const bool isKnown = type == FEA_DEPRESSION || type == FEA_PROTRUSION;
    const int isGrown = type == FEA_UNDECIDED ? chain.BuildChain(picked) : isKnown && chain.BuildChain2(picked);
    if (!isGrown || chain.GetRevFaceList().Count() == 0) return FRMsg::IFR_ERROR_geometry_check_failed;
    const Faces ordered = InOrderOfContact(chain.GetRevFaceList(), chain.GetIntmPlanarFaceList());
    if (ordered.Count() == 0) return FRMsg::IFR_ERROR_boolean_failed;
    faces.AddList(ordered);
    return {};
  });
}
