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
  const engine::Object& answer = all[0]->object();
  // What the player has tapped beside the answer, such as a row to choose, would take the key.
  const engine::Object* tapped = events->selected();
  if (tapped != nullptr && tapped->Get<engine::TextReceiver>() == nullptr && events->IsWithinReach(answer))
    events->Select(nullptr);
  if (events->TakeReturn(answer)) all[0]->Click();
}

}  // namespace ui
