#pragma once

#include "ui/text/localize_manager.h"

namespace App::UI {

// In the player's language.
inline std::string ClientText(std::string_view id) {
  return engine::Ref<LocalizeManager>(LocalizeManager::instance())->GetClientText(id);
}

}  // namespace App::UI
