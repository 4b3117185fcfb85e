#include "ui/field_dialogs/reward_receive_dialog.h"

#include <algorithm>

#include "engine/canvas/text.h"
#include "framework/objects/call.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_text.h"
#include "ui/field_dialogs/reward_line.h"
#include "ui/gestures/forward_drags.h"
#include "ui/items/item_detail.h"
#include "ui/logs/information_log_manager.h"

namespace ui {

using namespace engine;
using state::RewardWork;

void RewardReceiveDialog::Show(const RewardWork::List& rewards, const std::string& title,
                               const std::string& message, std::function<void()> onClose) {
  if (rewards.empty()) return framework::Call(onClose);
  auto& window = Make<RewardReceiveDialog>();
  window.onClose_ = std::move(onClose);
  ShowMarkedUp(*window.m_TextTitle, title);
  window.m_TextTitle->object().SetActive(!title.empty());
  const bool isSingleFailure = rewards.size() == 1 && RewardWork::IsFailure(rewards[0].get());
  // If something couldn't be received, a plain sound replaces the fanfare. The present box counts as a
  // failure only for a single thing.
  const bool failed = isSingleFailure || std::ranges::any_of(rewards, [](const auto& reward) {
                        return reward->failure().has_value();
                      });
  ShowMarkedUp(*window.m_TextMessage,
               isSingleFailure ? RewardWork::GetReceiveErrorMessage(rewards[0].get(), true) : message);
  window.m_TextMessage->object().SetActive(!window.m_TextMessage->text().empty());
  for (const auto& reward : rewards) {
    const bool isReceived = failed && !RewardWork::IsFailure(reward.get());  // the other lines say why not
    AddRewardLine(*window.m_Content, *reward,
                  [&window, reward] {
                    if (!window.isDecided()) ItemDetail::Show(reward);
                  },
                  {isReceived ? ClientText("MESSAGE_BOX_GET_SINGLE") : ""});
  }
  if (auto* news = InformationLogManager::instance()) news->AddLosses(rewards);
  ForwardDrags(*window.m_Content, *window.m_Content->GetInParents<ScrollView>());
  if (!message.empty())
    window.PlayDelaySound(failed ? SoundSetting::Type::Info : SoundSetting::Type::Fanfare);
  window.Open();
}

void RewardReceiveDialog::ShowDetail(const RewardWork::List& rewards, const std::string& title) {
  if (rewards.size() == 1) return ItemDetail::Show(rewards[0]);
  Show(rewards, title, "", nullptr);
}

}  // namespace ui
