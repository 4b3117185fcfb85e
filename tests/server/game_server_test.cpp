#include "server/game_server.h"
#include "framework/text/sha256.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <atomic>
#include <chrono>
#include <filesystem>
#include <iterator>
#include <map>
#include <set>

#include "engine/files/files.h"
#include "server/call.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/server/player_client.h"
#include "tests/server/town/spread.h"
#include "tests/support/full_disk.h"
#include "tests/support/log_guard.h"
#include "tiles/schema/map-blocks.pb.h"

using nlohmann::json;
using server::Fault;
using server::GameServer;
using server::Settings;

namespace {

std::string Json(const std::vector<std::string>& ids) {
  return json{{"blockIds", ids}, {"useWowType", nullptr}}.dump();
}

std::string Text(const std::vector<std::string>& ids) {
  std::string text = "blockIds=";
  for (const std::string& id : ids) text += (&id == &ids[0] ? "" : ",") + id;
  return text;
}

// A game server, and a player in the middle of Tokyo who knows the blocks of the tile.
class Game : public testing::Test {
 protected:
  Game() : server(Settings{.sounds = "assets/sound/packs"}), client(server.port()) {
    client.Register("0123456789ABCDEF");
    client.CreatePlayer("Aoi");
    client.Login();
    mapgeo::TileData tile;
    tile.ParseFromString(client.http().Get("/geoblocks/1/15/29102/12903")->body);
    for (const auto& block : tile.blocks()) blocks.push_back(block.block_id());
  }

  PlayerClient::Reply Visit(const std::vector<std::string>& ids, const std::string& requestId = "") {
    return client.Send("PUT", "/my/states/visit", Json(ids), Text(ids), requestId);
  }
  int64_t Painted() { return client.Get("/my/player").data()["player"]["blockFantasticCount"]; }

  GameServer server;
  PlayerClient client;
  std::vector<std::string> blocks;
};

// The opening and closing time of a spot in minutes of the day; -1 if it never closes.
using Hours = std::pair<int, int>;
std::map<std::string, Hours> HoursOfSpots(PlayerClient& client, const mapgeo::TileData& tile) {
  std::string query;
  for (const auto& spot : tile.spots())
    query += (query.empty() ? "?" : "&") + ("spotIds[]=" + spot.spot_id());
  std::map<std::string, Hours> hours;
  const json spots = client.Get("/my/spots/" + query).data()["values"];
  for (const json& spot : spots) {
    const auto minute = [&](const char* key) { return std::stoi(spot[key].get<std::string>()); };
    hours[spot["id"]] = {minute("availableTimeStartTime"), minute("availableTimeEndTime")};
  }
  return hours;
}
bool IsWithin(const Hours& hours) {
  const int64_t minute = (std::time(nullptr) + server::kJapan) % server::kDay / 60;
  return hours.first <= hours.second ? minute >= hours.first && minute <= hours.second
                                     : minute >= hours.first || minute <= hours.second;
}

}  // namespace

