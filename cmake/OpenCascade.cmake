# The package refuses a version range, lists viewers among its libraries, changes the options of whoever asks for it and
# gives its targets no include directory: so name what we link and where its headers are. Hosts get this file too.
get_directory_property(definitions COMPILE_DEFINITIONS)
get_directory_property(options COMPILE_OPTIONS)
find_package(OpenCASCADE REQUIRED COMPONENTS FoundationClasses ModelingData ModelingAlgorithms Visualization ApplicationFramework DataExchange)
set_directory_properties(PROPERTIES COMPILE_DEFINITIONS "${definitions}" COMPILE_OPTIONS "${options}")
if(OpenCASCADE_VERSION VERSION_LESS 7.6)
  message(FATAL_ERROR "Open CASCADE 7.6 or newer is needed, found ${OpenCASCADE_VERSION}")
endif()

if(NOT TARGET fr_opencascade)
  add_library(fr_opencascade INTERFACE IMPORTED)
  target_include_directories(fr_opencascade SYSTEM INTERFACE ${OpenCASCADE_INCLUDE_DIR})
  target_link_libraries(fr_opencascade INTERFACE
    TKernel TKMath TKG2d TKG3d TKGeomBase TKBRep TKGeomAlgo TKTopAlgo TKPrim TKBO TKShHealing)
endif()

# What a host needs besides, to read part files.
if(NOT TARGET fr_step)
  add_library(fr_step INTERFACE IMPORTED)
  target_link_libraries(fr_step INTERFACE fr_opencascade TKXSBase TKSTEP)
endif()
