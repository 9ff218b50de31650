/*
 * Stores the body before handing the faces to the virtual Recognize; the returned 1 does not tell
 * whether pockets were found.
 */
#include "pockets/recognizers/recognizer.h"

#include "foundation/entity_lists.h"

McPocketRecognizer::~McPocketRecognizer() = default;

int McPocketRecognizer::RecognizeBody(const FRBODY& body, Features& features) {
  return RecognizeOnFaces(body, FacesOf(body), features);
}

int McPocketRecognizer::RecognizeOnFaces(const FRBODY& body, const Faces& faces, Features& features) {
  m_body = body;
  Recognize(faces, features);
  return 1;
}