TEST(Store, AChangeThatFillsTheDiskIsUndoneWithoutAnotherError) {
  server::Store store("");
  store.Run("PRAGMA max_page_count = 1");  // simulates a full disk
  {
    const server::Store::Transaction change(store);
    EXPECT_THROW(store.Run("INSERT INTO things VALUES('', '', '', ?)", std::string(100'000, 'x')),
                 std::runtime_error);
  }
  const server::Store::Transaction next(store);
}

// The badge in the game's menu counts rewards that can still be received for some weeks after the event.
TEST(Badge, CountsTheGoalsOfTheNewYearWhileTheyLast) {
  server::Store store("");
  town::Town town;
  server::Tables tables(MASTERDATA_FOLDER);
  constexpr int64_t kDay = 86'400, kNewYear = 1'798'729'200;
  for (const auto& [now, count] :
       {std::pair(kNewYear - 1, 0), {kNewYear, 1}, {kNewYear + 20 * kDay, 1}, {kNewYear + 50 * kDay, 0}}) {
    tables.TurnTo(now);
    server::Call call{store, town, tables, now};
    call.loaded.emplace().distance = 10'000;
    call.loaded->starts[kNewYear] = 0;
    EXPECT_EQ(server::BadgeRecord(call)["limitedAchievementUnlock"], count) << now;
  }
}

TEST_F(Game, SessionFromMetaFileToVisit) {
  const json meta = json::parse(client.http().Get("/meta/data.json/")->body);
  std::set<std::string> endpoints;
  for (const auto& [name, value] : meta.items()) {
    if (name.ends_with("Endpoint")) endpoints.insert(value.get<std::string>());
  }
  EXPECT_EQ(endpoints.size(), 10u);
  for (const std::string& a : endpoints) {
    EXPECT_FALSE(a.empty());
    for (const std::string& b : endpoints) EXPECT_TRUE(a == b || !b.starts_with(a)) << a << " begins " << b;
  }
  EXPECT_EQ(meta["endpointPrefix"], server.address() + "/");
  const auto running = client.http().Get("/manage/v1/api/management/appResource/get");
  EXPECT_EQ(json::parse(running->body)["data"]["masterDataVersion"], meta["curr"]["masterData"]);

  ASSERT_GT(blocks.size(), 50u);
  const std::vector<std::string> walked(blocks.begin(), blocks.begin() + 3);
  const auto visit = Visit(walked);
  ASSERT_EQ(visit.status, 200) << visit.body;
  ASSERT_EQ(visit.data()["blocks"].size(), 3u);
  for (size_t i = 0; i < 3; ++i) {
    const json& block = visit.data()["blocks"][i];
    EXPECT_EQ(block["blockId"], walked[i]);
    EXPECT_EQ(block["stateNumber"], 2);
    EXPECT_EQ(block["blockPercents"].size(), 4u);
  }
  EXPECT_GT(std::stoll(visit.data()["playerUpdates"]["rankExp"].get<std::string>()), 0);

  const auto states =
      client.Get("/my/states/?blockIds[]=" + walked[0] + "&blockIds[]=" + blocks[10] + "&fromMaster=true");
  ASSERT_EQ(states.status, 200);
  ASSERT_EQ(states.data()["values"].size(), 2u);
  EXPECT_EQ(states.data()["values"][0]["stateNumber"], 2);
  EXPECT_EQ(states.data()["values"][1]["stateNumber"], 0);
  EXPECT_GT(states.data()["values"][1]["remoteQmp"], 0);
  EXPECT_EQ(Painted(), 3);

  const std::string section = visit.data()["blocks"][0]["blockPercents"][0]["blockId"];
  const json percents =
      client
          .Send("PUT", "/my/blockPercents", json{{"blockIds", {section, "japan", "s1"}}}.dump(),
                "blockIds=" + section + ",japan,s1")
          .data()["blockPercents"];
  EXPECT_GT(percents[0]["percent"], 0);
  EXPECT_EQ(percents[1]["percent"], 0) << "not yet a percent";
  EXPECT_EQ(percents[1]["painted"], 3);
  ASSERT_EQ(percents[1]["places"].size(), 1u) << "all in one town";
  EXPECT_EQ(percents[1]["places"][0]["painted"], 3);
  EXPECT_NEAR(percents[1]["places"][0]["lat"], 35.68, .1);
  EXPECT_TRUE(percents[2]["percent"].is_null());
}

TEST_F(Game, RefusesWrongSignaturesAndSessions) {
  const auto send = [&](const std::string& signedText) {
    return client.Send("PUT", "/my/states/visit", Json({blocks[0]}), signedText);
  };
  EXPECT_EQ(send("").code(), 1302);
  EXPECT_EQ(send(Text({blocks[1]})).code(), 1302) << "signed for another block";
  client.secret[0] ^= 1;
  EXPECT_EQ(send(Text({blocks[0]})).code(), 1302);
  client.secret[0] ^= 1;
  EXPECT_EQ(Painted(), 0) << "none of them took effect";

  const std::string old = client.session;
  client.Login();
  std::swap(client.session, const_cast<std::string&>(old));
  EXPECT_EQ(client.Get("/my/player").code(), 1001) << "another device has logged in since";
  client.secret = "wrong";
  EXPECT_EQ(client.Get("/my/player").code(), 1101) << "neither session nor secret are current";
  client.player.clear();
  EXPECT_EQ(client.Get("/my/player").code(), 1100);
}

// The device has given up the first login while it was on its way, and has logged in again.
TEST_F(Game, ALoginThatComesLateDoesntEndTheNextSession) {
  const std::string before = client.session;
  PlayerClient late(server.port(), client);
  client.Login();
  EXPECT_NE(client.session, before);
  late.Login();
  EXPECT_EQ(client.Get("/my/player").status, 200);
}

TEST_F(Game, AppliesARequestIdOnce) {
  const std::string id = "0b0f7e0e-6a3a-4a56-9ad1-0d6a8e7f1c11";
  const auto first = Visit({blocks[0], blocks[1]}, id), second = Visit({blocks[0], blocks[1]}, id);
  EXPECT_EQ(first.body, second.body);
  EXPECT_EQ(Painted(), 2);
  EXPECT_NE(Visit({blocks[0], blocks[1]}, "another").body, first.body) << "already painted by now";
  EXPECT_NE(client.Send("POST", "/my/speeds", "", "", id).body, first.body) << "on another route";
}

TEST_F(Game, MisbehavesOnRequest) {
  struct Case {
    Fault fault;
    int status, code;  // expected HTTP status (0: no answer) and error code
    bool painted;
  };
  Fault maintenance = Fault::Maintenance("またあとで", 1), ban = Fault::Ban("さようなら", 1);
  const Case cases[] = {
      {{.kind = Fault::Error, .path = "/my/states/visit", .status = 400, .code = 1004, .message = ""},
       400,
       1004,
       false},
      {maintenance, 503, 1800, false},
      {ban, 403, 2000, false},
      {{.kind = Fault::Reset, .path = "visit"}, 0, 0, false},
      {{.kind = Fault::LoseAnswer, .path = "visit"}, 0, 0, true},
      {{.kind = Fault::Truncate, .path = "visit"}, 0, 0, true},
  };
  int64_t painted = 0;
  size_t block = 0;
  for (const Case& c : cases) {
    SCOPED_TRACE(c.fault.kind);
    server.Misbehave(c.fault);
    // The request id prevents double counting if the test's HTTP client repeats the request by itself.
    const auto reply = Visit({blocks[block]}, "request-" + std::to_string(block));
    EXPECT_EQ(reply.status, c.status);
    if (c.status != 0) {
      EXPECT_EQ(reply.code(), c.code);
    }
    server.Behave();
    painted += c.painted;
    EXPECT_EQ(Painted(), painted);
    ++block;
  }

  server.Misbehave({.kind = Fault::Delay, .path = "/my/player", .delay = std::chrono::milliseconds(150)});
  const auto start = std::chrono::steady_clock::now();
  EXPECT_EQ(client.Get("/my/player").status, 200);
  EXPECT_GE(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(150));

  server.Misbehave({.kind = Fault::Omit, .path = "/my/player", .part = "qmp"});
  const json poor = client.Get("/my/player").data()["player"];
  json whole = client.Get("/my/player").data()["player"];
  EXPECT_EQ(whole.erase("qmp"), 1u);
  EXPECT_EQ(poor, whole);
}

TEST_F(Game, SpendsWalkingPointsOnRemotePaintsBesidePaintedBlocks) {
  const auto paint = [&](const std::string& id) {
    return client.Send("PUT", "/my/states/remote", json{{"blockIds", {id}}}.dump(), "blockIds=" + id);
  };
  PlayerClient::Reply reply = Visit({blocks[0]});
  town::Town town;
  const auto beside = town.BlocksBeside(blocks[0]);
  const auto far = std::ranges::find_if(
      blocks, [&](const auto& id) { return id != blocks[0] && std::ranges::count(beside, id) == 0; });
  EXPECT_EQ(paint(*far).code(), 1022);
  const std::vector<std::string> around = town::Spread(town, blocks[0], 200);
  int painted = 1;
  while (reply = paint(around.at(size_t(painted))), reply.status == 200) {
    ++painted;
    EXPECT_GT(reply.data()["blocks"][0]["usedQmp"], 0);
  }
  EXPECT_EQ(reply.code(), 1007);
  EXPECT_GT(painted, 1);
  EXPECT_EQ(Painted(), painted) << "the refused ones changed nothing";
}

TEST_F(Game, EverythingHasItsNameInThePlayersLanguage) {
  const auto isJapanese = [](const std::string& text) {
    return std::ranges::any_of(text, [](char c) { return uint8_t(c) >= 0xe3; });  // a Japanese character
  };
  const auto note = client.Send("POST", "/my/notes", R"({"location":{"lat":35.6812,"lng":139.7671}})",
                                "location=lat=35.6812&lng=139.7671");
  ASSERT_EQ(note.status, 200) << note.body;
  const std::string notePath = "/my/notes/" + note.data()["note"]["id"].get<std::string>();
  size_t block = 0;
  for (const char* language : {"ja", "en"}) {
    client.language = language;
    std::vector<std::string> names;
    const json meta = json::parse(client.http().Get("/meta/data.json/", client.Headers("", ""))->body);
    std::string tiles = "/" + meta["geoblocksEndpoint"].get<std::string>();
    tiles.replace(tiles.find("$version"), 8, "1");
    for (const char* at : {"/6/56/25", "/8/227/100", "/10/909/403", "/13/7275/3225", "/15/29102/12903"}) {
      mapgeo::TileData tile;
      // Tiles are requested without a login: caches may share them between players.
      tile.ParseFromString(client.http().Get(tiles + at)->body);
      for (const auto& region : tile.blocks()) names.push_back(region.name());
      // On the map, a place without its own name shows the name of its spot.
      for (const auto& place : tile.places()) {
        if (!place.name().empty()) names.push_back(place.name());
      }
      for (const auto& spot : tile.spots()) names.push_back(spot.display_name());
    }
    EXPECT_GT(names.size(), 100u);
    const json painted = Visit({blocks[block++]}).data()["blocks"][0]["blockPercents"];
    for (const json& region : painted) names.push_back(region["blockName"]);
    names.push_back(client.Get(notePath).data()["noteLocation"]["viewName"]);
    names.push_back(client.Get("/my/notes/another").data()["message"]);
    for (const std::string& name : names) EXPECT_EQ(isJapanese(name), language == std::string("ja")) << name;
  }
}

TEST_F(Game, KeepsNotes) {
  const auto note = client.Send(
      "POST", "/my/notes",
      R"({"title":"\u685C","location":{"lat":35.6812,"lng":139.7671},"description":"","imageId":"","userDate":1700000000})",
      "description=&imageId=&location=lat=35.6812&lng=139.7671&title=桜&userDate=1700000000");
  ASSERT_EQ(note.status, 200) << note.body;
  const json tile = note.data()["note"]["noteLocation"]["tiles"][0];
  const std::string path = "/my/tiles/" + tile["z"].dump() + "/" + tile["x"].dump() + "/" + tile["y"].dump();
  ASSERT_EQ(client.Get(path).data()["notes"].size(), 1u);
  const std::string id = note.data()["note"]["id"];
  EXPECT_EQ(client.Get("/my/notes/" + id).data()["title"], "桜");
  EXPECT_EQ(client.Get("/my/notes/?_sort=updatedDesc&_limit=2&_offset=0").data()["totalCount"], 1);
  EXPECT_EQ(client.Send("DELETE", "/my/notes/" + id, "", "").status, 200);
  EXPECT_EQ(client.Get("/my/notes/" + id).code(), 1304);
  EXPECT_TRUE(client.Get(path).data()["notes"].empty());
}

TEST_F(Game, TakesNotePictures) {
  const std::string target = "/api/v1/my/notes/images";
  std::string picture = client.http().Get("/maps/1/15/29102/12903")->body;
  picture.resize(256 << 10);  // as large as the pictures that the game sends
  const httplib::MultipartFormDataItems form{{"image", picture, "a.png", "image/png"}};
  const auto result =
      client.http().Post(target, client.Headers(target, "image=" + framework::Sha256(picture)), form);
  ASSERT_EQ(result->status, 200) << result->body;
  const std::string id = json::parse(result->body)["data"]["imageId"];
  EXPECT_EQ(client.http().Get("/resource/notes/" + id)->body, picture);
  EXPECT_EQ(
      client.http().Post(target, client.Headers(target, "image=" + framework::Sha256("x")), form)->status,
      404);
}

TEST_F(Game, EveryReadAnswersItsClient) {
  for (const char* path :
       {"/my/player", "/my/resumes", "/my/walkStones", "/my/badge/badgeCount/?filters[]=present_box",
        "/my/appeals", "/my/walkStonesShop/?age=20", "/my/notes/?_sort=title&_limit=2&_offset=0",
        "/my/spots/?spotIds[]=none", "/my/stampRallies/?_filter=visible",
        "/my/stampRallies/spots/?stampRallyId=1", "/my/unlockStatuses",
        "/my/usableSkins/?_limit=100&_offset=0", "/my/billingItemsShop",
        "/my/presentBoxes/?_sort=new&_limit=30&_offset=0", "/my/messageBoxes/?_limit=30&_offset=0",
        "/my/states/reservedCount", "/my/player/recoveryCode", "/my/notes/validate/?lat=35.6&lng=139.7"}) {
    const auto reply = client.Get(path);
    EXPECT_EQ(reply.status, 200) << path << reply.body;
    EXPECT_TRUE(reply.data().is_object()) << path;
  }
  EXPECT_EQ(client.Get("/my/nothing").status, 404);
}

TEST_F(Game, ServesEveryDownload) {
  const auto get = [&](const char* path) { return client.http().Get(path); };
  for (const char* path : {"/masterdata/1/PlayerRank.pbf", "/bundles/android/1/AssetBundles",
                           "/bundles/android/1/textures/shop/banner_gachaall", "/sounds/android/1/config.tar",
                           "/maps/1/17/116409/51614", "/maps/1/3/7/3", "/resource/1/spots/a%20b.jpg"}) {
    const auto file = get(path);
    ASSERT_TRUE(file) << path;
    EXPECT_EQ(file->status, 200) << path;
    EXPECT_TRUE(file->has_header("Cache-Control")) << path;
    EXPECT_TRUE(file->has_header("Date")) << path;
    EXPECT_GT(std::stoll(file->get_header_value("X-SERVER-TIME")), 1'600'000'000'000) << path;
  }
  EXPECT_EQ(get("/bundles/android/1")->status, 404);
  EXPECT_EQ(get("/bundles/android/1/unknown")->status, 404);
  EXPECT_EQ(get("/geoblocks/1/15/1/1")->status, 404);
  EXPECT_EQ(get("/sounds/android/1/pack9.tar")->status, 404);
  EXPECT_EQ(get("/masterdata/1/..%2F..%2Fsecret.pbf")->body, "");
}

// Looks, rewards and prices depend on the tables that the game ships with.
TEST(GameServer, PlaysByTheMasterData) {
  GameServer server(Settings{.masterdata = MASTERDATA_FOLDER});
  PlayerClient client(server.port());
  client.Register("AA");
  client.CreatePlayer("Yui");
  mapgeo::TileData tile;
  tile.ParseFromString(client.http().Get("/geoblocks/1/15/29102/12903")->body);
  std::vector<std::string> ids;
  for (const auto& block : tile.blocks()) ids.push_back(block.block_id());

  std::map<std::string, int> boxes;
  std::string query;
  for (const std::string& id : ids) query += (query.empty() ? "?blockIds[]=" : "&blockIds[]=") + id;
  const auto states = [&] { return client.Get("/my/states/" + query).data()["values"]; };
  for (const json& state : states()) {
    if (!state["criterionBox"].is_null()) boxes[state["blockId"]] = state["criterionBox"]["id"];
  }
  EXPECT_FALSE(boxes.empty());

  const auto visit = client.Send("PUT", "/my/states/visit", Json(ids), Text(ids));
  ASSERT_EQ(visit.status, 200);
  for (const json& block : visit.data()["blocks"]) {
    const json& reward = block["criterionBoxReward"];
    EXPECT_EQ(reward.is_null() ? 0 : reward["id"].get<int>(), boxes[block["blockId"]]);
  }
  for (const json& state : states()) EXPECT_TRUE(state["criterionBox"].is_null());
  EXPECT_GT(visit.data()["walkStone"]["earned"], 0) << "new ranks bring walk stones";
  std::string field;
  for (const json& block : visit.data()["blocks"]) {
    EXPECT_GT(block["fixtureId"], 0);
    if (block["fixtureId"] >= 9 && block["fixtureId"] <= 12) field = block["blockId"];  // a harvest field
  }
  ASSERT_FALSE(field.empty());
  const auto tap = [&] {
    const std::string body = R"({"blockIds":[")" + field + R"("],"lat":"35.68","lng":"139.76"})";
    return client.Send("PUT", "/my/states/tap", body, "blockIds=" + field + "&lat=35.68&lng=139.76")
        .data()["blocks"][0];
  };
  EXPECT_GT(tap()["harvestReward"]["walkStones"], 0);
  EXPECT_TRUE(tap()["harvestReward"].is_null()) << "it has to grow again";

  const auto statuses = [&] { return client.Get("/my/unlockStatuses").data()["values"].size(); };
  const size_t open = statuses();
  EXPECT_EQ(client.Send("POST", "/my/unlockStatuses/1/receive", "", "").data()["walkStone"]["earned"], 5);
  EXPECT_EQ(client.Send("POST", "/my/unlockStatuses/1/receive", "", "").data()["walkStone"]["earned"], 0);
  EXPECT_EQ(statuses(), open + 1) << "the next goal of the series";

  for (int i = 0; i < 2; ++i) {  // the store repeats a purchase until it is confirmed
    const std::string receipt = json{{"productId", "walkmap.stones80"}, {"transactionId", "1"}}.dump();
    const json body{{"id", "walkmap.stones80"}, {"receipt", receipt}, {"age", 30}};
    const auto bought = client.Send("POST", "/my/walkStonesShop", body.dump(),
                                    "age=30&id=walkmap.stones80&receipt=" + receipt);
    EXPECT_EQ(bought.data()["walkStone"]["paidWalkStone"], "80");
  }
  for (int i = 0; i < 2; ++i) {
    const std::string receipt =
        json{{"productId", "walkmap.start"}, {"transactionId", fmt::format("start {}", i)}}.dump();
    const json body{{"id", "walkmap.start"}, {"receipt", receipt}, {"age", 30}};
    const auto bought =
        client.Send("POST", "/my/walkStonesShop", body.dump(), "age=30&id=walkmap.start&receipt=" + receipt);
    EXPECT_EQ(bought.status, i == 0 ? 200 : 400) << "sold once to everybody";
  }
  const auto wider = client.Send("POST", "/my/billingItemsShop", R"({"id":2,"count":1})", "count=1&id=2");
  ASSERT_EQ(wider.status, 200) << wider.body;
  EXPECT_EQ(wider.data()["fieldEfficacies"].size(), 1u);

  const auto checkIn = [&](const std::string& spot) {
    return client.Send("PUT", "/my/spots/checkin", R"({"spotId":")" + spot + R"("})", "spotId=" + spot);
  };
  const auto walkTo = [&](const std::string& spot) {
    const json at = client.Get("/my/spots/?spotIds[]=" + spot).data()["values"][0]["location"];
    client.place = at["latitude"].get<std::string>() + "," + at["longitude"].get<std::string>();
  };
  // Finds spots that never close, and one that is closed at the moment.
  std::vector<std::string> always;
  std::string closed;
  for (const auto& [id, hours] : HoursOfSpots(client, tile)) {
    if (hours.first < 0) always.push_back(id);
    if (hours.first >= 0 && !IsWithin(hours)) closed = id;
  }
  ASSERT_GT(always.size(), 1u);
  if (!closed.empty()) {
    walkTo(closed);
    EXPECT_EQ(checkIn(closed).code(), 1027);
  }
  client.place = "35.6,139.7";
  EXPECT_EQ(checkIn(always[0]).code(), 1026) << "from kilometres away";
  walkTo(always[0]);
  EXPECT_EQ(checkIn(always[0]).data()["checkinCount"], 1);
  EXPECT_EQ(checkIn(always[0]).code(), 1027) << "once a day";
  EXPECT_EQ(client.Get("/my/stampRallies/?stampRallyIds[]=5").data()["values"][0]["checkinedSpotCount"], 1);
  for (const auto& [rally, needed] : {std::pair("5", 2u), {"3", 10u}}) {  // rallies of any and of rare spots
    const json spots =
        client.Get(std::string("/my/stampRallies/spots/?stampRallyId=") + rally).data()["values"];
    EXPECT_GT(spots.size(), needed);
  }

  walkTo(always[1]);
  const auto prize = checkIn(always[1]);
  EXPECT_EQ(prize.data()["achieveStampRallies"].size(), 1u);
  const json letters = client.Get("/my/messageBoxes/?_limit=1&_offset=0").data()["values"];
  EXPECT_GT(letters.at(0)["freeWalkStoneCount"], 0) << "its prize";
}

TEST(GameServer, ARangePaintCostsOnlyWhereThePlayerPays) {
  GameServer server(Settings{.masterdata = MASTERDATA_FOLDER});
  PlayerClient client(server.port());
  client.Register("AC");
  client.CreatePlayer("Ren");
  client.Send("POST", "/my/messageBoxes/receiveAll", "", "");
  for (const int paid : {0, 1}) {
    if (paid) client.place = "35.70,139.77";  // moves to a place with unpainted blocks
    const auto reply = client.Send("PUT", "/my/states/happy", R"({"useWowType":1})", "useWowType=1");
    EXPECT_EQ(reply.data()["useWowResult"]["requested"], 1);
    EXPECT_EQ(reply.data()["useWowResult"]["actual"], paid);
    EXPECT_EQ(reply.data()["walkStone"]["spend"] > 0, paid == 1);
  }
  client.place = "35.72,139.77";
  EXPECT_EQ(client.Send("PUT", "/my/states/happy", R"({"useWowType":0})", "useWowType=0").code(), 1000)
      << "the free one isn't ready";
}

TEST(GameServer, StateSurvivesARestartAndTheLogHasNoSecrets) {
  const engine::TempFolder folder;
  const Settings settings{.data = folder / "state.db", .log = folder / "requests.log"};

  const std::string block = "64677-44144-1";
  auto before = std::make_unique<GameServer>(settings);
  PlayerClient old(before->port());
  old.Register("FEDCBA");
  old.CreatePlayer("Ren");
  ASSERT_EQ(old.Send("PUT", "/my/states/visit", Json({block}), Text({block})).status, 200);
  before.reset();
  GameServer server(settings);
  PlayerClient client(server.port(), old);
  client.Login();
  EXPECT_EQ(client.Get("/my/states/?blockIds[]=" + block).data()["values"][0]["stateNumber"], 2);
  EXPECT_EQ(client.Get("/my/player").data()["player"]["name"], "Ren");
  server.Stop();

  for (const auto& file : {settings.data, settings.log})
    EXPECT_EQ(std::filesystem::status(file).permissions(), std::filesystem::perms(0600)) << file;
  const std::string log = engine::ReadFile(settings.log).value();
  EXPECT_THAT(log, testing::ContainsRegex("PUT /api/v1/my/states/visit 200 [0-9.]+\n"));
  EXPECT_EQ(log.find(client.accountSecret), std::string::npos);
  EXPECT_EQ(log.find(client.secret), std::string::npos);
}

TEST(GameServer, MovesAPlayerToAnotherAccountByCode) {
  GameServer server(Settings{});
  PlayerClient old(server.port()), phone(server.port());
  old.Register("AA");
  old.CreatePlayer("Hina");
  const auto codeOf = [](PlayerClient& client) -> std::string {
    return client.Get("/my/player/recoveryCode").data()["code"];
  };
  const std::string first = codeOf(old);
  EXPECT_EQ(codeOf(old), first) << "it may have been written down";
  const std::string code = old.Send("POST", "/my/player/recoveryCode", "", "").data()["code"];
  EXPECT_NE(code, first);
  ASSERT_EQ(old.Send("PUT", "/my/player", R"({"name":"Hana","skinId":0})", "name=Hana&skinId=0").status, 200);

  phone.Register("BB");
  const std::string proof = framework::Sha256("AnonymousBB" + phone.accountSecret + "1");
  const auto create = [&](const std::string& with, const std::string& givenUp = "") {
    return phone.Send("POST", "/my/players",
                      R"({"accountId":"BB","accountProviderId":"Anonymous","nonce":"1","signature":")" +
                          proof + R"(","recoveryCode":")" + with + R"(","givenUpPlayerId":")" + givenUp +
                          R"("})",
                      "");
  };
  EXPECT_EQ(create("nonsense").code(), 1052);
  EXPECT_EQ(create(framework::Sha256("Rin" + code)).code(), 1052) << "of another player";
  EXPECT_EQ(create(framework::Sha256("Hana" + first)).code(), 1052) << "there is a new one";
  const std::string hash = framework::Sha256("Hana" + code);
  const auto reply = create(hash);
  ASSERT_EQ(reply.status, 200) << reply.body;
  EXPECT_EQ(reply.data()["player"]["id"], old.player);
  EXPECT_NE(reply.data()["secretKey"], old.secret);
  EXPECT_EQ(old.Get("/my/player").code(), 1101) << "the old device is out";

  PlayerClient third(server.port());
  third.Register("CC");
  third.CreatePlayer("Rin");
  const std::string other = framework::Sha256("Rin" + codeOf(third));
  EXPECT_EQ(create("nonsense").code(), 1052) << "not worth giving up a player";
  EXPECT_EQ(create(other).code(), 1025) << "one player is enough for an account";
  PlayerClient hana(server.port(), phone);
  const auto play = [&](const json& player) {
    hana.player = player["player"]["id"];
    hana.secret = player["secretKey"];
    hana.session = player["player"]["uuid"];
  };
  play(reply.data());
  play(create(framework::Sha256("Hana" + codeOf(hana))).data());
  EXPECT_EQ(hana.player, old.player) << "her own";
  EXPECT_EQ(third.Get("/my/player").status, 200) << "who stays where she was";
  EXPECT_EQ(create("nonsense", old.player).code(), 1052);
  EXPECT_EQ(create(other).code(), 1025) << "nobody was given up for nothing";
  EXPECT_EQ(hana.Get("/my/player").status, 200);
  EXPECT_EQ(create(other, old.player).data()["player"]["id"], third.player);
  EXPECT_EQ(hana.Get("/my/player").code(), 1001) << "who was given up doesn't play on";
}

