#include "ui/text/localize.h"

#include "engine/canvas/text.h"
#include "ui/text/text_tag.h"

namespace ui {

void Localize::SetId(const std::string& id) {
  if (id == m_Id) return;
  m_Id = id;
  OnLocalize();
}

void Localize::SetValue(const std::string& text) {
  if (auto* label = object().Get<engine::Text>()) label->SetText(text);
}

void Localize::OnLocalize() {
  const LocalizeManager* texts = LocalizeManager::instance();
  auto* label = object().Get<engine::Text>();
  if (texts != nullptr && label != nullptr && !m_Id.empty()) {
    label->SetText(TextTag::Replace(*label, texts->GetClientText(m_Id)));
  }
}

void Localize::OnEnable() {
  if (auto* texts = LocalizeManager::instance()) {
    m_Listener = texts->onLocalize.Add(*this, [this](LocalizeManager&) { OnLocalize(); });
  }
  if (m_Started) OnLocalize();
}

void Localize::OnStart() {
  m_Started = true;
  OnLocalize();
}

void Localize::OnDisable() {
  if (auto* texts = LocalizeManager::instance()) texts->onLocalize.Remove(m_Listener);
}

}  // namespace ui
