#include "ui/dialogs/client_text.h"

#include "ui/text/localize_manager.h"

namespace ui {

std::string ClientText(std::string_view id) {
  return engine::Ref<LocalizeManager>(LocalizeManager::instance())->GetClientText(id);
}

}  // namespace ui
