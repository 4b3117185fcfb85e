#include "ui/field_dialogs/reward_receive_dialog.h"

#include <algorithm>

#include "engine/canvas/layout_group.h"
#include "framework/objects/call.h"
#include "framework/text/numbers.h"
#include "ui/dialogs/message_text.h"
#include "ui/gestures/forward_drags.h"
#include "ui/gestures/touch_receiver.h"
#include "ui/items/item_detail.h"
#include "ui/theme/parts.h"

namespace ui {

using namespace engine;
using state::RewardWork;

void RewardReceiveDialog::Show(const RewardWork::List& rewards, const std::string& title,
                               const std::string& message, std::function<void()> onClose) {
  if (rewards.empty()) return framework::Call(onClose);
  auto& window = Make<RewardReceiveDialog>();
  window.m_OnClose = std::move(onClose);
  ShowMarkedUp(*window.m_TextTitle, title);
  const auto isFailure = [](const auto& reward) { return RewardWork::IsFailure(reward.get()); };
  const bool failed = std::ranges::any_of(rewards, isFailure);
  const bool isSingleFailure = failed && rewards.size() == 1;
  ShowMarkedUp(*window.m_TextMessage,
               isSingleFailure ? RewardWork::GetReceiveErrorMessage(rewards[0].get(), true) : message);
  for (const auto& reward : rewards) {
    window.AddLine(reward);
    reward->AddInfomationLog();
  }
  ForwardDrags(*window.m_Content, *window.m_Content->GetInParents<ScrollView>());
  window.PlayDelaySound(failed ? SoundSetting::Type::Info : SoundSetting::Type::Fanfare);
  SoundSetting::PlaySound(SoundSetting::Type::Popup);
  window.Open();
}

void RewardReceiveDialog::AddLine(const std::shared_ptr<const RewardWork>& reward) {
  constexpr float kHeight = 76, kIcon = 60, kCount = 110, kLeft = kIcon + 20;
  Image& line = theme::AddArea(*m_Content, "Line", {RectOf(*m_Content).size().x, kHeight});
  auto& size = line.object().Add<LayoutElement>();
  size.SetPreferred(1, kHeight);
  size.SetFlexible(0, 1);
  line.object().Add<TouchReceiver>().onClick.AddFixed([this, reward](Object&) {
    if (!isDecided()) ItemDetail::Show(reward);
  });
  RewardIcon& icon = AddRewardIcon(line.object(), kIcon);
  RectOf(icon.object()).Place({0, .5f}, {8 + kIcon / 2, 0}, glm::vec2(kIcon));
  icon.Set(*reward);
  const bool failed = RewardWork::IsFailure(reward.get());
  Text& name = theme::AddText(line.object(), "Name", reward->name(), theme::kTextSize, theme::kInk,
                              TextAnchor::MiddleLeft);
  name.rect().Fill(kLeft, failed ? 26 : 0, kCount, 0);
  Text& count = theme::AddText(line.object(), "Count",
                               ClientText("SYSTEM_ICON_SIGN_TIMES") + framework::GroupDigits(reward->count()),
                               theme::kTextSize, theme::kPrimary, TextAnchor::MiddleRight);
  count.rect().Place({1, .5f}, {-theme::kGap - kCount / 2, failed ? 13 : 0}, {kCount, 50});
  if (!failed) return;
  const std::string why = reward->failure() ? RewardWork::GetReceiveErrorMessage(reward.get(), false) : "";
  Text& error =
      theme::AddText(line.object(), "Error", why.empty() ? ClientText("REWARD_RECEIVE_MULTIPLE_FAIL") : why,
                     theme::kLeastSize, theme::kDanger, TextAnchor::MiddleLeft);
  error.rect().Fill(kLeft, 8, 8, 46);
}

}  // namespace ui
