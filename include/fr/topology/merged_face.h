#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"

/// Adjacent faces of one geometry, seen by the host as a single face. Every face of the group
/// leads to the same object while a session is open.
class FR_API FRMergedFace {
 public:
  FRMergedFace() = default;
  /// The group around this face, which comes first in it.
  explicit FRMergedFace(const MOD_FACE& face);
  /// The same group, to which its faces do not lead.
  FRMergedFace(const FRMergedFace& other) : m_faces(other.m_faces) {}
  FRMergedFace& operator=(const FRMergedFace& other);
  ~FRMergedFace();

  /// A sheet's face that covers the group, made at the first request; null when that fails.
  FRFACE GetMergedFace();
  void GetConstituentFaces(AFREntList<FRFACE>& faces) const;
  /// For each edge of the merged face the body's edge on which it lies, null where there is none.
  void GetExternalEdges(AFREntList<FREDGE>& edges);
  /// The faces across the external loops of the group's faces, the group's own among them.
  void GetAdjacentFaces(AFREntList<FRFACE>& faces) const;
  void GetAdjacentMergedFaces(AFRList<FRMergedFace*>& merged) const;

 private:
  void CreateMergedFRFace();
  void Forget();

  AFREntList<FRFACE> m_faces;
  FRFACE m_mergedFace;
  MOD_BODY m_sheet;
  FRMap<FREDGE, FREDGE> m_edges;  // from an edge of the merged face to the body's
};

/// Sessions do not nest: opening twice is opening once.
FR_API void InitializeFRMergedFaceSession(const MOD_ENT& entity);
FR_API void TerminateFRMergedFaceSession();

/// The merged face to which this face leads, made when there is none. The caller owns new ones.
FR_API FRMergedFace* CreateMergedFace(const FRFACE& face);
/// Null when there is none.
FR_API FRMergedFace* GetCreatedMergedFace(const FRFACE& face);
/// The faces' merged faces, each once.
FR_API void GetMergedFaces(const AFREntList<FRFACE>& faces, AFRList<FRMergedFace*>& merged);
/// The face from which each was made.
FR_API void GetRepresentativeFaces(const AFRList<FRMergedFace*>& merged, AFREntList<FRFACE>& faces);
FR_API void GetConstituentFaces(const AFRList<FRMergedFace*>& merged, AFREntList<FRFACE>& faces);
FR_API void DeleteMergedFaces(AFRList<FRMergedFace*>& merged);
