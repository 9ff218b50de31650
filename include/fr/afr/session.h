#pragma once

#include "fr/afr/feature_set.h"

// Automatic recognition as a host runs it: open a session on a body, recognise, ask about what was
// found, delete it, close the session. Unless said otherwise 1 is success, and whatever is thrown
// inside becomes the notification AFR_EXCEPTION and the answer of a failure.

/// The prefix of the names of all attributes that the library leaves on the host's entities. 0 when
/// there is one, or none to remove.
FR_API int FRInitialize(const char* prefix);
FR_API int FRUnInitialize();

FR_API int afr_initialize(const FRBODY& body, const char* prefix);
FR_API int afr_terminate(const FRBODY& body);
FR_API void afr_define_attrib_type(const MOD_ENT& anchor, const char* unused);
FR_API void afr_remove_attrib_type();
FR_API int afr_remove_assoc_attribs(const FRBODY& body);
FR_API int afr_remove_inform_attribs(const FRBODY& body);
FR_API int afr_remove_fillet_attribs(const FRBODY& body);
FR_API int afr_remove_attributes(const FRBODY& body);

/// The features of a body, or those that touch some of its faces. `set` gets what the queries below
/// take, `rest` the body without its features, which belongs to the set. How many there are.
FR_API int afr_recog_atomic_features(const FRBODY& body, FRBODY& rest, void*& set);
/// `algorithm` and `level` say how far around the faces to look; see AFR_LBODY.
FR_API int afr_recog_local_atomic_features(const FRBODY& body, AFREntList<FRFACE>& picked, FRBODY& rest, void*& set,
                                           int algorithm, int level);
FR_API int afr_delete_atomic_features(void* set);
/// The same without shapes: the list gets ATOMIC_FORM_FEATUREs of the caller's. The body that is left
/// is in a new handle, even when there are none. What the host throws before or after the features passes through.
FR_API int afr_recognise_features(const MOD_BODY& body, AFR_Lin_List& features, MOD_BODY*& rest);
FR_API int afr_recognise_local_features(const MOD_BODY& body, MODENT_LIST& seeds, int algorithm, int level,
                                        AFR_Lin_List& features, MOD_BODY*& rest);
/// What the ends of a feature look like: new shapes of the caller's, null for an end without one.
FR_API void find_shapes(const ATOMIC_FORM_FEATURE* feature, SHAPE*& first, SHAPE*& second);
/// Recognises nothing; null.
FR_API FEAT_SET* generate_feature_volumes_shapes(const MOD_BODY& body);

// While recognition runs, notices hand out the body that it works on. Its faces tell which face of the part they were.

FR_API void lnk_make_partlink(const MOD_FACE& face, const MOD_FACE& partFace);
/// Null for a face without link.
FR_API MOD_FACE lnk_get_partlink_face(const MOD_FACE& face);
/// The same for an edge. Recognition links none.
FR_API MOD_EDGE lnk_get_partlink_edge(const MOD_EDGE& edge);

// Questions about a set, by the ids of its features. Faces and interactions count from 1, and `which`
// is 1 for the shape of the first end and 2 for the second.

FR_API int afr_get_atomic_featureID(const void* set, int index);  // counts from 0
FR_API int afr_get_atomic_feattype(const void* set, int id, FEA_TYPE& type, FEA_SUB_TYPE& subType, VOLUME_TYPE& volume);
FR_API int afr_get_nof_created_faces(const void* set, int id);
FR_API int afr_get_nof_shared_faces(const void* set, int id);
FR_API FRFACE afr_get_created_face_on_part(const void* set, int id, int j);
FR_API FRFACE afr_get_shared_face_on_part(const void* set, int id, int j);
FR_API FRFACE afr_get_created_face_on_solid(const void* set, int id, int j);
FR_API FRFACE afr_get_shared_face_on_solid(const void* set, int id, int j);
FR_API AFR_FACE_TYPE afr_get_created_facetype(const void* set, int id, int j);
FR_API AFR_FACE_TYPE afr_get_shared_facetype(const void* set, int id, int j);
FR_API FRBODY afr_get_atomic_featsolid(const void* set, int id);
/// To be released with delete[].
FR_API char* afr_get_feature_shape(const void* set, int id);
FR_API int afr_get_interacting_featcount(const void* set, int id);
FR_API int afr_get_interacting_featinfo(const void* set, int id, int index, int& other, INTER_TYPE& type);
FR_API int afr_get_islands(const void* set, int id, int& count);
FR_API int afr_get_feature_validshapecount(const void* set, int id);
/// Names are cut off at `length` characters, without a terminating zero then.
FR_API int afr_get_shape_name(const void* set, int id, int which, char* name, int length);
FR_API int afr_get_shape_paramcount(const void* set, int id, int which);
FR_API int afr_get_shape_parameter(const void* set, int id, int which, int index, char* name, int length,
                                   double& value);
FR_API int afr_get_shape_centroid(const void* set, int id, int which, double xyz[3]);
FR_API int afr_get_feature_axis(const void* set, int id, double xyz[3]);
FR_API int afr_get_feature_depth(const void* set, int id, double& depth);
FR_API int afr_get_afr_version(char* version, int length);
// Kept for callers; they do nothing.
FR_API int afr_read_shape_sig(const char* file);
FR_API int afr_del_feature_shape();

// What is probably there around some faces: asks only, and leaves the body as it is.

/// Adds the features all of whose own faces are among the seeds, as ATOMIC_FORM_FEATUREs without
/// solids; the length of the list.
FR_API int LAFRFindProbableFeatures(const FRBODY& body, MODENT_LIST& seeds, AFR_Lin_List& features, int unused);
FR_API void LAFRDeleteProbFeatures(AFR_Lin_List& features);
/// Adds the faces that came with a feature; how many it has.
FR_API int LAFRGetProbFeatureEntityList(int index, const AFR_Lin_List& features, AFREntList<FRFACE>& faces);
/// Adds the faces that came with one of the first `count` features to `created`; `remaining` gets the
/// picked faces without them.
FR_API void LAFRBuildCreatedEntList(const AFREntList<FRFACE>& picked, const void* set, int count,
                                    AFREntList<FRFACE>& remaining, AFREntList<FRFACE>& created);

// Two bodies that a host can keep here; the library doesn't use them.
FR_API void AFRSetPrtModBody(const MOD_BODY& body);
FR_API void AFRSetFeaModBody(const MOD_BODY& body);
FR_API const MOD_BODY& AFRGetPrtModBody();
FR_API const MOD_BODY& AFRGetFeaModBody();
