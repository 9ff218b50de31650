
#include "../print.h"
#include "../rooms.h"

// Grooves like a vee that cross cut each other apart, and what is left of one looks like corners of the part. Their
// pieces lie on the same two planes.

namespace {

/// The two walls of each piece.
std::vector<Faces> VeesIn(const MOD_BODY& body) {
  MODENT_LIST edges;
  body.all_edges(edges);
  std::vector<Faces> vees;
  for (const MOD_EDGE edge : edges) {
    const MOD_COEDGE bottom = edge.coedge();
    if (!IsSharpCorner(bottom)) continue;
    const MOD_FACE a = bottom.owner_face(), b = bottom.owner_face_partner();
    if (!EndInOneSurface(a, b)) continue;
    vees.emplace_back();
    vees.back().Append(a);
    vees.back().Append(b);
  }
  return vees;
}

bool IsGoneOnWith(const Faces& vee, const Faces& other) {
  return (AreInOnePlane(vee[0], other[0]) && AreInOnePlane(vee[1], other[1])) ||
         (AreInOnePlane(vee[0], other[1]) && AreInOnePlane(vee[1], other[0]));
}

}  // namespace

void PrintCrossingVees(Part& part) {
  const std::vector<Faces> vees = VeesIn(part.body);
  Faces known;
  for (const Faces& vee : vees) {
    const bool isWhole = !MOD_FACE(vee[0]).is_live() || !MOD_FACE(vee[1]).is_live();  // since the other was filled
    if (isWhole || known.Contains(vee[0])) continue;
    Faces whole;
    for (const Faces& other : vees)
      if (IsGoneOnWith(vee, other)) whole.AddUniqueList(other);
    known.AddUniqueList(whole);
    if (whole.Count() == vee.Count()) continue;
    if (part.Fill(whole)) part.Print("slot", whole);
  }
}
