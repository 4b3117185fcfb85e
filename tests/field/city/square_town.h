#pragma once

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <map>
#include <set>
#include <string>
#include <vector>

#include "field/blocks/block_resource_manager.h"
#include "field/blocks/city_block.h"
#include "field/blocks/mesh_builder_director.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_replies.h"
#include "field/city/city_block_selection.h"
#include "field/city/city_block_states.h"
#include "field/city/city_block_taps.h"
#include "field/city/city_block_visits.h"
#include "field/walk/kept_walk.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "masterdata/store/folder_source.h"
#include "network/services/game_hooks.h"
#include "tests/field/watcher.h"
#include "tests/network/request/offline.h"
#include "tests/state/game/add_game.h"
#include "tests/tiles/square_tile.h"
#include "tiles/convert.h"
#include "tiles/decode_tile.h"

namespace field {

using Ids = std::vector<std::string>;
using Changings = network::records::Block::StateChangingsResponse;
using network::records::Block::StateNumber;
using network::records::Block::StateResponse;

// A tile with 8 × 8 square blocks of 125 units around the origin. The test plays the game server.
class SquareTown : public testing::Test {
 protected:
  static constexpr std::int64_t kNow = 1'800'000'000;  // seconds
  static constexpr glm::ivec3 kTile{29102, 12903, 15};

  SquareTown() {
    SetRank(kHarvests);
    client.place = {{{35.68, 139.76}}, 1700000000123};
    centre.OnInitializeGPSManager(
        tiles::Convert::PixelCoord2Location({(kTile.x + .5) * 256, (kTile.y + .5) * 256}, kTile.z));
    AddWatcher();
  }
  ~SquareTown() override { network::services::gameHooks = {}; }

  static constexpr std::int64_t kBeginner = 0, kHarvests = 9000;  // experience without and with harvests
  void SetRank(std::int64_t rankExp) {
    game.work.InitializeWork();
    network::records::Player player;
    player.id = "me";
    player.rankExp = std::to_string(rankExp);
    player.maxBlockArea = player.totalBlockArea = player.totalMoveDistance = "0";
    game.work.ReflectPlayer(player);
  }

  void ApplyTile(const glm::ivec3& tile = kTile) {
    city.ApplyGeoTile(tiles::DecodeTile(SquareTile(tile.z, tile.x, tile.y).SerializeAsString(), tile), tile);
  }
  // Returns the id of a block. Rows count from the north, columns from the west.
  static std::string Id(int row, int column) {
    return "block-18-" + std::to_string(kTile.x * 8 + column) + "-" + std::to_string(kTile.y * 8 + row);
  }
  CityBlock& Block(const std::string& id) { return *city.GetBlock(id); }
  // Returns a point near the middle of a block, but not on the edge between its two triangles.
  static glm::vec3 Middle(int row, int column) { return {column * 125 - 430, 0, 440 - row * 125}; }

  // Runs frames in which the clock stands still and the server answers immediately.
  void Frames(int count = 8) {
    while (count-- > 0) {
      client.clock.SetUnixTimeMillisecond(now * 1000);
      client.engine.Step(1 / 30.f);
      for (const std::string& url : client.plugin.TakeSent()) Serve(url);
    }
  }

  virtual void Serve(const std::string& url) {
    const std::string path = url.substr(std::string("http://game/api").size());
    if (path.starts_with("/my/states/?")) {
      ++reads;
      std::string values;
      for (const auto& [id, state] : states) {
        if ((path + "&").find("=" + id + "&") == path.npos) continue;
        values += (values.empty() ? "" : ",") + Written(state);
      }
      return client.plugin.Answer(url, 200, "{\"data\":{\"values\":[" + values + "]}}");
    }
    if (!path.starts_with("/my/states/")) return;
    const std::string body = client.plugin.Waiting(url).body.value_or("");
    if (path == "/my/states/bgVisit") return TakeWalk(url, body);
    if (path == "/my/states/reservedCount")
      return client.plugin.Answer(url, 200, fmt::format(R"({{"data":{{"count":{}}}}})", reserved));
    const auto sent =
        framework::Json<network::records::Block::StateUpdatingsWithTapLocation>::Deserialize(body);
    requests.push_back({path, sent->blockIds, sent->lat, sent->lng});
    if (errorCode != 0) {
      return client.plugin.Answer(url, 400,
                                  "{\"meta\":{\"errorCode\":" + std::to_string(errorCode) + "},\"data\":{}}");
    }
    Changings changings;
    for (const std::string& id : sent->blockIds) {
      if (forgotten.contains(id)) continue;
      auto& result = changings.blocks.emplace_back();
      result.blockId = id;
      const bool isPassed = isRide && path == "/my/states/visit";
      result.stateNumber = isPassed ? StateNumber::Visited : StateNumber::Painted;
      if (!isPassed) result.fixtureId = states[id].fixtureId.value_or(1);
      result.lastVisitTime = static_cast<std::int32_t>(now);
      if (harvest > 0) result.harvestReward.emplace().walkStones = harvest;
      result.usedQmp = path == "/my/states/remote" ? 5 : 0;
      static_cast<network::records::Block::State&>(states[id]) = result;
    }
    client.plugin.Answer(url, 200, "{\"data\":" + framework::Json<Changings>::Serialize(changings) + "}");
  }

