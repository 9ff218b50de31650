#pragma once

#include <Geom2d_Curve.hxx>
#include <Geom_Curve.hxx>
#include <Geom_Surface.hxx>
#include <atomic>
#include <cstdint>
#include <memory>
#include <optional>
#include <unordered_set>
#include <vector>

#include "fr/modeler.h"
#include "modeler/records/attribute_slots.h"
#include "modeler/records/pooled.h"

// The records behind the handles: a half-edge boundary representation without seams or
// degenerate edges. Each record is a head that outlives the body, a State that holds
// topology and geometry and is what undo saves and restores, and caches that any edit of
// the entity or its geometry drops. Edits go through modeler/edits/edit.h, which announces every
// write to the body's journal.

enum class Kind : unsigned char { body, face, loop, coedge, edge, vertex, surface, curve };

struct MDLEntity : Pooled {
  std::atomic<int> holds{0};  // handles, undo marks, owners, attributes; being alive in a body is one
  const Kind kind;
  bool live = false;      // part of a body that lives; never true for free surfaces and curves
  bool departed = false;  // dead, but listed by its living body for its attributes
  int savedAt = 0;        // serial of the last undo mark that has this record's state
  unsigned metBy = 0;     // the last walk that came by, see modeler/records/walk.h
  MDLBody* const body;    // read only while live; null for free surfaces and curves
  AttributeSlots attributes;

  MDLEntity(Kind k, MDLBody* owner) : kind(k), body(owner) {}
  MDLEntity(const MDLEntity&) = delete;
  MDLEntity& operator=(const MDLEntity&) = delete;
  virtual ~MDLEntity() = default;
};

/// A counted link to a record, for owners inside the layer.
template <class Record>
class Ref {
 public:
  Ref(Record* record = nullptr) : m_record(record) {
    if (m_record) ++m_record->holds;
  }
  Ref(const Ref& other) : Ref(other.m_record) {}
  Ref(Ref&& other) noexcept : m_record(other.m_record) { other.m_record = nullptr; }
  Ref& operator=(Ref other) noexcept {
    std::swap(m_record, other.m_record);
    return *this;
  }
  ~Ref() {
    if (m_record && --m_record->holds == 0) delete m_record;
  }
  Record* get() const { return m_record; }
  Record* operator->() const { return m_record; }
  Record& operator*() const { return *m_record; }
  explicit operator bool() const { return m_record != nullptr; }

 private:
  Record* m_record;
};

// ---- geometry: immutable Open CASCADE objects, shared by faces, copies and undo marks.
// Every face and edge has a record of its own around them, since ranges are set for each.

// What nearest-point searches know of a general curve or surface, made when first asked.
struct CurveSamples;
struct SurfaceSamples;

/// How well an elementary surface follows the spline that it came as: its parameters are good to rounding, or to
/// FR_SPLINE_POS_TOL only.
enum class SplineFit { none, exact, loose };

struct SurfaceState {
  Handle(Geom_Surface) geom;  // never a trimmed surface; closed directions are periodic
  FRParBox window;            // one period in closed directions, see MOD_SURFACE::getUVRange
  SplineFit fit = SplineFit::none;
  mutable std::shared_ptr<const SurfaceSamples> samples;
};
struct MDLSurface : MDLEntity, SurfaceState {
  MDLSurface() : MDLEntity(Kind::surface, nullptr), face(nullptr) {}
  explicit MDLSurface(MDLFace* owner);
  MDLFace* const face;  // read only while live
};

struct CurveState {
  Handle(Geom_Curve) geom;  // never a trimmed curve; closed curves are periodic
  double low = 0, high = 0;
  mil_curve_type type = mil_curve_type::general;
  mutable std::shared_ptr<const CurveSamples> samples;
  bool isFitted = false;  // came as a spline, of which this may only be a piece's likeness
};
struct MDLCurve : MDLEntity, CurveState {
  MDLCurve() : MDLEntity(Kind::curve, nullptr), edge(nullptr) {}
  explicit MDLCurve(MDLEdge* owner);
  MDLEdge* const edge;  // read only while live
};

// ---- topology. Plain pointers between records of one body are valid while the record
// that holds them is live.

/// Place of a record in its body's fixed order.
template <class Record>
struct Ordered {
  Record* before = nullptr;
  Record* after = nullptr;
};
template <class Record>
struct Order {
  Record* first = nullptr;
  Record* last = nullptr;
  int count = 0;
};