TEST(FullWorld, NamesItsFolder) {
  const engine::TempFolder folder;
  const GameServer server({.data = folder / "world.db"});
  PlayerClient client(server.port());
  client.Register("AA");
  client.CreatePlayer("Ren");
  const auto write = [&] { return client.Send("POST", "/my/player/recoveryCode", "", ""); };
  {
    const ExpectError error("world.db");
    const FullDisk full(std::filesystem::file_size(folder / "world.db-wal"));
    const auto refused = write();
    EXPECT_EQ(refused.status, 507);
    EXPECT_EQ(refused.data()["message"], folder.path.string());
  }
  EXPECT_EQ(write().status, 200);
}

TEST_F(Game, TakesOverTheSampleOfTheEarlierApp) {
  const std::string sample = "11111111-2222-3333-4444-555555555555", path = "/my/player/orvelMigrate";
  const auto find = [&](const std::string& id) { return client.Get(path + "/?playerId=" + id); };
  EXPECT_EQ(find("Aoi").code(), 1029);
  EXPECT_EQ(find("21111111-2222-3333-4444-555555555555").code(), 1030);
  const json found = find(sample).data();
  EXPECT_GT(found["blockPercent"], 0);
  const auto taken = client.Send("POST", path, R"({"playerId":")" + sample + R"("})", "playerId=" + sample);
  EXPECT_EQ(taken.data(), json({{"playerId", client.player}, {"secretKey", client.secret}}));
  EXPECT_GT(Painted(), 5);
  EXPECT_EQ(client.Get("/my/player").data()["player"]["orvelMigrated"], found["blockPercent"]);
  PlayerClient other(server.port());
  other.Register("BB");
  other.CreatePlayer("Ren");
  for (PlayerClient* each : {&client, &other})
    EXPECT_EQ(each->Get(path + "/?playerId=" + sample).code(), 1031) << "once in this world";
}

