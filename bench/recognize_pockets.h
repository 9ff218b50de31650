/*
 * Times RecognizeBody of a single recognizer on a generated part, with a new recognizer and
 * feature list in every iteration and the features' deletion included.
 */
#pragma once

#include <benchmark/benchmark.h>

#include "fr/occt.h"
#include "fr/pockets.h"
#include "fr/topology.h"

/// One recognizer alone on a part of the given size.
template <class Recognizer, TopoDS_Shape (*Make)(int)>
void RecognizePockets(benchmark::State& state) {
  MOD_BODY body = BodyFromShape(Make(static_cast<int>(state.range(0))));
  McPocketInitializeSession();
  FRMcPocketRecognitionOptions options;
  options.SetAllowFilletsFlag(0);
  int found = 0;
  {
    // The run ends with this block, before the session is closed and the body it was made for is
    // deleted.
    const FRUtilAttribRun run(body);
    for (auto _ : state) {
      AFRList<FRMcPocketFeature*> features;
      Recognizer(options).RecognizeBody(body, features);
      found = features.Count();
      for (FRMcPocketFeature* feature : features) delete feature;
    }
  }
  McPocketTerminateSession(body);
  body.delete_body();
  state.counters["pockets"] = found;
  state.SetComplexityN(state.range(0));
}
