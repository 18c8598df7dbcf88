# generated_file( files folder/x_generator.cpp .cpp ARGUMENTS… ) builds that program, lets it write x.cpp, the name of
# which is its first argument, and adds the file to the list.
function(generated_file result generator ending)
  get_filename_component(program ${generator} NAME_WE)
  string(REPLACE _generator ${ending} name ${program})
  set(file ${CMAKE_BINARY_DIR}/generated/${name})
  file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/generated)
  add_executable(${program} EXCLUDE_FROM_ALL ${generator})
  target_compile_options(${program} PRIVATE -Werror)
  target_link_libraries(${program} PRIVATE Eigen3::Eigen)
  add_custom_command(OUTPUT ${file} COMMAND ${program} ${file} ${ARGN} DEPENDS ${program} VERBATIM)
  set(${result} ${${result}} ${file} PARENT_SCOPE)
endfunction()
