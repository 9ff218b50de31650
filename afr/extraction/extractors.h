#pragma once

#include <functional>
#include <vector>

#include "afr/extraction/recognition.h"
#include "afr/model/candidate.h"

/// What became of a candidate.
enum class Extraction {
  failed,   // another search may do better
  dropped,  // the feature is real but stays on the body
  found,
};

/// One kind of feature: the faces from which to look for it, and how.
struct FEA_EXTRACTOR {
  using Confirm = std::function<Extraction(Candidate)>;

  enum class Order { asFound, sorted, chosenVolumesSorted };

  bool (*accepts)(const AFR_FACE* face);
  /// Gives what it finds to `confirm`, until that doesn't fail.
  Extraction (*extract)(AFR_FACE* face, const Confirm& confirm);
  Order order = Order::asFound;
  bool waitsForSecondPass = false;
  bool findsNested = false;  // one hides another until it is off
};

/// The extractors that the controls ask for, the most common features first. A face for which one
/// finds nothing is handed back to those before it.
std::vector<FEA_EXTRACTOR> build_extractor_chain(Searches searches);

void OrderCandidates(FaceList& faces, FEA_EXTRACTOR::Order order);

/// A face whose numbers alone tell what to look for.
bool IsPlainClue(const AFR_FACE* face);
