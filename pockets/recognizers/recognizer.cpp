#include "pockets/recognizers/recognizer.h"

McPocketRecognizer::~McPocketRecognizer() = default;

int McPocketRecognizer::RecognizeBody(const FRBODY& body, Features& features) {
  MODENT_LIST all;
  MOD_BODY(body).all_faces(all);
  Faces faces;
  for (const MOD_ENT& face : all) faces.Append(MOD_FACE(face));
  return RecognizeOnFaces(body, faces, features);
}

int McPocketRecognizer::RecognizeOnFaces(const FRBODY& body, const Faces& faces, Features& features) {
  m_body = body;
  Recognize(faces, features);
  return 1;
}
