#include "modeler/bodies/lumps.h"

#include <BRepClass3d_SolidClassifier.hxx>
#include <algorithm>

#include "modeler/edits/copy_contents.h"
#include "modeler/edits/edit.h"
#include "modeler/records/occt_values.h"
#include "modeler/transfer/transfer.h"

namespace {

using Shell = std::vector<const MDLFace*>;

std::vector<Shell> Shells(const MDLBody* body) {
  std::vector<Shell> shells;
  std::unordered_set<const MDLFace*> seen;
  for (const MDLFace* seed : InOrder(body->faces)) {
    if (!seen.insert(seed).second) continue;
    Shell shell{seed};
    for (std::size_t i = 0; i < shell.size(); ++i)
      for (const MDLLoop* loop = shell[i]->loops; loop; loop = loop->next)
        for (const MDLCoEdge* coedge : Ring(loop->start)) {
          const MDLFace* next = coedge->partner[0] ? coedge->partner[0]->loop->face : nullptr;
          if (next && seen.insert(next).second) shell.push_back(next);
        }
    shells.push_back(std::move(shell));
  }
  return shells;
}

bool IsVoid(const MOD_BODY& lump) {
  double volume = 0;
  return lump.volume(volume) && volume < 0;
}

bool Encloses(const MOD_BODY& lump, const MOD_BODY& other) {
  const gp_Pnt point = ToPnt(other.face().get_point_on_face());
  return BRepClass3d_SolidClassifier(ShapeOf(lump.data()).shape, point, FR_KERN_RESABS).State() == TopAbs_IN;
}

}  // namespace

int CountShells(const MDLBody* body) {
  return static_cast<int>(Shells(body).size());
}

std::vector<MOD_BODY> CopyLumps(const MDLBody* body) {
  std::vector<MOD_BODY> lumps;
  for (const Shell& shell : Shells(body)) {
    lumps.emplace_back(NewBody());
    CopyPart(shell, lumps.back().data());
  }
  const auto voids = std::stable_partition(lumps.begin(), lumps.end(), [](const MOD_BODY& l) { return !IsVoid(l); });
  for (auto hollow = voids; hollow != lumps.end(); ++hollow) {
    const auto around =
        std::find_if(lumps.begin(), voids, [&](const MOD_BODY& lump) { return Encloses(lump, *hollow); });
    if (around == voids) continue;
    CopyContents(hollow->data(), around->data());
    hollow->delete_body();
  }
  lumps.erase(std::remove_if(voids, lumps.end(), [](const MOD_BODY& lump) { return lump.isNULL() == 1; }), lumps.end());
  return lumps;
}
