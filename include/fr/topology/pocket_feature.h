/*
 * Keeps six separate face lists that sort a feature's faces into shell, end and the fillets of
 * each, with shell and end split further into created and shared. Nothing here compares the lists,
 * so whether a face may stand in two of them is up to the caller.
 */
#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"

/// A pocket-like feature by its faces. "Created" faces are the feature's own, "shared" ones
/// belong to the rest of the body as well.
class FR_API FRUtilPocketFeature : public FRFeature {
  using Faces = AFREntList<FRFACE>;

 public:
  FRUtilPocketFeature() = default;
  // All six parameters have one type, so swapped arguments still compile: created comes before
  // shared, shell before end.
  FRUtilPocketFeature(const Faces& createdShell, const Faces& sharedShell, const Faces& createdEnd,
                      const Faces& sharedEnd, const Faces& shellFillet, const Faces& endFillet)
      : m_createdShell(createdShell),
        m_sharedShell(sharedShell),
        m_createdEnd(createdEnd),
        m_sharedEnd(sharedEnd),
        m_shellFillet(shellFillet),
        m_endFillet(endFillet) {}
  FRUtilPocketFeature(const FRUtilPocketFeature&) = default;
  FRUtilPocketFeature& operator=(const FRUtilPocketFeature&) = default;
  virtual ~FRUtilPocketFeature();

  // The getters refer to the member itself, so a result shows later Set calls and must not outlive
  // the feature.
  const Faces& GetCreatedShellFaces() const { return m_createdShell; }
  const Faces& GetSharedShellFaces() const { return m_sharedShell; }
  const Faces& GetCreatedEndFaces() const { return m_createdEnd; }
  const Faces& GetSharedEndFaces() const { return m_sharedEnd; }
  const Faces& GetShellFilletFaces() const { return m_shellFillet; }
  const Faces& GetEndFilletFaces() const { return m_endFillet; }

  // Each setter replaces its whole list and leaves the other five alone.
  void SetCreatedShellFaces(const Faces& faces) { m_createdShell = faces; }
  void SetSharedShellFaces(const Faces& faces) { m_sharedShell = faces; }
  void SetCreatedEndFaces(const Faces& faces) { m_createdEnd = faces; }
  void SetSharedEndFaces(const Faces& faces) { m_sharedEnd = faces; }
  void SetShellFilletFaces(const Faces& faces) { m_shellFillet = faces; }
  void SetEndFilletFaces(const Faces& faces) { m_endFillet = faces; }

 private:
  Faces m_createdShell;
  Faces m_sharedShell;
  Faces m_createdEnd;
  Faces m_sharedEnd;
  Faces m_shellFillet;
  Faces m_endFillet;
};
