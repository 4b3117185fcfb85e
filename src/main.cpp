// walkmap: walk, and paint the map of Japan.

#include <fmt/format.h>

#include <cstdio>
#include <exception>
#include <string_view>

#include "app/platform/platform.h"
#include "devtools/showcase/showcase.h"

int main(int count, char** words) {
  if (count > 1 && std::string_view(words[1]) == "--help") {
    fmt::print("{}", App::kUsage);
    return 0;
  }
  try {
    App::Platform platform(App::ParseOptions({words + 1, words + count}));
    DevTools::BuildShowcase();
    platform.Run();
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
