#include "ui/field_dialogs/item_box_expansion_dialog.h"

#include <fmt/format.h>

#include "framework/objects/call.h"
#include "state/game/game_work.h"
#include "state/game/game_work_updater.h"
#include "state/game/session/item_box.h"
#include "ui/dialogs/message_box.h"
#include "ui/items/item_use.h"
#include "ui/text/text_tag.h"

namespace ui {

using framework::Call;

namespace {

void ShowNoMoreExpansion(const ItemBoxExpansionDialog::Answers& answers) {
  MessageBox::Show(
      ClientText("ITEM_BOX_ADD_SLOT_FAIL"), ClientText("SYSTEM_DIALOG_ATTENTION"),
      [answers] { Call(answers.onFailure, ItemBoxExpansionDialog::FailureReason::NoMoreExpansion); },
      MessageBox::WARNING_PARAMETER);
}

void UseItem(const state::ItemWork& item, const ItemBoxExpansionDialog::Answers& answers) {
  const std::string words = UsedWords(item.itemId);
  state::GameWorkUpdater::UseExpansionItem(
      [=] {
        Call(answers.onUpdatedInventoryCount);
        MessageBox::Show(words, ClientText("SYSTEM_DIALOG_INFORMATION"), answers.onSuccess,
                         MessageBox::FANFARE_PARAMETER);
      },
      [=] { ShowNoMoreExpansion(answers); });
}

}  // namespace

void ItemBoxExpansionDialog::Open(Answers answers) {
  const auto item = state::GameWork::instance()->itemBox().GetExpansionItemWork();
  if (item == nullptr) return ShowNoMoreExpansion(answers);
  auto* window = Request<ItemBoxExpansionDialog>();
  if (window == nullptr) return;
  window->m_Answers = std::move(answers);
  const std::string places =
      std::to_string(state::GameWork::instance()->itemBox().GetExpansionItemValue(item->itemId));
  ShowMarkedUp(*window->m_TextUsingItem,
               TextTag::ReplaceValue(ClientText("ITEM_BOX_ADD_SLOT_ITEM"), item->name, places));
  const std::string times = ClientText("SYSTEM_ICON_SIGN_TIMES");
  window->m_TextCount->SetText(fmt::format("{}{} → {}{}", times, item->bagCount, times, item->bagCount - 1));
  window->FieldDialog::Open();
}

void ItemBoxExpansionDialog::OnClickUseItem() {
  Answer([this] {
    if (const auto item = state::GameWork::instance()->itemBox().GetExpansionItemWork()) {
      UseItem(*item, m_Answers);
    } else {
      ShowNoMoreExpansion(m_Answers);
    }
  });
}

void ItemBoxExpansionDialog::OnClickCancelUseItem() {
  Answer([this] { Call(m_Answers.onFailure, FailureReason::Canceled); });
}

}  // namespace ui
