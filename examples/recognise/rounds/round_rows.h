#pragma once

#include <vector>

#include "fr/holes.h"

// The library chains round walls that end on one another. A person sees one hole also where a slit parts the chains.

using Chains = std::vector<const FRHoleChain*>;

/// Between two shoulders, as the bottom of a groove is. A dome ends in a point.
bool IsNeck(const FRHoleFeature& wall);
/// A neck that is short for its width: under a head it may be a stem.
bool IsGroove(const FRHoleFeature& wall);

/// Flat faces at the ends of a round wall: those that it stands on, perhaps with a round between, or those that it
/// leads down from.
AFREntList<FRFACE> FlatsAt(const FRHoleFeature& wall, bool isFloor);
/// Whether the one is the wall of a recess and the other a hole in its floor, among others of about its size: it is no
/// more the seat of this one than of those. A much wider recess is the seat of none of them.
bool ShareFloorWithOthers(const FRHoleFeature& a, const FRHoleFeature& b);

/// The ends of a chain, the more open one first.
FRPosition MouthOf(const FRHoleChain& chain);
FRPosition EndOf(const FRHoleChain& chain);

/// Chains that are one hole or one boss, in their order from its mouth on.
std::vector<Chains> Joined(Chains chains);
/// From the mouth into the material.
FRVector AxisOf(const Chains& row);
/// Whether its last end is closed.
bool IsBlind(const Chains& row);
/// The diameters of the cylinders along the row; where there are none, the rims of its cones, or of its round necks.
std::vector<double> Diameters(const Chains& row);
double WidthOf(const Chains& row);
/// Pieces of one wall, side by side.
bool ArePieces(const Chains& row);
/// With what lies between a seat and its bore, but without the plate on which a boss stands. A wire's go on behind its
/// bends, up to its tip.
AFREntList<FRFACE> FacesOf(const Chains& row);
/// All of a bore that goes on behind its bends.
AFREntList<FRFACE> BehindBends(const Chains& hole);
/// With the ledges from which a printer bridges a seat: they lie in the hole too.
AFREntList<FRFACE> WithLedges(const Chains& row);
