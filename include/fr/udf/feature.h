#pragma once

#include <vector>

#include "fr/udf/template.h"

class CflFeature;

/// A feature found by a template. The template must live as long.
class FR_API UdfFeatureBase : public FRFeature {
 public:
  UdfFeatureBase() = default;
  UdfFeatureBase(const UdfFeatureBase&) = delete;
  UdfFeatureBase& operator=(const UdfFeatureBase&) = delete;
  virtual ~UdfFeatureBase();

  // The list is emptied first.
  virtual void GetFeatureFaces(AFREntList<FRFACE>& faces) const = 0;
  virtual void GetBaseFaces(AFREntList<FRFACE>& faces) const = 0;
  virtual void GetVirtualFaces(AFREntList<FRFACE>&) const {}
  virtual void debug(const char*) {}

  const UdfTemplateBase* GetFeatureDef() const { return m_definition; }
  void SetFeatureDef(const UdfTemplateBase* definition) { m_definition = definition; }
  const char* GetFeatureName() const { return m_definition ? m_definition->GetFeatureName() : nullptr; }

  // For the host, which owns the solid. The fillets are the feature's; setting others gives the
  // former ones back.
  int IsSuppressed() const { return m_suppressed; }
  void SetSuppressed(int suppressed) { m_suppressed = suppressed; }
  FRBODY GetFeatureSolid() const { return m_solid; }
  void SetFeatureSolid(const FRBODY& solid) { m_solid = solid; }
  const AFRList<CflFeature*>& GetFillets() const { return m_fillets; }
  void SetFillets(const AFRList<CflFeature*>& fillets) { m_fillets = fillets; }

 private:
  const UdfTemplateBase* m_definition = nullptr;
  int m_suppressed = 0;
  FRBODY m_solid;
  AFRList<CflFeature*> m_fillets;
};

/// The faces of a part that stand for those of a faceset template.
class FR_API UdfFacesetFeature : public UdfFeatureBase {
 public:
  UdfFacesetFeature() = default;
  /// The map belongs to the feature from then on.
  UdfFacesetFeature(const UdfFacesetTemplate* definition, const AFREntList<FRFACE>& featureFaces,
                    const AFREntList<FRFACE>& baseFaces, UdfEntityMap* map);

  void GetFeatureFaces(AFREntList<FRFACE>& faces) const override { faces = m_featureFaces; }
  void GetBaseFaces(AFREntList<FRFACE>& faces) const override { faces = m_baseFaces; }
  /// Faces and edges by the numbers that the host gave to the template's.
  UdfEntityMap* GetMap() const { return m_map.get(); }

 private:
  AFREntList<FRFACE> m_featureFaces;
  AFREntList<FRFACE> m_baseFaces;
  std::unique_ptr<UdfEntityMap> m_map;
};

/// A feature for a host's recognizer: a fixed number of face lists.
class FR_API UdfGrammarFeature : public UdfFeatureBase {
 public:
  UdfGrammarFeature() = default;
  UdfGrammarFeature(const UdfGrammarTemplate* definition, int numLists);

  /// Fills the next list. One too many is ignored.
  void AddFaceList(const AFREntList<FRFACE>& faces);
  /// Forgets all lists.
  void init();
  int GetCount() const { return m_count; }
  /// An empty one when out of range.
  const AFREntList<FRFACE>& GetFaceList(int i) const;

  void GetFeatureFaces(AFREntList<FRFACE>&) const override {}
  void GetBaseFaces(AFREntList<FRFACE>&) const override {}

 private:
  std::vector<AFREntList<FRFACE>> m_lists;
  int m_count = 0;
};
