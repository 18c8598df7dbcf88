set(text "namespace embedded {\n\n")
foreach(message ${MESSAGES})
  file(STRINGS ${message} header REGEX "^# proto-")
  string(REGEX REPLACE "^# proto-file: (.*);# proto-message: (.*)$" "\\1;\\2" header "${header}")
  list(GET header 0 schema)
  list(GET header 1 type)
  execute_process(
    COMMAND ${PROTOC} --proto_path=${SCHEMAS} --encode=${type} ${schema}
    INPUT_FILE ${message}
    OUTPUT_FILE ${SOURCE}.bytes
    COMMAND_ERROR_IS_FATAL ANY)
  file(SIZE ${SOURCE}.bytes size)
  file(READ ${SOURCE}.bytes bytes HEX)
  string(REGEX REPLACE "(..)" "0x\\1, " bytes "${bytes}")
  foreach(shift 24 16 8 0)
    math(EXPR byte "${size} >> ${shift} & 0xff")
    string(PREPEND bytes "${byte}, ")
  endforeach()
  get_filename_component(name ${message} NAME_WE)
  string(APPEND text "extern const unsigned char ${name}[];\nconst unsigned char ${name}[] = {${bytes}};\n\n")
endforeach()
file(REMOVE ${SOURCE}.bytes)
file(WRITE ${SOURCE} "${text}}  // namespace embedded\n")
