#include "app/boot/clearing_data_cache.h"

#include "app/boot/busy_sign.h"
#include "engine/scene/catalogue.h"
#include "framework/cache/file_cache.h"
#include "framework/objects/call.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/roots/ui_root.h"

namespace app {

using engine::Object;
using framework::WhileAlive;

void ClearingDataCache::Execute(std::function<void(bool cleared)> onFinish) {
  const engine::Ref<Object> layer = ui::UIRoot::FindRoot("Root System");
  const Object& object = engine::Instantiate("ClearingDataCache", &*layer, [](Object& object) {
    Object& sign = Object::Create("Busy", &object);
    BuildBusySign(sign);
    sign.SetActive(false);
    object.Add<ClearingDataCache>().m_Root = sign;
  });
  object.Get<ClearingDataCache>()->Ask(std::move(onFinish));
}

void ClearingDataCache::Ask(std::function<void(bool cleared)> onFinish) {
  const auto finish = WhileAlive(*this, [this, onFinish = std::move(onFinish)](bool cleared) {
    const engine::Ref<Object> self = object();
    framework::Call(onFinish, cleared);
    if (self) engine::Destroy(*self);  // `onFinish` may have destroyed this object
  });
  ui::MessageBox::ShowYesNo(
      ui::ClientText("SYSTEM_ABOUT_CACHE_CLEAR"), ui::ClientText("SYSTEM_DIALOG_ABOUT_CACHE_CLEAR"),
      WhileAlive(*this, [this, finish] { Run(Clear([finish] { finish(true); })); }),
      [finish] { finish(false); }, ui::MessageBox::kWarning);
}

engine::Steps ClearingDataCache::Clear(std::function<void()> onDone) {
  m_Root->SetActive(true);
  co_await engine::NextFrame{};  // shows the busy sign before the files are deleted
  framework::FileCache::ClearCacheAll();
  m_Root->SetActive(false);
  ui::MessageBox::Show(ui::ClientText("SYSTEM_CACHE_CLEAR_SUCCESS"),
                       ui::ClientText("SYSTEM_DIALOG_INFORMATION"), nullptr,
                       [onDone](ui::MessageBox::FinishType) { onDone(); });
}

}  // namespace app
