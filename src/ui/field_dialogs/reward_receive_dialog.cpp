#include "ui/field_dialogs/reward_receive_dialog.h"

#include <algorithm>

#include "engine/canvas/layout_group.h"
#include "framework/objects/call.h"
#include "framework/text/numbers.h"
#include "ui/dialogs/phrases.h"
#include "ui/theme/screen_parts.h"

namespace App::UI {

using namespace engine;
using Work::QuestIconKind;
using Work::RewardWork;

namespace {

Theme::Icon IconOf(QuestIconKind type) {
  switch (type) {
    case QuestIconKind::Exp:
      return Theme::Icon::Star;
    case QuestIconKind::Qmp:
      return Theme::Icon::Walk;
    case QuestIconKind::TreasureBoxKey:
      return Theme::Icon::Lock;
    case QuestIconKind::WalkStone:
      return Theme::Icon::Stone;
    default:
      return Theme::Icon::Gift;
  }
}

}  // namespace

void RewardReceiveDialog::Show(const RewardWork::List& rewards, const std::string& title,
                               const std::string& message, std::function<void()> onClose) {
  if (rewards.empty()) return Fwk::Core::Call(onClose);
  auto& window = Make<RewardReceiveDialog>();
  window.m_OnClose = std::move(onClose);
  ShowMarkedUp(*window.m_TextTitle, title);
  const auto isFailure = [](const auto& reward) { return RewardWork::IsFailure(reward.get()); };
  const bool failed = std::ranges::any_of(rewards, isFailure);
  const bool isSingleFailure = failed && rewards.size() == 1;
  ShowMarkedUp(*window.m_TextMessage,
               isSingleFailure ? RewardWork::GetReceiveErrorMessage(rewards[0].get(), true) : message);
  for (const auto& reward : rewards) {
    window.AddLine(*reward);
    reward->AddInfomationLog();
  }
  window.PlayDelaySound(failed ? SoundSetting::Type::Info : SoundSetting::Type::Fanfare);
  SoundSetting::PlaySound(SoundSetting::Type::Popup);
  window.Open();
}

void RewardReceiveDialog::AddLine(const RewardWork& reward) {
  constexpr float kHeight = 64, kIcon = 36, kCount = 120, kLeft = Theme::kGap + kIcon + 12;
  Image& line = Theme::AddArea(*m_Content, "Line", {RectOf(*m_Content).size().x, kHeight});
  auto& size = line.object().Add<LayoutElement>();
  size.SetPreferred(1, kHeight);
  size.SetFlexible(0, 1);
  Theme::AddIcon(line.object(), IconOf(reward.type()), Theme::kPrimary, kIcon)
      .rect()
      .Place({0, .5f}, {Theme::kGap + kIcon / 2, 0}, glm::vec2(kIcon));
  const bool failed = RewardWork::IsFailure(&reward);
  Text& name = Theme::AddText(line.object(), "Name", reward.name(), Theme::kTextSize, Theme::kInk,
                              TextAnchor::MiddleLeft);
  name.rect().Fill(kLeft, failed ? 22 : 0, kCount, 0);
  Text& count = Theme::AddText(line.object(), "Count", "×" + Fwk::Core::GroupDigits(reward.count()),
                               Theme::kTextSize, Theme::kPrimary, TextAnchor::MiddleRight);
  count.rect().Place({1, .5f}, {-Theme::kGap - kCount / 2, 0}, {kCount, kHeight});
  if (!failed) return;
  Text& error = Theme::AddText(line.object(), "Error", ClientText("REWARD_RECEIVE_MULTIPLE_FAIL"),
                               Theme::kLeastSize, Theme::kDanger, TextAnchor::MiddleLeft);
  error.rect().Fill(kLeft, 6, kCount, 38);
}

}  // namespace App::UI
