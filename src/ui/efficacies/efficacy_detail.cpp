#include "ui/efficacies/efficacy_detail.h"

#include "engine/canvas/event_system.h"
#include "framework/clock/time_manager.h"
#include "framework/objects/call.h"
#include "ui/dialogs/dialog_template.h"
#include "ui/text/time_left.h"

namespace ui {

using namespace engine;

void EfficacyDetail::Show(Parameter efficacy) {
  EfficacyDetail* open = FindOpen<EfficacyDetail>();
  EfficacyDetail& window = open != nullptr ? *open : Make<EfficacyDetail>();
  window.m_Background->SetActive(efficacy.block);
  window.m_TimePlate->SetActive(efficacy.expireTime > 0);
  ShowMarkedUp(*window.m_TextName, efficacy.name);
  ShowMarkedUp(*window.m_TextDescription, efficacy.description);
  window.m_EfficacyIcon->SetEfficacyIconType(efficacy.iconType, efficacy.appliedTime, efficacy.expireTime);
  window.onClosed_ = std::move(efficacy.onClosed);
  window.OnUpdate();
  window.Open();
}

void EfficacyDetail::Hide() {
  if (EfficacyDetail* open = FindOpen<EfficacyDetail>()) open->OnPointerClick();
}

void EfficacyDetail::OnUpdate() {
  const std::int64_t now = framework::TimeManager::instance()->GetUnixTime();
  m_EfficacyIcon->UpdateTime(now);
  m_TextTime->SetText(TimeLeftText(m_EfficacyIcon->appliedTime() + m_EfficacyIcon->expireTime() - now));
  auto* events = EventSystem::Find();  // for the Return key, which has no button here
  if (events != nullptr && events->TakeReturn(m_Panel->object())) OnPointerClick();
}

void EfficacyDetail::OnClosed() { framework::Call(onClosed_); }

void AddEfficacyTemplates() {
  AddDialog<EfficacyDetail>({}, [](EfficacyDetail& w, DialogFrame& f) {
    w.m_Background = f.shade().object();
    Object& sign = f.AddRow("Sign", 130);
    w.m_EfficacyIcon = AddEfficacyIcon(sign, EfficacyIcon::Size::L);
    w.m_EfficacyIcon->SetEnabledOfButton(false);
    w.m_TextName = f.AddTitle();
    w.m_TextDescription = f.AddText();
    Object& plate = f.AddRow("TimePlate", 48);
    Image& area = theme::AddArea(plate, "Area", {220, 48}, theme::kPaperDeep, 24);
    theme::AddIcon(area.object(), theme::Icon::Clock, theme::kPrimary, 28)
        .rect()
        .Place({0, .5f}, {30, 0}, {28, 28});
    Text& time = theme::AddText(area.object(), "Time", "", theme::kTextSize, theme::kPrimary);
    time.rect().Fill(48, 0, 16, 0);
    w.m_TextTime = time;
    w.m_TimePlate = plate;
    for (Object* part : {&f.shade().object(), &f.panel().object()}) {
      part->GetOrAdd<PointerTrigger>().Add(PointerTrigger::Click, [&w](auto&) { w.OnPointerClick(); });
    }
  });
}

}  // namespace ui
