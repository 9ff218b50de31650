/*
 * Finds the compound holes of a part. Chains are taken one coaxial group at a time, a group is
 * split into connected runs, and each run is tried against the templates in list order. A template
 * that fits must still pass its own check; then a feature is made, measured and appended to the
 * caller's list.
 */
#include "compound/matching.h"

#include <memory>
#include <optional>
#include <vector>

#include "compound/hole_word.h"
#include "compound/symbol_table.h"

// The holes on an axis are read as a word, one symbol each, and compared with the templates.
// Where that finds nothing they are read again with the looks of their ends in between, which
// is how templates made from picked faces are spelled.

namespace {

// Holds references only, so it must not outlive the group it is made for.
struct Extraction {
  TXHoleInfoInterface& info;
  const AFR_Lin_List& templates;
  AFR_Lin_List& compholes;
  const FRUnitVector& direction;
  bool hasDirection;
  // The chains of the group, when the ends of the holes count.
  const AFR_Lin_List* chains;
};

struct Run {
  AFR_Lin_List holes;
  FRUnitVector axis;
  int chainId = 0;
  bool reversed = false;
};

/// Nothing when a hole can't be measured.
std::optional<std::vector<int>> Spell(const Extraction& e, const Run& run) {
  HoleWord word;
  const bool spelled = e.chains ? SpellConnectedHoles(e.info, *e.chains, run.holes, &run.axis, run.reversed, word)
                                : SpellHoles(e.info, run.holes, run.axis, word);
  if (!spelled) return {};
  std::vector<int> ids;
  for (const char* symbol : word) ids.push_back(afr_symbols.lookup_sym(symbol));
  return ids;
}

// A template allowed as a sub chain needs to fit only the start of the word: CYL COND then fits
// CYL COND CYL. Otherwise the lengths must be equal.
bool Fits(const COMPFEAT_TEMPLATE& pattern, const std::vector<int>& word) {
  const reg_expression& expression = pattern.get_reg_expression();
  const int length = static_cast<int>(word.size()), count = expression.get_num_symbols();
  if (pattern.GetAllowTemplateAsSubChainFlag() ? length < count : length != count) return false;
  for (int i = 0; i < count; ++i)
    if (word[i] != expression.get_symbol(i)) return false;
  return true;
}

// Without ends a symbol stands for one hole, so the template covers the first `symbols` holes.
// With ends that count says nothing direct about holes, and the whole run is taken.
AFR_Lin_List MembersFor(const Extraction& e, const Run& run, int symbols) {
  if (e.chains) return run.holes;
  AFR_Lin_List members;
  for (int i = 0; i < symbols; ++i) members.push(run.holes[i]);
  return members;
}

bool MakeFeature(const Extraction& e, const Run& run, COMPFEAT_TEMPLATE& pattern) {
  const int symbols = pattern.get_reg_expression().get_num_symbols();
  AFR_Lin_List members = MembersFor(e, run, symbols);
  FRUnitVector axis = run.axis;
  // A template without a check matches nothing, and only the answer 1 accepts. The check gets a
  // copy of the axis, so its changes to that don't reach the feature, while those to the members
  // do.
  if (!pattern.GetCheck() || pattern.GetCheck()(&e.info, members, axis, &pattern) != 1) return false;

  auto feature = std::make_unique<COMPOUND_FEATURE>(pattern.get_template_name(), members, run.axis);
  feature->setChainID(run.chainId);
  // Three symbols spell a hole with its ends.
  if (e.chains && pattern.GetAllowTemplateAsSubChainFlag()) feature->setAtomicFeatCount(symbols / 3);
  if (pattern.GetMeasure()) pattern.GetMeasure()(&e.info, *feature, &pattern);
  // Released only after the push, so that a push that throws doesn't leak the feature.
  e.compholes.push(feature.get());
  feature.release();
  return true;
}

bool MatchRun(const Extraction& e, const Run& run) {
  const std::optional<std::vector<int>> word = Spell(e, run);
  if (!word) return false;
  for (int i = 0; i < e.templates.num_entry(); ++i) {
    auto* pattern = static_cast<COMPFEAT_TEMPLATE*>(e.templates[i]);
    if (pattern && Fits(*pattern, *word) && MakeFeature(e, run, *pattern)) return true;
  }
  return false;
}

// The ids are in the order of the group. MatchGroup's loop relies on the holes of the run being
// taken out of `group` here.
Run NextRun(const Extraction& e, AFR_Lin_List& group) {
  std::vector<int> ids;
  for (int i = 0; i < group.num_entry(); ++i) ids.push_back(e.info.GetHoleFeatureID(group[i]));
  Run run;
  int through = 0;
  e.info.GetConnectedHoles(group, run.holes, ids.data(), through, run.chainId);
  return run;
}

/// Whether anything was found. A run without a direction ends the group.
bool MatchGroup(const Extraction& e, AFR_Lin_List group) {
  bool found = false;
  while (group.num_entry() > 0) {
    Run run = NextRun(e, group);
    if (!e.info.GetChainDirection(run.holes, run.axis, e.direction, e.hasDirection)) return found;
    if (run.axis.len() < FR_RESABS) return found;

    // Only a through hole can be entered from both sides, and a direction given by the host
    // settles the side.
    const bool eitherWay = !e.hasDirection && e.info.IsChainThrough(run.holes);
    bool matched = MatchRun(e, run);
    if (!matched && eitherWay) {
      // Order, axis and flag have to turn together: the axis decides between COND and CONI, and
      // the flag swaps the ends of each hole.
      run.holes.reverse();
      run.axis = -run.axis;
      run.reversed = true;
      matched = MatchRun(e, run);
    }
    found |= matched;
  }
  return found;
}

}  // namespace

int extract_compound_holes(TXHoleInfoInterface* info, const FRUnitVector& direction, const AFR_Lin_List& templates,
                           AFR_Lin_List& compholes) {
  if (!info || templates.num_entry() == 0) return 0;
  // The list that is returned is freed here; the work is done on a copy, which shrinks.
  const std::unique_ptr<AFR_Lin_List> all(static_cast<AFR_Lin_List*>(info->GetChainList()));
  AFR_Lin_List chains = all ? *all : AFR_Lin_List();
  info->RetainDepressionHoleChains(chains);

  const bool hasDirection = direction.len() > FR_RESABS;
  while (const int left = chains.num_entry()) {
    FRUnitVector axis = direction;
    AFR_Lin_List group;
    info->GetCoaxialHoleList(chains, axis, group);
    // No chain was taken out, so another round would go on for ever.
    if (chains.num_entry() == left) break;
    const Extraction plain{*info, templates, compholes, axis, hasDirection, nullptr};
    const Extraction withEnds{*info, templates, compholes, axis, hasDirection, &group};
    // The group is passed by value, so the second reading starts again from all its chains. It is
    // skipped as soon as the first has found anything.
    if (!MatchGroup(plain, group)) MatchGroup(withEnds, group);
  }
  // Tells that the search ran, not that it found something.
  return 1;
}
