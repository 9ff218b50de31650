/*
 * Runs five routines that find features, and in most cases remove them, over eight damaged,
 * incomplete or combined shapes. Each pair gets a body made for it, whose faces are listed before
 * the routine can change it. The routine collects the faces of what it finds, and the test then
 * looks each of them up in that list. The recognisers' sessions are opened before the first pair
 * and closed after the last.
 */
#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRep_Builder.hxx>
#include <Geom_Curve.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>
#include <TopoDS_Edge.hxx>
#include <TopoDS_Shell.hxx>
#include <gp_Pln.hxx>

#include "fr/afr.h"
#include "fr/cfl.h"
#include "fr/holes.h"
#include "fr/interactive.h"
#include "fr/occt.h"
#include "fr/parameterisers.h"
#include "fr/pockets.h"
#include "fr/ribs.h"
#include "fr/suppression.h"
#include "tests/solids.h"

// A host hands over what its user has on the screen, sound or not. Whatever that is, no call may crash, throw or go on
// for ever, and what is found lies on the body.

namespace {

/// With a bore, a pocket, a boss and blends.
TopoDS_Shape Sample() {
  const Part cut = Plate(20) - Drill(8, 40).At(30, 0) - Block(20, 12, 8).At(-20, 0);
  return Chamfer(Fillet(cut + Cylinder(10, 6).At(10, 15, 6), 2, {{50, 30, -10}}), 1, {{-50, 30, -10}}).Shape();
}

TopoDS_Shape Gathered(const std::vector<TopoDS_Shape>& shapes) {
  TopoDS_Compound all;
  BRep_Builder().MakeCompound(all);
  for (const TopoDS_Shape& shape : shapes) BRep_Builder().Add(all, shape);
  return all;
}

/// A shell of every face but each fourth, or of all with each fourth inside out.
TopoDS_Shape Damaged(bool isOpen) {
  TopoDS_Shell shell;
  BRep_Builder().MakeShell(shell);
  int i = 0;
  for (TopExp_Explorer faces(Sample(), TopAbs_FACE); faces.More(); faces.Next()) {
    // Every face is counted, so numbers 0, 4, 8 and so on are hurt: left out when the shell is
    // open, added reversed otherwise.
    const bool isHurt = i++ % 4 == 0;
    if (!isHurt || !isOpen) BRep_Builder().Add(shell, isHurt ? faces.Current().Reversed() : faces.Current());
  }
  return shell;
}

TopoDS_Shape WithoutCurves() {
  const TopoDS_Shape part = Sample();
  // An edge's curve belongs to geometry that copies of the edge share, so clearing it through the
  // explorer changes part itself, const or not. The curves in the faces' parameters stay, and with
  // them a description of the edge.
  for (TopExp_Explorer edges(part, TopAbs_EDGE); edges.More(); edges.Next())
    BRep_Builder().UpdateEdge(TopoDS::Edge(edges.Current()), Handle(Geom_Curve)(), FR_RESABS);
  return part;
}

AFREntList<FRFACE> FacesOf(const MOD_BODY& body) {
  MODENT_LIST all;
  body.all_faces(all);
  AFREntList<FRFACE> faces;
  for (const MOD_ENT& face : all) faces.Append(FRFACE(face));
  return faces;
}

void FindAndRemoveHoles(const MOD_BODY& body, AFREntList<FRFACE>& found) {
  AFRList<FRHoleFeature*> holes;
  AFRList<FRHoleChain*> chains;
  FRHoleRecognizeFeatures(body, holes, FRHoleRecognizerControls());
  // Faces are collected before the suppression, which may take them off the body.
  for (const FRHoleFeature* hole : holes) hole->GetFeatureFaces(found, 1);
  FRHoleChainFeatures(holes, chains, FRHoleChainerControls());
  AFRList<FRHoleChain*> still = chains;  // removed ones leave the list
  FRHoleSuppressFeatures(body, still, FRHoleSuppressorControls());
  FRHoleDeleteChains(chains);
  FRHoleDeleteFeatures(holes);
}

void FindAndRemoveBlends(const MOD_BODY& body, AFREntList<FRFACE>& found) {
  AFRList<CflFeature*> blends;
  AFRList<CflChain*> chains;
  CflRecognizeFilletsAndChamfers(body, blends);
  CflChainChamfils(blends, chains);
  for (const CflChain* chain : chains) found.AddList(chain->GetFeatureFaces());
  CflSuppressChamfils(body, chains);
  CflDeleteChains(chains);
  CflDeleteFeatures(blends);
}

void FindPocketsAndRibs(const MOD_BODY& body, AFREntList<FRFACE>& found) {
  AFRList<FRMcPocketCluster*> clusters;
  AFRList<FRRibFeature*> ribs;
  FRMcPocketRecognizeFeatures(body, clusters, FRMcPocketRecognitionOptions());
  for (FRMcPocketCluster* cluster : clusters)
    for (const FRMcPocketFeature* pocket : cluster->GetFeatures()) pocket->GetFeatureFaces(found);
  RfrRecognizeRibs(body, ribs);
  for (const FRRibFeature* rib : ribs) found.AddList(rib->GetRibShellFaces());
  RfrSuppressRibs(body, ribs);
  RfrCleanupList(ribs);
  FRMcPocketDeleteClusters(clusters);
}

void FindFormFeatures(const MOD_BODY& body, AFREntList<FRFACE>& found) {
  FRBODY rest;
  void* set = nullptr;
  const int count = afr_recog_atomic_features(body, rest, set);
  for (int i = 0; i < count; ++i) {
    // Features are counted from 0 but reached by an id, and their faces are counted from 1, so the
    // two loops end differently.
    const int id = afr_get_atomic_featureID(set, i);
    for (int j = 1; j <= afr_get_nof_created_faces(set, id); ++j)
      found.Append(afr_get_created_face_on_part(set, id, j));
  }
  // The set is read through this pointer, so it can go only when the last face has been fetched.
  afr_delete_atomic_features(set);
}

/// Each face by itself, then all together; the body loses faces on the way, and is asked about them again.
void PickFaces(const MOD_BODY& body, AFREntList<FRFACE>&) {
  AFREntList<FRFACE> all = FacesOf(body);
  for (const FRFACE& face : all) {
    AFREntList<FRFACE> others, alone;
    alone.Append(face);
    IfrExtrusionFeature extrusion;
    ExtrudeFromFace(face, FEA_UNDECIDED, extrusion);
    // Takes whatever the call before left in extrusion, even if that found nothing.
    SuppressIfrExtrusionFeature(body, extrusion, FEA_UNDECIDED);
    IfrRevolveFeature revolution;
    RevolveFromFaces(alone, FEA_UNDECIDED, revolution);
    TXPExtrudeFeature pocket;
    // The list others goes through this call and then, with what it holds by then, into the volume
    // feature below.
    TXPExtrudeParameterizer().BuildChain(face, TXP_BLIND, TXP_CUT, pocket.FeatureFaces, others);
    TXPExtrudeParameterizer().ParameterizeFeature(&pocket);
    FRVolumeFeature one(alone, others, FRVolumeType::depression);
    FRSuppressor().DeleteFaces(body, &one, FRDeleteFacesControls());
  }
  FRVolumeFeature everything(all, all, FRVolumeType::neither);
  FRSuppressor().DeleteFaces(body, &everything, FRDeleteFacesControls());
  AFRList<FRHoleFeature*> holes;
  // The list still names the faces that were just to be deleted, so the pick may match nothing on
  // the body.
  FRHoleRecognizeLocalFeatures(all, holes, FRHoleRecognizerControls(), FRHoleInteractiveControls());
  FRHoleDeleteFeatures(holes);
}

}  // namespace

