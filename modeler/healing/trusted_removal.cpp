#include "modeler/healing/trusted_removal.h"

#include "modeler/edits/edit.h"
#include "modeler/records/guarded.h"

bool RemoveBy(const RemovalWay& way, const std::vector<MDLFace*>& faces, const JudgeClosing& judge, BorderTells tells) {
  EditScope scope(faces.front()->body);
  const bool isClosed = Guarded([&] {
    const ClosingCheck check(faces, tells);
    std::vector<MDLFace*> touched;
    return way(touched) && check.Allows(touched) && check.IsClear(touched) && (!judge || judge());
  });
  return isClosed && scope.Keep();
}
