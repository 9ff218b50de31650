#include <gtest/gtest.h>

#include "tests/solids.h"

TEST(FaceMarks, FindTheCopiesOfChosenFaces) {
  const MOD_BODY body = Block(10, 10, 10);
  const MOD_FACE top = FaceAt(body, {0, 0, 0});
  afr_define_delfas_attrib_type(body);
  attach_delfas_attrib(top);
  MOD_BODY copy = body.copy();
  remove_delfas_attrib(top);
  EXPECT_EQ(query_delfas_attrib(top), 0);

  MODENT_LIST faces;
  copy.all_faces(faces);
  for (int i = 0; i < faces.num_ents(); ++i) {
    const MOD_FACE face(faces[i]);
    EXPECT_EQ(query_delfas_attrib(face), face.planar_normal().z() > 0.5);
  }
  remove_delfas_attrib(copy);
  for (int i = 0; i < faces.num_ents(); ++i) EXPECT_EQ(query_delfas_attrib(MOD_FACE(faces[i])), 0);
  afr_remove_delfas_attrib_def();
  copy.delete_body();
}
