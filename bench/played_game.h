#pragma once

#include <SDL.h>

#include <cstdint>
#include <exception>
#include <semaphore>
#include <thread>

#include "app/boot/app_manager.h"
#include "app/platform/platform.h"
#include "engine/render/picture.h"
#include "field/camera/camera_controller.h"
#include "field/entities/things/spot_object_manager.h"
#include "field/entities/works/city_block_spot_manager.h"
#include "field/world/map_location_observer.h"
#include "save/player_save.h"
#include "server/game_server.h"
#include "state/game/game.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/wiring/lessons.h"
#include "tiles/convert.h"

// Runs the program as a player has it, in an invisible window of 540 × 960 pixels, with a server on this
// machine. Keys and mouse arrive as window events. For the game, a frame lasts a thirtieth of a second,
// however long it takes to draw. Places are pixels from the lower left corner.
class PlayedGame {
 public:
  static constexpr glm::ivec2 kSize{540, 960};
  static constexpr int kSecond = 30;  // frames per second

  // Calls `play` on a separate thread, which takes turns with the game, so that they never run at the same
  // time.
  static void Run(const std::function<void(PlayedGame&)>& play) {
    PlayedGame game;
    engine::Engine& engine = engine::Engine::Current();
    std::exception_ptr failure;
    std::thread player([&] {
      game.playersTurn_.acquire();
      try {
        play(game);
      } catch (...) {
        failure = std::current_exception();
      }
      engine.Quit();
      game.gamesTurn_.release();
    });
    const auto drawn = engine.At(engine::Moment::End, [&] {
      if (engine.quitRequested()) return;
      if (game.isWatched_) game.picture_ = game.platform_.renderer().Read();
      game.playersTurn_.release();
      game.gamesTurn_.acquire();
    });
    game.platform_.Run([&] { return game.now_; });
    game.playersTurn_.release();  // wakes the player's thread if the window closes during its turn
    player.join();
    if (failure != nullptr) std::rethrow_exception(failure);
  }

  // Advances the game by one frame, and returns what the window shows. Frames come at the usual pace, because
  // the server needs time to answer.
  std::shared_ptr<engine::Texture> Frame() {
    std::this_thread::sleep_until(next_);
    next_ = std::max(next_ + kFrame, std::chrono::steady_clock::now());
    isWatched_ = true;
    Step(1);
    isWatched_ = false;
    return picture_;
  }

  // -- Without a picture, in large steps
  void Rest() {
    for (int third = 0; third < 9; ++third) Step(kSecond / 3);
  }
  void Hurry(const std::function<bool()>& done) {
    for (Patience patience(std::chrono::seconds(60)); !done(); Step(kStep)) {
      if (patience.isOver())
        throw std::runtime_error("nothing came; " + WholeGame::flow().sequenceName() + " shows " +
                                 WholeGame::Words());
    }
  }
  // Runs the game until the player stands on the map and has answered all windows.
  void HurryToMap() {
    int calm = 0;
    Hurry([&] {
      calm = WholeGame::IsOpen("Home") && WholeGame::InWindows<engine::Button>().empty() ? calm + 1 : 0;
      WholeGame::Press();
      return calm > 10 && !ui::BackKey::instance()->isLocked();
    });
  }
  // Raises the player's rank, which unlocks more controls.
  void RiseInRank() {
    constexpr int kExperience = 9000;
    started_.game.work.ReflectRankExp(kExperience);
    Hurry(PutOffLessons);
    HurryToMap();
  }
  // Sets the zoom level, by its index.
  void SeeFrom(int row) { map().rig->zoom().SetZoomLevelIndex(row); }

  // Restarts the game at its first screen, and runs it at the usual pace until the map is open.
  void StartAnew(bool keepsFiles) {
    app::AppManager::instance()->clearCache = !keepsFiles;
    app::AppManager::instance()->HotReset();
    do {
      Frame();
      WholeGame::Press();
    } while (!WholeGame::IsOpen("Home"));
  }

  const field::Map& map() const { return started_.map; }
  std::filesystem::path world() const { return folder_.path / "world.db"; }  // the server's file

