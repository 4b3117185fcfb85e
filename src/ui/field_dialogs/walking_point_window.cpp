#include "ui/field_dialogs/walking_point_window.h"

#include <fmt/format.h>

#include "framework/objects/call.h"
#include "ui/dialogs/client_text.h"
#include "ui/text/text_tag.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/sound_setting.h"

namespace App::UI {

using namespace engine;

void WalkingPointWindow::Setup(std::int32_t nowQmp, std::int32_t maxQmp, std::int32_t remainTime,
                               bool animate) {
  const glm::dvec2 points(nowQmp, maxQmp);
  if (animate) {
    m_Points.RunTo(points);
  } else {
    m_Points.Set(points);
    UpdateView(nowQmp, maxQmp);
  }
  UpdateRemainTime(remainTime);
}

void WalkingPointWindow::OnUpdate() {
  const glm::ivec2 points = m_Points.Advance(Engine::Current().clock().delta);
  UpdateView(points.x, points.y);
}

void WalkingPointWindow::UpdateView(int now, int max) {
  if (m_Shown == glm::ivec2(now, max)) return;
  m_Shown = {now, max};
  m_SliderWalkingPoints->Set(max > 0 ? static_cast<float>(now) / max : 1);
  m_TextWalkingPoints->SetText(
      now > max ? fmt::format("<color=#ff0000>{}</color><color=#000000>/{}</color>", now, max)
                : fmt::format("<color=#000000>{}/{}</color>", now, max));
}

void WalkingPointWindow::UpdateRemainTime(std::int32_t remainTime) {
  const std::int32_t minutes = remainTime > 0 ? (remainTime + 59) / 60 : 0;
  if (std::exchange(m_RemainMinutes, minutes) == minutes) return;
  const std::string time = fmt::format("{:02}:{:02}", minutes / 60, minutes % 60);
  m_TextRemainTime->SetText(minutes == 0 ? ""
                                         : TextTag::ReplaceValue(ClientText("QMPMAX_REMAIN_TIME"), time));
}

void WalkingPointWindow::SetRemoteMode(bool remoteMode, bool tutorialLock) {
  m_RemoteModeOff->SetInteractable(!tutorialLock);
  m_RemoteModeOn->SetInteractable(!tutorialLock);
  m_RemoteModeOff->object().SetActive(!remoteMode);
  m_RemoteModeOn->object().SetActive(remoteMode);
}

WalkingPointWindow& AddWalkingPointWindow(Object& parent) {
  constexpr float kWidth = 330, kHeight = 150, kSide = 16;
  Object& card = Theme::AddCard(parent, "WalkingPoints", {kWidth, kHeight}).object();
  auto& window = card.Add<WalkingPointWindow>();
  Theme::AddIcon(card, Theme::Icon::Walk, Theme::kPrimary).rect().Place({0, 1}, {34, -30}, {36, 36});
  Text& points =
      Theme::AddText(card, "TextWalkingPoints", "", Theme::kTextSize, Theme::kInk, TextAnchor::MiddleLeft);
  points.rect().Place({0, 1}, {124, -30}, {132, 36});
  Text& time = Theme::AddText(card, "TextRemainTime", "", 17, Theme::kInkSoft, TextAnchor::MiddleRight);
  time.rect().Place({1, 1}, {-124, -30}, {120, 36});
  Slider& gauge = Theme::AddProgressBar(card, "SliderWalkingPoints", kWidth - 2 * kSide - 60);
  RectOf(gauge.object()).Place({0, 1}, {(kWidth - 60) / 2, -60}, {kWidth - 2 * kSide - 60, 14});
  Button& charge = Theme::AddIconButton(card, "ButtonCharge", Theme::Icon::Plus, 48);
  RectOf(charge.object()).Place({1, 1}, {-36, -40}, glm::vec2(48));
  charge.onClick.AddFixed([&window] { Fwk::Core::Call(window.onClickWalkingPointCharge); });
  const auto addSwitch = [&](const char* textId, Theme::ButtonStyle style, auto callback) {
    const auto button = Theme::AddButton(card, "ButtonRemote", ClientText(textId), style);
    button.rect.Place({.5f, 0}, {0, 38}, {kWidth - 2 * kSide, 56});
    button.button.onClick.AddFixed([&window, callback] { Fwk::Core::Call(window.*callback); });
    button.button.object().Add<ButtonClickSound>();
    return Ref<Button>(button.button);
  };
  window.m_SliderWalkingPoints = gauge;
  window.m_TextWalkingPoints = points;
  window.m_TextRemainTime = time;
  window.m_ButtonCharge = charge;
  window.m_RemoteModeOff = addSwitch("REMOTE_MODE_BEGIN", Theme::ButtonStyle::Primary,
                                     &WalkingPointWindow::onClickRemoteModeBegin);
  window.m_RemoteModeOn =
      addSwitch("REMOTE_MODE_END", Theme::ButtonStyle::Secondary, &WalkingPointWindow::onClickRemoteModeEnd);
  return window;
}

}  // namespace App::UI
