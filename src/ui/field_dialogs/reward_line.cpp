#include "ui/field_dialogs/reward_line.h"

#include "engine/canvas/layout_group.h"
#include "framework/text/numbers.h"
#include "ui/dialogs/client_text.h"
#include "ui/gestures/touch_receiver.h"
#include "ui/theme/parts.h"

namespace ui {

using namespace engine;
using state::RewardWork;

void AddRewardLine(Object& column, const RewardWork& reward, std::function<void()> onClick) {
  constexpr float kHeight = 76, kIcon = 60, kCount = 110, kLeft = kIcon + 20;
  Image& line = theme::AddArea(column, "Line", {RectOf(column).size().x, kHeight});
  auto& size = line.object().Add<LayoutElement>();
  size.SetPreferred(1, kHeight);
  size.SetFlexible(0, 1);
  line.object().Add<TouchReceiver>().onClick.AddFixed([onClick = std::move(onClick)](Object&) { onClick(); });
  RewardIcon& icon = AddRewardIcon(line.object(), kIcon);
  RectOf(icon.object()).Place({0, .5f}, {8 + kIcon / 2, 0}, glm::vec2(kIcon));
  icon.Set(reward);
  const bool failed = RewardWork::IsFailure(&reward);
  Text& name = theme::AddText(line.object(), "Name", reward.name(), theme::kTextSize, theme::kInk,
                              TextAnchor::MiddleLeft);
  name.rect().Fill(kLeft, failed ? 26 : 0, kCount, 0);
  Text& count = theme::AddText(line.object(), "Count",
                               ClientText("SYSTEM_ICON_SIGN_TIMES") + framework::GroupDigits(reward.count()),
                               theme::kTextSize, theme::kPrimary, TextAnchor::MiddleRight);
  count.rect().Place({1, .5f}, {-theme::kGap - kCount / 2, failed ? 13 : 0}, {kCount, 50});
  if (!failed) return;
  const std::string why = reward.failure() ? RewardWork::GetReceiveErrorMessage(&reward, false) : "";
  Text& error =
      theme::AddText(line.object(), "Error", why.empty() ? ClientText("REWARD_RECEIVE_MULTIPLE_FAIL") : why,
                     theme::kLeastSize, theme::kDanger, TextAnchor::MiddleLeft);
  error.rect().Fill(kLeft, 8, 8, 46);
}

}  // namespace ui