struct VertexState {
  Ordered<MDLVertex> order;
  FRPosition point;
  bool placed = false;  // false until a point has been set
  double tolerance = 0;
  std::vector<MDLEdge*> edges;  // each once, also a closed one
};
struct MDLVertex : MDLEntity, VertexState {
  explicit MDLVertex(MDLBody* owner) : MDLEntity(Kind::vertex, owner) {}
};

/// A piece of a curve, run through from one parameter to the other.
struct CurveStretch {
  CurveState curve;
  double from, to;
};

struct EdgeFacts;
struct EdgeState {
  Ordered<MDLEdge> order;
  Ref<MDLCurve> curve;         // null until one is set
  bool along = true;           // the edge runs with its curve's parameter
  MDLVertex* start = nullptr;  // both null on a closed edge without vertex
  MDLVertex* end = nullptr;
  double t0 = 0, t1 = 0;  // at start and end vertex, unwrapped: t0 > t1 when not along
  double tolerance = 0;
  std::vector<MDLCoEdge*> coedges;  // own one first, the others in radial order
  /// Of an edge joined from several that no single curve covers: all of them in its
  /// direction, until its geometry is set again.
  std::vector<CurveStretch> joined;
};
struct MDLEdge : MDLEntity, EdgeState {
  explicit MDLEdge(MDLBody* owner);
  ~MDLEdge() override;
  mutable std::unique_ptr<EdgeFacts> facts;
  /// The resolution within which the edge was last found to fit its faces and vertices;
  /// dropped when any of them is touched.
  std::optional<double> fitsWithin;
};

struct CoEdgeFacts;
struct CoEdgeState {
  MDLEdge* edge = nullptr;
  MDLLoop* loop = nullptr;
  MDLCoEdge* next = nullptr;
  MDLCoEdge* previous = nullptr;
  MDLCoEdge* partner[2] = {nullptr, nullptr};  // across material, across air
  bool along = true;                           // runs from the edge's start to its end
  Handle(Geom2d_Curve) pcurve;                 // on the own face's surface, by the edge curve's parameter; may be null
};
struct MDLCoEdge : MDLEntity, CoEdgeState {
  explicit MDLCoEdge(MDLBody* owner);
  ~MDLCoEdge() override;
  mutable std::unique_ptr<CoEdgeFacts> facts;
};

struct LoopState {
  MDLFace* face = nullptr;
  MDLLoop* next = nullptr;  // in the face's stored chain; callers see external ones first
  MDLLoop* previous = nullptr;
  int place = 0;  // grows along the chain
  MDLCoEdge* start = nullptr;
};
struct LoopShare;
/// Dropped with the facts of the coedges: a face may have thousands of loops, of which an
/// edit touches one.
struct LoopFacts {
  struct Way {
    bool goesRound;  // a closed direction of the surface
    double area;     // in its parameters, positive when counter-clockwise
  };
  std::optional<Way> way;
  std::optional<double> gap;  // see MOD_LOOP::Done
  std::optional<FRBox> box;   // of its edges
  /// What the loop encloses in a plane: a plate is measured anew with each of its holes that goes.
  struct Flat {
    const void* plane;  // the geometry that it was measured on
    bool along;         // as the face ran then
    FRPosition origin;
    double area;
    FRVector first;  // of the way from the origin
  };
  std::optional<Flat> flat;
  std::shared_ptr<const LoopShare> share;  // see modeler/faces/loop_sum.h
};
struct MDLLoop : MDLEntity, LoopState {
  explicit MDLLoop(MDLBody* owner) : MDLEntity(Kind::loop, owner) {}
  enum class Side : unsigned char { unknown, external, inner };
  mutable Side side = Side::unknown;  // told by ExternalLoops
  mutable LoopFacts facts;
  int edits = 0;  // grows when the loop, or what it runs along, is edited or undone
  int leaf = -1;  // its entry in the face's LoopFinder, if that is its own
};

struct FaceFacts;
struct OutlineFacts;
struct LoopSum;
class LoopFinder;
struct FaceState {
  Ordered<MDLFace> order;
  MDLLoop* loops = nullptr;  // chain through LoopState::next
  MDLLoop* lastLoop = nullptr;
  int loopCount = 0;
  Ref<MDLSurface> surface;  // null until one is set
  bool along = true;        // the face's normal is the surface's
};
struct MDLFace : MDLEntity, FaceState {
  explicit MDLFace(MDLBody* owner);
  ~MDLFace() override;
  mutable std::unique_ptr<FaceFacts> facts;
  mutable std::unique_ptr<OutlineFacts> outline;  // outlives edits of inner loops
  // Of all loops, of which an edit touches few. Made when first needed.
  mutable std::shared_ptr<LoopFinder> loopFinder;
  mutable std::shared_ptr<LoopSum> loopSum;  // see modeler/faces/loop_sum.h
  int leaf = -1;                             // its entry in the body's FaceFinder; -1 while it has none
};