TEST_F(Game, KeepsNamesThatCanBeRead) {
  const json player = client.Get("/my/player").data()["player"];
  const auto rename = [&](const std::string& name) {
    return client.Send("PUT", "/my/player", json{{"name", name}, {"skinId", player["skinId"]}}.dump(),
                       "name=" + name + "&skinId=" + std::to_string(player["skinId"].get<int>()));
  };
  EXPECT_EQ(rename("\u3000 ").code(), 1021);
  EXPECT_EQ(rename(std::string(41, 'a')).code(), 1021);
  const auto reply = rename("\u3000山田 太郎 ");
  ASSERT_EQ(reply.status, 200) << reply.body;
  EXPECT_EQ(reply.data()["player"]["name"], "山田 太郎");
}

// Some clients don't send a length with a PUT request that has no body.
TEST(GameServer, AnswersARequestWithoutLengthAtOnce) {
  GameServer server(Settings{});
  BareConnection connection(server.port());
  connection.Write("PUT /api/v1/my/states/random HTTP/1.1\r\nHost: 127.0.0.1\r\n\r\n");
  EXPECT_THAT(connection.Read(), testing::StartsWith("HTTP/1.1 401"));
}

TEST(GameServer, RefusesWhatPagesOfOthersSend) {
  GameServer server(Settings{});
  httplib::Client client(server.address());
  const auto status = [&](const httplib::Headers& headers) {
    return client.Get("/meta/data.json", headers)->status;
  };
  EXPECT_EQ(status({}), 200) << "the game, or a link that the player opens";
  EXPECT_EQ(status({{"Host", "localhost:1"}}), 200);
  EXPECT_EQ(status({{"Origin", "https://example.org"}}), 403);
  EXPECT_EQ(status({{"Origin", "null"}}), 403) << "a page that hides where it comes from";
  EXPECT_EQ(status({{"Host", "example.org"}}), 403) << "a name that leads to this machine";
}

