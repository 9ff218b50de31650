#include "modeler/healing/changes/replace_faces.h"

#include "modeler/construction/stitch.h"
#include "modeler/edits/copy_contents.h"
#include "modeler/edits/edit.h"
#include "modeler/healing/requests/face_groups.h"
#include "modeler/records/guarded.h"

bool ReplaceFaces(const MOD_BODY& handle, const MODENT_LIST& faces, const MOD_BODY& sheets, MODENT_LIST& put) {
  MDLBody *const body = Live(handle), *const source = Live(sheets);
  if (!body || !source) return false;
  return Guarded([&] {
    EditScope scope(body);
    RemoveFaces(LiveFaces(body, faces));
    const int stay = body->faces.count;
    CopyShape(source, body);
    if (!JoinOpenEdges(body)) return false;
    int i = 0;
    for (MDLFace* face : InOrder(body->faces))
      if (i++ >= stay) put.push(MOD_FACE(face));
    return scope.Keep() != 0;
  });
}
