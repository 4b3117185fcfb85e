# Language level, warnings, and the faster tools where the machine has them.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
# With the checks of the standard library: an index beyond the end stops the game at once, and names its line.
# Symbols name lines and no more: with all of them, the sanitized tests take 30 GB.
set(CMAKE_CXX_FLAGS_RELWITHDEBINFO "-O2 -g1 -D_GLIBCXX_ASSERTIONS")
set(CMAKE_CXX_FLAGS_DEBUG "-O1 -g1 -fno-omit-frame-pointer")

add_library(walkmap_warnings INTERFACE)
target_compile_options(walkmap_warnings INTERFACE -Wall -Wextra -Wnon-virtual-dtor -Woverloaded-virtual -Werror)

# For what is compiled more often than it runs for long: tests, and code made from a schema.
add_library(walkmap_light INTERFACE)
target_compile_options(walkmap_light INTERFACE -O1)

if(WALKMAP_SANITIZE)
  # Not the check of function types, which stumbles over coroutines, nor that of fractions too large for an integer, which
  # other people's headers don't pass.
  add_compile_options(-fsanitize=address,undefined -fno-sanitize=function,float-cast-overflow
                      -fno-sanitize-recover=undefined)
  add_link_options(-fsanitize=address,undefined)
  add_compile_definitions(WALKMAP_SANITIZED)
endif()

# Some libraries ask for it; a precompiled header serves only files with the same definitions.
add_compile_definitions(_REENTRANT)
add_compile_options("SHELL:-Xclang -fno-pch-timestamp")  # for ccache

find_program(CCACHE ccache)
if(CCACHE)
  # Paths relative to the checkout let every build folder and clone share one cache. It takes precompiled
  # headers only when told to be lenient.
  set(CMAKE_CXX_COMPILER_LAUNCHER
      ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=true
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
endif()
find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()
