/*
 * Answers 0 when asked for convexities and leaves both outputs untouched.
 */
#include "fr/compound/hole_info.h"

int TXHoleInfoInterface::GetConvexities(const AFR_Lin_List&, void*, int**, int*) {
  return 0;
}
