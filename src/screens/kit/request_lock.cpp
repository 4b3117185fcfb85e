#include "screens/kit/request_lock.h"

#include "app/system_ui/system_ui.h"
#include "ui/roots/back_key.h"

namespace screens {

namespace {

struct Hold {
  explicit Hold(ScreenView& view) : view(view) { view.Hold(); }
  ~Hold() {
    if (view) view->Release();
  }
  Hold(const Hold&) = delete;
  Hold& operator=(const Hold&) = delete;

  engine::Ref<ScreenView> view;
  std::shared_ptr<void> backKey = ui::BackKey::Hold(), sign = app::SystemUI::AddConnecting();
};

}  // namespace

RequestLock::RequestLock(engine::Component& screen, ScreenView& view)
    : m_Screen(screen), m_Hold(std::make_shared<std::shared_ptr<void>>(std::make_shared<Hold>(view))) {}

}  // namespace screens
