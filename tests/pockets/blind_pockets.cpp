#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <sstream>
#include <vector>

#include "fr/pockets.h"
#include "pockets/recognizers/blind_recognizer.h"
#include "tests/pockets/parts.h"

namespace {

using Options = FRMcPocketRecognitionOptions;

/// The pockets and islands of a part that rest on something; all others are dropped later.
class Found {
 public:
  explicit Found(const MOD_BODY& body, const Options& options = {}) {
    AFRList<FRMcPocketFeature*> features;
    McPocketBlindRecognizer(options).RecognizeBody(body, features);
    for (FRMcPocketFeature* feature : features) {
      std::unique_ptr<FRMcPocketFeature> owner(feature);
      if (feature->GetSharedEndFaces2().Count() > 0) m_features.push_back(std::move(owner));
    }
  }
  const FRMcPocketFeature& operator[](std::size_t i) const { return *m_features.at(i); }

  /// How far along its axis each one ends, and how many walls it has, virtual ones apart.
  std::string Text() const {
    std::vector<std::string> lines;
    for (const auto& feature : m_features) lines.push_back(Describe(*feature));
    std::sort(lines.begin(), lines.end());
    std::string text;
    for (const std::string& line : lines) text += (text.empty() ? "" : ", ") + line;
    return text;
  }

 private:
  static std::string Describe(const FRMcPocketFeature& feature) {
    double axis[3], bottom[3];
    feature.GetAxis(axis);
    feature.GetBottomAxialPoint(bottom);
    FRMcPocketFeature::Faces beyond;
    feature.GetVirtualFaces(beyond);
    std::ostringstream line;
    line << (feature.GetType() == FRMcFeatureType::Island ? "island" : "pocket") << " to "
         << std::round(100 * (FRVector(axis) % FRVector(bottom))) / 100 << " walls "
         << feature.GetCreatedShellFaces().Count();
    if (beyond.Count() > 0) line << "+" << beyond.Count();
    return line.str();
  }

  std::vector<std::unique_ptr<FRMcPocketFeature>> m_features;
};

const Part kPocket = Plate(20) - Block(40, 30, 8);

}  // namespace

TEST(BlindPockets, AreFoundAsAPersonSeesThem) {
  const PocketSession session;
  const struct {
    const char* what;
    Part part;
    const char* pockets;
  } cases[] = {
      {"nothing", Plate(20), ""},
      {"closed", kPocket, "pocket to 8 walls 4"},
      {"slot", Plate(20) - Block(100, 10, 5), "pocket to 5 walls 2"},
      {"slot with one end", Plate(20) - Block(50, 10, 5).At(25, 0), "pocket to 5 walls 3"},
      {"step", Plate(20) - Block(20, 60, 5).At(40, 0), "pocket to 5 walls 1"},
      {"corner step", Plate(20) - Block(20, 20, 5).At(40, 20), "pocket to 5 walls 2"},
      {"T-slot", Plate(20) - Block(14, 100, 4).At(0, 0, -8) - Block(6, 100, 10), "pocket to 12 walls 6"},
      {"with an island", kPocket + Block(10, 10, 5).At(0, 0, -3), "island to 3 walls 4, pocket to 8 walls 4"},
      {"in a pocket", kPocket - Block(10, 10, 13), "pocket to 13 walls 4, pocket to 8 walls 4"},
      {"across another", kPocket - Block(10, 100, 5), "pocket to 5 walls 2, pocket to 5 walls 2, pocket to 8 walls 4"},
      {"rounded floor", Fillet(kPocket, 2, {{20, 0, -8}, {-20, 0, -8}, {0, 15, -8}, {0, -15, -8}}),
       "pocket to 8 walls 4"},
      {"rounded corners", Fillet(kPocket, 3, {{20, 15, -4}, {-20, 15, -4}, {20, -15, -4}, {-20, -15, -4}}),
       "pocket to 8 walls 8"},
      {"bevelled rim", Chamfer(kPocket, 1, {{20, 0, 0}, {-20, 0, 0}, {0, 15, 0}, {0, -15, 0}}), "pocket to 8 walls 4"},
      {"round", Plate(20) - Drill(20, 8), ""},
      {"half a round", Plate(20) - Drill(20, 8).At(50, 0), "pocket to 8 walls 1"},
      {"sideways", Plate(20) - Block(10, 8, 6).Facing(1, 0, 0).At(50, 0, -10), "pocket to -44 walls 4"},
  };
  for (const auto& c : cases) EXPECT_EQ(Found(c.part.Body()).Text(), c.pockets) << c.what;
}
