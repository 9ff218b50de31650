#pragma once

/// The numbers of the attribute and relation kinds of user-defined templates. Saved templates
/// name their kinds by them, so a number never goes to another kind; the missing ones are lost.
enum UdfKindId : int {
  UDF_KIND_ANGLE = 1,
  UDF_KIND_ANALYTIC_ANGLE = 2,
  UDF_KIND_RIGHT_ANGLE = 3,
  UDF_KIND_RIGHT_ANALYTIC_ANGLE = 4,
  UDF_KIND_COAXIAL = 5,
  UDF_KIND_CODEFINED = 6,
  UDF_KIND_COMMON_VERTEX = 7,
  UDF_KIND_CONVEXITY = 10,
  UDF_KIND_CONVEXITY_SIGN = 11,
  UDF_KIND_MID_TANGENT = 12,
  UDF_KIND_DTS1 = 13,
  UDF_KIND_DTS2 = 14,
  UDF_KIND_DTS3 = 15,
  UDF_KIND_DTS4 = 16,
  UDF_KIND_DTS5 = 17,
  UDF_KIND_DTS6 = 18,
  UDF_KIND_PARALLEL_EDGE = 23,
  UDF_KIND_SCRIBE_EDGE = 24,
  UDF_KIND_SURFACE_TYPE = 25,
  UDF_KIND_VOLUME_SENSE = 26,
};
