# Writes the revision that is being built into a header, when it has changed. Empty outside of a repository.
execute_process(COMMAND git rev-parse --short HEAD WORKING_DIRECTORY ${SOURCE} OUTPUT_VARIABLE revision
                OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
file(CONFIGURE OUTPUT ${HEADER} CONTENT "inline constexpr char kRevision[] = \"${revision}\";\n")
