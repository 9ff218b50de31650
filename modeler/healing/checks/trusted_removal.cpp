#include "modeler/healing/checks/trusted_removal.h"

#include "modeler/edits/edit.h"
#include "modeler/records/guarded.h"

bool RemoveBy(const RemovalWay& way, const ClosingCheck& check, const JudgeClosing& judge) {
  EditScope scope(check.Body());
  const bool isClosed = Guarded([&] {
    FaceGroup touched;
    return way(touched) && check.Allows(touched) && check.IsClear(touched) && (!judge || judge());
  });
  return isClosed && scope.Keep();
}
