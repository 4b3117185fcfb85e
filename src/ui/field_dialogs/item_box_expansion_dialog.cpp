#include "ui/field_dialogs/item_box_expansion_dialog.h"

#include <fmt/format.h>

#include "engine/canvas/text.h"
#include "framework/objects/call.h"
#include "framework/text/numbers.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/players.h"
#include "state/game/game.h"
#include "state/game/player_work.h"
#include "state/game/session/item_box.h"
#include "ui/dialogs/message_box.h"
#include "ui/field_dialogs/item_box_window.h"
#include "ui/items/item_use.h"
#include "ui/text/text_tag.h"

namespace ui {

using framework::Call;
using framework::GroupDigits;

namespace {

void ShowNoMoreExpansion(const ItemBoxExpansionDialog::Answers& answers) {
  MessageBox::Show(
      ClientText("ITEM_BOX_ADD_SLOT_FAIL"), ClientText("SYSTEM_DIALOG_ATTENTION"),
      [answers] { Call(answers.onFailure, ItemBoxExpansionDialog::FailureReason::NoMoreExpansion); },
      MessageBox::kWarning);
}

// Returns a text that names the item with which the box can be expanded, and the rank from which on the shop
// sells it, if the player hasn't reached it yet.
std::string NeededWords(const state::Game& game) {
  if (game.work.itemBox().isAsLargeAsItGets()) return ClientText("ITEM_BOX_ADD_SLOT_FAIL");
  const std::string item = game.work.itemBox().nameOfExpansionItem();
  const auto* player = game.work.playerWork();
  const auto rank =
      game.tables.playerRankDictionary().First([](const auto& row) { return row.convenientFunction; });
  if (player == nullptr || player->convenientFunctionEnabled() || rank == nullptr)
    return TextTag::ReplaceValue(ClientText("ITEM_BOX_ADD_SLOT_NEEDS"), item);
  return TextTag::ReplaceValue(ClientText("ITEM_BOX_ADD_SLOT_NEEDS_RANK"), item, std::to_string(rank->rank));
}

// Explains why the box can't be expanded, and offers to make room by using items.
void TellWhyNot(const state::Game& game, const ItemBoxExpansionDialog::Answers& answers) {
  const auto fail = [answers] {
    Call(answers.onFailure, ItemBoxExpansionDialog::FailureReason::NoMoreExpansion);
  };
  const std::string words = NeededWords(game);
  if (ItemBoxWindow::isOpen()) return MessageBox::Show(words, ClientText("SYSTEM_DIALOG_INFORMATION"), fail);
  MessageBox::ShowYesNo(
      words + "\n" + ClientText("ITEM_BOX_LOOK"), ClientText("SYSTEM_DIALOG_INFORMATION"),
      [fail] { ItemBoxWindow::Show(fail); }, fail);
}

void Use(state::Game& game, std::int32_t itemId, const ItemBoxExpansionDialog::Answers& answers) {
  const auto used = [answers,
                     words = UsedWords(game, itemId, game.work.itemBox().GetExpansionItemValue(itemId))] {
    Call(answers.onUpdatedInventoryCount);
    MessageBox::Show(words, ClientText("SYSTEM_DIALOG_INFORMATION"), answers.onSuccess, MessageBox::kFanfare);
  };
  const auto left = [answers] { Call(answers.onFailure, ItemBoxExpansionDialog::FailureReason::Canceled); };
  UseItem(game, itemId, 1, {used, [answers] { ShowNoMoreExpansion(answers); }, left});
}

}  // namespace

void ItemBoxExpansionDialog::Open(Answers answers) {
  if (auto* window = Request<ItemBoxExpansionDialog>()) window->Setup(std::move(answers));
}

void ItemBoxExpansionDialog::OfferRoom(OnClick onRoom) {
  MessageBox::ShowYesNo(
      ClientText("ERROR_PRESENT_BOX_OVER"), ClientText("SYSTEM_DIALOG_ATTENTION"),
      [onRoom = std::move(onRoom)] { Open({.onSuccess = onRoom}); }, nullptr, MessageBox::kWarning);
}

void ItemBoxExpansionDialog::Setup(Answers answers) {
  answers_ = std::move(answers);
  const state::ItemBox& box = game_.work.itemBox();
  const auto item = box.GetExpansionItemWork();
  if (item == nullptr || box.isAsLargeAsItGets()) {
    engine::Destroy(object());
    return TellWhyNot(game_, answers_);
  }
  const std::string places = std::to_string(box.GetExpansionItemValue(item->itemId));
  ShowMarkedUp(*m_TextUsingItem,
               TextTag::ReplaceValue(ClientText("ITEM_BOX_ADD_SLOT_ITEM"), item->name, places));
  const std::string times = ClientText("SYSTEM_ICON_SIGN_TIMES");
  m_TextCount->SetText(times + GroupDigits(item->bagCount) + " → " + times + GroupDigits(item->bagCount - 1));
  FieldDialog::Open();
}

void ItemBoxExpansionDialog::OnClickUseItem() {
  Answer([this] {
    if (const auto item = game_.work.itemBox().GetExpansionItemWork()) {
      Use(game_, item->itemId, answers_);
    } else {
      ShowNoMoreExpansion(answers_);
    }
  });
}

void ItemBoxExpansionDialog::OnClickCancelUseItem() {
  Answer([this] { Call(answers_.onFailure, FailureReason::Canceled); });
}

}  // namespace ui
