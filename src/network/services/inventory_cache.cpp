#include <spdlog/spdlog.h>

#include <algorithm>

#include "masterdata/store/database.h"
#include "network/services/debug.h"
#include "network/services/game_hooks.h"
#include "network/services/inventory.h"

namespace network::services {
namespace {

using Item = MyInventory::Item;
using Filter = MyInventory::Filter;
using Type = masterdata::IdDefs::ItemType;

constexpr auto ById = [](const Item& a, const Item& b) { return a.id < b.id; };

bool IsSkin(const Item& item) {
  const auto& skins = masterdata::Database::instance()->skinDictionary();
  return std::any_of(skins.begin(), skins.end(), [&](const auto& skin) { return skin.itemId == item.id; });
}

bool Passes(const Item& item, Filter filter) {
  if (filter == Filter::All) return true;
  if (filter == Filter::Skin) return IsSkin(item);
  const auto data = masterdata::Database::instance()->GetItemData(item.id);
  if (data == nullptr) return false;
  const auto is = [type = static_cast<Type>(data->type)](auto... types) { return ((type == types) || ...); };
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
      return data->sellable;
    case Filter::BattleEnable:
      return data->battleEnable;
    default:
      return false;
  }
}

// The first difference between the lists, both in the order of their ids.
std::optional<records::Inventory::BugReport> Difference(const std::vector<Item>& cache,
                                                        const std::vector<Item>& server) {
  records::Inventory::BugReport report;
  if (cache.size() != server.size()) {
    report.message = fmt::format("wrong list count {} != {}", server.size(), cache.size());
    return report;
  }
  for (std::size_t i = 0; i < cache.size(); ++i) {
    const Item &wrong = cache[i], &expect = server[i];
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

void MyInventory::InitializeCache(const std::vector<Item>& list, const std::optional<SyncInfo>& syncInfo) {
  msClientInventoryCache = msLastCheckPassInventoryCache = list;
  msKnownItemIdSet.clear();
  for (const Item& item : list) {
    if (!item.isNew) msKnownItemIdSet.insert(item.id);
  }
  if (syncInfo) {
    msKnownItemIdSet.insert(syncInfo->additionalKnownItemIds.begin(), syncInfo->additionalKnownItemIds.end());
  }
}

void MyInventory::SearchInventoryAndChange(std::int32_t itemId, const std::function<void(Item&)>& change,
                                           std::chrono::sys_seconds lastGain) {
  std::vector<Item>& items = msClientInventoryCache;
  const auto find = [&] {
    return std::find_if(items.begin(), items.end(), [&](const Item& item) { return item.id == itemId; });
  };
  auto item = find();
  if (item == items.end()) {
    items.push_back({itemId, 0, !msKnownItemIdSet.contains(itemId), {}});
    std::stable_sort(items.begin(), items.end(), ById);
    item = find();
  }
  change(*item);
  if (lastGain > std::chrono::sys_seconds()) item->lastGain = lastGain;
  if (item->bagCount == 0) items.erase(item);
}

void MyInventory::DropNewFromCache(const std::vector<std::int32_t>& itemIds) {
  for (Item& item : msClientInventoryCache) {
    if (std::find(itemIds.begin(), itemIds.end(), item.id) == itemIds.end()) continue;
    item.isNew = false;
    msKnownItemIdSet.insert(item.id);
  }
}

std::vector<Item> MyInventory::FilterCache(Filter filter) {
  if (filter == Filter::Sync) spdlog::warn("invalid filter options:Sync");
  std::vector<Item> items;
  std::copy_if(msClientInventoryCache.begin(), msClientInventoryCache.end(), std::back_inserter(items),
               [&](const Item& item) { return Passes(item, filter); });
  return items;
}

MyInventory::Page MyInventory::GetPagingFromCache(Filter filter, int pagingLimit, int pagingOffset) {
  const std::vector<Item> items = FilterCache(filter);
  const auto total = static_cast<int>(items.size());
  const int from = std::clamp(pagingOffset, 0, total), to = from + std::clamp(pagingLimit, 0, total - from);
  return {{items.begin() + from, items.begin() + to}, total};
}

void MyInventory::VerifyAndFixCache(const std::vector<Item>& allItems,
                                    const std::optional<SyncInfo>& syncInfo) {
  std::vector<Item> sorted = allItems;
  std::stable_sort(sorted.begin(), sorted.end(), ById);
  auto report = Difference(msClientInventoryCache, sorted);
  if (!report) {
    msLastCheckPassInventoryCache = std::move(sorted);
    return;
  }
  report->lastCheckPass = msLastCheckPassInventoryCache;
  report->lastEventHistory = framework::CallOr(gameHooks.eventHistory, {});
  network::Debug::Report("bug", *report);
  InitializeCache(allItems, syncInfo);
}

}  // namespace network::services
