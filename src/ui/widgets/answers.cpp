#include "ui/widgets/answers.h"

#include "engine/canvas/event_system.h"
#include "engine/canvas/selectable.h"
#include "ui/roots/back_key.h"

namespace ui {

using engine::Button;
using engine::EventSystem;

std::vector<Button*> Answers::buttons() const { return object().GetAllInChildren<Button>(); }

void Answers::OnUpdate() {
  Decision::OnUpdate();
  if (isShown()) backKey_ = nullptr;
  if (!isShown() && !backKey_) backKey_ = BackKey::Hold();
  auto all = buttons();
  if (all.size() > 1) std::erase(all, m_Further.get());
  EventSystem* events = EventSystem::Find();
  if (all.size() != 1 || !isShown() || age() < EventSystem::kHaste || events == nullptr) return;
  if (events->TakeReturn(all[0]->object())) all[0]->Click();
}

}  // namespace ui