  // Answers the report of a walk. Each reply has two painted blocks, a box, and the bonus of an area. A
  // repeated request gets the same reply.
  void TakeWalk(const std::string& url, const std::string& body) {
    walks.push_back(
        framework::Json<network::records::Block::PutBackgroudVisitBody>::Deserialize(body)->visitPoints);
    if (errorCode != 0) return client.plugin.Answer(url, 500);
    std::string& reply = replies[client.plugin.Waiting(url).headers.at("x-qmr-request-id")];
    if (!reply.empty()) return client.plugin.Answer(url, 200, reply);
    const auto& last = walks.back()[std::min(walks.back().size(), mostPoints) - 1];
    reserved += leftOver;
    const std::string gains =
        isWalkNew
            ? fmt::format(
                  R"("reservedBlockIds":["a","b"],"boxes":1,"blockBonuses":[{{"block":{{"id":"{}"}}}}],)",
                  last.timestamp)
            : "";
    reply = fmt::format(R"({{"data":{{{}"lastProcessedTimestamp":{},"waiting":{}}}}})", gains, last.timestamp,
                        std::exchange(leftOver, 0));
    client.plugin.Answer(url, 200, reply);
  }

  // Returns a state as the server writes it, with numbers for enum values.
  static std::string Written(const StateResponse& state) {
    const auto number = [](const auto& value) {
      return value ? std::to_string(static_cast<int>(*value)) : std::string("null");
    };
    return fmt::format(
        R"({{"blockId":"{}","stateNumber":{},"fixtureId":{},"lastVisitTime":{},"lastHarvestTime":{},"remoteQmp":{}}})",
        state.blockId, number(state.stateNumber), number(state.fixtureId), number(state.lastVisitTime),
        number(state.lastHarvestTime), state.remoteQmp);
  }

  // How a block is drawn: its ground pattern and the colour of its outline.
  struct Look {
    int ground = 0;
    std::optional<glm::vec3> outline;
  };
  Look LookOf(const std::string& id) {
    Look look;
    for (const engine::DrawItem& item : drawn.items) {
      const glm::vec3 at = item.place * glm::vec4(item.mesh->bounds.centre(), 1);
      const glm::vec3 distance = glm::abs(at - Block(id).position());
      if (std::max(distance.x, distance.z) > 20) continue;
      const auto value = [&](const char* name) {
        return std::get<glm::vec4>(*item.own->Find(engine::ValueId(name)));
      };
      if (item.material->shader.starts_with("CityGround")) {
        const glm::vec4 cell = value("_UVSelect") * 4.f;
        look.ground = static_cast<int>(cell.x + (3 - cell.y) * 4) + 1;
      }
      if (item.material->shader == "CityOutline") look.outline = glm::vec3(value("_Color"));
    }
    return look;
  }

  struct Sent {
    std::string path;
    Ids ids;
    std::string lat, lng;
  };
  std::map<std::string, StateResponse> states;  // the server's state of each block
  std::vector<Sent> requests;                   // requests that change something
  std::set<std::string> forgotten;              // blocks that replies leave out
  std::vector<KeptWalk::Points> walks;          // reported walks; each reply accepts up to mostPoints points
  std::map<std::string, std::string> replies;   // to these reports, by request id
  std::size_t mostPoints = 200;
  bool isWalkNew = true;  // if false, a walk paints nothing
  int leftOver = 0;       // blocks that the next walk leaves unpainted, because it is a ride
  int reserved = 0;       // the sum of these
  bool isRide = false;    // if true, visits leave blocks unpainted
  int harvest = 0;        // walk stones for each block in a reply
  int errorCode = 0;      // error code in the replies to changes; 0: success
  int reads = 0;
  std::int64_t now = kNow;

  Map map;
  OfflineClient client;
  RecordingRenderer drawn;
  engine::SceneDrawer drawer{drawn};
  masterdata::FolderSource files{MASTERDATA_FOLDER};
  state::Game& game = AddGame(client.save, {files, files, nullptr});
  MapLocationObserver& centre = *(map.centre = client.managers.Add<MapLocationObserver>());
  BlockResourceManager& resources = client.managers.Add<BlockResourceManager>();
  MeshBuilderDirector& director = *(map.builders = client.managers.Add<MeshBuilderDirector>());
  CityBlockManager& city = *(map.city = client.managers.Add<CityBlockManager>(map, game));
};

}  // namespace field
