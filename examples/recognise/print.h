#pragma once

#include <string>

#include "blends/blends.h"
#include "faces.h"
#include "numbering.h"

// The steps of this host, which `main.cpp` puts in their order, and what they share. `blends` has fillets and chamfers,
// `rounds` what has an axis, `blocks` what stands out of the part, and `hollows` what is cut into it.

/// How far a boss or a rib stands out, and which way: two words of its line. None where its ground turns.
std::string HeightOf(const AFREntList<FRFACE>& boss);

/// The sides of a boss or a rib, without its top.
AFREntList<FRFACE> WallsOf(const AFREntList<FRFACE>& boss);

/// Lines that are only drawn on a flat face, as round a coloured spot, part nothing.
void ErasePrint(const FRBODY& body);
/// Many a system makes two faces of a round wall.
void JoinRoundWalls(const FRBODY& body);

/// No tool reaches hollows inside the part, and nobody sees what is in them.
void FillClosedHollows(const FRBODY& body);

/// From a wall over its rim to the other side of it; 0 if there is none.
double ThicknessBehind(const MOD_FACE& face);
/// Walls of one thickness, thin for their size: the shape of the part, not a feature of it.
bool IsBentSheet(const AFREntList<FRFACE>& faces);

FROutcome PrintHoles(const FRBODY& body, const Numbering& number);
AFREntList<FRFACE> FacesOfHoles(const FRBODY& body);
/// Those without a known face.
void PrintOtherHoles(const FRBODY& body, const Numbering& number, const AFREntList<FRFACE>& known);
/// Gives their faces.
AFREntList<FRFACE> PrintBosses(const FRBODY& body, const Numbering& number);
/// Gives all of their faces: some can't be removed.
AFREntList<FRFACE> RemoveHoles(const FRBODY& body);
/// The outline of a turned part stays. Prints those that ribs had parted, so that they haven't been printed before.
AFREntList<FRFACE> RemoveRoundBosses(const FRBODY& body, const Numbering& number, const AFREntList<FRFACE>& printed);

/// The lines of steps that are cut into the end of a round boss.
std::string FlatsIn(const AFREntList<FRFACE>& boss, const Numbering& number);

/// Adds their walls to the known faces.
void PrintHalfSunkBosses(const FRBODY& body, const Numbering& number, AFREntList<FRFACE>& known);

/// Gives their faces.
AFREntList<FRFACE> PrintGrooves(const FRBODY& body, const Numbering& number, const Blends& blends);
/// Cooling ribs that go around a cylinder. They stay: the grooves between them are seen as well.
void PrintRingRibs(const FRBODY& body, const Numbering& number);
/// The groove of a sealing ring has a wall like a hole's, and another like a boss's.
bool IsSideOfFlatRing(const MOD_FACE& face);
/// Slots of one depth that cross, and those in screws and thin walls. They are filled: what stands between them is no
/// rib or boss.
void PrintCrossingSlots(const FRBODY& body, const Numbering& number);
/// Those through a thin wall, which are filled as well.
void PrintGapsInWalls(const FRBODY& body, const Numbering& number);
/// They are filled too.
void PrintCrossingVees(const FRBODY& body, const Numbering& number);
/// Takes off what stands on the part, and prints the pockets and slots in it. Gives the faces of these.
AFREntList<FRFACE> RemoveBlock(const FRBODY& body, const AFREntList<FRFACE>& block, const Numbering& number,
                               const Blends& blends);
/// Those in a wall that stays. Gives their faces.
AFREntList<FRFACE> PrintHollowsInWall(const FRBODY& body, const AFREntList<FRFACE>& wall, const Numbering& number,
                                      const Blends& blends);
/// Pockets and slots in a piece that came off. Gives their faces.
AFREntList<FRFACE> PrintHollowsIn(const FRBODY& piece, const Numbering& number, const Blends& blends);
/// Narrow ribs along the wall of a hole, and the holes that they had parted. They are removed. Gives their faces.
AFREntList<FRFACE> PrintCrushRibs(const FRBODY& body, Numbering& number, const Blends& blends);
/// Walls of a boss that look at their axis or at each other, and what lies between them.
AFREntList<FRFACE> HollowsIn(const AFREntList<FRFACE>& boss);
/// Other bosses on such a wall, which goes with them when it is removed.
void PrintRidgesInBores(const FRBODY& body, Numbering& number, const Blends& blends, AFREntList<FRFACE> known);
/// Ribs between what they stiffen, also webs from a wall to a boss. They are removed. Gives their faces, but for those
/// that stay between rounds: the pockets there have them for walls.
AFREntList<FRFACE> PrintThinWalls(const FRBODY& body, const Numbering& number, const Blends& blends);
/// Those of one height that cross or branch. They are removed. Gives their faces.
AFREntList<FRFACE> PrintCrossingRibs(const FRBODY& body, const Numbering& number, const Blends& blends);
/// Those that are flush with the part at both ends. They stay: the slots between them are seen as well.
void PrintFins(const FRBODY& body, const Numbering& number, const Blends& blends);
/// Bosses with hollow corners all around, on whatever they stand. They are removed, and added to the known faces.
void PrintIslands(const FRBODY& body, Numbering& number, const Blends& blends, AFREntList<FRFACE>& known);
/// Bosses on floors of several heights, and low ones from one side of the part to the other. They are removed, or what
/// is around them would be seen as steps. Adds their faces to the known ones.
void PrintBlocks(const FRBODY& body, const Numbering& number, const Blends& blends, AFREntList<FRFACE>& known);
/// Thin walls, which are removed, so that what lies between them is seen whole. Adds their faces to the known ones:
/// some can't be removed.
FROutcome PrintRibs(const FRBODY& body, Numbering& number, const Blends& blends, AFREntList<FRFACE>& known);
/// Notches through a wall whose top is stepped, which would part the hollows beside it. They are filled.
void PrintNotches(const FRBODY& body, const Numbering& number, const AFREntList<FRFACE>& round);
/// Pockets, slots, steps and bosses. Sees them best on a part without the features above; what is made up of the round
/// faces alone has been printed as a hole or boss.
FROutcome PrintFormFeatures(const FRBODY& body, Numbering& number, const Blends& blends,
                            const AFREntList<FRFACE>& round);
/// Cavities that no form feature covers: open on many sides, cut by others, or with walls that run as they like.
/// Faces around open air are no cavity of their own, but may be walls of one that an opening leads to.
void PrintOpenHollows(const FRBODY& body, const Numbering& number, const Blends& blends, AFREntList<FRFACE> known,
                      const AFREntList<FRFACE>& openAir);
