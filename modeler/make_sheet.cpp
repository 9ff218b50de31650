#include "modeler/copy_contents.h"
#include "modeler/edit.h"
#include "modeler/guarded.h"

MOD_BODY MOD_FACE::make_sheet(const FRBox*) const {
  const MDLFace* face = Live(*this);
  if (!face) return {};
  MOD_BODY sheet(NewBody());
  const bool copied = Guarded([&] {
    CopyFace(face, sheet.data());
    return true;
  });
  if (copied) return sheet;
  sheet.delete_body();
  return {};
}
