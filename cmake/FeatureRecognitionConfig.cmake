include(${CMAKE_CURRENT_LIST_DIR}/OpenCascade.cmake)
include(${CMAKE_CURRENT_LIST_DIR}/FeatureRecognitionTargets.cmake)
