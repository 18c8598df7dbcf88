# shader_store( sources base filtering ) makes one source file that holds every .vsh and .fsh below those folders,
# found by its file name, for filtering/filter/shader_string.cpp.
function(shader_store result)
  set(patterns)
  foreach(folder ${ARGN})
    list(APPEND patterns ${folder}/*.vsh ${folder}/*.fsh)
  endforeach()
  file(GLOB_RECURSE shaders CONFIGURE_DEPENDS ${patterns})
  set(store ${CMAKE_BINARY_DIR}/shader_store.cpp)
  set(script ${CMAKE_SOURCE_DIR}/cmake/write_shader_store.cmake)
  add_custom_command(
    OUTPUT ${store}
    COMMAND ${CMAKE_COMMAND} -D STORE=${store} "-D SHADERS=${shaders}" -P ${script}
    DEPENDS ${shaders} ${script}
    VERBATIM)
  set(${result} ${store} PARENT_SCOPE)
endfunction()
