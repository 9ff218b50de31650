#pragma once

#include <memory>

#include "fr/cfl.h"
#include "fr/control_field.h"
#include "fr/foundation.h"
#include "fr/modeler.h"
#include "fr/suppression.h"

/// How a pocket was found, which also tells what its face lists hold.
enum class FRMcFeatureType {
  None = 0,
  Floor = 1,          // blind, seen from its floor
  Through = 2,        // from one side of the part to another
  Ring = 3,           // prismatic, from a ring of walls
  Island = 4,         // no pocket, but a boss or rib that stands on a flat face
  CornerThrough = 5,  // through a corner of the part
};

/// A machining pocket: its faces by what they do, its axis and bottom, its fillets, its outline,
/// and its place among the pockets around it.
///
/// "Created" faces are the pocket's own, "shared" ones belong to the rest of the part as well,
/// "virtual" ones stand where a wall is missing. While a feature lives its faces carry marks that
/// name it, so it has to go before its body does.
class FR_API FRMcPocketFeature {
 public:
  using Faces = AFREntList<FRFACE>;
  using Edges = AFREntList<FREDGE>;
  using Features = AFRList<FRMcPocketFeature*>;
  using Fillets = AFRList<CflFeature*>;
  using EdgeFaces = FRMap<FREDGE, FRFACE>;

  FRMcPocketFeature() = default;
  /// Relations, and the body of the outline, are shared; fillets and the sheet feature are copied.
  FRMcPocketFeature(const FRMcPocketFeature& other);
  /// Adds the other's fillets to its own, and keeps its own edge-to-face map.
  FRMcPocketFeature& operator=(const FRMcPocketFeature& other);
  virtual ~FRMcPocketFeature();
  /// Empty again, but for the identifier, the flags for islands and generic protrusions, and the
  /// edge-to-face map.
  void Reset();

  FR_CONTROL_FIELD(int, FeatureID, 0)
  FR_CONTROL_FIELD(FRMcFeatureType, Type, FRMcFeatureType::None)
  FR_CONTROL_FIELD(int, BottomFilletFlag, 0)
  FR_CONTROL_FIELD(int, FeatureExtendedFlag, 0)
  FR_CONTROL_FIELD(int, CliffFeatureFlag, 0)
  FR_CONTROL_FIELD(int, OpenSlotWithIslandFlag, 0)
  FR_CONTROL_FIELD(int, GenericProtrusionFlag, 0)
  FR_CONTROL_FIELD(int, MillTurnFlatFlag, 0)
  FR_CONTROL_FIELD(int, DegenerateFlag, 0)
  FR_CONTROL_FIELD(int, ExtrusionFlag, 1)

 public:
  int GetMultThruFlag() const { return m_multiThru; }
  void SetMultiThruFlag(int flag) { m_multiThru = flag; }

  void GetAxis(double axis[3]) const;
  void SetAxis(const double axis[3]);
  void GetBottomAxialPoint(double point[3]) const;
  void SetBottomAxialPoint(const double point[3]);

  const Faces& GetCreatedShellFaces() const { return m_createdShell; }
  const Faces& GetVirtualShellFaces() const { return m_virtualShell; }
  const Faces& GetSharedShellFaces() const { return m_sharedShell; }
  const Faces& GetCreatedEndFaces() const { return m_createdEnd; }
  const Faces& GetSharedEndFaces1() const { return m_sharedEnd1; }
  /// The faces on which the pocket rests: those around its opening.
  const Faces& GetSharedEndFaces2() const { return m_sharedEnd2; }
  const Faces& GetVirtualOpenShellFaces() const { return m_virtualOpenShell; }
  const Faces& GetOrderedShellFaces() const { return m_orderedShell; }
  const Edges& GetShellEdges() const { return m_shellEdges; }
  /// Fillets and chamfers along the pocket, which own no face of it.
  const Fillets& GetFillets() const { return m_fillets; }

  /// Takes the marks off the feature's own and virtual faces; the caller marks them again.
  void SetCreatedShellFaces(const Faces& faces);
  void SetVirtualShellFaces(const Faces& faces) { m_virtualShell = faces; }
  void SetSharedShellFaces(const Faces& faces) { m_sharedShell = faces; }
  void SetCreatedEndFaces(const Faces& faces) { m_createdEnd = faces; }
  void SetSharedEndFaces1(const Faces& faces) { m_sharedEnd1 = faces; }
  /// Takes the marks off the old ones; the caller marks the new ones.
  void SetSharedEndFaces2(const Faces& faces);
  void SetVirtualOpenShellFaces(const Faces& faces) { m_virtualOpenShell = faces; }
  void SetOrderedShellFaces(const Faces& faces) { m_orderedShell = faces; }
  void SetShellEdges(const Edges& edges) { m_shellEdges = edges; }
  /// Takes the fillets over; the old ones are the caller's from then on.
  void SetFillets(const Fillets& fillets) { m_fillets = fillets; }

  // Sets of faces put together from the lists above, each face once. All but the last one
  // empty the output first.
  void GetFeatureFaces(Faces& faces) const;  // created
  void GetShellFaces(Faces& faces) const;    // walls, created and shared
  void GetBaseFaces(Faces& faces) const;     // shared
  void GetVirtualFaces(Faces& faces) const;
  void GetSharedEndFaces(Faces& faces) const;

  // Pockets of the same cluster. Each call changes this feature's list only.
  Features& GetParentFeatures() { return m_parents; }
  Features& GetChildFeatures() { return m_children; }
  void AddParentFeature(FRMcPocketFeature* feature) { m_parents.AddUnique(feature); }
  void AddChildFeature(FRMcPocketFeature* feature) { m_children.AddUnique(feature); }
  void RemoveParentFeature(FRMcPocketFeature* feature);
  void RemoveChildFeature(FRMcPocketFeature* feature);

  /// A flat sheet in the shape of the pocket's outline, which the feature owns.
  const FRBODY& GetProfileSheetBody() const { return m_profileSheet; }
  void SetProfileSheetBody(const FRBODY& body);
  /// Which face of the part stands on an edge of the outline.
  EdgeFaces& GetEdgeFaceMap() { return m_edgeFaces; }
  void SetEdgeFaceMap(EdgeFaces& map) { m_edgeFaces = map; }
  /// Taken over; the old one is deleted.
  FRUtilSheetFeature* GetSheetFeature() const { return m_sheetFeature.get(); }
  void SetSheetFeature(FRUtilSheetFeature* feature);

 private:
  void Release();

  FRVector m_axis;
  FRPosition m_bottom;
  int m_multiThru = 0;
  Faces m_createdShell, m_virtualShell, m_sharedShell, m_createdEnd, m_sharedEnd1, m_sharedEnd2, m_virtualOpenShell,
      m_orderedShell;
  Edges m_shellEdges;
  Features m_parents, m_children;
  Fillets m_fillets;
  FRBODY m_profileSheet;
  std::shared_ptr<void> m_profileSheetOwner;  // deletes the body with the last copy of the feature
  EdgeFaces m_edgeFaces;
  std::unique_ptr<FRUtilSheetFeature> m_sheetFeature;
};
