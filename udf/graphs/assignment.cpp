/*
 * Decides by augmenting paths whether things can be matched one to one with places. CanAssignAll
 * seats the things in turn, and each may push earlier ones on to other places. A thing once seated
 * keeps some place, so the first failure settles the answer.
 */
#include "udf/graphs/assignment.h"

#include <vector>

namespace {

constexpr int kNobody = -1;

/// Finds places one by one. Who stands in the way moves if there is another place for him.
class Assignment {
 public:
  Assignment(int places, const std::function<bool(int, int)>& fits) : m_fits(fits), m_owners(places, kNobody) {}

  bool Place(int thing) {
    m_isTried.assign(m_owners.size(), false);
    return Move(thing);
  }

 private:
  bool Move(int thing) {
    for (std::size_t i = 0; i < m_owners.size(); ++i) {
      if (m_isTried[i] || !m_fits(thing, static_cast<int>(i))) continue;
      // Stays marked even if the move below fails, so one Place call tries a place at most once
      // and the recursion ends.
      m_isTried[i] = true;
      if (m_owners[i] != kNobody && !Move(m_owners[i])) continue;
      m_owners[i] = thing;
      return true;
    }
    return false;
  }

  const std::function<bool(int, int)>& m_fits;
  std::vector<int> m_owners;
  std::vector<bool> m_isTried;
};

}  // namespace

bool CanAssignAll(int count, int places, const std::function<bool(int thing, int place)>& fits) {
  if (count > places) return false;
  Assignment assignment(places, fits);
  for (int thing = 0; thing < count; ++thing) {
    if (!assignment.Place(thing)) return false;
  }
  return true;
}
