include(CMakePackageConfigHelpers)
set(package_dir ${CMAKE_INSTALL_LIBDIR}/cmake/FeatureRecognition)

install(TARGETS FeatureRecognition EXPORT FeatureRecognitionTargets
  LIBRARY DESTINATION ${CMAKE_INSTALL_LIBDIR})
install(DIRECTORY ${PROJECT_SOURCE_DIR}/include/fr DESTINATION ${CMAKE_INSTALL_INCLUDEDIR})
install(EXPORT FeatureRecognitionTargets
  NAMESPACE FeatureRecognition:: DESTINATION ${package_dir})
write_basic_package_version_file(${PROJECT_BINARY_DIR}/FeatureRecognitionConfigVersion.cmake
  COMPATIBILITY SameMajorVersion)
install(FILES cmake/FeatureRecognitionConfig.cmake cmake/OpenCascade.cmake
  ${PROJECT_BINARY_DIR}/FeatureRecognitionConfigVersion.cmake DESTINATION ${package_dir})
