/*
 * Keeps the record of one blend or chamfer face: the face, a sheet copy of it, its two springs and
 * a point for the sharp edge that may replace it. Marks on the faces lead from a neighbouring face
 * to its own record, which is how adjacent records are found. MigrateToEdge moves the record and
 * its mark from the face to the edge once there is one.
 */
#include <cstdint>

#include "fr/afr.h"

namespace {

std::shared_ptr<MOD_BODY> CopyAsSheet(const MOD_FACE& face) {
  if (face.isNULL()) return nullptr;
  // The copy is a body of its own, so the deleter has to delete it in the modeler before it frees
  // the handle.
  return {new MOD_BODY(face.make_sheet()), [](MOD_BODY* sheet) {
            sheet->delete_body();
            delete sheet;
          }};
}

/// On the shorter of the two springs: there the sharp edge will be.
FRPosition PointNearSharpEdge(const MOD_COEDGE& spring1, const MOD_COEDGE& spring2) {
  // Springs that are equal within the tolerance give the second one; lengths of 10 and 12 give the
  // first.
  return (spring2.length() > spring1.length() + FR_RESABS ? spring1 : spring2).mid_pos();
}

// A face that meets this one along two coedges is listed twice. Edges with no face beyond them add
// nothing.
std::vector<MOD_FACE> FacesAcross(const MOD_FACE& face) {
  std::vector<MOD_FACE> faces;
  MODENT_LIST coedges;
  face.loop().all_coedges(coedges);
  for (const MOD_COEDGE coedge : coedges) {
    MOD_FACE across = coedge.owner_face_partner();
    if (!across.isNULL()) faces.push_back(across);
  }
  return faces;
}

}  // namespace

// The point for the sharp edge starts out on a spring and is only an estimate until MigrateToEdge
// moves it onto the real edge.
AfrChamfil::AfrChamfil(const MOD_FACE& face, const MOD_COEDGE& coedge1, const MOD_COEDGE& coedge2,
                       AfrChamfilPos position)
    : m_face(face),
      m_faceCopy(CopyAsSheet(face)),
      m_coedges{coedge1, coedge2},
      m_position(position),
      m_cliff(position == AFR_CHAMFIL_ON_CLIFF),
      m_faceKey(static_cast<long>(reinterpret_cast<std::intptr_t>(face.data()))),
      m_createdEdgePoint(PointNearSharpEdge(coedge1, coedge2)) {}

AfrChamfil::~AfrChamfil() = default;

void AfrChamfil::DebugDump(FILE* file) const {
  if (!file) return;
  for (int i = 0; i < GetParamCount(); ++i) {
    // GetParamName returns a new array that the caller owns.
    const std::unique_ptr<char[]> name(GetParamName(i));
    std::fprintf(file, "Parameter %d, Name %s, Val %f\n", i + 1, name.get(), GetParamVal(i));
  }
  std::fputs("\n", file);
  std::fflush(file);
}

/// Going along a spring with the blend on the left, the normals of the two joined faces turn
/// against the way where they meet in a convex edge.
void AfrChamfil::ComputeConcavity() {
  if (m_coedges[0].isNULL() || m_coedges[1].isNULL()) return;
  FRUnitVector normals[2];
  for (int i = 0; i < 2; ++i) normals[i] = m_coedges[i].owner_face_partner().normal(m_coedges[i].mid_pos());
  const FRVector turn = normals[0] * normals[1];
  // With the first normal (0,0,1), the second (0,1,0) and the way (1,0,0), the cross product is
  // (-1,0,0) and the result -1: convex. Parallel normals give 0 and count as concave.
  m_concave = turn % m_coedges[0].param_dir(m_coedges[0].mid_param()) >= -FR_RESABS;
}

void AfrChamfil::MigrateToEdge(const MOD_EDGE& edge) {
  // This has to come before m_face is cleared, as the mark is found through it. A mark that points
  // to another record stays on the face.
  const ATTRIB_FILLET* mark = FindFilletAttrib(m_face);
  if (mark && mark->chamfil == this) delink_fillet_attrib(m_face);  // else two marks would own the record
  m_face = MOD_FACE();
  m_coedges = {};
  m_edge = edge;
  m_status = AFR_CHAMFIL_SUPPRESSED;
  if (!edge.isNULL()) {
    attach_fillet_attrib(edge, this);
    // The start point is passed as a copy because the result is written to the same member.
    edge.getClosestPointOn(FRPosition(m_createdEdgePoint), m_createdEdgePoint);
    // A nearest point at a vertex would also lie on the edges that meet there, so the middle is
    // taken instead.
    if (m_createdEdgePoint == edge.start_pos() || m_createdEdgePoint == edge.end_pos())
      m_createdEdgePoint = edge.mid_pos();
  }
  // Sent last, so that the receiver finds the status and the mark already moved. It is sent for a
  // null edge too.
  afr_notify_application(FRMsg::CHAMFIL_POST_MIGRATE_TO_EDGE, edge.data());
}

void AfrChamfil::GetPointOnCreatedEdge(double& x, double& y, double& z) const {
  x = m_createdEdgePoint.x();
  y = m_createdEdgePoint.y();
  z = m_createdEdgePoint.z();
}

// Takes the records whose marks are on the neighbours at this moment, so those have to be attached
// first.
void AfrChamfil::Initialize() {
  GetAdjacentChamfilsOnFaces(m_adjacent);
}

void AfrChamfil::GetAdjacentChamfilFaces(MODENT_LIST& faces) const {
  faces.clear();
  for (const MOD_FACE& face : FacesAcross(m_face))
    if (FindFilletAttrib(face)) faces.push(face);
}

void AfrChamfil::GetAdjacentNonChamfilFaces(MODENT_LIST& faces) const {
  faces.clear();
  for (const MOD_FACE& face : FacesAcross(m_face))
    if (!FindFilletAttrib(face)) faces.push(face);
}

void AfrChamfil::GetAdjacentChamfilsOnFaces(AFR_Lin_List& chamfils) const {
  chamfils.clear();
  for (const MOD_FACE& face : FacesAcross(m_face))
    if (const ATTRIB_FILLET* mark = FindFilletAttrib(face)) chamfils.push(mark->chamfil);
}

AfrCflCombinedCoedge::AfrCflCombinedCoedge(const MODENT_LIST& coedges) : m_coedges(coedges) {
  for (int i = 0; i < coedges.num_ents(); ++i) m_length += getCoedge(i).length();
}

IAfrUnknown::~IAfrUnknown() = default;
