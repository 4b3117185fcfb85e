#include "ui/text/localize.h"

#include "engine/canvas/text.h"
#include "ui/text/localize_manager.h"
#include "ui/text/text_tag.h"

namespace ui {

void Localize::SetId(const std::string& id) {
  if (id == id_) return;
  id_ = id;
  OnLocalize();
}

void Localize::SetValue(const std::string& text) {
  if (auto* label = object().Get<engine::Text>()) label->SetText(text);
}

void Localize::OnLocalize() {
  const LocalizeManager* texts = LocalizeManager::instance();
  auto* label = object().Get<engine::Text>();
  if (texts != nullptr && label != nullptr && !id_.empty()) {
    label->SetText(TextTag::Replace(*label, texts->GetClientText(id_)));
  }
}

void Localize::OnEnable() {
  if (auto* texts = LocalizeManager::instance()) {
    listener_ = texts->onLocalize.Add(*this, [this](LocalizeManager&) { OnLocalize(); });
  }
  if (started_) OnLocalize();
}

void Localize::OnStart() {
  started_ = true;
  OnLocalize();
}

void Localize::OnDisable() {
  if (auto* texts = LocalizeManager::instance()) texts->onLocalize.Remove(listener_);
}

}  // namespace ui
