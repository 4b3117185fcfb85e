#include "ui/items/item_use.h"

#include "state/game/session/item_box.h"
#include "ui/dialogs/message_box.h"
#include "ui/roots/back_key.h"
#include "ui/text/text_tag.h"

namespace ui {

std::string UsedWords(const state::Game& game, std::int32_t itemId) {
  const auto row = game.tables.GetItemData(itemId);
  return TextTag::ReplaceValue(LocalizeManager::instance()->GetServerText(row ? row->usedTextId : 0),
                               std::to_string(game.work.itemBox().GetExpansionItemValue(itemId)));
}

void UseItem(state::Game& game, std::int32_t itemId) {
  const auto backKey = BackKey::Hold();
  game.work.UseItem(
      itemId,
      [&game, itemId, backKey] {
        MessageBox::Show(UsedWords(game, itemId), ClientText("SYSTEM_DIALOG_INFORMATION"),
                         MessageBox::FANFARE_PARAMETER);
      },
      [backKey] {
        MessageBox::Show(ClientText("ITEM_USE_FAIL"), ClientText("SYSTEM_DIALOG_ATTENTION"),
                         MessageBox::WARNING_PARAMETER);
      });
}

}  // namespace ui
