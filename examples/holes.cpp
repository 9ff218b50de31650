// The smallest host: reads a part and prints its holes. Every module works like this: open its
// session, recognise, look at what came back, hand it back, close the session.

#include <STEPControl_Reader.hxx>
#include <iostream>

#include "fr/holes.h"
#include "fr/occt.h"

int main(int argc, char** argv) {
  STEPControl_Reader reader;
  if (argc != 2 || reader.ReadFile(argv[1]) != IFSelect_RetDone || !reader.TransferRoots()) {
    std::cerr << "usage: holes FILE.step\n";
    return 1;
  }
  MOD_BODY part = BodyFromShape(reader.OneShape());

  FRHoleInitializeSession();
  AFRList<FRHoleFeature*> walls;  // such as a bore, its countersink and its drill point
  AFRList<FRHoleChain*> holes;
  FRHoleRecognizeFeatures(part, walls, FRHoleRecognizerControls());
  FRHoleChainFeatures(walls, holes, FRHoleChainerControls());
  for (const FRHoleChain* hole : holes) {
    std::cout << (hole->GetChainType() == FRChainType::Through ? "through hole:" : "blind hole:");
    for (const FRHoleFeature* wall : hole->GetFeatures())
      std::cout << ' ' << 2 * wall->GetParam()->GetRadiusAtExtent1();
    std::cout << '\n';
  }
  FRHoleDeleteChains(holes);
  FRHoleDeleteFeatures(walls);
  FRHoleTerminateSession();
  part.delete_body();
}
