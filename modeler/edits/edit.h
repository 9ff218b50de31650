#pragma once

#include "modeler/records/records.h"

// Every write to a live record goes through here, so that any attempt can be taken back.
// The rule: call Touch(record) before the first write to its State in an operation.

/// Saves the record's state for the body's undo marks, and drops the caches that depend
/// on it: its own, and those of the coedges and faces that its geometry bounds.
void Touch(MDLBody* body);
void Touch(MDLFace* face);
void Touch(MDLLoop* loop);
void Touch(MDLCoEdge* coedge);
void Touch(MDLEdge* edge);
void Touch(MDLVertex* vertex);
void Touch(MDLSurface* surface);  // nothing to do for free ones
void Touch(MDLCurve* curve);

/// Only the caches: for geometry that is read differently without being changed.
void DropFacts(MDLFace* face);
void DropFacts(MDLEdge* edge);

/// New live records at the end of the body's order, without links or geometry.
MDLBody* NewBody();  // live, held by the first handle made for it
MDLFace* NewFace(MDLBody* body);
MDLEdge* NewEdge(MDLBody* body);
MDLVertex* NewVertex(MDLBody* body, const FRPosition& point);
MDLVertex* NewVertex(MDLBody* body);  // waits for its point
MDLLoop* NewLoop(MDLFace* face);      // at the end of the face's loops
/// Belongs to the edge (behind its other coedges) and the loop; the ring is the caller's to close.
MDLCoEdge* NewCoEdge(MDLEdge* edge, MDLLoop* loop, bool along);

/// The same for a coedge that has come back to life.
void AttachCoEdge(MDLCoEdge* coedge, MDLEdge* edge, MDLLoop* loop, bool along);

/// Puts an own record around the geometry onto the face or edge. The caller re-works ranges.
void AttachSurface(MDLFace* face, SurfaceState surface, bool along);
void AttachCurve(MDLEdge* edge, CurveState curve, bool along);

/// For a change of the edge's range: parameter curves cover the old one only.
void DropParameterCurves(MDLEdge* edge);

// Links, kept on both sides.
void SetEnds(MDLEdge* edge, MDLVertex* start, MDLVertex* end);
/// A closed edge may have no vertex. It gets one where its curve starts.
void GiveVertex(MDLEdge* edge);
/// All edges that end at the one vertex then end at the other.
void MoveEdges(const MDLVertex* from, MDLVertex* to);
void LinkNext(MDLCoEdge* coedge, MDLCoEdge* next);
/// Closes the ring over the coedge, which stays live; a loop of this one coedge gets no start.
void TakeOutOfRing(MDLCoEdge* coedge);
/// Partners the coedges of an edge: by pairs when there are two, by angle when there are more.
void PairCoEdges(MDLEdge* edge);
void MoveCoEdge(MDLCoEdge* coedge, MDLEdge* edge, bool along);
void MoveCoEdge(MDLCoEdge* coedge, MDLLoop* loop);  // rings and loop starts are the caller's
void MoveLoop(MDLLoop* loop, MDLFace* face);

/// Takes the record out of its body: dead for queries, back to life by an undo. Links
/// that other live records hold to it are the caller's to mend, except the order, an
/// edge's place in its vertices, a coedge's in its edge and a loop's in its face.
void Kill(MDLFace* face);  // with its loops and their coedges
void Kill(MDLLoop* loop);  // with its coedges
void Kill(MDLCoEdge* coedge);
void Kill(MDLEdge* edge);
void Kill(MDLVertex* vertex);
void KillBody(MDLBody* body);
/// Takes faces out of their body with the edges and vertices that nothing else uses.
void RemoveFaces(const std::vector<MDLFace*>& faces);

/// Brings a dead record of the same body back, as a result of a heavy operation that
/// found its entity again: live, at the end of the order, with its state cleared.
void Revive(MDLEntity* record);

/// A mark of its own around one operation: unless Keep() is called, the body returns to
/// what it was. So an operation that breaks off half-way has changed nothing.
class EditScope {
 public:
  explicit EditScope(MDLBody* body);
  ~EditScope();
  EditScope(const EditScope&) = delete;
  EditScope& operator=(const EditScope&) = delete;
  int Keep() {
    m_kept = true;
    return 1;
  }

 private:
  Ref<MDLBody> m_body;
  int m_mark;
  bool m_kept = false;
};
