#pragma once

#include <memory>
#include <string>
#include <vector>

#include "fr/afr/atomic_feature.h"
#include "fr/afr/shape.h"
#include "fr/cfl.h"

enum ParamType : int { PARAM_DOUBLE = 1, PARAM_OPAQUE = 2 };

/// A value with a name. The plain class holds none.
class FR_API BaseParameter {
 public:
  explicit BaseParameter(const char* name) : m_name(name ? name : "") {}
  virtual ~BaseParameter();
  virtual int GetValue(ParamType, void*) { return 0; }
  virtual int SetValue(ParamType, void*) { return 0; }
  virtual ParamType GetType() { return ParamType(0); }
  const std::string& Name() const { return m_name; }

 private:
  std::string m_name;
};

class FR_API ScalarParameter : public BaseParameter {
 public:
  using BaseParameter::BaseParameter;
  int GetValue(ParamType type, void* value) override;
  int SetValue(ParamType type, void* value) override;
  ParamType GetType() override { return PARAM_DOUBLE; }

 private:
  double m_value = 0;
};

/// A type without values so far.
class FR_API OpaqueParameter : public BaseParameter {
 public:
  using BaseParameter::BaseParameter;
  ParamType GetType() override { return PARAM_OPAQUE; }
};

/// Values that a host keeps with a feature by name: a list of BaseParameters, which it owns. Only doubles can be kept.
class FR_API AFSParamMgr : public AFR_Lin_List {
 public:
  AFSParamMgr() = default;
  /// A copy has values of its own.
  AFSParamMgr(const AFSParamMgr& other) : AFR_Lin_List() { *this = other; }
  AFSParamMgr& operator=(const AFSParamMgr& other);
  ~AFSParamMgr() override;

  /// Sets the value of an existing name. 0 for another type, or a null name.
  int AddParameter(const char* name, ParamType type, const void* value);
  int RemoveParameter(const char* name) { return RemoveParam(FindIndex(name)); }
  int GetValue(const char* name, ParamType type, void* value) const;
  int SetValue(const char* name, ParamType type, const void* value);

 protected:
  BaseParameter* CreateParameter(const char* name, ParamType type) const;
  BaseParameter* FindParam(const char* name) const;
  int FindIndex(const char* name) const;
  int RemoveParam(int index);
};

/// A feature as the host gets it: what recognition found, the shapes of its two ends, and where it
/// lies. The plain class stands for a feature whose ends have no common shape.
///
/// It owns the feature and the shapes. A copy reads the same ones, which stay the original's.
class FR_API AFS {
 public:
  AFS() = default;
  AFS(int id, SHAPE* shape1, SHAPE* shape2);
  AFS(ATOMIC_FORM_FEATURE* feature, SHAPE* shape1, SHAPE* shape2);
  AFS(const AFS& other);
  AFS& operator=(const AFS& other);
  virtual ~AFS();

  /// 0, and 1 to 6 for the shape classes in the order below.
  virtual int identity() const { return 0; }
  /// The measures as text, "3#Length#..."; to be released with delete[].
  virtual char* dump_param() const;
  virtual int reparameterise_featsolid() { return 0; }
  virtual int update_param(const char*) { return 0; }

  ATOMIC_FORM_FEATURE* get_feature() const { return m_feature; }
  SHAPE* get_shape1() const { return m_shapes[0]; }
  SHAPE* get_shape2() const { return m_shapes[1]; }
  /// The former feature or shape is the caller's from then on.
  void set_feature(ATOMIC_FORM_FEATURE* feature) { m_feature = feature; }
  void set_shape1(SHAPE* shape) { m_shapes[0] = shape; }
  void set_shape2(SHAPE* shape) { m_shapes[1] = shape; }
  FRPosition get_centroid1() const { return m_centroids[0]; }
  FRPosition get_centroid2() const { return m_centroids[1]; }
  FRUnitVector get_axis() const { return m_axis; }
  double get_depth() const { return m_depth; }
  /// Copies of the fillets and chamfers on the feature's faces.
  const AFRList<CflFeature*>& GetFilletFeatures() const { return m_fillets; }

  int AddParameter(const char* name, ParamType type, const void* value) {
    return m_parameters.AddParameter(name, type, value);
  }
  int RemoveParameter(const char* name) { return m_parameters.RemoveParameter(name); }
  int GetValue(const char* name, ParamType type, void* value) const { return m_parameters.GetValue(name, type, value); }
  int SetValue(const char* name, ParamType type, const void* value) { return m_parameters.SetValue(name, type, value); }

  int is_through() const { return m_feature && m_feature->get_feature_sub_type() == FEA_THROUGH; }
  int is_blind() const { return m_feature && m_feature->get_feature_sub_type() == FEA_BLIND; }
  int is_negative_vol() const { return m_feature && m_feature->get_volume_type() == FEA_DEPRESSION; }
  int is_boss() const {
    return m_feature && m_feature->get_volume_type() != FEA_DEPRESSION && m_feature->get_feature_type() == FEA_HOLE;
  }
  FEA_FACE* bottom_end_feaface() const;
  FEA_FACE* top_end_feaface() const;
  MOD_FACE bottom_end_feasldface() const;
  MOD_FACE top_end_feasldface() const;
  void openside_feasldfaces(MODENT_LIST& faces) const;
  void debug(FILE* file) const {
    if (m_feature) m_feature->debug(file);
  }

  // Ways to measure the depth along the axis; 1 when it is known.
  int SetDepthFromCentroidToCentroid();
  int SetDepthByMaxMinCondition();

  /// Decides anew which faces are ends and which are walls, for a feature that is taken along a
  /// direction. 0 without a feature.
  int orient_to_setup(const FRUnitVector& direction);

