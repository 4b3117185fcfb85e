#pragma once

#include "ui/text/localize_manager.h"

namespace ui {

// In the player's language.
inline std::string ClientText(std::string_view id) {
  return engine::Ref<LocalizeManager>(LocalizeManager::instance())->GetClientText(id);
}

}  // namespace ui
