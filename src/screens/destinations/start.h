#pragma once

#include <memory>

// The screens before the map, in their order. The first one is app::Loading.
namespace screens {

class GameFace;

struct Title {
  static constexpr char kName[] = "Title";
  bool isValidPlayer = false;
  std::shared_ptr<GameFace> face{};  // already shown by the loading screen
};

// -- For a new player
struct PlayerCreation {
  static constexpr char kName[] = "PlayerCreation";
};
struct Prologue {
  static constexpr char kName[] = "Prologue";
};

// -- For others
struct Startup {
  static constexpr char kName[] = "Startup";
};

}  // namespace screens
