# embedded_messages( sources editing FILES… ) makes one source file that holds every x.textproto below that folder, and
# those files, as the array embedded::x, for protos/embedded_message.h. The file's first lines name its schema and its
# message.
function(embedded_messages result folder)
  file(GLOB_RECURSE messages CONFIGURE_DEPENDS ${folder}/*.textproto)
  list(APPEND messages ${ARGN})
  set(source ${CMAKE_BINARY_DIR}/embedded_messages.cpp)
  set(script ${CMAKE_SOURCE_DIR}/cmake/write_embedded_messages.cmake)
  file(GLOB_RECURSE schemas CONFIGURE_DEPENDS protos/*.proto)
  add_custom_command(
    OUTPUT ${source}
    COMMAND ${CMAKE_COMMAND} -D SOURCE=${source} -D PROTOC=$<TARGET_FILE:protobuf::protoc>
            -D SCHEMAS=${CMAKE_SOURCE_DIR}/protos "-D MESSAGES=${messages}" -P ${script}
    DEPENDS ${messages} ${schemas} ${script}
    VERBATIM)
  set(${result} ${source} PARENT_SCOPE)
endfunction()
