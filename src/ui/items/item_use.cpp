#include "ui/items/item_use.h"

#include "engine/random/random.h"
#include "framework/objects/call.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/session/item_box.h"
#include "state/game/session/session_context.h"
#include "ui/dialogs/message_box.h"
#include "ui/roots/request_lock.h"
#include "ui/text/text_tag.h"

namespace ui {

std::string UsedWords(const state::Game& game, std::int32_t itemId) {
  const auto row = game.tables.GetItemData(itemId);
  return TextTag::ReplaceValue(LocalizeManager::instance()->GetServerText(row ? row->usedTextId : 0),
                               std::to_string(game.work.itemBox().GetExpansionItemValue(itemId)));
}

namespace {

void Try(state::Game& game, std::int32_t itemId, const std::string& id, const ItemUse& use) {
  // The item may be used though nobody has heard of it.
  const auto leave = [&game, use] {
    game.work.GetUpdateRequest().walkStone = game.work.GetUpdateRequest().player = true;
    framework::Call(use.onLeft);
  };
  const auto ask = [&game, itemId, id, use, leave] {
    MessageBox::Parameter parameter = MessageBox::WARNING_PARAMETER;
    parameter.textIdYes = "SYSTEM_BUTTON_RETRY";
    parameter.textIdNo = "SYSTEM_BUTTON_BACK";
    MessageBox::ShowYesNo(
        ClientText("ITEM_USE_TROUBLE"), ClientText("SYSTEM_DIALOG_ATTENTION"),
        [&game, itemId, id, use] { Try(game, itemId, id, use); }, leave, parameter);
  };
  const RequestLock request(nullptr, {.onLeft = leave});
  game.work.UseItem(itemId, id, request.Answer([use] { framework::Call(use.onUsed); }),
                    request.Refusal([use] { framework::Call(use.onRefused); }), request.Refusal(ask));
}

}  // namespace

void UseItem(state::Game& game, std::int32_t itemId, ItemUse use) {
  Try(game, itemId, engine::RandomGuid(), use);
}

void UseItem(state::Game& game, std::int32_t itemId) {
  const auto used = [&game, itemId] {
    MessageBox::Show(UsedWords(game, itemId), ClientText("SYSTEM_DIALOG_INFORMATION"),
                     MessageBox::FANFARE_PARAMETER);
  };
  const auto refused = [] {
    MessageBox::Show(ClientText("ITEM_USE_FAIL"), ClientText("SYSTEM_DIALOG_ATTENTION"),
                     MessageBox::WARNING_PARAMETER);
  };
  UseItem(game, itemId, {used, refused});
}

}  // namespace ui