TEST(GameServer, SaysWhenThePortIsTaken) {
  GameServer server(Settings{});
  EXPECT_THROW(GameServer(Settings{.port = server.port()}), std::runtime_error);
}

TEST(GameServer, SortsRalliesByTheirNamesInTheLanguageOfThePlayer) {
  GameServer server(Settings{.masterdata = MASTERDATA_FOLDER});
  PlayerClient client(server.port());
  client.Register("AA");
  client.CreatePlayer("Yui");
  for (const auto& [language, first, last] :
       {std::tuple("ja", "お参り散歩", "見晴らし五選"), {"en", "Five views", "Your first rally"}}) {
    client.language = language;
    const json rallies = client.Get("/my/stampRallies/?_filter=visible").data()["values"];
    std::map<int, std::string> names;
    for (const json& rally : rallies) names[rally["sortNumByName"]] = rally["name"];
    ASSERT_EQ(names.size(), rallies.size());
    EXPECT_EQ(names.begin()->second, first);
    EXPECT_EQ(names.rbegin()->second, last);
  }
}

// A player on a machine whose clock may be wrong. Another operating system there may leave it hours ahead or
// behind.
struct WrongClock {
  WrongClock() {
    client.Register("AA");
    client.CreatePlayer("Yui");
  }
  void Use(const std::string& item) {
    client.Send("POST", "/debug/addItem", R"({"count":1,"id":)" + item + "}", "count=1&id=" + item);
    EXPECT_EQ(client.Send("POST", "/my/inventory/" + item + "/use", "", "").status, 200);
  }
  void Report() { EXPECT_EQ(client.Send("POST", "/my/speeds", "", "").status, 200); }
  size_t CountEfficacies() { return client.Get("/my/player").data()["fieldEfficacies"].size(); }

