#pragma once

#include <functional>
#include <string>
#include <vector>

#include "faces.h"

// Hollows that walls stand around. Hollow corners alone don't tell them: they also lead from one foot of a part to the
// next, all around its outside.

/// A wall's edge on a floor, along more than half of that: a foot's is shorter.
bool BoundsFloor(const MOD_COEDGE& foot);
/// At more than a right angle, as two walls of a triangle do. Round walls do when they are halves of one.
bool LookAtEachOther(const MOD_FACE& a, const MOD_FACE& b);
/// One face and those that look the same way are a floor, two are a ledge.
bool LookThreeWays(const Faces& faces);
/// Which are near each other for their size too.
bool StandFaceToFace(const MOD_FACE& a, const MOD_FACE& b);
/// From one side of a slit or a mouth in the wall around a bore to the other, however wide it is.
bool LookAcrossBore(const MOD_FACE& a, const MOD_FACE& b, const MOD_FACE& bore);
/// A round channel in a flat face, as shallow as it may be: it comes out there on both sides of its run.
bool IsTrough(const MOD_FACE& face);
/// " width=..." between the largest of its walls that are parallel; empty when none are.
std::string WidthOf(const Faces& slot);
/// " depth=... axis=..." from its mouth; empty when that is as round as its floor.
std::string DepthOf(const Faces& pocket);
/// All the way through. Empty where the walls don't run one way, as with a floor.
std::string DepthOfWindow(const Faces& walls, const FRVector& out);
/// From a flat side to what lies farthest behind it, or from a floor to what stands highest on it.
double DepthBehind(const MOD_FACE& side, const Faces& faces);
double HeightOver(const MOD_FACE& floor, const Faces& walls);
/// Along their way, like the walls of a dovetail or a vee: what is cut into a surface is seen, however far its walls
/// lean back.
bool EndInOneSurface(const MOD_FACE& a, const MOD_FACE& b);
/// The faces that hang together in hollow corners, up to those that end it.
Faces HollowUpTo(const std::function<bool(const MOD_FACE&)>& isEnd, const MOD_FACE& seed);
/// How much of a floor's border has these walls on it.
double WalledShare(const MOD_FACE& floor, const Faces& walls);
/// Two walls and something between them. They are near each other for their size, or have all of the hollow in front of
/// them: the sides of a whole part that look at each other across it are none of its features.
bool LiesBetweenWalls(const Faces& hollow);
/// Floors with the walls that stand on them, the largest first: between walls, or in a corner.
std::vector<Faces> RoomsIn(Faces hollow);
/// Flat floors with two walls along them that face each other.
std::vector<Faces> ChannelsIn(const Faces& hollow);
/// Most of its rim lies in round walls, as that of a groove for a key: it belongs to their hole.
bool OpensIntoBore(const Faces& hollow, const Faces& round);
/// In front of its largest face: else it goes on in several rooms.
bool IsOneRoom(const Faces& hollow);
/// The faces that have a whole mouth of it within them.
Faces FacesWithMouth(const Faces& hollow);
/// Its mouth lies inside a single face, or walls stand all around its floor.
bool IsClosedAround(const Faces& hollow);
/// A round wall with nothing but its mouths around it: what is left of a hole, such as the tip that a printer closes.
bool IsRestOfHole(const Faces& hollow);
