#pragma once

#include <memory>

#include "fr/afr/atomic_feature.h"
#include "fr/interactive/records.h"

// The volume of a revolution, as it is built from the part's faces. None of these objects deletes a
// body: bodies go to whoever takes them.

enum AFRFeatType : int { AFR_FEAT_REVOLVED = 1 };
enum AFRParamType : int { AFR_PARAM_REVOLVED = 1 };
enum AFRSolidType : int { AFR_SOLID_REVOLVED = 1 };
enum SOLID_CREATION_INFO : int { SOLID_NOT_CREATED = 0, SOLID_BY_REVOLUTION = 4 };

class FR_API EAFRFeature {
 public:
  virtual ~EAFRFeature() = default;
  virtual AFRFeatType WhoAmI() const = 0;
};

/// Deletes the feature and empties the pointer.
template <class Feature>
void AFRRelease(Feature*& feature) {
  delete feature;
  feature = nullptr;
}

class FR_API EAFRParam {
 public:
  virtual ~EAFRParam() = default;
  virtual AFRParamType WhoAmI() const = 0;
};

class FR_API EAFRRevParam : public EAFRParam {
 public:
  AFRParamType WhoAmI() const override { return AFR_PARAM_REVOLVED; }

  // These answer 1. Nothing sets the centres yet.
  unsigned char getAxis(double& x, double& y, double& z) const { return Tell(m_axis, x, y, z); }
  unsigned char getAxisRefPos(double& x, double& y, double& z) const { return Tell(m_onAxis - FRPosition(), x, y, z); }
  unsigned char getCentre1(double& x, double& y, double& z) const { return Tell({}, x, y, z); }
  unsigned char getCentre2(double& x, double& y, double& z) const { return Tell({}, x, y, z); }
  unsigned char getRevAngle(double& angle) const {
    angle = m_angle;
    return 1;
  }
  void setAxis(const double& x, const double& y, const double& z) { m_axis = FRVector(x, y, z); }
  void setAxisRefPos(const double& x, const double& y, const double& z) { m_onAxis = FRPosition(x, y, z); }
  void setRevAngle(const double& angle) { m_angle = angle; }

 private:
  static unsigned char Tell(const FRVector& v, double& x, double& y, double& z) {
    x = v.x(), y = v.y(), z = v.z();
    return 1;
  }

  FRVector m_axis;
  FRPosition m_onAxis;
  double m_angle = 0.0;
};

class FR_API EAFRSolid {
 public:
  virtual ~EAFRSolid() = default;
  virtual AFRSolidType WhoAmI() const = 0;
  virtual SOLID_CREATION_INFO getSolidCreationType() const = 0;

  FRBODY getSolid() const { return m_solid; }
  /// Leaves the creation type as it is: that tells what this object made itself.
  void SetSolid(const MOD_BODY& solid) { m_solid = solid; }
  /// Adds volume, area, mass and centre of the solid to a text file, which is there afterwards in any case.
  void OutputAutoTestInfo(const char* path) const;

 protected:
  SOLID_CREATION_INFO m_creationType = SOLID_NOT_CREATED;

 private:
  MOD_BODY m_solid;
};

class FR_API EAFRRevSolid : public EAFRSolid {
 public:
  EAFRRevSolid() = default;
  /// Revolves the sheet's outline. The solid stays null when that fails.
  EAFRRevSolid(const MOD_BODY& sheet, const EAFRRevParam* param);

  AFRSolidType WhoAmI() const override { return AFR_SOLID_REVOLVED; }
  SOLID_CREATION_INFO getSolidCreationType() const override { return m_creationType; }
  MOD_LOOP GetRevLoop() const { return m_loop; }

 private:
  MOD_LOOP m_loop;
};

/// A feature that meets another one, and the rest of the chain of such features. Copies share both.
class FR_API EAFRInterFeat {
 public:
  EAFRInterFeat() = default;
  EAFRInterFeat(EAFRFeature* feature, INTER_TYPE type, EAFRInterFeat* next)
      : m_feature(feature), m_type(type), m_next(next) {}

  EAFRFeature* feature() const { return m_feature.get(); }
  EAFRInterFeat* next() const { return m_next.get(); }
  INTER_TYPE type() const { return m_type; }

