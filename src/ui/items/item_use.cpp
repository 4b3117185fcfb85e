#include "ui/items/item_use.h"

#include <algorithm>

#include "framework/objects/call.h"
#include "framework/text/numbers.h"
#include "network/request/outbox.h"
#include "network/services/resource.h"
#include "state/game/game.h"
#include "state/game/session/bag.h"
#include "state/game/session/item_box.h"
#include "ui/dialogs/message_box.h"
#include "ui/items/item_count_change_window.h"
#include "ui/items/item_window.h"
#include "ui/roots/request_lock.h"
#include "ui/text/localize_manager.h"
#include "ui/text/text_tag.h"

namespace ui {

std::string UsedWords(const state::Game& game, std::int32_t itemId, std::int32_t places) {
  const auto row = game.tables.GetItemData(itemId);
  return TextTag::ReplaceValue(LocalizeManager::instance()->GetServerText(row ? row->usedTextId : 0),
                               std::to_string(places));
}

namespace {

bool IsOpen(const std::string& thing) {
  const auto* outbox = network::Outbox::instance();
  return outbox != nullptr && outbox->IsOpen(thing);
}

}  // namespace

void WhenSettled(const std::string& thing, std::function<void()> offer, std::function<void()> onLeft) {
  if (!IsOpen(thing)) return offer();
  static std::weak_ptr<void> waiting;
  if (!waiting.expired()) return;  // a wait is already running: ignores further taps
  std::shared_ptr<void> held = std::make_shared<int>();
  waiting = held;
  const RequestLock request(std::move(held), {.onLeft = std::move(onLeft)});
  network::Outbox::instance()->WhenSettled(thing, request.Answer(std::move(offer)));
}

// Uses an item. If the player leaves the wait and requests the same again, the item is still used only once,
// however late the answer is.
void UseItem(state::Game& game, std::int32_t itemId, std::int32_t count, ItemUse use) {
  const RequestLock request(nullptr, {.onLeft = use.onLeft,
                                      .done = "LOG_LATE_ITEM",
                                      .refused = "LOG_LATE_ITEM_REFUSED",
                                      .subject = state::RewardWork(game.tables, itemId, count).nameCount()});
  game.work.UseItem(itemId, count, request.Answer([use] { framework::Call(use.onUsed); }),
                    request.Refusal([use] { framework::Call(use.onRefused); }));
}

namespace {

void Use(state::Game& game, std::int32_t itemId, std::int32_t count) {
  const auto used = [&game, itemId, places = game.work.itemBox().maxInventoryCount()] {
    MessageBox::Show(UsedWords(game, itemId, game.work.itemBox().maxInventoryCount() - places),
                     ClientText("SYSTEM_DIALOG_INFORMATION"), MessageBox::kFanfare);
  };
  UseItem(game, itemId, count, {used, [itemId] { ItemCountChangeWindow::ShowWarning(itemId); }});
}

void Offer(state::Game& game, std::int32_t itemId, bool isSure) {
  const auto* held = game.work.bag().Find(itemId);
  std::int32_t count = held != nullptr ? held->bagCount : 0;
  if (count == 0 && !isSure) return;  // the player has none left
  const state::RewardWork item(game.tables, itemId, count);
  if (item.itemWork() && item.itemWork()->kind1 == masterdata::ItemKind1::InventoryExpansion) {
    const state::ItemBox& box = game.work.itemBox();
    count = std::clamp(box.GetExpansionItemCount(itemId), 1, std::max(count, 1));
    const std::string words =
        TextTag::ReplaceValue(ClientText("ITEM_USE_PLACES"), framework::GroupDigits(count),
                              framework::GroupDigits(box.GetExpansionItemValue(itemId) * count));
    const auto show = count > 1 ? ItemWindow::ShowUseItemToLimit : ItemWindow::ShowUseItem;
    return show(item, words, [&game, itemId, count] { Use(game, itemId, count); }, nullptr);
  }
  if (count < 2 && isSure) return Use(game, itemId, 1);
  ItemCountChangeWindow::Show(itemId, [&game, itemId](std::int32_t chosen) { Use(game, itemId, chosen); });
}

}  // namespace

// Offers to use an item. While an earlier use is still unanswered, the player is always asked to confirm,
// because fewer may be left.
void OfferItem(state::Game& game, std::int32_t itemId) {
  const std::string thing = network::services::ItemThing(itemId);
  const bool isSure = !IsOpen(thing);
  WhenSettled(thing, [&game, itemId, isSure] { Offer(game, itemId, isSure); });
}

}  // namespace ui
