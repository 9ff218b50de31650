#pragma once

#include <cstdio>
#include <memory>
#include <string>

#include "fr/udf/entity_map.h"
#include "fr/udf/tolerances.h"

class UdfRecognizerBase;

/// What a template looks for. Here only its name.
class FR_API UdfTemplateDataBase {
 public:
  UdfTemplateDataBase() = default;
  UdfTemplateDataBase(const UdfTemplateDataBase& other) = default;
  /// Keeps the name when the other has none.
  UdfTemplateDataBase& operator=(const UdfTemplateDataBase& other);
  virtual ~UdfTemplateDataBase();
  virtual void restore(FILE*) {}
  virtual void save(FILE*) {}

  /// Null when there is none.
  const char* GetFeatureName() const { return m_hasName ? m_name.c_str() : nullptr; }
  /// Null changes nothing.
  void SetFeatureName(const char* name);

 private:
  std::string m_name;
  bool m_hasName = false;
};

/// How much a feature may differ from its template.
class FR_API UdfFacesetTemplateOptions {
 public:
  /// Right angles and parallels may be off by AxesTol.
  int GetRelaxAxes() const { return m_relaxAxes; }
  void SetRelaxAxes(int relax) { m_relaxAxes = relax; }
  double GetAxesTol() const { return m_axesTol; }
  void SetAxesTol(double tolerance) { m_axesTol = tolerance; }
  /// Other angles may be off by AngleTol.
  int GetRelaxAngle() const { return m_relaxAngle; }
  void SetRelaxAngle(int relax) { m_relaxAngle = relax; }
  double GetAngleTol() const { return m_angleTol; }
  void SetAngleTol(double tolerance) { m_angleTol = tolerance; }
  /// Faces may lie on any surface, and right angles and parallels be off by AxesTol.
  int GetRelaxGeom() const { return m_relaxGeom; }
  void SetRelaxGeom(int relax) { m_relaxGeom = relax; }
  /// Faces may have more edges and loops.
  int GetRelaxTopol() const { return m_relaxTopol; }
  void SetRelaxTopol(int relax) { m_relaxTopol = relax; }
  /// The faces around the feature don't matter.
  int GetRelaxBase() const { return m_relaxBase; }
  void SetRelaxBase(int relax) { m_relaxBase = relax; }

 private:
  int m_relaxAxes = 0;
  double m_axesTol = udf_tols::UDF_DRAFT_ANGLE;
  int m_relaxAngle = 1;
  double m_angleTol = udf_tols::FR_PI;
  int m_relaxGeom = 0;
  int m_relaxTopol = 0;
  int m_relaxBase = 0;
};

/// A feature shown on a body: the faces that form it, and those around it.
class FR_API UdfFacesetTemplateData : public UdfTemplateDataBase {
 public:
  UdfFacesetTemplateData() = default;
  UdfFacesetTemplateData(const FRBODY& body, const AFREntList<FRFACE>& faces, const char* name,
                         const UdfFacesetTemplateOptions& options, const UdfEntityMap& map);
  // The clue face stays with the object that has it.
  UdfFacesetTemplateData(const UdfFacesetTemplateData& other);
  UdfFacesetTemplateData& operator=(const UdfFacesetTemplateData& other);

  FRBODY GetBasePart() const { return m_basePart; }
  AFREntList<FRFACE> GetFeatureFaces() const { return m_featureFaces; }
  /// The neighbours of the feature faces.
  AFREntList<FRFACE> GetBaseFaces() const { return m_baseFaces; }
  const UdfFacesetTemplateOptions& GetOptions() const { return m_options; }
  /// Null for an object made without data.
  UdfEntityMap* GetMap() const { return m_map.get(); }
  /// Where the search for a feature starts, once it has started.
  FRFACE GetClueFace() const { return m_clueFace; }
  void SetClueFace(const FRFACE& face) { m_clueFace = face; }

  /// 1 when the feature faces hang together.
  int IsValid() const;
  /// The same on a copy of the body, which belongs to the caller like the result.
  UdfFacesetTemplateData* CopyData() const;
  /// Deletes the body.
  void DeleteData();

 private:
  void FindBaseFaces();

  FRBODY m_basePart;
  AFREntList<FRFACE> m_featureFaces;
  AFREntList<FRFACE> m_baseFaces;
  UdfFacesetTemplateOptions m_options;
  std::unique_ptr<UdfEntityMap> m_map;
  FRFACE m_clueFace;
};

/// What to look for, and who finds it. Copies share both.
class FR_API UdfTemplateBase {
 public:
  UdfTemplateBase() = default;
  /// Both belong to the template from then on.
  UdfTemplateBase(UdfTemplateDataBase* data, UdfRecognizerBase* recognizer);
  UdfTemplateBase(const UdfTemplateBase&) = default;
  UdfTemplateBase& operator=(const UdfTemplateBase&) = default;
  virtual ~UdfTemplateBase();

  virtual const char* GetFeatureType() const = 0;
  virtual const char* GetFeatureName() const { return m_data ? m_data->GetFeatureName() : nullptr; }
  virtual void debug(FILE*) {}
  virtual void restore(FILE*) {}
  virtual void save(FILE*) {}

  UdfTemplateDataBase* GetData() const { return m_data.get(); }
  UdfRecognizerBase* GetRecognizer() const { return m_recognizer.get(); }

 protected:
  std::shared_ptr<UdfTemplateDataBase> m_data;
  std::shared_ptr<UdfRecognizerBase> m_recognizer;
};

/// Finds features that look like picked faces. Works on a body of its own.
class FR_API UdfFacesetTemplate : public UdfTemplateBase {
 public:
  UdfFacesetTemplate() = default;
  explicit UdfFacesetTemplate(const UdfFacesetTemplateData& data);
  UdfFacesetTemplate(const UdfFacesetTemplate&) = delete;
  UdfFacesetTemplate& operator=(const UdfFacesetTemplate&) = delete;
  ~UdfFacesetTemplate() override;

  const char* GetFeatureType() const override { return "UdfFaceset"; }
  UdfFacesetTemplateData* data() const { return static_cast<UdfFacesetTemplateData*>(GetData()); }
  virtual int GetNumFeatureFaces() const { return data() ? data()->GetFeatureFaces().Count() : 0; }
};

/// The recognizer of a grammar template is the host's own.
using UdfGrammarRecognizer = UdfRecognizerBase;

class FR_API UdfGrammarTemplateData : public UdfTemplateDataBase {
 public:
  UdfGrammarTemplateData() = default;
  explicit UdfGrammarTemplateData(const char* name) { SetFeatureName(name); }
  void save(FILE* stream) override;
};

/// A named template whose features a host's recognizer finds.
class FR_API UdfGrammarTemplate : public UdfTemplateBase {
 public:
  UdfGrammarTemplate() = default;
  UdfGrammarTemplate(UdfGrammarTemplateData* data, UdfGrammarRecognizer* recognizer)
      : UdfTemplateBase(data, recognizer) {}

  const char* GetFeatureType() const override { return "UdfGeneric"; }
  UdfGrammarTemplateData* data() const { return static_cast<UdfGrammarTemplateData*>(GetData()); }
  using UdfTemplateBase::debug;
  void debug(const char*) {}
  /// Writes the template as tagged text.
  void save(FILE* stream) override;
};
