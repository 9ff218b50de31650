#pragma once

#include <string>

#include "fr/afr.h"
#include "fr/cfl.h"
#include "tests/solids.h"

/// "4 0 0 2 0 / 1 1 0 3 / 1": the dts numbers, the dfs numbers, the clue.
inline std::string NumbersOf(const AFR_FACE* face) {
  if (!face) return "no face";
  std::string text;
  for (int number : {face->get_dts1(), face->get_dts3(), face->get_dts4(), face->get_dts5(), face->get_dts6()})
    text += std::to_string(number) + ' ';
  text += '/';
  for (int number : {face->get_dfs0(), face->get_dfs1(), face->get_dfs3_cx(), face->get_dfs3_cv()})
    text += ' ' + std::to_string(number);
  return text + " / " + std::to_string(face->get_clue_type());
}

/// The lists of a recognition run.
struct RecognitionRun : afr_globals {
  RecognitionRun() {
    queue = std::make_unique<AFR_Lin_List>();
    stack = std::make_unique<AFR_Lin_List>();
  }
};

/// Recognises the fillets and chamfers of a part and lets recognition see through them.
class SeenThroughFillets {
 public:
  explicit SeenThroughFillets(const MOD_BODY& body) {
    CflInitializeSession();
    CflRecognizeFilletsAndChamfers(body, m_features);
    CflAddFeatureFaceAttribs(m_features);
    afr_controls::m_bFilletedFeature = 1;
  }
  ~SeenThroughFillets() {
    afr_controls::m_bFilletedFeature = 0;
    CflRemoveFeatureFaceAttribs(m_features);
    CflDeleteFeatures(m_features);
    CflTerminateSession();
  }

 private:
  AFRList<CflFeature*> m_features;
};
