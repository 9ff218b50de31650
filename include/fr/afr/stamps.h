#pragma once

#include "fr/modeler.h"

// Stamps with which a host notes on its entities which recogniser found them.

enum StampType : int { STAMP_AFR = 0, STAMP_CFL = 1, STAMP_NONE = 2 };

class FR_API AFR_STAMP {
 public:
  explicit AFR_STAMP(StampType module = STAMP_NONE, int featureId = 0) : m_module(module), m_featureId(featureId) {}
  virtual ~AFR_STAMP();

  StampType GetRecognisedModule() const { return m_module; }
  int GetPrimaryFeatureID() const { return m_featureId; }
  /// The stamp that the entity got before this one.
  AFR_STAMP* GetPrevStamp() const { return m_previous; }
  void SetPrevStamp(AFR_STAMP* stamp) { m_previous = stamp; }
  /// For the host.
  void SetLink(AFR_STAMP* stamp) { m_link = stamp; }

 private:
  StampType m_module;
  int m_featureId;
  AFR_STAMP* m_previous = nullptr;
  AFR_STAMP* m_link = nullptr;
};

/// The stamps of an entity, newest first. The session owns them: copies and attributes that go leave them alone.
class FR_API AFR_STAMP_ATTRIB : public MOD_ATTRIB {
 public:
  /// Attaches to the entity, which has to lie on a body. Behind the newest one of the session, without joining it.
  explicit AFR_STAMP_ATTRIB(const MOD_ENT& entity);
  AFR_STAMP_ATTRIB(const AFR_STAMP_ATTRIB&) = default;
  AFR_STAMP_ATTRIB& operator=(const AFR_STAMP_ATTRIB&) = default;
  ~AFR_STAMP_ATTRIB() override;

  AFR_STAMP* GetFirstStamp() const { return m_first; }
  void SetFirstStamp(AFR_STAMP* stamp) { m_first = stamp; }
  void AddStampToList(AFR_STAMP* stamp);
  /// The one that the session got before this one.
  AFR_STAMP_ATTRIB* GetPrevAttrib() const { return m_previous; }
  void SetPrevAttrib(AFR_STAMP_ATTRIB* attrib) { m_previous = attrib; }

 private:
  AFR_STAMP* m_first = nullptr;
  AFR_STAMP_ATTRIB* m_previous;
};

FR_API void afr_define_stamp_attrib_type(const MOD_ENT& anchor);
FR_API void afr_remove_stamp_attrib_def();
FR_API AFR_STAMP_ATTRIB* FindStampAttribOfEntity(const MOD_ENT& entity);
/// The library owns the stamp until CleanupStampAttribs.
FR_API void AttachStampToEntity(MOD_ENT* entity, AFR_STAMP* stamp);
// These take the stamps off without deleting them.
FR_API void CleanupStampAttribOfEntity(MOD_ENT& entity);
FR_API void CleanUpStampAttributesOnAllFaces(MOD_BODY& body);
FR_API void CleanUpStampAttributesOnAllLoops(MOD_BODY& body);
/// Deletes every stamp that was attached.
FR_API void DestructAllStampsInSession();
FR_API void CleanupStampAttribs();
