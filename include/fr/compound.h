#pragma once

// Compound holes: countersunk, counterbored and stepped holes, found by comparing the holes on
// an axis with templates. A host makes a list of templates, extracts, asks about the results
// and deletes both lists. Unless said otherwise 1 is success and 0 failure; what is thrown
// inside becomes the notification AFR_EXCEPTION and a failure.

#include "fr/afr/feature_shape.h"
#include "fr/compound/feature.h"
#include "fr/compound/hole_info.h"
#include "fr/compound/template.h"
#include "fr/holes.h"

/// Where holes come from.
enum FR_HOLE_PREPROCESSOR : int {
  FR_HOLES_OF_FEATURE_SET = 0,  // a FEAT_SET
  FR_HOLES_OF_CHAINS = 2,       // an AFRList<FRHoleChain*>
};

// ---- templates: an AFR_Lin_List of COMPFEAT_TEMPLATEs

/// A new list of the twelve default templates.
FR_API int afr_make_default_comphole_templates(void*& templates);
/// A new list of some of them, by their numbers from 1, under other names.
FR_API int afr_make_default_comphole_templates(void*& templates, int count, const int* numbers,
                                               const char* const* names);
/// The same, added to a list that may be there already.
FR_API int afr_make_default_comphole_templates2(void*& templates, int count, const int* numbers,
                                                const char* const* names);
/// Adds a template to a list. Without a check every hole that reads like the symbols fits.
FR_API int afr_make_user_comphole_templates(void*& templates, const char* name, const char* const* symbols, int count,
                                            FRCompHoleUserCallback check, FRCompHoleUserCallback measure,
                                            int allowAsSubChain);
/// Adds a template for holes like the one with exactly these faces.
FR_API int afr_make_user_comphole_templates2(void*& templates, const char* name, const AFREntList<FRFACE>& faces,
                                             int allowAsSubChain);
FR_API int afr_delete_comphole_templates(void*& templates);
FR_API int afr_delete_default_comphole_templates(void*& templates);
FR_API int afr_get_comphole_template(const void* templates, int i, void*& found, const char*& name);

// ---- extraction: how many were found. The list of them, which may be empty, is new; after a
// failure there is none. Holes of a feature set are read along the direction. Hole chains are
// read from their first hole; with a null direction also from the other end, if they run through.
// A feature set has round holes if the host asked for them by type.

FR_API int afr_extract_compholes(void* featureSet, const double direction[3], void*& compholes, void* templates);
FR_API int afr_extract_compholes(void* source, const double direction[3], void*& compholes, void* templates,
                                 FR_HOLE_PREPROCESSOR kind);
FR_API int afr_extract_compholes(const AFRList<FRHoleChain*>& chains, const double direction[3], void*& compholes,
                                 void* templates);
FR_API int afr_delete_compholes(void* compholes);

// ---- questions about compound hole i of a list. Names are cut off at `length` characters,
// without a terminating zero then. Parameters count from 1, the one set last.

FR_API int afr_get_comphole_memcount(const void* compholes, int i);
FR_API char* afr_get_comphole_params(const void* compholes, int i);
FR_API int afr_del_param_string(char* text);
FR_API int afr_get_comphole_name(const void* compholes, int i, char* name, int length);
FR_API int afr_get_comphole_dir(const void* compholes, int i, double direction[3]);
FR_API int afr_get_comphole_param_count(const void* compholes, int i);
FR_API int afr_get_comphole_parameter(const void* compholes, int i, int k, char* name, int length, double& value);
/// A text is a copy, to be released with delete[].
FR_API int afr_get_comphole_parameter(const void* compholes, int i, int k, char* name, int length,
                                      FRCompHoleParamValue& value);
/// The id of a member in its feature set; -1 for members of hole chains.
FR_API int afr_get_comphole_memberID(const void* compholes, int i, int k, FR_HOLE_PREPROCESSOR kind);

// ---- for the callbacks of a host's templates

FR_API int afr_get_comphole_feature(const void* comphole, int i, void*& member);
/// Null outside the list.
FR_API int afr_get_hole_in_chain(const AFR_Lin_List& members, int i, void*& member);
FR_API int afr_set_comphole_params(void* comphole, const char* name, double value);
FR_API int afr_set_comphole_params(void* comphole, const char* name, const FRCompHoleParamValue& value);
FR_API int afr_get_hole_params(const FRHoleFeature* hole, double& radius1, double& radius2, double& angle,
                               double& depth);
FR_API int afr_vol_get_hole_params(AFS* hole, double& radius1, double& radius2, double& angle, double& depth);
