# Each module is a folder of sources. Its objects go into the shared library, where
# only the exported interface is visible, and straight into the tests, which see all.
set(FR_MODULE_OBJECTS)
set(FR_MODULE_TARGETS)

macro(fr_module name)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/${name}/*.cpp)
  add_library(fr_${name} OBJECT ${sources})
  target_compile_definitions(fr_${name} PRIVATE FR_BUILDING_LIBRARY)
  target_include_directories(fr_${name} PRIVATE ${PROJECT_SOURCE_DIR} ${PROJECT_SOURCE_DIR}/include)
  list(APPEND FR_MODULE_OBJECTS $<TARGET_OBJECTS:fr_${name}>)
  list(APPEND FR_MODULE_TARGETS fr_${name})
endmacro()

# An executable that sees the inside of every module.
function(fr_internal_executable name)
  add_executable(${name} ${ARGN})
  target_include_directories(${name} PRIVATE ${PROJECT_SOURCE_DIR} ${PROJECT_SOURCE_DIR}/include)
  target_link_libraries(${name} PRIVATE ${FR_MODULE_TARGETS} fr_step)
endfunction()