TEST(OddBodies, GoThroughEveryRecogniser) {
  // A bare gp_Pln sets no limits, so this face has no edges and no finite area.
  const TopoDS_Shape plane = BRepBuilderAPI_MakeFace(gp_Pln()).Shape(), part = Sample();
  const struct {
    const char* what;
    TopoDS_Shape shape;
  } bodies[] = {
      {"open shell", Damaged(true)},
      {"faces inside out", Damaged(false)},
      {"solid inside out", part.Reversed()},
      {"datum plane", plane},
      {"curves in the faces' parameters only", WithoutCurves()},
      {"wire", TopExp_Explorer(part, TopAbs_WIRE).Current()},
      {"everything at once", Gathered({part, Part(part).At(5, 5, 5).Shape(), plane, Damaged(true)})},
      {"nothing", TopoDS_Shape()},
  };
  const struct {
    const char* what;
    // One signature for all, so that each routine can run on each body. PickFaces takes the list
    // but adds nothing to it, which leaves the check for stray faces with nothing to do.
    void (*run)(const MOD_BODY&, AFREntList<FRFACE>& found);
  } calls[] = {
      {"holes", FindAndRemoveHoles},       {"blends", FindAndRemoveBlends}, {"pockets and ribs", FindPocketsAndRibs},
      {"form features", FindFormFeatures}, {"picked faces", PickFaces},
  };
  // Opened once for the 8 * 5 = 40 runs below.
  FRHoleInitializeSession(), CflInitializeSession(), McPocketInitializeSession(), RfrInitialiseSession();
  for (const auto& b : bodies)
    for (const auto& call : calls) {
      // Names the pair in a failure message, for example holes on wire.
      SCOPED_TRACE(std::string(call.what) + " on " + b.what);
      MOD_BODY body = BodyFromShape(b.shape);
      // Has to come before the run, which may delete faces that found still names.
      const AFREntList<FRFACE> all = FacesOf(body);
      AFREntList<FRFACE> found;
      // An exception is noted as a failure, and the remaining pairs still run.
      EXPECT_NO_THROW(call.run(body, found));
      for (const FRFACE& face : found) EXPECT_TRUE(all.Contains(face));
      body.delete_body();
    }
  FRHoleTerminateSession(), CflTerminateSession(), McPocketTerminateSession(FRBODY()), RfrTerminateSession();
}
