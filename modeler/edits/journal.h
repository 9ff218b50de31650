#pragma once

#include "modeler/edits/trial_edit.h"
#include "modeler/records/facts.h"
#include "modeler/records/records.h"

struct FaceBefore {
  Ref<MDLFace> face;
  std::shared_ptr<const FaceMoments> moments;  // null for a new face
};

/// The undo of one body: the first write to a record after a mark saves its state, and a
/// rollback writes the saved states back into the same records. So the cost follows what
/// changes, not the size of the body, and old handles hold again.
class Journal {
  struct Saved;

 public:
  using Changes = std::vector<std::unique_ptr<Saved>>;

  /// Starts recording; returns the mark's serial. Marks nest.
  int SetMark();
  /// Back to the mark, which stays usable; marks set after it end. False when it has ended.
  bool Rollback(int serial);
  /// The same for the last mark, which has to be this one. What is taken back can be done again.
  Changes TakeBack(int serial);
  /// False, with nothing done, when the body has changed since.
  bool Redo(int serial, Changes& undone);
  /// Ends the mark and keeps the present state. False when it has ended already.
  bool DeleteMark(int serial);
  bool IsRecording() const { return !m_marks.empty(); }
  bool Has(int serial) const;
  /// Since the last mark. Other neighbours are no change.
  bool HasChanged(const MDLEntity* record);
  /// Calls `visit(record)` for every record changed since the last mark.
  template <class Visit>
  void ForEachChanged(const Visit& visit) const {
    if (!IsRecording()) return;
    for (const auto& saved : m_marks.back().saved) visit(saved->record.get());
  }

  /// Of the body's faces, those that are not what they were at the last mark.
  ChangedFaces FacesChangedSinceMark() const;
  /// Of a face, those that run along something changed since the last mark; all when nothing has.
  std::vector<MDLLoop*> LoopsChangedSinceMark(const MDLFace* face);

  /// The faces that may have changed since the last mark, with what they were then.
  std::vector<FaceBefore> FacesBeforeMark();

  /// Called before any change of the record's state or life.
  template <class Record>
  void Save(Record* record);
  /// Called before what is known of a face is dropped. An undo gives it back: a removal is often tried in vain several
  /// times, and the faces around would be measured anew after each.
  void SetFactsAside(MDLFace* face);

 private:
  struct Saved : Pooled {
    Saved(MDLEntity* r) : record(r), live(r->live), savedAt(r->savedAt) {}
    virtual ~Saved() = default;
    virtual void WriteBack() = 0;
    virtual void DropFacts() = 0;
    virtual bool IsOnlyRelinked() const = 0;
    Ref<MDLEntity> record;
    bool live;
    int savedAt;  // of the mark before, to which the record goes back

    /// The record takes the saved state, which becomes the one that it had.
    void Exchange();
  };
  template <class Record, class State>
  struct SavedState;
  struct FactsAside {
    Ref<MDLFace> face;
    std::unique_ptr<FaceFacts> facts;
  };
  using FactsBefore = std::unordered_map<const MDLFace*, FactsAside>;
  struct Mark {
    int serial;
    Changes saved;
    FactsBefore facts;  // of each face that has changed since, even if nothing was known
  };

  static void GiveBack(FactsBefore facts);

  /// What has changed since a mark, up to a version of the body.
  struct Changed {
    int serial = 0;
    long version = 0;
    std::unordered_set<const MDLEntity*> records;
    std::unordered_map<const MDLFace*, std::vector<MDLLoop*>> loops;
  };
  const Changed& ChangedSinceMark(const MDLBody* body);

  std::vector<Mark> m_marks;
  Changed m_changed;
  int m_lastSerial = 0;
};
