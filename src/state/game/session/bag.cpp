#include "state/game/session/bag.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "framework/objects/call.h"
#include "framework/records/json.h"
#include "framework/records/required.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/items.h"
#include "masterdata/tables/players.h"
#include "network/services/debug.h"
#include "network/services/inventory.h"

namespace state {

using network::records::Inventory::BagChangePayload;
using network::records::Inventory::BugReport;
using Type = masterdata::IdDefs::ItemType;

namespace {

// Returns the first difference between two lists that are sorted by id.
std::optional<BugReport> Difference(const Bag::Items& held, const Bag::Items& server) {
  BugReport report;
  if (held.size() != server.size()) {
    report.message = fmt::format("wrong list count {} != {}", server.size(), held.size());
    return report;
  }
  for (std::size_t i = 0; i < held.size(); ++i) {
    const Bag::Item &wrong = held[i], &expect = server[i];
    if (wrong.id != expect.id) {
      report.message = "wrong id";
    } else if (wrong.bagCount != expect.bagCount) {
      report.message = "wrong bagCount";
    } else if (wrong.lastGain > expect.lastGain + std::chrono::seconds(1)) {
      report.message = "wrong LastGain";
    } else {
      continue;
    }
    report.wrong = wrong;
    report.expect = expect;
    return report;
  }
  return std::nullopt;
}

}  // namespace

// ---- Contents

const Bag::Item* Bag::Find(std::int32_t itemId) const {
  const auto found = std::ranges::find(items_, itemId, &Item::id);
  return found == items_.end() ? nullptr : &*found;
}

bool Bag::Passes(const Item& item, Filter filter) const {
  if (filter == Filter::All) return true;
  if (filter == Filter::Skin) {
    const auto& skins = session_.tables.skinDictionary();
    return std::ranges::find(skins, item.id, &masterdata::Skin::itemId) != skins.end();
  }
  const auto row = session_.tables.GetItemData(item.id);
  if (row == nullptr) return false;
  const auto is = [type = static_cast<Type>(row->type)](auto... types) { return ((type == types) || ...); };
  switch (filter) {
    case Filter::Tool:
      return is(Type::Tool, Type::BattleTool, Type::Magicbook, Type::InventoryExpand);
    case Filter::Equipment:
      return is(Type::Weapon, Type::Shield, Type::Accessory, Type::Armor, Type::Orb);
    case Filter::Material:
      return is(Type::Material);
    case Filter::Weapon:
      return is(Type::Weapon);
    case Filter::Shield:
      return is(Type::Shield);
    case Filter::Armor:
      return is(Type::Armor);
    case Filter::Accessory:
      return is(Type::Accessory);
    case Filter::Orb:
      return is(Type::Orb);
    case Filter::InventoryExpand:
      return is(Type::InventoryExpand);
    case Filter::Sellable:
      return row->sellable;
    default:
      return row->battleEnable;
  }
}

Bag::Items Bag::Pick(Filter filter) const {
  Items items;
  std::ranges::copy_if(items_, std::back_inserter(items),
                       [&](const Item& item) { return Passes(item, filter); });
  return items;
}

// ---- Changes

void Bag::Follow(const std::vector<std::string>& experiments) {
  isFollowing_ = std::ranges::find(experiments, "sync_inventory") != experiments.end();
}

void Bag::Apply(const std::vector<Event>& events) {
  constexpr std::size_t kHistory = 100;
  if (!isFollowing_) return;
  for (const Event& event : events) {
    history_.push_back(event);
    if (history_.size() > kHistory) history_.erase(history_.begin());
    if (event.type != "UpdateBag") continue;
    const auto change = framework::Required(framework::Json<BagChangePayload>::Deserialize(event.payload));
    SetCount(change.itemId, change.count, change.lastGain);
  }
}

void Bag::Fill(Items items, const Ids& seen) {
  std::ranges::stable_sort(items, {}, &Item::id);
  items_ = verified_ = std::move(items);
  seen_ = {seen.begin(), seen.end()};
  for (const Item& item : items_) {
    if (!item.isNew) seen_.insert(item.id);
  }
}

void Bag::SetCount(std::int32_t itemId, std::int32_t count, std::chrono::sys_seconds lastGain) {
  auto item = std::ranges::find(items_, itemId, &Item::id);
  if (count == 0) {
    if (item != items_.end()) items_.erase(item);
    return;
  }
  if (item == items_.end()) {
    item = items_.insert(std::ranges::upper_bound(items_, itemId, {}, &Item::id),
                         {itemId, 0, !seen_.contains(itemId), {}});
  }
  item->bagCount = count;
  if (lastGain > std::chrono::sys_seconds()) item->lastGain = lastGain;
}

void Bag::DropNew(const Ids& itemIds, std::function<void()> onSuccess) {
  const auto drop = [this, itemIds, onSuccess = std::move(onSuccess)] {
    for (const std::int32_t id : itemIds) {
      const auto item = std::ranges::find(items_, id, &Item::id);
      if (item == items_.end()) continue;
      item->isNew = false;
      seen_.insert(id);
    }
    framework::Call(onSuccess);
  };
  std::make_shared<network::services::MyInventory>()->DropNewPost(itemIds,
                                                                  framework::WhileAlive(*this, drop));
}

// ---- Comparison with the server

void Bag::Verify(Items server) {
  std::ranges::stable_sort(server, {}, &Item::id);
  if (auto report = Difference(items_, server)) {
    report->lastCheckPass = verified_;
    report->lastEventHistory = history_;
    network::Debug::Report("bug", *report);
    Fill(std::move(server));
  } else {
    verified_ = std::move(server);
  }
}

}  // namespace state
