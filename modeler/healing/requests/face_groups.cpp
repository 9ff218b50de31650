#include "modeler/healing/requests/face_groups.h"

#include <algorithm>
#include <numeric>

#include "modeler/edits/edit.h"
#include "modeler/faces/face_moments.h"
#include "modeler/healing/edges/drop_loops.h"

MODENT_LIST ListOf(const FaceGroup& faces) {
  MODENT_LIST list;
  for (MDLFace* face : faces) list.add(MOD_FACE(face));
  return list;
}

FRBox BoxOf(const FaceGroup& faces) {
  FRBox box;
  for (MDLFace* face : faces) box |= MOD_FACE(face).get_box();
  return box;
}

double AreaOf(const FaceGroup& faces) {
  return std::accumulate(faces.begin(), faces.end(), 0.0,
                         [](double area, const MDLFace* face) { return area + MomentsOf(face).area; });
}

FaceGroup LiveFaces(const MDLBody* body, const MODENT_LIST& list) {
  FaceGroup faces;
  FaceSet seen;
  for (const MOD_FACE handle : list)
    if (MDLFace* face = Live(handle); face && face->body == body && seen.insert(face).second) faces.push_back(face);
  return faces;
}

std::vector<FaceGroup> GroupsOf(const FaceGroup& faces) {
  FaceSet open(faces.begin(), faces.end());
  std::vector<FaceGroup> groups;
  for (MDLFace* seed : faces) {
    if (!open.erase(seed)) continue;
    FaceGroup group{seed};
    for (std::size_t i = 0; i < group.size(); ++i)
      for (const MDLLoop* loop = group[i]->loops; loop; loop = loop->next)
        for (const MDLCoEdge* coedge : Ring(loop->start))
          if (coedge->partner[0] && open.erase(coedge->partner[0]->loop->face))
            group.push_back(coedge->partner[0]->loop->face);
    groups.push_back(std::move(group));
  }
  return groups;
}

FaceGroup LeftOf(const FaceGroup& group) {
  FaceGroup left;
  std::copy_if(group.begin(), group.end(), std::back_inserter(left), [](const MDLFace* face) { return face->live; });
  return left;
}

bool RemoveLeftOf(const FaceGroup& group, const std::function<bool(const FaceGroup&)>& remove) {
  const FaceGroup left = LeftOf(group);
  return left.empty() || remove(left);
}

bool RemoveInTurn(MDLBody* body, std::vector<FaceGroup> groups, const std::function<bool(const FaceGroup&)>& remove) {
  EditScope scope(body);
  const auto removeLeft = [&](const FaceGroup& group) { return RemoveLeftOf(group, remove); };
  for (std::size_t before = groups.size() + 1; !groups.empty() && groups.size() < before;) {
    before = groups.size();
    groups.erase(std::remove_if(groups.begin(), groups.end(), removeLeft), groups.end());
  }
  return groups.empty() && scope.Keep();
}
