// Removes faces of a part as one feature, closes the gap and tells what is left. Faces are
// counted from 1.

#include <BRepGProp.hxx>
#include <GProp_GProps.hxx>
#include <IFSelect_ReturnStatus.hxx>
#include <Message.hxx>
#include <Message_Messenger.hxx>
#include <STEPControl_Reader.hxx>
#include <iostream>
#include <sstream>

#include "damaged_file.h"
#include "fr/occt.h"
#include "fr/suppression.h"

namespace {

int Fail(const std::string& sentence) {
  std::cerr << sentence << '\n';
  return 1;
}

/// By the host's own measure, as that of the part before. `MOD_BODY::volume` is quicker, but where the edges of a part
/// leave gaps the two fill them differently.
double VolumeOf(const MOD_BODY& body) {
  GProp_GProps properties;
  BRepGProp::VolumeProperties(ShapeFromBody(body), properties, 1e-8);
  return properties.Mass();
}

/// The faces are told by their numbers, such as "12,13,14".
int Remove(MOD_BODY body, const char* list) {
  MODENT_LIST all;
  body.all_faces(all);
  AFREntList<FRFACE> faces;
  std::istringstream numbers(list);
  for (std::string number; std::getline(numbers, number, ',');) {
    const int i = std::atoi(number.c_str());
    if (i < 1 || i > all.num_ents()) return Fail("The part has no face " + number + ".");
    faces.Append(all[i - 1]);
  }

  FRVolumeFeature feature(faces, {}, FRVolumeType::neither);
  FRDeleteFacesControls controls;
  controls.LoopIndependentHealingFlag = 1;
  if (!FRSuppressor().DeleteFaces(body, &feature, controls))
    return Fail("The faces around these can't be extended to close the gap.");
  MODENT_LIST edges;
  std::cout.precision(12);
  std::cout << "part faces=" << body.num_faces() << " edges=" << body.all_edges(edges) << " volume=" << VolumeOf(body)
            << '\n';
  return 0;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 3) return Fail("usage: remove FILE.step 12,13,14");
  Message::DefaultMessenger()->ChangePrinters().Clear();
  STEPControl_Reader reader;
  if (reader.ReadFile(argv[1]) != IFSelect_RetDone || IsDamaged(reader) || reader.TransferRoots() == 0)
    return Fail(std::string(argv[1]) + " can't be read as a part.");
  MOD_BODY body = BodyFromShape(reader.OneShape());
  const int failed = Remove(body, argv[2]);
  body.delete_body();
  return failed;
}
