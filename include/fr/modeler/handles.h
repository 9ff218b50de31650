#pragma once

#include "fr/export.h"

struct MDLEntity;
struct MDLBody;
struct MDLFace;
struct MDLLoop;
struct MDLCoEdge;
struct MDLEdge;
struct MDLVertex;
struct MDLSurface;
struct MDLCurve;

class FRENTITY;
class MOD_BODY;
class MOD_FACE;
class MOD_LOOP;
class MOD_COEDGE;
class MOD_EDGE;
class MOD_VERTEX;
class MOD_SURFACE;
class MOD_CURVE;

/// What every operation of the layer answers; used like the value it is.
template <class T>
using MILReturn = T;

/// A counted pointer to the record of one model entity. The record never moves, so
/// its address is the entity's identity, also after the entity was deleted.
class FR_API FRENTITYBASE {
 public:
  FRENTITYBASE(const FRENTITYBASE& other) : m_record(other.m_record) { Hold(); }
  FRENTITYBASE(FRENTITYBASE&& other) noexcept : m_record(other.m_record) { other.m_record = nullptr; }
  FRENTITYBASE& operator=(const FRENTITYBASE& other) {
    FRENTITYBASE copy(other);
    return *this = static_cast<FRENTITYBASE&&>(copy);
  }
  FRENTITYBASE& operator=(FRENTITYBASE&& other) noexcept {
    MDLEntity* mine = m_record;
    m_record = other.m_record;
    other.m_record = mine;
    return *this;
  }
  ~FRENTITYBASE() { Release(); }

  MDLEntity* data() const { return m_record; }
  /// 1 for the null handle and for a deleted body; 0 for a deleted face, edge and so on.
  int isNULL() const { return m_record ? IsDeletedBody() : 1; }
  /// 1 while the entity belongs to a body that lives.
  int is_live() const;

 protected:
  explicit FRENTITYBASE(MDLEntity* record = nullptr) : m_record(record) { Hold(); }

 private:
  void Hold() const {
    if (m_record) HoldRecord(m_record);
  }
  void Release() const {
    if (m_record) ReleaseRecord(m_record);
  }
  int IsDeletedBody() const;
  static void HoldRecord(MDLEntity* record);
  static void ReleaseRecord(MDLEntity* record);

  MDLEntity* m_record;
};

/// Identity. Two null handles are equal: boundary walks on sheets rely on it.
inline bool operator==(const FRENTITYBASE& a, const FRENTITYBASE& b) {
  return a.data() == b.data();
}
inline bool operator!=(const FRENTITYBASE& a, const FRENTITYBASE& b) {
  return a.data() != b.data();
}

/// An entity of any kind: what lists hold and attributes hang on.
class FR_API FRENTITY : public FRENTITYBASE {
 public:
  FRENTITY(int = 0) {}
  FRENTITY(const FRENTITYBASE& other) : FRENTITYBASE(other) {}
  explicit FRENTITY(MDLEntity* record) : FRENTITYBASE(record) {}
};
using MOD_ENT = FRENTITY;

/// The record behind `entity` if it is of the given kind, else null.
FR_API MDLBody* BodyRecord(const FRENTITYBASE& entity);
FR_API MDLFace* FaceRecord(const FRENTITYBASE& entity);
FR_API MDLLoop* LoopRecord(const FRENTITYBASE& entity);
FR_API MDLCoEdge* CoEdgeRecord(const FRENTITYBASE& entity);
FR_API MDLEdge* EdgeRecord(const FRENTITYBASE& entity);
FR_API MDLVertex* VertexRecord(const FRENTITYBASE& entity);
FR_API MDLSurface* SurfaceRecord(const FRENTITYBASE& entity);
FR_API MDLCurve* CurveRecord(const FRENTITYBASE& entity);

// The constructors and data() that the working and the public handle of a kind share.
// An entity of another kind converts to the null handle.
#define FR_HANDLE_MEMBERS(Class, Other, Record, KindRecord)                                      \
  Class(int = 0) {}                                                                              \
  Class(const Other& other);                                                                     \
  Class(const MOD_ENT& other) : FRENTITYBASE(reinterpret_cast<MDLEntity*>(KindRecord(other))) {} \
  explicit Class(Record* record) : FRENTITYBASE(reinterpret_cast<MDLEntity*>(record)) {}         \
  Record* data() const {                                                                         \
    return reinterpret_cast<Record*>(FRENTITYBASE::data());                                      \
  }

#define FR_PUBLIC_HANDLE(Class, Working, Record, KindRecord) \
  class FR_API Class : public FRENTITYBASE {                 \
   public:                                                   \
    FR_HANDLE_MEMBERS(Class, Working, Record, KindRecord)    \
  };

FR_PUBLIC_HANDLE(FRBODY, MOD_BODY, MDLBody, BodyRecord)
FR_PUBLIC_HANDLE(FRFACE, MOD_FACE, MDLFace, FaceRecord)
FR_PUBLIC_HANDLE(FRLOOP, MOD_LOOP, MDLLoop, LoopRecord)
FR_PUBLIC_HANDLE(FRCOEDGE, MOD_COEDGE, MDLCoEdge, CoEdgeRecord)
FR_PUBLIC_HANDLE(FREDGE, MOD_EDGE, MDLEdge, EdgeRecord)
FR_PUBLIC_HANDLE(FRVERTEX, MOD_VERTEX, MDLVertex, VertexRecord)
FR_PUBLIC_HANDLE(FRSURFACE, MOD_SURFACE, MDLSurface, SurfaceRecord)
FR_PUBLIC_HANDLE(FRCURVE, MOD_CURVE, MDLCurve, CurveRecord)
#undef FR_PUBLIC_HANDLE

using cFRVirtualFace = MDLFace;
using XOMFace = MDLFace;
using XOMEdgeCurve = MDLCurve;