 private:
  std::shared_ptr<EAFRFeature> m_feature;
  INTER_TYPE m_type = INTER_NONE;
  // Last, as a link can be assigned from the one behind it, which goes with the old chain.
  std::shared_ptr<EAFRInterFeat> m_next;
};

/// Copies share the solid and the features that this one meets.
class FR_API EAFRVolFeature : public EAFRFeature {
 public:
  EAFRSolid* getSolid() const { return m_solid.get(); }
  EAFRInterFeat* inter_feature() const { return m_interFeatures.get(); }
  AFREntList<FRFACE> getCreatedFaceList() const { return m_createdFaces; }
  /// Writes nothing: the report is the solid's.
  void OutputAutoTestInfo(const char*) const {}

 protected:
  /// Adds the faces, each a pointer to an FRFACE, to those that are there.
  void setCreatedFaceList(AFR_Lin_List faces);

  std::shared_ptr<EAFRSolid> m_solid;
  std::shared_ptr<EAFRInterFeat> m_interFeatures;
  AFREntList<FRFACE> m_createdFaces;
};

class FR_API AFRRevFeature : public EAFRVolFeature {
  using Faces = AFREntList<FRFACE>;

 public:
  AFRFeatType WhoAmI() const override { return AFR_FEAT_REVOLVED; }
  MOD_BODY GetRevSheetBody() const { return m_sheet; }
  EAFRRevParam getParam() const { return m_param; }

  /// Finds the outline of the faces and revolves it; 1 when there is a solid. Faces without a part in the
  /// outline leave the list, but never those in `keep`. `caps` help to close the outline. A groove is
  /// closed on its outer side, anything else towards the axis. Without an axis the faces tell it.
  unsigned char init2(Faces& faces, const double (*axis)[3], const double (*onAxis)[3], const Faces* keep,
                      const Faces* caps, int isGroove);

 private:
  // The two ways to the outline, a sheet in the half plane in which the turn starts. Both tell how far that goes.

  /// Cuts the faces. Only those with a part in the outline stay in the list.
  MOD_BODY CreateRevSheetBody(Faces& faces, double& angle, FRUnitVector& axis, FRPosition& onAxis, const Faces* keep,
                              int isGroove);
  /// Cuts their surfaces, each between its neighbours: for faces so full of openings that every half plane meets one,
  /// or with a ragged mouth.
  int CreateFeatureSolidUsingSurfIntersection(const Faces& faces, const Faces* caps, double& angle, FRUnitVector& axis,
                                              FRPosition& onAxis, MOD_BODY& sheet);

  /// One FRFaceWithLimits for each surface. 0, with an empty list, when it isn't clear where one of them ends.
  int CreateFaceInfoList(AFR_Lin_List& infos, const Faces& faces, const FRPosition& onAxis, const FRUnitVector& out,
                         const FRUnitVector& axis) const;
  // Each for one kind of surface, 0 for others. An end counts where its edge is null.
  int CreatePlanarFaceInfo(const MOD_FACE& face, MOD_EDGE& edge1, MOD_EDGE& edge2, FRPosition& end1, FRPosition& end2,
                           const Faces& feature, const FRPosition& onAxis) const;
  int CreateConicalFaceInfo(const MOD_FACE& face, MOD_EDGE& edge1, MOD_EDGE& edge2, FRPosition& end1, FRPosition& end2,
                            const Faces& feature, const FRPosition& onAxis, const FRUnitVector& out) const;
  int CreateToroidalFaceInfo(const MOD_FACE& face, MOD_EDGE& edge1, MOD_EDGE& edge2, FRPosition& end1, FRPosition& end2,
                             const Faces& feature, const FRPosition& onAxis, const FRUnitVector& out) const;
  int CreateSphericalFaceInfo(const MOD_FACE& face, MOD_EDGE& edge1, MOD_EDGE& edge2, FRPosition& end1,
                              FRPosition& end2, const Faces& feature, const FRPosition& onAxis, const FRUnitVector& out,
                              const FRUnitVector& axis) const;
  int CreateRevolveFaceInfo(const MOD_FACE& face, MOD_EDGE& edge1, MOD_EDGE& edge2, FRPosition& end1, FRPosition& end2,
                            const Faces& feature, const FRPosition& onAxis, const FRUnitVector& out) const;

  EAFRRevParam m_param;
  MOD_BODY m_sheet;
};