  // -- Keys and mouse
  void Press(engine::Key key, bool isDown) {
    SDL_Event event{};
    event.type = isDown ? SDL_KEYDOWN : SDL_KEYUP;
    event.key.keysym.sym = static_cast<SDL_Keycode>(key);
    SDL_PushEvent(&event);
  }
  void Point(glm::vec2 place) {
    mouse_ = {static_cast<int>(place.x), kSize.y - static_cast<int>(place.y)};
    SDL_Event event{};
    event.type = SDL_MOUSEMOTION;
    event.motion.x = mouse_.x;
    event.motion.y = mouse_.y;
    SDL_PushEvent(&event);
  }
  void Press(int mouseButton, bool isDown) {
    SDL_Event event{};
    event.type = isDown ? SDL_MOUSEBUTTONDOWN : SDL_MOUSEBUTTONUP;
    event.button.button = static_cast<std::uint8_t>(mouseButton);
    event.button.x = mouse_.x;
    event.button.y = mouse_.y;
    SDL_PushEvent(&event);
  }
  void Wheel(float notches) {
    SDL_Event event{};
    event.type = SDL_MOUSEWHEEL;
    event.wheel.preciseY = notches;
    SDL_PushEvent(&event);
  }

  engine::Area PlaceOf(const std::string& name) {
    std::optional<engine::Area> found;
    Hurry([&] {
      for (const auto* one : ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<engine::Button>()) {
        const engine::Object& object = one->object();
        if ((object.name != name && object.parent()->name != name) || !WholeGame::TakesHits(object)) continue;
        const auto corners = object.Get<engine::Rect>()->corners();
        found = {corners[0], corners[2]};
      }
      return found.has_value();
    });
    return *found;
  }
  engine::Area PlaceOfSpot() const {
    const engine::Area clear{{110, 240}, {440, 780}};  // the part of the screen without controls
    std::optional<glm::vec2> found;
    map().spotObjects->live().ForEach([&](const std::string& id, const auto&) {
      const auto* spot = map().spots->GetSpotWork(id);
      if (spot == nullptr || !spot->IsObjectVisible()) return;
      const glm::vec2 place = engine::Camera::Main()->WorldToScreen(
          tiles::Convert::CalculateWorldPosition(map().centre->centerLocation(), spot->location));
      if (clear.Contains(place)) found = place;
    });
    if (!found) throw std::runtime_error("no spot");
    return {*found, *found};
  }

 private:
  static constexpr std::chrono::nanoseconds kFrame =
      std::chrono::nanoseconds(std::chrono::seconds(1)) / kSecond;
  static constexpr int kStep = 3;  // frames per step of Hurry

  app::Options MakeOptions() const {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("LC_ALL", "ja_JP.UTF-8", 1);
    app::Options options;
    options.server = server_.address();
    options.tables = MASTERDATA_FOLDER;
    options.dataDir = folder_.path;
    options.window = kSize;
    return options;
  }
  wiring::Started Start() {
    wiring::AddMapShaders(platform_.renderer());
    return wiring::Start(options_, save_);
  }
  void Step(int frames) {
    now_ += frames * kFrame;
    gamesTurn_.release();
    playersTurn_.acquire();
    if (engine::Engine::Current().quitRequested()) throw std::runtime_error("the game was closed");
  }

  const engine::TempFolder folder_;
  const server::GameServer server_{
      {.data = world(), .masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"}};
  const app::Options options_ = MakeOptions();
  const engine::Instance instance_{folder_.path};
  save::PlayerSave save_;
  app::Platform platform_{options_, instance_};
  const wiring::Started started_ = Start();

  std::binary_semaphore playersTurn_{0}, gamesTurn_{0};
  std::chrono::nanoseconds now_{0};
  std::chrono::steady_clock::time_point next_;  // when the next frame is due
  bool isWatched_ = false;
  std::shared_ptr<engine::Texture> picture_;
  glm::ivec2 mouse_{0};  // position in the window, from the upper left corner
};
