#include "ui/field_dialogs/reward_line.h"

#include "engine/canvas/layout_group.h"
#include "framework/text/numbers.h"
#include "ui/dialogs/client_text.h"
#include "ui/gestures/touch_receiver.h"
#include "ui/theme/parts.h"

namespace ui {

using namespace engine;
using state::RewardWork;

namespace {

LineNote FailureOf(const RewardWork& reward) {
  if (!RewardWork::IsFailure(&reward)) return {};
  const std::string why = reward.failure() ? RewardWork::GetReceiveErrorMessage(&reward, false) : "";
  return {why.empty() ? ClientText("REWARD_RECEIVE_MULTIPLE_FAIL") : why, true};
}

}  // namespace

void AddRewardLine(Object& column, const RewardWork& reward, std::function<void()> onClick, LineNote note) {
  constexpr float kHeight = 76, kIcon = 60, kInfo = 26, kCount = 110, kLeft = kIcon + 20;
  Image& line = theme::AddArea(column, "Line", {RectOf(column).size().x, kHeight});
  auto& size = line.object().Add<LayoutElement>();
  size.SetPreferred(1, kHeight);
  size.SetFlexible(0, 1);
  line.object().Add<TouchReceiver>().AddOpen(std::move(onClick));
  RewardIcon& icon = AddRewardIcon(line.object(), kIcon);
  RectOf(icon.object()).Place({0, .5f}, {8 + kIcon / 2, 0}, glm::vec2(kIcon));
  icon.Set(reward);
  theme::AddIcon(line.object(), theme::Icon::Info, theme::kInkSoft, kInfo)
      .rect()
      .Place({1, .5f}, {-theme::kGap - kInfo / 2, 0}, glm::vec2(kInfo));
  if (note.words.empty()) note = FailureOf(reward);
  const bool hasNote = !note.words.empty();
  Text& name = theme::AddText(line.object(), "Name", reward.name(), theme::kTextSize, theme::kInk,
                              TextAnchor::MiddleLeft);
  name.rect().Fill(kLeft, hasNote ? 26 : 0, kCount, 0);
  Text& count = theme::AddText(line.object(), "Count",
                               ClientText("SYSTEM_ICON_SIGN_TIMES") + framework::GroupDigits(reward.count()),
                               theme::kTextSize, theme::kPrimary, TextAnchor::MiddleRight);
  count.rect().Place({1, .5f}, {-1.5f * theme::kGap - kInfo - kCount / 2, hasNote ? 13 : 0}, {kCount, 50});
  if (!hasNote) return;
  theme::AddText(line.object(), "Note", note.words, theme::kLeastSize,
                 note.isWarning ? theme::kDanger : theme::kInkSoft, TextAnchor::MiddleLeft)
      .rect()
      .Fill(kLeft, 8, 8, 46);
}

}  // namespace ui
