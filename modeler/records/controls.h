#pragma once

// The layer's settings as queries read them. Plain variables, as calls never overlap.
struct Controls {
  int healingChecks = 1;
  int looseSameness = 0;  // `geometry_is_same` answers like `geometry_is_same2`
  int unused = 0;
  int bodySense = 1;    // 0 shows every body reversed, as a whole
  int partnerSide = 0;  // which `MDLCoEdge::partner` counts: 0 across material, 1 across air
};
extern Controls controls;
