/*
 * Runs the compound hole search on either of two sources and hands the result out as an untyped
 * list. The public calls check their input, wrap the source in the matching hole interface and
 * pass it to Extract, which returns the number of features found. The caller then owns the list
 * and gives it back to afr_delete_compholes, which frees the features along with it.
 */
#include <memory>

#include "afr/session/guarded.h"
#include "compound/afr_holes.h"
#include "compound/chain_holes.h"
#include "compound/matching.h"
#include "fr/compound.h"

// Extracting compound holes, and deleting them.

namespace {

void DeleteFeatures(AFR_Lin_List* list) {
  for (int i = 0; i < list->num_entry(); ++i) delete static_cast<COMPOUND_FEATURE*>((*list)[i]);
  delete list;
}

// Lets an early return or an exception in Extract free the features already found, and not just
// the list.
struct FeatureDeleter {
  void operator()(AFR_Lin_List* list) const { DeleteFeatures(list); }
};

int Extract(TXHoleInfoInterface&& info, const double direction[3], void*& compholes, const void* templates) {
  std::unique_ptr<AFR_Lin_List, FeatureDeleter> found(new AFR_Lin_List);
  const auto& patterns = *static_cast<const AFR_Lin_List*>(templates);
  // Without a direction the search gets a zero vector.
  constexpr double kAnyDirection[3] = {};
  if (!extract_compound_holes(&info, FRUnitVector(direction ? direction : kAnyDirection), patterns, *found)) return 0;
  const int count = found->num_entry();
  // Released only on success, so compholes is untouched after a failure. A count of 0 still hands
  // out a list that has to be deleted.
  compholes = found.release();
  return count;
}

}  // namespace

int afr_extract_compholes(void* featureSet, const double direction[3], void*& compholes, void* templates) {
  return afr_extract_compholes(featureSet, direction, compholes, templates, FR_HOLES_OF_FEATURE_SET);
}

int afr_extract_compholes(void* source, const double direction[3], void*& compholes, void* templates,
                          FR_HOLE_PREPROCESSOR kind) {
  return AfrGuarded(0, [&] {
    if (!source || !templates) return 0;
    switch (kind) {
      case FR_HOLES_OF_FEATURE_SET:
        return Extract(TXAFRHoleInfoInterface(static_cast<FEAT_SET*>(source)), direction, compholes, templates);
      case FR_HOLES_OF_CHAINS:
        return Extract(TXQvbInfoInterface(static_cast<const AFRList<FRHoleChain*>*>(source)), direction, compholes,
                       templates);
      default:
        return 0;
    }
  });
}

int afr_extract_compholes(const AFRList<FRHoleChain*>& chains, const double direction[3], void*& compholes,
                          void* templates) {
  return AfrGuarded(0, [&] {
    if (chains.Count() == 0 || !templates) return 0;
    return Extract(TXQvbInfoInterface(&chains), direction, compholes, templates);
  });
}

int afr_delete_compholes(void* compholes) {
  return AfrGuarded(0, [&] {
    if (compholes) DeleteFeatures(static_cast<AFR_Lin_List*>(compholes));
    return 1;
  });
}
