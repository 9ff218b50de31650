#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"

/// A pocket-like feature by its faces. "Created" faces are the feature's own, "shared" ones
/// belong to the rest of the body as well.
class FR_API FRUtilPocketFeature : public FRFeature {
  using Faces = AFREntList<FRFACE>;

 public:
  FRUtilPocketFeature() = default;
  FRUtilPocketFeature(const Faces& createdShell, const Faces& sharedShell, const Faces& createdEnd,
                      const Faces& sharedEnd, const Faces& shellFillet, const Faces& endFillet)
      : created_shell_(createdShell),
        shared_shell_(sharedShell),
        created_end_(createdEnd),
        shared_end_(sharedEnd),
        shell_fillet_(shellFillet),
        end_fillet_(endFillet) {}
  FRUtilPocketFeature(const FRUtilPocketFeature&) = default;
  FRUtilPocketFeature& operator=(const FRUtilPocketFeature&) = default;
  virtual ~FRUtilPocketFeature();

  const Faces& GetCreatedShellFaces() const { return created_shell_; }
  const Faces& GetSharedShellFaces() const { return shared_shell_; }
  const Faces& GetCreatedEndFaces() const { return created_end_; }
  const Faces& GetSharedEndFaces() const { return shared_end_; }
  const Faces& GetShellFilletFaces() const { return shell_fillet_; }
  const Faces& GetEndFilletFaces() const { return end_fillet_; }

  void SetCreatedShellFaces(const Faces& faces) { created_shell_ = faces; }
  void SetSharedShellFaces(const Faces& faces) { shared_shell_ = faces; }
  void SetCreatedEndFaces(const Faces& faces) { created_end_ = faces; }
  void SetSharedEndFaces(const Faces& faces) { shared_end_ = faces; }
  void SetShellFilletFaces(const Faces& faces) { shell_fillet_ = faces; }
  void SetEndFilletFaces(const Faces& faces) { end_fillet_ = faces; }

 private:
  Faces created_shell_;
  Faces shared_shell_;
  Faces created_end_;
  Faces shared_end_;
  Faces shell_fillet_;
  Faces end_fillet_;
};
