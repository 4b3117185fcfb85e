#include "screens/inbox/outcome.h"

#include <algorithm>

#include "network/services/resource.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/field_dialogs/item_box_expansion_dialog.h"
#include "ui/field_dialogs/reward_receive_dialog.h"

namespace screens {

using ui::ClientText;
using ui::MessageBox;

void ShowOutcome(const Letters& taken, std::function<void()> again) {
  const std::string title = ClientText("SYSTEM_DIALOG_INFORMATION");
  if (taken.empty())
    return MessageBox::Show(ClientText("ERROR_PRESENT_RECEIVE_NONE"), title, MessageBox::kWarning);
  const auto isRefused = [](const Letter& letter) { return letter.refusal.has_value(); };
  const auto hasNoRoom = [](const Letter& letter) { return letter.refusal == Letter::Refusal::Inventory; };
  const auto offer = [isFull = std::ranges::any_of(taken, hasNoRoom), again = std::move(again)] {
    if (isFull) ui::ItemBoxExpansionDialog::OfferRoom(again);
  };
  state::RewardWork::List gifts;
  for (const bool refused : {false, true}) {  // what the player has received comes first
    for (const Letter& letter : taken) {
      if (letter.gift && isRefused(letter) == refused) gifts.push_back(letter.gift);
    }
  }
  if (taken.size() == 1 && hasNoRoom(taken[0])) return offer();
  if (gifts.empty() || (taken.size() == 1 && isRefused(taken[0]))) {
    return MessageBox::Show(OutcomeText(taken[0]), title,
                            isRefused(taken[0]) ? MessageBox::kWarning : MessageBox::kFanfare);
  }
  const char* const ofSeveral =
      std::ranges::any_of(taken, isRefused) ? "INBOX_TAKEN_PARTLY" : "MESSAGE_BOX_GET_SINGLE";
  ui::RewardReceiveDialog::Show(state::RewardWork::Merge(gifts), title,
                                taken.size() == 1 ? OutcomeText(taken[0]) : ClientText(ofSeveral), offer);
}

}  // namespace screens
