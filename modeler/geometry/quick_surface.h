#pragma once

#include <Geom_Surface.hxx>

/// The surface itself, unless a quicker form of it exists.
Handle(Geom_Surface) Quick(const Handle(Geom_Surface) & geom);
