# Installed libraries, found once. Folders link them by the names below.
find_package(PkgConfig REQUIRED)
pkg_check_modules(SDL2 REQUIRED IMPORTED_TARGET sdl2)             # PkgConfig::SDL2
pkg_check_modules(SDL2_IMAGE REQUIRED IMPORTED_TARGET SDL2_image) # PkgConfig::SDL2_IMAGE
pkg_check_modules(DESKTOPS REQUIRED IMPORTED_TARGET x11 wayland-client) # PkgConfig::DESKTOPS
pkg_check_modules(EPOXY REQUIRED IMPORTED_TARGET epoxy)           # PkgConfig::EPOXY
pkg_check_modules(FREETYPE REQUIRED IMPORTED_TARGET freetype2)    # PkgConfig::FREETYPE
pkg_check_modules(HARFBUZZ REQUIRED IMPORTED_TARGET harfbuzz)     # PkgConfig::HARFBUZZ
pkg_check_modules(STB REQUIRED IMPORTED_TARGET stb)               # PkgConfig::STB
pkg_check_modules(FONTCONFIG REQUIRED IMPORTED_TARGET fontconfig) # PkgConfig::FONTCONFIG
pkg_check_modules(OPENAL REQUIRED IMPORTED_TARGET openal)         # PkgConfig::OPENAL
pkg_check_modules(SNDFILE REQUIRED IMPORTED_TARGET sndfile)       # PkgConfig::SNDFILE
find_package(glm REQUIRED)            # glm::glm
find_package(Eigen3 REQUIRED)         # Eigen3::Eigen
find_package(CURL REQUIRED)           # CURL::libcurl
find_package(SQLite3 REQUIRED)        # SQLite::SQLite3
find_package(OpenSSL REQUIRED)        # OpenSSL::Crypto
find_package(ZLIB REQUIRED)           # ZLIB::ZLIB
find_package(Protobuf REQUIRED)       # protobuf::libprotobuf
find_package(Boost 1.81 CONFIG REQUIRED)  # Boost::headers (Describe, Mp11)
find_package(nlohmann_json REQUIRED)  # nlohmann_json::nlohmann_json
find_package(pugixml REQUIRED)        # pugixml::pugixml
find_package(fmt REQUIRED)            # fmt::fmt
find_package(spdlog REQUIRED)         # spdlog::spdlog
pkg_check_modules(GPS REQUIRED IMPORTED_TARGET libgps)             # PkgConfig::GPS
pkg_check_modules(HTTPLIB REQUIRED IMPORTED_TARGET cpp-httplib)     # PkgConfig::HTTPLIB: the local server and tests only
find_package(Threads REQUIRED)        # Threads::Threads
find_package(GTest REQUIRED)          # GTest::gmock
find_package(benchmark REQUIRED)      # benchmark::benchmark
include(GoogleTest)

# On Debian 13 that is -pthread. A precompiled header serves only files with the same options.
add_compile_options(${HARFBUZZ_CFLAGS_OTHER})