 protected:
  /// Takes the shapes and the depth from new ends.
  virtual void re_init(const MOD_FACE& end1, const MOD_FACE& end2);
  int ComputeDepth();
  /// A measure of the first end, 0 when it has none.
  double Measure(int i) const;

 private:
  void init();
  void AddFilletFeatures();
  void Share(const AFS& other);
  void Release();
  void TakeShape(int end, SHAPE* shape);
  int MeasureDepth(const FRPosition& onAxis);

  ATOMIC_FORM_FEATURE* m_feature = nullptr;
  int m_id = -1;
  SHAPE* m_shapes[2] = {nullptr, nullptr};
  FRPosition m_centroids[2];
  FRUnitVector m_axis;
  double m_depth = 0.0;
  AFRList<CflFeature*> m_fillets;
  AFSParamMgr m_parameters;
  bool m_isCopy = false;
};

class FR_API RECTANGULAR_SHP_AFS : public AFS {
 public:
  RECTANGULAR_SHP_AFS() = default;
  RECTANGULAR_SHP_AFS(ATOMIC_FORM_FEATURE* feature, SHAPE* shape1, SHAPE* shape2);
  int identity() const override { return 1; }
  char* dump_param() const override;
  void re_init(const MOD_FACE& end1, const MOD_FACE& end2) override;

  double get_length() const { return m_length; }
  double get_width() const { return m_width; }
  double get_corner() const { return m_corner; }
  int square() const { return m_length == m_width; }

 private:
  void init();
  double m_length = 0.0, m_width = 0.0, m_corner = 0.0;
};

class FR_API CIRCULAR_SHP_AFS : public AFS {
 public:
  CIRCULAR_SHP_AFS() = default;
  CIRCULAR_SHP_AFS(ATOMIC_FORM_FEATURE* feature, SHAPE* shape1, SHAPE* shape2);
  int identity() const override { return 2; }
  char* dump_param() const override;
  void re_init(const MOD_FACE& end1, const MOD_FACE& end2) override;

  // Of the first end and of the second; -1 for one that isn't round.
  double get_radius1() const { return m_radii[0]; }
  double get_radius() const { return m_radii[1]; }
  int pointed_cone() const { return m_radii[0] <= 0.0; }
  int cylinder() const;

 private:
  void init();
  double m_radii[2] = {0.0, 0.0};
};

class FR_API IRREGULAR_SHP_AFS : public AFS {
 public:
  IRREGULAR_SHP_AFS() = default;
  /// Measures the feature's solid across its axis.
  IRREGULAR_SHP_AFS(ATOMIC_FORM_FEATURE* feature, SHAPE* shape1, SHAPE* shape2);
  int identity() const override { return 3; }
  void re_init(const MOD_FACE& end1, const MOD_FACE& end2) override;

  double get_bound_length() const { return m_length; }
  double get_bound_width() const { return m_width; }
  double get_corner() const { return m_corner; }

 private:
  void init();
  double m_length = 0.0, m_width = 0.0, m_corner = 0.0;
};

class FR_API OBROUND_SHP_AFS : public AFS {
 public:
  OBROUND_SHP_AFS() = default;
  OBROUND_SHP_AFS(ATOMIC_FORM_FEATURE* feature, SHAPE* shape1, SHAPE* shape2);
  int identity() const override { return 4; }
  char* dump_param() const override;
  void re_init(const MOD_FACE& end1, const MOD_FACE& end2) override;

  double get_length() const { return m_length; }
  double get_width() const { return m_width; }
  double get_corner() const { return m_corner; }

 private:
  void init();
  double m_length = 0.0, m_width = 0.0, m_corner = 0.0;
};

class FR_API U_SHP_AFS : public AFS {
 public:
  U_SHP_AFS() = default;
  U_SHP_AFS(ATOMIC_FORM_FEATURE* feature, SHAPE* shape1, SHAPE* shape2);
  int identity() const override { return 5; }
  char* dump_param() const override;
  void re_init(const MOD_FACE& end1, const MOD_FACE& end2) override;

  double get_width() const { return m_values[0]; }
  double get_height() const { return m_values[1]; }
  double get_first_angle() const { return m_values[2]; }
  double get_second_angle() const { return m_values[3]; }
  double get_first_radius() const { return m_values[4]; }
  double get_second_radius() const { return m_values[5]; }
  double get_third_radius() const { return m_values[6]; }
  double get_fourth_radius() const { return m_values[7]; }

 private:
  void init();
  double m_values[8] = {};
};

class FR_API TEE_SHP_AFS : public AFS {
 public:
  TEE_SHP_AFS() = default;
  TEE_SHP_AFS(ATOMIC_FORM_FEATURE* feature, SHAPE* shape1, SHAPE* shape2);
  int identity() const override { return 6; }
  char* dump_param() const override;
  void re_init(const MOD_FACE& end1, const MOD_FACE& end2) override;

  double get_width() const { return m_values[0]; }
  double get_cross_bar_width() const { return m_values[1]; }
  double get_depth() const { return m_values[2]; }
  double get_cross_bar_depth() const { return m_values[3]; }
  double get_offset() const { return m_values[4]; }
  double get_first_radius() const { return m_values[5]; }
  double get_second_radius() const { return m_values[6]; }
  double get_third_radius() const { return m_values[7]; }
  double get_fourth_radius() const { return m_values[8]; }
  double get_fifth_radius() const { return m_values[9]; }
  double get_sixth_radius() const { return m_values[10]; }
  double get_seventh_radius() const { return m_values[11]; }
  double get_eighth_radius() const { return m_values[12]; }

 private:
  void init();
  double m_values[13] = {};
};