  std::atomic<std::chrono::minutes> off{};
  GameServer server{{.masterdata = MASTERDATA_FOLDER, .gifts = true, .clock = [this] {
                       return std::chrono::system_clock::now() + off.load();
                     }}};
  PlayerClient client{server.port()};
};

TEST(GameServer, WhatWasPaidForOutlastsAWrongClock) {
  constexpr std::chrono::hours kOff{9};
  for (const auto wrong : {kOff, -kOff}) {
    WrongClock game;
    game.Use("500001001");
    game.off = wrong;
    game.Report();
    game.Use("500001002");
    game.off = kOff * 0;
    game.Report();
    EXPECT_EQ(game.CountEfficacies(), 2) << wrong.count();
  }
}

TEST(GameServer, AnExtraThatHasRunOutIsOverWhateverTheClockTells) {
  using namespace std::chrono_literals;
  WrongClock game;
  const auto running = [&](std::chrono::minutes now) {
    game.off = now;
    game.Report();
    return game.CountEfficacies();
  };
  EXPECT_EQ(running(72h), 0) << "by a clock that is ahead";
  for (const auto now : {0h, 2h, 4h}) {
    EXPECT_EQ(running(now), 0);
    game.Use("500001001");
    EXPECT_EQ(running(now + 59min), 1);
  }
  for (const std::chrono::minutes now : {360min, 4330min, -6'000'000min, 4330min})
    EXPECT_EQ(running(now), 0) << now.count();
}

