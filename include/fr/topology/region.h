#pragma once

#include <vector>

#include "fr/foundation.h"
#include "fr/modeler.h"

/// One coedge of a boundary, linked to the fins before and after it.
class FR_API FRFin {
 public:
  FRFin() = default;
  explicit FRFin(const MOD_COEDGE& coedge) : m_coedge(coedge) {}

  MOD_COEDGE GetCoedge() const { return m_coedge; }
  FRFin* GetNext() const { return m_next; }
  void SetNext(FRFin* next) { m_next = next; }
  FRFin* GetPrevious() const { return m_previous; }
  void SetPrevious(FRFin* previous) { m_previous = previous; }

 private:
  MOD_COEDGE m_coedge;
  FRFin* m_next = nullptr;
  FRFin* m_previous = nullptr;
};

/// A closed loop of coedges that bounds a set of faces: those whose partner lies outside it.
class FR_API FRBoundary {
 public:
  FRBoundary() = default;
  /// Links the coedges in list order, the last to the first; that they form a loop is up to the caller.
  explicit FRBoundary(const AFREntList<FRCOEDGE>& coedges);
  FRBoundary(const FRBoundary& other);
  FRBoundary& operator=(const FRBoundary& other);

  /// Replaces the list's content. The fins stay the boundary's, and go when it is assigned to.
  void GetFins(AFRList<FRFin*>& fins) const;

  // These add, in loop order, what the list does not hold yet.
  void GetBoundaryCoedges(AFREntList<FRCOEDGE>& coedges) const;
  void GetBoundaryEdges(AFREntList<FREDGE>& edges) const;
  void GetBoundaryVertices(AFREntList<FRVERTEX>& vertices) const;

  /// Corner by corner, the coedges outside that end there, from the face across one boundary
  /// coedge to the face across the next. Empty when no other edge meets the boundary.
  void GetExternalCoedges(AFREntList<FRCOEDGE>& coedges) const;

 private:
  void Link();

  std::vector<FRFin> m_fins;
};

/// Faces of one body seen as one patch, with the loops around it.
class FR_API FRRegion {
 public:
  FRRegion() = default;
  explicit FRRegion(const AFREntList<FRFACE>& faces);
  FRRegion(const FRRegion& other);
  FRRegion& operator=(const FRRegion& other);
  virtual ~FRRegion();

  const AFREntList<FRFACE>& GetFaces() const { return m_faces; }
  /// Every loop around the patch, those of its holes included.
  const AFRList<FRBoundary*>& GetOuterLoops() const { return m_outerLoops; }
  const AFRList<FRBoundary*>& GetInnerLoops() const { return m_innerLoops; }
  const AFREntList<FREDGE>& GetEdges() const { return m_edges; }
  void AddFaces(const AFREntList<FRFACE>& faces);

  int IsNonManifold() const;
  /// The region's own faces along its loops.
  int GetBoundaryFaces(AFREntList<FRFACE>& faces) const;
  /// The faces across its loops.
  AFREntList<FRFACE> GetNeighbourFaces() const;
  /// The faces outside that share an edge or only a corner with the region, and the coedges
  /// that end at its corners from outside. 0, with both lists complete, where the body ends at a corner.
  int GetAdjacentFacesAndCoedges(AFREntList<FRFACE>& faces, AFREntList<FRCOEDGE>& coedges) const;
  int GetAdjacentFacesAndCoedges(AFREntList<FRFACE>& faces) const;

 protected:
  void ResetLoops();
  void ComputeOuterLoops();
  /// Loops over the faces' inner coedges alone. Nothing computes them by itself.
  void ComputeInnerLoops();
  void ComputeData() { ComputeOuterLoops(); }
  /// The loops formed by those of a face set's coedges whose partner is not among them. The caller owns them.
  static AFRList<FRBoundary*> ComputeLoops(const AFREntList<FRCOEDGE>& coedges);

 private:
  AFREntList<FRCOEDGE> LoopCoedges() const;

  AFREntList<FRFACE> m_faces;
  AFRList<FRBoundary*> m_outerLoops;
  AFRList<FRBoundary*> m_innerLoops;
  AFREntList<FREDGE> m_edges;
  mutable int m_nonManifold = -1;  // not computed yet
};

/// One new region for each group of faces that hang together by shared edges. The caller owns them.
FR_API int CreateRegions(const AFREntList<FRFACE>& faces, AFRList<FRRegion*>& regions);
FR_API int GetNumRegions(const AFREntList<FRFACE>& faces);
FR_API void DeleteRegions(AFRList<FRRegion*>& regions);
