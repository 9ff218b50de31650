/*
 * Runs a grammar of one rule on a block and checks that the search goes on when Accept refuses a
 * result. The rule leads from the top face to the top with one side. Match ties the start symbol
 * to the top's node, and VerifyMatch then tries the sides, which Accept records.
 */
#include "udf/templates/grammar.h"

#include <gtest/gtest.h>

#include <set>

#include "fr/udf.h"
#include "tests/solids.h"

namespace {

MODENT_LIST Faces(std::initializer_list<MOD_FACE> faces) {
  MODENT_LIST list;
  for (const MOD_FACE& face : faces) list.push(face);
  return list;
}

/// From the top of a block to the top with one side. Refuses the first results.
class TopWithSide : public UdfGrammar {
 public:
  TopWithSide(const MOD_BODY& block, std::size_t refused) : m_refused(refused) {
    const MOD_FACE top = FaceAt(block, {0, 0, 0}), side = FaceAt(block, {5, 0, -5});
    const UdfGraphSymbol& start = AddSymbol(std::make_unique<UdfTemplateGraph>(Faces({top}), MODENT_LIST()));
    const UdfGraphSymbol& both = AddSymbol(std::make_unique<UdfTemplateGraph>(Faces({top, side}), MODENT_LIST()));
    GTL::graph_map<GTL::node> topInBoth;
    topInBoth[start.graph->nodes().front()] = both.graph->nodes().front();
    UdfGrammarRule rule(start, both, both, topInBoth);
    for (const GTL::node& n : both.graph->nodes()) rule.resultNodes[n] = n;
    rule.savesState = true;
    AddRule(std::move(rule));
  }
  mutable std::set<int> sides;

 private:
  int Accept() const override {
    // Nodes follow the order of the faces given, so the last one is the side. A set counts a side
    // once even if it is offered again.
    sides.insert(Current().nodes.get(Current().source->graph->nodes().back()).id());
    return sides.size() > m_refused;
  }
  std::size_t m_refused;
};

}  // namespace

TEST(Grammar, GoesOnAfterARefusedResult) {
  UdfInitializeSession();
  const MOD_BODY block = Block(10, 10, 10);
  UdfPartGraph part(block);
  const auto isTop = [&](const GTL::node& n) { return part.Face(n) == FaceAt(block, {0, 0, 0}); };
  const GTL::node top = *std::find_if(part.nodes_begin(), part.nodes_end(), isTop);
  const struct {
    std::size_t refused, tried;
    // A block has four sides: refusing two ends at the third, while refusing four uses them up and
    // finds nothing.
    int found;
  } cases[] = {{0, 1, 1}, {2, 3, 1}, {4, 4, 0}};
  for (const auto& c : cases) {
    TopWithSide grammar(block, c.refused);
    ASSERT_EQ(grammar.Match(part, top), 1);
    EXPECT_EQ(grammar.VerifyMatch(), c.found);
    EXPECT_EQ(grammar.sides.size(), c.tried);
  }
  UdfTerminateSession();
}
