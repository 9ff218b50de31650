#include "fr/topology/pocket_feature.h"

FRUtilPocketFeature::~FRUtilPocketFeature() = default;
