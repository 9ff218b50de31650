#pragma once

#include "modeler/edits/trial_edit.h"
#include "modeler/records/facts.h"
#include "modeler/records/records.h"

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
  /// Since the first mark.
  bool HasChanged(const MDLEntity* record) const { return IsRecording() && record->savedAt >= m_marks.front().serial; }
  /// Calls `visit(record)` for every record changed since the first mark.
  template <class Visit>
  void ForEachChanged(const Visit& visit) const {
    for (const Mark& mark : m_marks)
      for (const auto& saved : mark.saved) visit(saved->record.get());
  }

  /// Of the body's faces, those that are not what they were at the last mark.
  ChangedFaces FacesChangedSinceMark() const;

  /// Called before any change of the record's state or life.
  template <class Record>
  void Save(Record* record);
  /// Called before what is known of a face is dropped. An undo gives it back: a removal is often tried in vain several
  /// times, and the faces around would be measured anew after each.
  void SetFactsAside(MDLFace* face);

 private:
  struct Saved {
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

  std::vector<Mark> m_marks;
  int m_lastSerial = 0;
};
