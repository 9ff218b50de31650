#include "modeler/bodies/lumps.h"

#include <algorithm>

#include "modeler/edits/copy_contents.h"
#include "modeler/edits/edit.h"
#include "modeler/records/occt_values.h"
#include "modeler/transfer/solid_around.h"
#include "modeler/transfer/transfer.h"

namespace {

using Shell = std::vector<const MDLFace*>;

/// The faces that hang together with the seed, which are added to those seen.
Shell ShellFrom(const MDLFace* seed, std::unordered_set<const MDLFace*>& seen) {
  seen.insert(seed);
  Shell shell{seed};
  for (std::size_t i = 0; i < shell.size(); ++i)
    for (const MDLLoop* loop = shell[i]->loops; loop; loop = loop->next)
      for (const MDLCoEdge* coedge : Ring(loop->start)) {
        const MDLFace* next = coedge->partner[0] ? coedge->partner[0]->loop->face : nullptr;
        if (next && seen.insert(next).second) shell.push_back(next);
      }
  return shell;
}

std::vector<Shell> Shells(const MDLBody* body) {
  std::vector<Shell> shells;
  std::unordered_set<const MDLFace*> seen;
  for (const MDLFace* seed : InOrder(body->faces))
    if (!seen.count(seed)) shells.push_back(ShellFrom(seed, seen));
  return shells;
}

MOD_BODY CopyOf(const Shell& shell) {
  const MOD_BODY copy(NewBody());
  CopyPart(shell, copy.data());
  return copy;
}

bool IsVoid(const MOD_BODY& lump) {
  double volume = 0;
  return lump.volume(volume) && volume < 0;
}

}  // namespace

int CountShells(const MDLBody* body) {
  return static_cast<int>(Shells(body).size());
}

std::vector<MOD_BODY> CopyLumps(const MDLBody* body) {
  std::vector<MOD_BODY> lumps;
  for (const Shell& shell : Shells(body)) lumps.push_back(CopyOf(shell));
  const auto voids = std::stable_partition(lumps.begin(), lumps.end(), [](const MOD_BODY& l) { return !IsVoid(l); });
  if (voids == lumps.end()) return lumps;
  SolidsAround around;
  for (auto lump = lumps.begin(); lump != voids; ++lump) around.Add(ShapeOf(lump->data()).shape);
  for (auto hollow = voids; hollow != lumps.end(); ++hollow) {
    const int index = around.IndexOf(ToPnt(hollow->face().get_point_on_face()));
    if (index < 0) continue;
    CopyContents(hollow->data(), lumps[index].data());
    hollow->delete_body();
  }
  lumps.erase(std::remove_if(voids, lumps.end(), [](const MOD_BODY& lump) { return lump.isNULL() == 1; }), lumps.end());
  return lumps;
}
