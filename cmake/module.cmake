# A folder is a module: its sources are one OBJECT library, found by their endings, so that a new file needs no edit
# of any list.
#
#   module(base DIR folder NEEDS pipelines LINK EGL::EGL)
#
#   x.cpp          goes into the library
#   x_test.cpp     goes into the program base_test, whose tests CTest lists one by one
#   x_bench.cpp    goes into the program base_bench
#
# NEEDS names other modules, LINK libraries of others, SOURCES those that the build writes, EXCLUDE a pattern of files
# that the library does without. DIR defaults to the module's name. Objects don't travel along target_link_libraries, so
# each module remembers all that it stands on; module_objects() tells it.
add_custom_target(tests)
add_custom_target(benches)
enable_testing()
include(GoogleTest)

function(module name)
  cmake_parse_arguments(M "" "DIR;EXCLUDE" "NEEDS;LINK;SOURCES" ${ARGN})
  if(NOT M_DIR)
    set(M_DIR ${name})
  endif()
  get_filename_component(dir ${M_DIR} ABSOLUTE)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${dir}/*.cpp)
  set(tests ${sources})
  set(benches ${sources})
  list(FILTER sources EXCLUDE REGEX "_(test|bench)\\.cpp$")
  list(FILTER tests INCLUDE REGEX "_test\\.cpp$")
  list(FILTER benches INCLUDE REGEX "_bench\\.cpp$")
  if(M_EXCLUDE)
    list(FILTER sources EXCLUDE REGEX "${M_EXCLUDE}")
  endif()
  list(APPEND sources ${M_SOURCES})

  if(sources)
    add_library(${name} OBJECT ${sources})
    set(scope PUBLIC)
    target_compile_options(${name} PRIVATE ${WERROR})
    set(objects ${name})
  else()
    add_library(${name} INTERFACE)
    set(scope INTERFACE)
    set(objects)
  endif()
  target_include_directories(${name} ${scope} ${CMAKE_SOURCE_DIR})
  target_link_libraries(${name} ${scope} ${M_NEEDS} ${M_LINK} jni_headers)

  foreach(need ${M_NEEDS})
    module_objects(${need} more)
    list(APPEND objects ${more})
  endforeach()
  list(REMOVE_DUPLICATES objects)
  set_property(GLOBAL PROPERTY OBJECTS_OF_${name} ${objects})

  if(tests AND TARGET GTest::gtest_main)
    module_program(${name}_test ${name} ${tests})
    target_link_libraries(${name}_test PRIVATE GTest::gmock GTest::gtest_main)
    add_dependencies(tests ${name}_test)
    set(options suppressions=${CMAKE_SOURCE_DIR}/cmake/tsan_suppressions.txt)
    gtest_discover_tests(${name}_test TEST_PREFIX ${name}. DISCOVERY_TIMEOUT 60
                         PROPERTIES TIMEOUT 600 ENVIRONMENT TSAN_OPTIONS=${options})
  endif()
  if(benches AND TARGET peers)
    module_program(${name}_bench ${name} ${benches})
    target_link_libraries(${name}_bench PRIVATE peers)
    add_dependencies(benches ${name}_bench)
  endif()
endfunction()

# All modules whose objects a program needs that uses this one, itself included.
function(module_objects name result)
  get_property(objects GLOBAL PROPERTY OBJECTS_OF_${name})
  set(${result} ${objects} PARENT_SCOPE)
endfunction()

function(module_program program name)
  add_executable(${program} EXCLUDE_FROM_ALL ${ARGN})
  target_compile_options(${program} PRIVATE ${WERROR})
  module_objects(${name} objects)
  target_link_libraries(${program} PRIVATE ${name} ${objects})
endfunction()
