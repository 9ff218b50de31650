#include "modeler/healing/trusted_removal.h"

#include "modeler/edits/edit.h"
#include "modeler/healing/closing_check.h"
#include "modeler/records/guarded.h"

bool RemoveBy(const RemovalWay& way, const std::vector<MDLFace*>& faces, const JudgeClosing& judge) {
  EditScope scope(faces.front()->body);
  const bool isClosed = Guarded([&] {
    const ClosingCheck check(faces, FaceSet(faces.begin(), faces.end()));
    std::vector<MDLFace*> touched;
    return way(touched) && check.Allows(touched) && check.IsClear(touched) && (!judge || judge());
  });
  return isClosed && scope.Keep();
}
