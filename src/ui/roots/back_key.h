#pragma once

#include <functional>
#include <memory>

#include "engine/scene/object.h"

namespace App::UI {

// The back key as the interface uses it. The screen flow fills these at start-up; until then there is no back
// key, and nothing happens.
struct BackKeyHook {
  // Holds the key off while the handle lives. A screen change may void the lock earlier; letting go of the
  // handle is harmless then.
  std::function<std::shared_ptr<void>()> lock = [] { return nullptr; };
  // The key runs `backward` while the entry is on top of its kind. Irregular entries answer despite locks.
  std::function<void(engine::Object& owner, bool irregular, std::function<void()> backward)> push =
      [](engine::Object&, bool, const std::function<void()>&) {};
  std::function<void(engine::Object& owner, bool irregular)> pop = [](engine::Object&, bool) {};
};
inline BackKeyHook backKey;

}  // namespace App::UI
