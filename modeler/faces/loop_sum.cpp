#include "modeler/faces/loop_sum.h"

void TakeOutOfSum(MDLLoop* loop) {
  const std::shared_ptr<const LoopShare> share = std::move(loop->facts.share);
  if (!share) return;
  share->sum->moments.Add(share->moments, -1);
  share->sum->missing.emplace_back(loop);
}