/// Worth a finder and a running sum, so that an edit doesn't go through all of them.
inline bool HasManyLoops(const MDLFace* face) {
  constexpr int kMany = 16;
  return face->loopCount > kMany;
}

class Journal;
class FaceFinder;
struct BodyState {
  Order<MDLFace> faces;
  Order<MDLEdge> edges;
  Order<MDLVertex> vertices;
  int openEdges = 0;  // with one coedge: a sheet has some, a solid none
  eFRDeleteFaceOption suppressionOrder = eFRDeleteFaceOption::smartFirst;
  int removeFaceFlag = 1;
  int mergedCaseFlag = 0;
};
struct MDLBody : MDLEntity, BodyState {
  MDLBody();
  ~MDLBody() override;
  std::unique_ptr<Journal> journal;
  std::unique_ptr<FaceFinder> finder;  // made when first needed
  /// Keys of removals that were refused, see modeler/healing/requests/removal_request.h. Copies have them in common.
  std::shared_ptr<std::unordered_set<std::uint64_t>> refusals = std::make_shared<std::unordered_set<std::uint64_t>>();
  /// Dead records that carry attributes, which keep them: only the body's end would find
  /// those.
  std::unordered_set<MDLEntity*> departed;

  void Change() { version = ++lastVersion; }
  long version = ++lastVersion;  // see VersionOf

 private:
  inline static long lastVersion = 0;
};

/// Faces, edges or vertices of a body in order: `for (MDLFace* face : InOrder(body->faces))`.
template <class Record>
class InOrder {
 public:
  explicit InOrder(const Order<Record>& order) : m_first(order.first) {}
  struct Iterator {
    Record* at;
    Record* operator*() const { return at; }
    Iterator& operator++() {
      at = at->order.after;
      return *this;
    }
    bool operator!=(const Iterator& other) const { return at != other.at; }
  };
  Iterator begin() const { return {m_first}; }
  Iterator end() const { return {nullptr}; }

 private:
  Record* m_first;
};

/// The stored ring of coedges of a loop, once round: `for (MDLCoEdge* c : Ring(loop->start))`.
class Ring {
 public:
  using Step = MDLCoEdge* CoEdgeState::*;
  explicit Ring(MDLCoEdge* start, Step step = &CoEdgeState::next) : m_start(start), m_step(step) {}
  struct Iterator {
    MDLCoEdge* at;
    MDLCoEdge* start;
    Step step;
    MDLCoEdge* operator*() const { return at; }
    Iterator& operator++() {
      at = at->*step == start ? nullptr : at->*step;
      return *this;
    }
    bool operator!=(const Iterator& other) const { return at != other.at; }
  };
  Iterator begin() const { return {m_start, m_start, m_step}; }
  Iterator end() const { return {nullptr, m_start, m_step}; }

 private:
  MDLCoEdge* m_start;
  Step m_step;
};

// In the stored direction.
inline MDLVertex* StartOf(const MDLCoEdge* coedge) {
  return coedge->along ? coedge->edge->start : coedge->edge->end;
}
inline MDLVertex* EndOf(const MDLCoEdge* coedge) {
  return coedge->along ? coedge->edge->end : coedge->edge->start;
}
inline bool IsClosed(const MDLEdge* edge) {
  return edge->start == edge->end;
}
/// Bounds one face only.
inline bool IsOpen(const MDLEdge* edge) {
  return edge->coedges.size() == 1;
}
inline bool IsDefined(const MDLCurve* curve) {
  return curve && !curve->geom.IsNull();
}
inline bool IsDefined(const MDLSurface* surface) {
  return surface && !surface->geom.IsNull();
}
/// True as well when one of the faces is gone from the body, as long as its rings stand.
bool HaveCommonEdge(const MDLFace* a, const MDLFace* b);
inline bool IsAlone(const MDLCoEdge* coedge) {
  return coedge->next == coedge;
}

/// The record if it is live, else null: what every query starts with.
template <class Handle>
auto Live(const Handle& handle) -> decltype(handle.data()) {
  const auto record = handle.data();
  return record && record->live ? record : nullptr;
}
