# Language level, warnings, and the faster tools where the machine has them.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_CXX_FLAGS_RELWITHDEBINFO "-O2 -g1")
set(CMAKE_CXX_FLAGS_DEBUG "-O1 -g -fno-omit-frame-pointer")

add_library(walkmap_warnings INTERFACE)
# -Wrestrict reports std::string's own code in GCC 12.
target_compile_options(walkmap_warnings INTERFACE -Wall -Wextra -Wnon-virtual-dtor -Woverloaded-virtual -Werror
                                                  $<$<CXX_COMPILER_ID:GNU>:-Wno-restrict>)

if(WALKMAP_SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined)
  add_link_options(-fsanitize=address,undefined)
  # The sanitizers' checks make GCC 12 see uninitialised values in the standard library.
  target_compile_options(walkmap_warnings INTERFACE -Wno-maybe-uninitialized)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  # Paths relative to the checkout let every build folder and clone share one cache.
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR}
                                  CCACHE_NOHASHDIR=true ${CCACHE})
endif()
find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()