// Requests that only read also settle things, and these must last.
TEST(GameServer, AnExtraRunsOutWhileThePlayerOnlyLooksAtIt) {
  WrongClock game;
  game.Use("500001001");
  constexpr std::chrono::hours kEarlier{-10};
  game.off = kEarlier;
  EXPECT_EQ(game.CountEfficacies(), 1);
  game.off = kEarlier + std::chrono::minutes(61);
  EXPECT_EQ(game.CountEfficacies(), 0);
}

TEST(GameServer, OnlyWhatThePlayerHasEarnedIsShownAndWorn) {
  GameServer server(Settings{.masterdata = MASTERDATA_FOLDER});
  PlayerClient client(server.port());
  client.Register("AA");
  client.CreatePlayer("Yui");
  const auto badges = [&] { return client.Get("/my/appeals").data()["values"]; };
  EXPECT_EQ(badges(), json::array());
  const std::string block = "64677-44144-1";
  client.Send("PUT", "/my/states/visit", Json({block}), Text({block}));
  client.Send("POST", "/my/unlockStatuses/1/receive", "", "");
  EXPECT_EQ(badges(), json({1}));
  const auto show = [&](const std::string& chosen) {
    return client.Send("PUT", "/my/player/appeals", R"({"appeals":[)" + chosen + "]}", "appeals=" + chosen);
  };
  EXPECT_EQ(show("1").status, 200);
  for (const char* chosen : {"2", "1,2", "1,1"}) EXPECT_EQ(show(chosen).code(), 1000) << chosen;
  EXPECT_EQ(client.Get("/my/player").data()["player"]["appeals"], json({1}));
  const auto wear = [&](const std::string& skin) {
    return client.Send("PUT", "/my/player", R"({"name":"Yui","skinId":)" + skin + "}",
                       "name=Yui&skinId=" + skin);
  };
  EXPECT_EQ(wear("12100021").data()["player"]["skinId"], 12100021);
  const auto prize = wear("12100050");
  EXPECT_EQ(prize.status, 404);
  EXPECT_EQ(prize.code(), 1300);
}

