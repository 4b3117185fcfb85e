#include "ui/field_dialogs/walking_point_window.h"

#include <fmt/format.h>

#include "framework/objects/call.h"
#include "framework/text/numbers.h"
#include "ui/dialogs/client_text.h"
#include "ui/text/localize.h"
#include "ui/text/text_tag.h"
#include "ui/text/time_left.h"
#include "ui/theme/building.h"
#include "ui/theme/screen_parts.h"
#include "ui/widgets/sound_setting.h"
#include "ui/widgets/state_colour.h"

namespace ui {

using namespace engine;
using framework::GroupDigits;

void WalkingPointWindow::Setup(std::int32_t nowQmp, std::int32_t maxQmp, std::int32_t remainTime,
                               bool animate) {
  const glm::dvec2 points(nowQmp, maxQmp);
  if (animate) {
    points_.RunTo(points);
  } else {
    points_.Set(points);
    UpdateView(nowQmp, maxQmp);
  }
  UpdateRemainTime(remainTime);
}

void WalkingPointWindow::OnUpdate() {
  const glm::ivec2 points = points_.Advance(Engine::Current().clock().delta);
  UpdateView(points.x, points.y);
}

void WalkingPointWindow::UpdateView(int now, int max) {
  if (shown_ == glm::ivec2(now, max)) return;
  shown_ = {now, max};
  m_SliderWalkingPoints->Set(max > 0 ? static_cast<float>(now) / max : 1);
  // Points above the maximum are shown in green.
  std::string held = GroupDigits(now);
  if (now > max) held = "<color=#1F7651>" + held + "</color>";
  m_TextWalkingPoints->SetText(held + "/" + GroupDigits(max));
}

void WalkingPointWindow::UpdateRemainTime(std::int32_t remainTime) {
  const std::int32_t minutes = remainTime > 0 ? (remainTime + 59) / 60 : 0;
  if (std::exchange(remainMinutes_, minutes) == minutes) return;
  m_TextRemainTime->SetText(
      minutes == 0 ? "" : TextTag::ReplaceValue(ClientText("QMPMAX_REMAIN_TIME"), DurationText(minutes)));
}

void WalkingPointWindow::SetRemoteMode(bool remoteMode, bool tutorialLock) {
  m_RemoteModeOff->object().SetActive(!remoteMode && !tutorialLock);
  m_RemoteModeOn->object().SetActive(remoteMode && !tutorialLock);
}

WalkingPointWindow& AddWalkingPointWindow(Object& parent) {
  constexpr float kWidth = 436, kHeight = 48, kCharge = 40, kGauge = 72;
  Object& pill = Object::Create("WalkingPoints", &parent);
  RectOf(pill).SetSizeDelta({kWidth, kHeight});
  theme::AddShadow(pill, kHeight / 2, .2f, 3);
  theme::AddArea(pill, "Paper", {}, theme::kGlass, kHeight / 2).rect().Fill();
  auto& window = pill.Add<WalkingPointWindow>();
  theme::AddIcon(pill, theme::Icon::Walk, theme::kPrimary).rect().Place({0, .5f}, {26, 0}, glm::vec2(32));
  Text& points =
      theme::AddText(pill, "TextWalkingPoints", "", theme::kSmallSize, theme::kInk, TextAnchor::MiddleLeft);
  points.rect().Place({0, .5f}, {103, 0}, {110, 36});
  Slider& gauge = theme::AddProgressBar(pill, "SliderWalkingPoints", kGauge, Colour(1));
  gauge.object().Add<SliderValueColor>().SetColorSettings({{.2f, theme::kAccent}, {1, theme::kPrimary}});
  RectOf(gauge.object()).Place({0, .5f}, {206, 0}, {kGauge, 14});
  Text& time = theme::AddText(pill, "TextRemainTime", "", 16, theme::kInkSoft, TextAnchor::MiddleRight);
  time.rect().Place({1, .5f}, {-121, 0}, {142, 36});
  Button& charge = theme::AddIconButton(pill, "ButtonCharge", theme::Icon::Plus, kCharge);
  RectOf(charge.object()).Place({1, .5f}, {-kHeight / 2, 0}, glm::vec2(kCharge));
  charge.onClick.AddFixed([&window] { framework::Call(window.onClickWalkingPointCharge); });
  const auto addSwitch = [&](const char* textId, theme::ButtonStyle style, auto callback) {
    const auto button = theme::AddButton(parent, "ButtonRemote", "", style);
    button.label.object().Add<Localize>(textId);
    button.button.onClick.AddFixed([&window, callback] { framework::Call(window.*callback); });
    button.button.object().Add<ButtonClickSound>();
    return Ref<Button>(button.button);
  };
  window.m_SliderWalkingPoints = gauge;
  window.m_TextWalkingPoints = points;
  window.m_TextRemainTime = time;
  window.m_RemoteModeOff = addSwitch("REMOTE_MODE_BEGIN", theme::ButtonStyle::Secondary,
                                     &WalkingPointWindow::onClickRemoteModeBegin);
  window.m_RemoteModeOn =
      addSwitch("REMOTE_MODE_END", theme::ButtonStyle::Primary, &WalkingPointWindow::onClickRemoteModeEnd);
  return window;
}

}  // namespace ui
