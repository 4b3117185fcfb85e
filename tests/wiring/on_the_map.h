#pragma once

#include <gmock/gmock.h>

#include <atomic>
#include <chrono>
#include <ctime>

#include "field/entities/things/spot_object_manager.h"
#include "field/entities/works/city_block_spot_manager.h"
#include "field/player/character_object_manager.h"
#include "field/world/map_location_observer.h"
#include "save/account.h"
#include "screens/kit/screen_view.h"
#include "server/call.h"
#include "server/game_server.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/wiring/whole_game.h"
#include "tiles/convert.h"
#include "ui/roots/back_key.h"

namespace wiring {

// Changes the server's data of a player in one transaction, like a request of the server.
inline void ChangePlayer(const std::filesystem::path& state, const std::string& id,
                         const std::function<void(server::Call&)>& change) {
  server::Store store(state);
  town::Town town;
  const server::Tables tables(MASTERDATA_FOLDER);
  server::Call call{store, town, tables, std::time(nullptr)};
  call.playerId = id;
  server::Store::Transaction transaction(store);
  change(call);
  call.SavePlayer();
  transaction.Commit();
}

// A player on the map, who has read all messages.
struct OnTheMap : testing::Test {
  OnTheMap() { RunUntilMap(); }

  void RunUntilMap() { game.RunUntilMap(); }
  // Closes the game, and opens it again.
  void Restart() {
    std::destroy_at(&game);
    std::construct_at(&game, server.address(), folder.path);
    RunUntilMap();
  }
  // Waits until the player can use the screen.
  void RunUntilCalm(const std::string& screen) {
    game.RunUntil(
        [&] { return game.IsOpen(screen) && !ui::BackKey::instance()->isLocked() && TakesTouches(); });
  }
  // Presses the back key as soon as no window would take it, such as a message or a question that is still
  // closing.
  void GoBack() {
    game.RunUntil([&] {
      if (game.InWindows<engine::Button>().empty()) return !ui::BackKey::instance()->isLocked();
      game.Press();
      return false;
    });
    ui::BackKey::instance()->PressBackKey();
  }
  static bool TakesTouches() {
    const auto* view = ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::ScreenView>();
    return view != nullptr && view->m_CanvasGroup->takesHits();
  }
  // Returns an open spot on the map. `fits` may add a condition.
  std::string FindSpot(const std::function<bool(const field::SpotWork&)>& fits = nullptr) {
    std::string found;
    game.RunUntil([&] {
      game.map->spotObjects->live().ForEach([&](const std::string& id, const auto&) {
        const auto* spot = game.map->spots->GetSpotWork(id);
        const bool isOpen = spot != nullptr && spot->IsObjectVisible() && spot->isAvailable();
        if (isOpen && (!fits || fits(*spot))) found = id;
      });
      return !found.empty();
    });
    return found;
  }
  // Moves the player to a place, as if carried there.
  void StandAt(const std::string& spotId) { StandAt(game.map->spots->GetSpotWork(spotId)->location); }
  void StandAt(const engine::GeoPoint& place) {
    struct Standing : engine::FixSource {
      explicit Standing(const engine::GeoPoint& at) : place(at) {}
      std::optional<engine::Fix> At(std::int64_t now) override {
        return engine::Fix{now / 1000 * 1000, place};
      }
      engine::GeoPoint place;
    };
    const auto& player = game.state->work.playerWork()->uniqId;
    auto* character = game.map->characters->Get(player);
    engine::Services::Current().location->ExchangeSource(std::make_unique<Standing>(place));
    const auto& centre = game.map->centre->centerLocation();
    character->SetPositionAndRotation(tiles::Convert::CalculateWorldPosition(centre, place),
                                      character->idealRotation());
  }
  // Changes the server's data of the player while the game runs.
  void ChangeOnServer(const std::function<void(server::Call&)>& change) {
    ChangePlayer(folder.path / "server.db", game.save.account.playerId, change);
  }
  static bool HasButton(const std::string& name) {
    const auto buttons = ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<engine::Button>();
    return std::ranges::any_of(buttons, [&](auto* button) { return button->object().name == name; });
  }
  static engine::Button& ButtonOfScreen(const std::string& name) {
    for (auto* button : ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<engine::Button>()) {
      if (button->object().name == name) return *button;
    }
    throw std::runtime_error("no " + name);
  }

  engine::TempFolder folder;
  std::atomic<std::chrono::minutes> ahead{};  // by how much the server's clock is ahead
  server::GameServer server{{.data = folder.path / "server.db",
                             .masterdata = MASTERDATA_FOLDER,
                             .sounds = "assets/sound/packs",
                             .gifts = true,
                             .clock = [this] { return std::chrono::system_clock::now() + ahead.load(); }}};
  WholeGame game{server.address(), folder.path};
};

}  // namespace wiring
