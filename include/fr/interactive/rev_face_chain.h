#pragma once

#include "fr/interactive/records.h"

/// The faces that belong to one revolution: grown from a picked face over all faces with its axis that
/// meet end to end, across flat shoulders too. Operations answer 1 on success.
class FR_API AFRRevFaceChain {
  using Faces = AFREntList<FRFACE>;

 public:
  /// 1 for a cut, 0 for a boss. Only BuildChain2 makes a difference.
  explicit AFRRevFaceChain(int isCut = 0) : m_isCut(isCut != 0) {}
  virtual ~AFRRevFaceChain() = default;

  /// Everything that can be reached. Calling it again adds to the chain.
  unsigned char BuildChain(const MOD_FACE& seed);
  /// Only what forms one volume of the wanted kind with the seed; empty when nothing does.
  int BuildChain2(const MOD_FACE& seed);
  /// Takes the outermost faces off a boss as long as they look at the axis.
  void RemoveRadiallyFarthestFacesFromBossChain(Faces& faces, VOLUME_TYPE type) const;

  FRUnitVector GetAxis() const { return m_axis; }
  FRPosition GetRefPos() const { return m_onAxis; }
  Faces GetRevFaceList() const { return m_revolved; }
  /// Flat, between two revolved faces.
  Faces GetIntmPlanarFaceList() const { return m_shoulders; }
  /// Flat, closing the volume at an end.
  Faces GetCappingFaceList() const { return m_caps; }
  /// Flat, bounding less than a full turn.
  Faces GetRevEndFaceList() const { return m_turnEnds; }

 private:
  bool CheckRevFaceAndAxis(const MOD_FACE& face);
  bool AddNextFace(const MOD_FACE& face);
  MOD_FACE GetNextRevFace(const MOD_COEDGE& coedge);
  MOD_FACE GetFaceBeyondPlane(const MOD_FACE& plane, const MOD_COEDGE& reached);
  bool GetChainedFaces(const MOD_FACE& seed);
  bool IsTerminatingFace(const MOD_FACE& plane, const MOD_FACE& reachedFrom) const;
  bool IsCappingFace(const MOD_FACE& face) const;
  void FindCappingFaces();
  void FindRevEndFaces();
  bool ValidateChain(const MOD_FACE& seed, const Faces& faces, VOLUME_TYPE type) const;

  Faces m_revolved, m_shoulders, m_terminating, m_caps, m_turnEnds;
  FRUnitVector m_axis;
  FRPosition m_onAxis;
  bool m_isCut;
};

/// Replaces the four lists by those of the chain that grows from the first picked face that has one.
FR_API unsigned char afrInterGetRevolvedChainFaces(const AFREntList<FRFACE>& picked, AFREntList<FRFACE>& revolved,
                                                   AFREntList<FRFACE>& shoulders, AFREntList<FRFACE>& caps,
                                                   AFREntList<FRFACE>& turnEnds, double (*axis)[3],
                                                   double (*onAxis)[3]);
