# One folder, one library, one test program.
find_package(PkgConfig REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
find_package(Threads REQUIRED)

# Every module shares one precompiled header, so it is built once.
file(WRITE ${CMAKE_BINARY_DIR}/common.cpp "")
add_library(common_headers OBJECT ${CMAKE_BINARY_DIR}/common.cpp)
target_precompile_headers(common_headers PRIVATE ${CMAKE_SOURCE_DIR}/cmake/common.h)
file(SHA256 ${CMAKE_SOURCE_DIR}/cmake/common.h common_sum)
get_directory_property(common_options COMPILE_OPTIONS)
file(CONFIGURE OUTPUT CMakeFiles/common_headers.dir/cmake_pch.hxx.gch.sum
  CONTENT "${common_sum} ${CMAKE_CXX_COMPILER_VERSION} ${CMAKE_BUILD_TYPE} ${common_options}")

# module(PATH [USES module...] [LIBRARIES library...] [PACKAGES pkg-config-name...])
#
# Makes the library of the folder PATH from its *.cpp, and PATH_test from its *_test.cpp.
# Only headers of the modules under USES (and of those they use) may be included.
function(module path)
  cmake_parse_arguments(ARG "" "" "USES;LIBRARIES;PACKAGES" ${ARGN})
  string(REPLACE "/" "_" name ${path})
  set(folder ${CMAKE_SOURCE_DIR}/${path})
  file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  file(GLOB headers CONFIGURE_DEPENDS ${folder}/*.h)
  set(tests ${sources})
  list(FILTER sources EXCLUDE REGEX "_test\\.cpp$")
  list(FILTER tests INCLUDE REGEX "_test\\.cpp$")

  set(used "")
  set(reachable ${path})
  foreach(other ${ARG_USES})
    string(REPLACE "/" "_" other_name ${other})
    list(APPEND used ${other_name})
    get_property(theirs GLOBAL PROPERTY reachable_${other_name})
    list(APPEND reachable ${theirs})
  endforeach()
  list(REMOVE_DUPLICATES reachable)
  set_property(GLOBAL PROPERTY reachable_${name} ${reachable})

  set(stamp ${CMAKE_BINARY_DIR}/includes/${name}.stamp)
  add_custom_command(OUTPUT ${stamp}
    COMMAND ${CMAKE_COMMAND} -DMODULE=${path} "-DALLOWED=${reachable}" -DROOT=${CMAKE_SOURCE_DIR}
            -DSTAMP=${stamp} -P ${CMAKE_SOURCE_DIR}/cmake/check_includes.cmake
    DEPENDS ${sources} ${headers} ${CMAKE_SOURCE_DIR}/cmake/check_includes.cmake
    COMMENT "Checking what ${path} includes" VERBATIM)

  if(NOT sources)
    file(WRITE ${CMAKE_BINARY_DIR}/${name}_empty.cpp "")
    set(sources ${CMAKE_BINARY_DIR}/${name}_empty.cpp)
  endif()
  add_library(${name} STATIC ${sources} ${stamp})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR})
  target_link_libraries(${name} PUBLIC ${used} ${ARG_LIBRARIES} Threads::Threads)
  foreach(package ${ARG_PACKAGES})
    string(MAKE_C_IDENTIFIER ${package} id)
    if(NOT TARGET PkgConfig::${id})
      pkg_check_modules(${id} REQUIRED IMPORTED_TARGET GLOBAL ${package})
    endif()
    target_link_libraries(${name} PUBLIC PkgConfig::${id})
  endforeach()
  target_precompile_headers(${name} REUSE_FROM common_headers)

  if(tests)
    add_executable(${name}_test ${tests})
    target_link_libraries(${name}_test ${name} GTest::gmock GTest::gtest_main)
    target_precompile_headers(${name}_test REUSE_FROM common_headers)
    add_test(NAME ${path} COMMAND ${name}_test WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  endif()
endfunction()
