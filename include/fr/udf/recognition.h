#pragma once

#include <memory>

#include "fr/udf/feature.h"
#include "fr/udf/part_graph.h"

using udf_body = MOD_BODY;

/// A body on which templates are looked for: its faces are the nodes of a graph.
class FR_API UdfPart {
 public:
  UdfPart();
  explicit UdfPart(const FRBODY& body);
  UdfPart(const UdfPart&) = delete;
  UdfPart& operator=(const UdfPart&) = delete;
  ~UdfPart();

  /// After the body has changed. Forgets which faces belong to features.
  void UpdatePartGraph();
  /// The number of nodes.
  int size() const;
  udf_body body() const { return m_body; }
  UdfPartGraph* graph() const { return m_graph.get(); }

  // These append.
  void GetPartFaces(const FRStlList<GTL::node>& nodes, AFREntList<FRFACE>& faces) const;
  void GetPartEdges(const FRStlList<GTL::edge>& edges, AFREntList<FREDGE>& out) const;

 private:
  udf_body m_body;
  std::unique_ptr<UdfPartGraph> m_graph;
};

/// A feature, and the part's nodes that stand for its feature faces and its base faces.
struct UdfRecognitionResult {
  UdfFeatureBase* feature = nullptr;
  FRStlList<GTL::node> featureNodes;
  FRStlList<GTL::node> baseNodes;
};

/// Finds the features of one template. A host may write its own for a grammar template.
class FR_API UdfRecognizerBase {
 public:
  explicit UdfRecognizerBase(UdfTemplateBase* owner = nullptr) : m_template(owner) {}
  virtual ~UdfRecognizerBase();

  /// Non-zero when there is a feature to be found from this node.
  virtual int RecognizeOne(UdfPart* part, const GTL::node& start, UdfRecognitionResult* result) = 0;
  /// Tries every node of the part and appends the features. Ends early when the host says so.
  virtual FROutcome Recognize(UdfPart* part, AFRList<UdfFeatureBase*>& features);
  virtual void debug(FILE*) {}
  virtual void save(FILE*) {}
  virtual void restore(FILE*) {}

 protected:
  UdfTemplateBase* m_template;
};
