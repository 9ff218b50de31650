# The package refuses a version range, lists viewers among its libraries and gives
# its targets no include directory: so name what we link and where its headers are.
find_package(OpenCASCADE REQUIRED COMPONENTS FoundationClasses ModelingData ModelingAlgorithms Visualization ApplicationFramework DataExchange)
set_directory_properties(PROPERTIES COMPILE_DEFINITIONS "" COMPILE_OPTIONS "")
if(OpenCASCADE_VERSION VERSION_LESS 7.6)
  message(FATAL_ERROR "Open CASCADE 7.6 or newer is needed, found ${OpenCASCADE_VERSION}")
endif()

add_library(fr_opencascade INTERFACE)
target_include_directories(fr_opencascade SYSTEM INTERFACE ${OpenCASCADE_INCLUDE_DIR})
target_link_libraries(fr_opencascade INTERFACE
  TKernel TKMath TKG2d TKG3d TKGeomBase TKBRep TKGeomAlgo TKTopAlgo TKPrim TKBO TKShHealing)

# Hosts that read part files themselves, tests among them.
add_library(fr_step INTERFACE)
target_link_libraries(fr_step INTERFACE fr_opencascade TKXSBase TKSTEP)