TEST(GameServer, GivesGiftsOnlyToDevelopers) {
  for (const bool gifts : {false, true}) {
    GameServer server(Settings{.masterdata = MASTERDATA_FOLDER, .gifts = gifts});
    PlayerClient client(server.port());
    client.Register("AA");
    client.CreatePlayer("Yui");
    const auto gift = client.Send("POST", "/debug/addRankExp", R"({"rankExp":1})", "rankExp=1");
    EXPECT_EQ(gift.status, gifts ? 200 : 404);
  }
}

TEST(GameServer, ItemsDoWhatTheySay) {
  GameServer server(Settings{.masterdata = MASTERDATA_FOLDER, .gifts = true});
  PlayerClient client(server.port());
  client.Register("AA");
  client.CreatePlayer("Yui");
  constexpr int kCandy = 500001000, kDrink = 500001001, kCloth = 500002000, kAcorn = 500004000;
  const auto give = [&](int item, int count) {
    const std::string id = std::to_string(item), number = std::to_string(count);
    return client.Send("POST", "/debug/addItem", R"({"id":)" + id + R"(,"count":)" + number + "}",
                       "count=" + number + "&id=" + id);
  };
  const auto use = [&](int item) {
    return client.Send("POST", "/my/inventory/" + std::to_string(item) + "/use", "", "");
  };
  for (const int item : {kCandy, kDrink, kCloth, kAcorn}) ASSERT_EQ(give(item, 1).status, 200);

  EXPECT_EQ(use(kDrink).data()["fieldEfficacies"].size(), 1u);
  EXPECT_EQ(use(kCandy).code(), 1023) << "the circle is wide already";
  EXPECT_EQ(use(kCloth).data()["player"]["maxInventoryCount"], 110);
  EXPECT_EQ(use(kAcorn).code(), 1300) << "a souvenir";

  // When the game starts, it gets the number of each item, even of those that the player no longer has.
  std::map<int, int> counts;
  const json events = client.Get("/my/walkStones").body["ev"];
  for (const json& event : events) {
    const json change = json::parse(event["payload"].get<std::string>());
    counts[change["itemId"]] = change["count"];
  }
  EXPECT_EQ(counts, (std::map<int, int>{{kCandy, 1}, {kDrink, 0}, {kCloth, 0}, {kAcorn, 1}}));
}
