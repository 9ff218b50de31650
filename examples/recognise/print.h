#pragma once

#include <string>

#include "part.h"

// The steps of this host, which `main.cpp` puts in their order, and what they share: a folder for each sort.
//
// A step prints the features of its kind and takes them off, so that later ones see what these hid. Those that stay,
// as it is said below, or that can't be removed, are known to the later steps by their faces.

/// Lines that are only drawn on a flat face, as round a coloured spot, part nothing.
void ErasePrint(const FRBODY& body);
/// Many a system makes two faces of a round wall.
void JoinRoundWalls(const FRBODY& body);
/// No tool reaches hollows inside the part, and nobody sees what is in them.
void FillClosedHollows(const FRBODY& body);

/// How far a boss or a rib stands out, and which way: two words of its line. None where its ground turns.
std::string HeightOf(const Faces& boss);
/// The sides of a boss or a rib, without its top.
Faces WallsOf(const Faces& boss);
/// Walls of a boss that look at their axis or at each other, and what lies between them.
Faces HollowsIn(const Faces& boss);

/// From a wall over its rim to the other side of it; 0 if there is none.
double ThicknessBehind(const MOD_FACE& face);
/// As those of a bent lead.
bool AreOfOneThickness(const Faces& walls);
/// Walls of one thickness, thin for their size: the shape of the part, not a feature of it.
bool IsBentSheet(const Faces& faces);

// blends: fillets and chamfers

FROutcome PrintBlends(Part& part);
Blends RemoveBlends(const FRBODY& body);
/// Those that show only once the rounds on their edges have gone.
void PrintRoundedChamfers(Part& part);
/// Those at 45 degrees that slots beside them leave without a wider side: they show on the rest of the body. Gives
/// their faces.
Faces PrintChamfersBesideSlots(const Part& part, const FRBODY& rest);

// rounds: what has an axis

FROutcome PrintHoles(Part& part);
void RemoveHoles(Part& part);
Faces FacesOfHoles(const FRBODY& body);
/// Those without a known face.
void PrintOtherHoles(const Part& part, const Faces& known);
/// The walls of holes in which something stands, such as the hub and spokes of a grille.
Faces BoresAroundOthers(const FRBODY& body);
/// Those of them that go right through the part, once nothing stands in them any more. They are filled.
void PrintBaredBores(Part& part, const Faces& bores);
/// They stay until the holes in them have gone.
void PrintBosses(Part& part);
/// The outline of a turned part stays.
void RemoveRoundBosses(Part& part);
/// Steps that are cut into the end of a round boss.
std::vector<Feature> FlatsIn(const Faces& boss, const Numbering& number);
/// Those that a slit or a notch cuts open. They stay.
void PrintSlitBosses(Part& part);
/// They stay.
void PrintHalfSunkBosses(Part& part);
/// They stay.
void PrintGrooves(Part& part);
/// The groove of a sealing ring has a wall like a hole's, and another like a boss's.
bool IsSideOfFlatRing(const MOD_FACE& face);
/// Slots that run along something round, one beside the other.
void PrintFlutes(Part& part);
/// Those around part of a wall. In a cradle they stay: its pieces are slots of their own.
void PrintArcGrooves(Part& part);
/// Cooling ribs that go around a cylinder. They stay, unknown: the grooves between them are seen as well.
void PrintRingRibs(Part& part);
/// Round recesses for the heads of screws in a row of fins. They stay, unknown.
void PrintHeadRooms(const Part& part);
/// Narrow ribs along the wall of a hole, and the holes that they had parted.
void PrintCrushRibs(Part& part);

// blocks: what stands out of the part

/// Takes off what stands on the part, and prints the pockets and slots in it, but for holes that have been printed.
/// Gives the faces of these.
Faces RemoveBlock(Part& part, const Faces& block, const Faces& printed = {});
/// Those in a wall that stays. Gives their faces.
Faces PrintHollowsInWall(const Part& part, const Faces& wall);
/// Of a block that leads from one face in a corner to the other; 0 for others.
double ThicknessOfGusset(const Faces& block);
/// Gussets that are too thick or too low for walls, and bosses on the wall of a round one: without the hub that they
/// lean on they would be none, or go with it.
void PrintLeaningOnRounds(Part& part);
/// Those that are flush with a side of the part.
void PrintFlushGussets(Part& part);
/// Those that are flush with the part at both ends. They stay, unknown: the slots between them are seen as well.
void PrintFins(const Part& part);
/// Those of one height that cross or branch.
void PrintCrossingRibs(Part& part);
/// Thin walls, which part what lies between them.
FROutcome PrintRibs(Part& part);
/// Bosses with hollow corners all around, on whatever they stand.
void PrintIslands(Part& part);
/// Bosses on floors of several heights, and low ones from one side of the part to the other: what is around them would
/// be seen as steps.
void PrintBlocks(Part& part);
/// Low ones at the ends of arms, as wide as these: they would grow together when the gap between the arms is filled.
void PrintPadsAtEnds(Part& part);
/// What stands in the corner of a step, where that is rather the top of a plate or an arm; empty for others.
Faces LipBeside(const Faces& step);
/// With a hole for a screw, in the outline of a flange. They stay.
void PrintEars(Part& part);
/// Flanges and hexagons on a neck. They stay.
void PrintHeads(Part& part);
/// On both sides of the slit in a ring. They stay.
void PrintClampEars(Part& part);
/// Bosses that are flush with sides of the part.
void PrintPeninsulas(Part& part);

// hollows: what is cut into the part

/// They part their bores.
void PrintKeyways(Part& part);
/// Those from a bore with a keyway through the ring around it. They stay.
void PrintSlits(Part& part);
/// Those for shafts with flats.
void PrintFlatBores(Part& part);
/// The steps between the floor of a nut's seat and a bore there.
Faces BridgingLayersIn(const Faces& seat);
/// Halves of stepped bores, in which something turned lies. They stay.
void PrintSteppedBeds(Part& part);
void PrintSealGrooves(Part& part);
/// Slots of one depth that cross, and those in screws and thin walls: what stands between them is no rib or boss.
void PrintCrossingSlots(Part& part);
void PrintCrossingVees(Part& part);
/// Grooves around what isn't round.
void PrintBelts(Part& part);
/// Slots through a thin wall.
void PrintGapsInWalls(Part& part);
/// Notches through a wall whose top is stepped, which would part the hollows beside it.
void PrintNotches(Part& part);
/// Slots in the walls of a hollow, with floors of their own.
void PrintNichesIn(const Faces& hollow, const Part& part);
/// Pockets and slots in a piece that came off, but for known ones. Gives their faces.
Faces PrintHollowsIn(Part& piece);
/// Pockets, slots, steps and bosses. Sees them best on a part without the features above; what is made up of known
/// round faces alone has been printed as a hole or boss.
void PrintFormFeatures(Part& part);
/// Cavities that no form feature covers: open on many sides, cut by others, or with walls that run as they like.
/// Faces around open air are no cavity of their own, but may be walls of one that an opening leads to.
void PrintOpenHollows(const Part& part, Faces known, const Faces& openAir);
