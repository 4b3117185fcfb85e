#pragma once

#include "state/game/reading/hooks.h"

// Hooks for tests that don't listen to them.
inline state::Hooks QuietHooks() {
  const auto nothing = [](auto&&...) {};
  return {.notices = {nothing, nothing, nothing, nothing, nothing, nothing, nothing, nothing, nothing},
          .statistics = {nothing, nothing, nothing, nothing, nothing}};
}
