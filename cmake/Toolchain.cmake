# Language level, warnings, and the faster tools where the machine has them.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
# With the checks of the standard library: an index beyond the end stops the game at once, and names its line.
set(CMAKE_CXX_FLAGS_RELWITHDEBINFO "-O2 -g1 -D_GLIBCXX_ASSERTIONS")
set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g -D_GLIBCXX_ASSERTIONS")

# ./run turns it off: a later compiler may know more warnings.
option(WALKMAP_STRICT "Warnings are errors" ON)
add_library(walkmap_warnings INTERFACE)
target_compile_options(walkmap_warnings INTERFACE -Wall -Wextra -Wnon-virtual-dtor -Woverloaded-virtual
                       $<$<BOOL:${WALKMAP_STRICT}>:-Werror>)
# Later compilers warn where a list of named fields leaves some out; here, that means their usual value.
include(CheckCXXCompilerFlag)
check_cxx_compiler_flag(-Wmissing-designated-field-initializers WARNS_OF_UNNAMED_FIELDS)
if(WARNS_OF_UNNAMED_FIELDS)
  target_compile_options(walkmap_warnings INTERFACE -Wno-missing-designated-field-initializers)
endif()

# For what is compiled more often than it runs for long: tests, and code made from a schema.
add_library(walkmap_light INTERFACE)
target_compile_options(walkmap_light INTERFACE $<$<NOT:$<CONFIG:Debug>>:-O1>)

if(WALKMAP_SANITIZE)
  # Not the check of function types, which stumbles over coroutines, nor that of fractions too large for an integer, which
  # other people's headers don't pass. Symbols name lines and no more: with all of them, the tests take 30 GB.
  add_compile_options(-O1 -g1 -fno-omit-frame-pointer
                      -fsanitize=address,undefined -fno-sanitize=function,float-cast-overflow
                      -fno-sanitize-recover=undefined)
  add_link_options(-fsanitize=address,undefined)
  add_compile_definitions(WALKMAP_SANITIZED)
endif()

# Halves the first start. walkmap_unite decides which files; with -DCMAKE_UNITY_BUILD=OFF, each is compiled alone.
option(CMAKE_UNITY_BUILD "Compile several files of a folder as one" ON)

# Some libraries ask for it; a precompiled header serves only files with the same definitions.
add_compile_definitions(_REENTRANT)

find_program(CCACHE ccache)
if(CCACHE)
  # It asks the compiler what a file depends on, as it can't read Clang's precompiled headers itself.
  add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
  set(CMAKE_CXX_COMPILER_LAUNCHER
      ${CMAKE_COMMAND} -E env CCACHE_DEPEND=true
      CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()
find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()
