/*
 * Hangs a store on the edges and faces of a body and fills it when an answer is first asked for.
 * Each store has two places, and the modeler's body sense at the moment of the call picks one.
 */
#include "topology/utility_attributes.h"

#include "topology/attribute_type.h"

namespace {

AttributeType<FRUtilEdgeAttrib> edge_type("FRUtilEdgeAttrib");
AttributeType<FRUtilFaceAttrib> face_type("FRUtilFaceAttrib");

int BodySense() {
  // The return value serves as an index into arrays of two, so every non-zero state becomes 1.
  int sense = 1;
  mil_get_control_state(MIL_CONTROL_TYPE::bodySense, sense);
  return sense != 0;
}

}  // namespace

void FRUtilAttrib::init(const MOD_BODY& body) {
  MODENT_LIST edges, faces;
  body.all_edges(edges);
  body.all_faces(faces);
  for (const MOD_EDGE edge : edges) edge_type.Attach(edge);
  for (const MOD_FACE face : faces) face_type.Attach(face);
}

void FRUtilAttrib::cleanup(const MOD_BODY&) {
  edge_type.Remove();
  face_type.Remove();
}

FRUtilEdgeAttrib* FindFRUtilEdgeAttrib(const MOD_EDGE& edge) {
  return edge_type.Find(edge);
}

FRUtilFaceAttrib* FindFRUtilFaceAttrib(const MOD_FACE& face) {
  return face_type.Find(face);
}

const FRUtilEdgeAttrib::Answer& FRUtilEdgeAttrib::GetAnswer(const MOD_EDGE& edge) {
  Answer& answer = m_bySense[BodySense()];
  // Which faces meet at a non-manifold edge depends on the partner setting of the moment.
  if (answer.convexity == mil_ed_convexity::unknown || edge.IsNonManifold()) {
    answer.convexity = edge.coedge().edge_mid_convexity(&answer.angle);
  }
  return answer;
}

const FaceCoedges& FRUtilFaceAttrib::GetCoedges(const MOD_FACE& face) {
  FaceCoedges& coedges = m_bySense[BodySense()];
  // A flag tells this, since empty lists may also be the true answer for a face.
  if (!coedges.filled) {
    face.all_coedges(&coedges.external, &coedges.inner);
    coedges.filled = 1;
  }
  return coedges;
}

// The result may refer to own, so own must live as long as the result is used.
const FaceCoedges& CoedgesOf(const MOD_FACE& face, FaceCoedges& own) {
  if (FRUtilFaceAttrib* const known = FindFRUtilFaceAttrib(face)) return known->GetCoedges(face);
  face.all_coedges(&own.external, &own.inner);
  return own;
}
