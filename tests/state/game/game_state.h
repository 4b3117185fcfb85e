#pragma once

#include <gmock/gmock.h>
#include <stdlib.h>
#include <time.h>

#include <string>
#include <utility>
#include <vector>

#include "engine/scene/engine.h"
#include "framework/clock/time_manager.h"
#include "masterdata/forms/message.h"
#include "masterdata/forms/text.h"
#include "masterdata/store/database.h"
#include "network/services/game_hooks.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/announce_manager.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/block_paint.h"
#include "state/game/session/circle.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/game_function.h"
#include "state/game/session/harvest_of_day.h"
#include "state/game/session/item_box.h"
#include "state/game/session/notes.h"
#include "state/game/session/player_condition.h"
#include "state/game/session/profile.h"
#include "state/game/session/range_paint.h"
#include "state/game/session/skins.h"
#include "state/game/session/spot_attributes.h"
#include "state/game/session/today.h"
#include "state/game/session/walking_points.h"
#include "state/game/session/wallet.h"
#include "tests/masterdata/store/fake_source.h"
#include "tests/state/game/add_game.h"

namespace records = network::records;
using namespace state;

// The state of the game with a small master data and a clock that stands still. All messages to the player
// are collected in `told`.
struct GameState {
  GameState() {
    using namespace masterdata;
    Load<PlayerRank>(
        "id\trank\trankExp\tplayerCircle\tmaxQmp\twalkStone\tharvest\tconvenientFunction\n"
        "1\t1\t0\t30\t300\t5\t1\n"
        "2\t2\t100\t40\t400\t10\t1\n"
        "3\t3\t250\t50\t500\t20\t1\t1\n");
    Load<Common>(
        "id\tconstantName\tparameter\n"
        "1\tFINISH_COURSE_CIRCLE_RANGE_UP_COEFFICIENT\t1\n"
        "2\tQMP_RECOVER_INTERVAL\t0\n");
    Load<EfficacyDefine>("id\tefficacyKind\tbit\tefficacyUpSpriteIndex\n1\t1080\t1\t209\n2\t1530\t1\t701\n");
    Load<FieldEfficacyData>(
        "id\tnameTextId\tefficacyDefineId\tefficacyValue\tefficacyCoefficient\n"
        "1\t7\t1\t10\t0.5\n"
        "2\t8\t1\t0\t1\n"
        "3\t9\t2\t0\t0\n");
    Load<EfficacyGroup>(
        "id\tefficacyDataId1\tefficacyClass1\tefficacyDataId2\tefficacyClass2\tefficacyDataId3\tefficacyClass"
        "3\n"
        "1\t1\t120\t1\t7\t3\t120\n");
    Load<Skin>("id\tcolorGroupId\n1\t1\n2\t1\n3\t2\n");
    Load<ItemData>(
        "id\tnameTextId\ttype\tmapEnable\tefficacyGroupId\tspriteIndex\tlimitCount\n"
        "5\t50\t90000010\t1\t1\t42\t9\n"
        "6\t60\t90000030\n");
    Load<ItemType>("id\tkind1\tkind2\n90000010\t10\t10\n90000030\n");
    network::services::gameHooks.serverText = [](int id) { return "text " + std::to_string(id); };
    game.InitializeWork();
    game.harvest().onEarned.Add(
        [this](auto earned, auto max) { told.push_back(fmt::format("{} of {} stones", earned, max)); });
    game.efficacies().onTimerFinish.Add([this](const std::string& name, int, int seconds) {
      told.push_back(fmt::format("{} ends in {}", name, seconds));
    });
  }
  ~GameState() { network::services::gameHooks = {}; }

  template <class Row>
  void Load(const std::string& rows) {
    tables.Answer(masterdata::TableName<Row>() + ".pbf",
                  masterdata::WriteMessage(masterdata::ReadText<Row>(rows)));
  }

  void SetClock(std::int64_t unixTime) { clock.SetUnixTimeMillisecond(unixTime * 1000); }
  std::vector<std::string> Told() { return std::exchange(told, {}); }

  // Returns a complete reply about a player of rank 1.
  static records::Player Aoi() {
    records::Player player;
    player.id = "aoi";
    player.name = "Aoi";
    player.rankExp = player.maxBlockArea = player.totalBlockArea = player.totalMoveDistance = "0";
    player.skinId = 1;
    player.qmp.emplace();
    player.wow.emplace();
    player.noteRemain.emplace();
    player.harvest.emplace();
    return player;
  }

  engine::Engine engine;
  FakeSource tables;
  engine::Object& managers = engine::Object::Create("managers");
  framework::TimeManager& clock = managers.Add<framework::TimeManager>();
  save::PlayerSave save;
  Game& whole = AddGame(save, {tables, tables, nullptr});
  const masterdata::Database& database = whole.tables;
  GameWork& game = whole.work;
  std::vector<std::string> told;
};
