#include <algorithm>
#include <cmath>
#include <numeric>
#include <set>

#include "server/bag.h"
#include "server/painting.h"
#include "server/post.h"
#include "server/regions.h"
#include "server/routes/routes.h"
#include "server/sign_ins.h"
#include "server/way_gains.h"

namespace server {

namespace {

json WithOthers(Call& call) {
  return {{"player", PlayerRecord(call)},
          {"fieldEfficacies", EfficacyRecords(call)},
          {"experiments", {"sync_inventory"}},
          {"todayMoveDistance", WalkedToday(call)}};
}

Reply ChangePlayer(Call& call) {
  Player& player = call.player();
  const auto has = [&](const char* part) { return call.body.contains(part) && !call.body[part].is_null(); };
  const std::string name = has("name") ? NameOf(call.body) : player.name;
  const int skin = has("skinId") ? call.body["skinId"].get<int>() : player.skin;
  const auto worn = std::ranges::find(call.tables.skins, skin, &rows::Skin::id);
  if (worn != call.tables.skins.end() && !OwnsSkin(call, *worn))
    throw Refusal{
        404, NetworkError::NOT_FOUND, {"この衣装はまだ持っていません。", "You don't have this costume yet."}};
  if (has("name")) Overwrite(call, "name");
  if (has("skinId")) Overwrite(call, "costume");
  player.name = name;
  player.skin = skin;
  player.sex = call.body.value("sex", 1);
  RenameRecoveryCode(call);
  return WithOthers(call);
}

// Returns the player's badges, which are rewards of achievements.
std::vector<int> OwnAppeals(Call& call) {
  std::vector<int> own;
  for (const auto& appeal : call.tables.appeals) {
    const bool isEarned = std::ranges::any_of(call.tables.achievements, [&](const auto& row) {
      return row.appealId == appeal.id && call.Find(kinds::kAchievement, std::to_string(row.id));
    });
    if (appeal.isDefault || isEarned) own.push_back(appeal.id);
  }
  return own;
}

Reply ChooseAppeals(Call& call) {
  const std::vector<int> chosen = call.body.at("appeals"), own = OwnAppeals(call);
  const bool isOwn = std::ranges::all_of(chosen, [&](int id) { return std::ranges::count(own, id) > 0; });
  const bool isOnce = std::set(chosen.begin(), chosen.end()).size() == chosen.size();
  if (!isOwn || !isOnce || int(chosen.size()) > call.tables.Constant("APPEAL_SELECT_MAX"))
    throw Refusal{
        400, NetworkError::BAD_REQUEST, {"このバッジは選べません。", "These badges can't be chosen."}};
  Overwrite(call, "badges");
  call.player().appeals = chosen;
  return json::object();
}

Reply ListAppeals(Call& call) { return json{{"values", OwnAppeals(call)}}; }

Reply ListSkins(Call& call) {
  std::vector<json> ids;
  for (const auto& skin : call.tables.skins) {
    if (OwnsSkin(call, skin)) ids.push_back(skin.id);
  }
  return call.Page(ids);
}

// Returns the walking distance that was credited since the last report.
Reply ReportSpeed(Call& call) {
  const Gain settled = SettleWays(call);
  const Speed speed = SpeedOf(call);
  Player& player = call.player();
  return json{{"averageSpeed", speed.metresASecond},
              {"validSpeed", !speed.isRide},
              {"qmp", PointsOf(call)},
              {"addedQmp", std::exchange(player.untold_points, 0)},
              {"totalMoveDistance", std::to_string(player.distance)},
              {"addedMoveDistance", std::to_string(std::exchange(player.untold_metres, 0))},
              {"todayMoveDistance", std::to_string(WalkedToday(call))},
              {"rankExp", std::to_string(player.experience)},
              {"reservedBlockIds", settled.painted},
              {"blockBonuses", settled.bonuses},
              {"dynamicSpots", AnimalsNear(call)}};
}

Reply UseFromBag(Call& call) {
  UseItem(call, std::atoi(call.path[0].c_str()), call.body.is_object() ? call.body.value("count", 1) : 1);
  json record = WithOthers(call);
  record["efficacyErrorCodes"] = json::array();
  return record;
}

Reply SellFromBag(Call& call) {
  constexpr int64_t kMostGold = 999'999'999;
  const std::vector<int64_t> prices = ReadEach(call.body, [&](const json& sold) {
    const int id = sold.at("id"), count = sold.at("count");
    const auto* item = call.tables.Item(id);
    if (item == nullptr || !item->sellable || count < 1) throw Refusal{400, NetworkError::BAD_REQUEST, {}};
    ChangeBag(call, id, -count);
    return int64_t(item->salePrice) * count;
  });
  if (prices.empty())
    throw Refusal{404, NetworkError::NOT_FOUND, {"このアイテムは売れません。", "This item can't be sold."}};
  int64_t& gold = call.player().gold;
  gold = std::accumulate(prices.begin(), prices.end(), gold);
  if (gold > kMostGold)
    throw Refusal{400,
                  NetworkError::BAD_REQUEST_MAX_GOLD,
                  {"これ以上コインを持てません。", "You can't carry more coins."}};
  return json::object();
}

// Expands the bag for walk stones, or with the item for that purpose.
Reply ExpandBag(Call& call) {
  constexpr int kProduct = 1, kItem = 500002000;
  constexpr int64_t kPlaces = 5, kPrice = 100;
  if (call.body.at("id") != kProduct)
    throw Refusal{400, NetworkError::BAD_REQUEST, {"この商品は販売していません。", "This is not on sale."}};
  json reply;
  if (call.body.at("isAlternate")) {
    UseItem(call, kItem);
    reply["alternateItem"] = {{"id", kItem}, {"usedCount", 1}, {"remainingCount", CountInBag(call, kItem)}};
  } else {
    WidenBag(call, kPlaces);
    SpendStones(call, kPrice);
    reply["walkStone"] = {{"usedCount", kPrice}, {"remainingWalkStone", StoneRecord(call, 0, kPrice)}};
  }
  reply["playerUpdates"] = {{"maxInventoryCount", call.player().inventory}};
  return reply;
}

Reply Nothing(Call&) { return json::object(); }

// The only player of the earlier app that this server knows, to try the transfer. The first player who uses
// it gets the blocks that were painted around that player's home.
constexpr char kEarlierPlayer[] = "11111111-2222-3333-4444-555555555555";

std::vector<std::string> PaintedEarlier(Call& call) {
  constexpr town::Place kHome{34.6005, 133.7765};
  return call.town.BlocksTouched(kHome, 150);
}

json EarlierPlayer(Call& call, const std::string& id) {
  if (id.size() != std::size(kEarlierPlayer) - 1)
    throw Refusal{400,
                  NetworkError::BAD_REQUEST_PREDECESSOR_MIGRATION_INVALID_PREDECESSOR_PLAYER_ID,
                  {"プレイヤーIDではありません。", "This is not a player ID."}};
  if (id != kEarlierPlayer)
    throw Refusal{400,
                  NetworkError::BAD_REQUEST_PREDECESSOR_MIGRATION_PREDECESSOR_PLAYER_NOT_FOUND,
                  {"プレイヤーが見つかりません。", "There is no such player."}};
  if (call.store.Query("SELECT 1 FROM things WHERE kind = ? AND id = ?", kinds::kEarlier.name, id).Next())
    throw Refusal{400,
                  NetworkError::BAD_REQUEST_PREDECESSOR_MIGRATION_PREDECESSOR_PLAYER_ALREADY_MIGRATED,
                  {"すでに引き継ぎ済みです。", "This record has already been taken over."}};
  const std::vector<std::string> blocks = PaintedEarlier(call);
  const town::Quarter home = call.town.FindBlock(blocks.at(0))->quarter;
  const auto painted = std::ranges::count_if(
      blocks, [&](const std::string& block) { return call.town.FindBlock(block)->quarter == home; });
  return {{"playerId", id},
          {"name", call.Say({"はるか", "Haruka"})},
          {"blockPercent", Percent(painted, town::RegionsAround(home)[0])}};
}

Reply TakeOverEarlierPlayer(Call& call) {
  const std::string id = call.body.at("playerId");
  call.Put(kinds::kEarlier, id, EarlierPlayer(call, id)["blockPercent"]);
  Painting painting(call, Painting::kNothing);
  for (const std::string& block : PaintedEarlier(call)) painting.Apply(block, Touch::Walk);
  painting.Finish();  // credits the experience
  auto row = call.store.Query("SELECT secret FROM players WHERE id = ?", call.playerId);
  row.Next();
  return json{{"playerId", call.playerId}, {"secretKey", row.Text(0)}};
}

}  // namespace

const std::vector<Route> kPlayerRoutes = {
    {"GET", "/my/player", [](Call& call) -> Reply { return WithOthers(call); }},
    {"PUT", "/my/player", ChangePlayer},
    {"PUT", "/my/player/appeals", ChooseAppeals},
    {"GET", "/my/appeals", ListAppeals},
    {"GET", "/my/player/orvelMigrate",
     [](Call& call) -> Reply { return EarlierPlayer(call, call.Param("playerId")); }},
    {"POST", "/my/player/orvelMigrate", TakeOverEarlierPlayer},
    {"GET", "/my/resumes",
     [](Call& call) -> Reply { return json{{"isDummy", false}, {"messageBoxes", WelcomeBack(call)}}; }},
    {"GET", "/my/usableSkins", ListSkins},
    {"GET", "/my/badge/badgeCount", [](Call& call) -> Reply { return BadgeRecord(call); }},
    // The answer to the question about a damaged file. It needs no login, because another game may have
    // answered the question before this game's player has logged in.
    {"DELETE", "/my/banStatus/warning", Nothing, Route::Open},
    {"POST", "/my/speeds", ReportSpeed},
    {"POST", "/my/inventory/dropNew", Nothing},  // the game itself stores which items are new
    {"POST", "/my/inventory/*/use", UseFromBag},
    {"POST", "/my/inventory/sell", SellFromBag},
    {"POST", "/my/inventory/expand", ExpandBag},
    {"POST", "/my/report", Nothing},
};

}  // namespace server
