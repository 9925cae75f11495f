# The compiler and its options.
try_run(temporaries_fault temporaries_built ${CMAKE_BINARY_DIR} ${CMAKE_CURRENT_LIST_DIR}/awaited_temporaries.cpp)
if(NOT temporaries_built OR NOT temporaries_fault EQUAL 0)
  message(FATAL_ERROR "This compiler ends the temporaries of a co_await twice: build with clang 16 or newer.")
endif()
if(NOT CMAKE_CXX_COMPILER_ID STREQUAL Clang OR CMAKE_CXX_COMPILER_VERSION VERSION_LESS 16)
  message(FATAL_ERROR "The game is built with clang 16 or newer.")
endif()

# Contracted multiplications would make a seeded battle differ between machines.
add_compile_options(-Wall -Wextra -Wno-missing-field-initializers -Wno-unknown-warning-option
                    -Wno-potentially-evaluated-expression -Wno-missing-designated-field-initializers -fno-fast-math -ffp-contract=off
                    "SHELL:-Xclang -fno-pch-timestamp"
                    -pthread -D_REENTRANT)  # some packages bring these; precompiled headers want all files to agree
add_compile_definitions(NDEBUG)
include_directories(${CMAKE_SOURCE_DIR})
# Code has pages of its own. Otherwise older versions of mold protect a page before the first one of the data, and by
# the chance of its size a program with thread_local variables does not start.
add_link_options(-fuse-ld=mold -Wl,-z,separate-code)
set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/tools/compile)

if(CHECKED)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined
                      # A third of the build time, for what the address checks find too.
                      -fno-sanitize=vptr,null,alignment,object-size,function
                      -fsanitize-address-use-after-return=never -fno-omit-frame-pointer -gline-tables-only -gz)
  # Modules are shared libraries: each stands on the disk once, and an edit links one of them and no test.
  set(BUILD_SHARED_LIBS ON)
  set(CMAKE_LINK_DEPENDS_NO_SHARED ON)
  add_compile_options(-fPIC -fvisibility-inlines-hidden)
  execute_process(COMMAND ${CMAKE_CXX_COMPILER} --print-runtime-dir OUTPUT_VARIABLE checks_folder
                  OUTPUT_STRIP_TRAILING_WHITESPACE)
  execute_process(COMMAND ${CMAKE_CXX_COMPILER} --print-resource-dir OUTPUT_VARIABLE compiler_folder
                  OUTPUT_STRIP_TRAILING_WHITESPACE)
  add_link_options(-fsanitize=address,undefined -shared-libsan -Wl,-z,defs -Wl,-Bsymbolic-functions
                   -Wl,-rpath,${checks_folder}:${compiler_folder}/lib/linux)
else()
  add_compile_options(-O2)  # more takes a third longer to build and is no faster here
endif()
