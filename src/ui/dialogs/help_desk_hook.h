#pragma once

#include <functional>

#include "engine/services/services.h"

namespace ui {

// What windows open of the help desk. The game's own help desk, which knows the category of the news and
// fills in the form, takes these over at start-up.
struct HelpDeskHook {
  std::function<void()> showNews = [] { engine::Services::Current().helpDesk->ShowHelpCenter(); };
  std::function<void()> showInquiry = [] { engine::Services::Current().helpDesk->ShowRequestForm({}); };
};
inline HelpDeskHook helpDesk;

}  // namespace ui
