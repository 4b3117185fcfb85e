#pragma once

#include <fmt/format.h>

#include <chrono>
#include <filesystem>
#include <functional>
#include <stdexcept>
#include <string>
#include <thread>

#include "app/flow/sequence_manager.h"
#include "app/platform/options.h"
#include "engine/audio/audio_kit.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/selectable.h"
#include "engine/canvas/text.h"
#include "engine/canvas/toggle.h"
#include "engine/canvas/ui.h"
#include "engine/input/input.h"
#include "engine/render/renderer.h"
#include "engine/render/scene_drawer.h"
#include "engine/scene/catalogue.h"
#include "engine/services/services.h"
#include "field/world/map.h"
#include "framework/connection/connection_manager.h"
#include "save/player_save.h"
#include "tests/engine/audio/recorded_output.h"
#include "tests/support/patience.h"
#include "ui/dialogs/dialog.h"
#include "ui/roots/back_key.h"
#include "ui/roots/fade.h"
#include "ui/roots/ui_root.h"
#include "wiring/wiring.h"

// One run of the program, from start to end, on a device without sound. There is no picture either, unless a
// renderer is given. The folder remains afterwards.
class WholeGame {
 public:
  static constexpr float kFrame = 1 / 30.f;

  WholeGame(const std::string& server, const std::filesystem::path& dataDir,
            const std::string& version = "1.1.1.374",
            std::unique_ptr<engine::Renderer> drawsWith = engine::MakeNullRenderer())
      : renderer(std::move(drawsWith)),
        services(engine,
                 {.app = "walkmap",
                  .version = version,
                  .dataDir = dataDir,
                  .fixes = std::make_unique<engine::Walker>(app::kHomeTown, [this] { return steering; }),
                  .clock = [this, begin = engine::WallClock()()] {
                    return begin + static_cast<std::int64_t>(engine.clock().realtime * 1000);
                  }}) {
    app::Options options;
    options.server = server;
    options.tables = MASTERDATA_FOLDER;
    engine::Catalogue::Current().SetAssets(options.assets);
    const wiring::Started started = wiring::Start(options, save);
    state = &started.game;
    map = &started.map;
  }
  ~WholeGame() { engine.Quit(); }

  // Runs frames in quick succession until a condition is true. If the server needs more time, they slow down
  // to real time. Otherwise its replies would come too late for the game.
  void RunUntil(const std::function<bool()>& done, const char* file = __builtin_FILE(),
                int line = __builtin_LINE()) {
    constexpr int kSoon = 60;
    for (Patience patience; !done();
         std::this_thread::sleep_for(std::chrono::milliseconds(asking > kSoon ? 33 : 1))) {
      const auto* connections = framework::ConnectionManager::instance();
      asking = connections != nullptr && connections->IsAsking() ? asking + 1 : 0;
      if (patience.isOver()) {
        throw std::runtime_error(
            fmt::format("nothing came at {}:{}; {} shows {}", file, line, flow().sequenceName(), Words()));
      }
      engine.Step(kFrame);
    }
  }
  // Does the same for a walk or run. Frames in quick succession would make it as fast as a ride, whose blocks
  // aren't painted.
  void WalkUntil(const std::function<bool()>& done) {
    RunUntil([&] {
      std::this_thread::sleep_for(std::chrono::milliseconds(25));
      return done();
    });
  }
  // Runs the game until the screen is open and the fade has ended.
  void RunUntilScreen(const std::string& name) {
    RunUntil([&] {
      if (IsOpen(name)) return true;
      Press();
      return false;
    });
  }
  // Runs the game until the player stands on the map and has read everything.
  void RunUntilMap() {
    int calm = 0;  // frames without a window, and without a request that may open one
    RunUntil([&] {
      calm = IsOpen("Home") && InWindows<engine::Button>().empty() && asking == 0 ? calm + 1 : 0;
      Press();
      return calm > 30 && !ui::BackKey::instance()->isLocked();
    });
  }
  static bool IsOpen(const std::string& name) { return flow().sequenceName() == name && Cover() == 0; }
  // Returns how much of the screen the fade hides.
  static float Cover() { return ui::Fade::instance()->m_Image->colour().a; }

  // Returns all words of the windows, without line breaks.
  static std::string Words() {
    std::string words;
    for (const auto* window : InWindows<ui::Dialog>())
      for (const auto* text : window->object().GetAllInChildren<engine::Text>()) words += text->text();
    std::erase(words, '\n');
    return words;
  }
  // Presses the button that continues the game. This is the last button of a window or of a treasure box, or
  // the one that leads on from the title and the creation of a player. The player agrees to everything, and
  // accepts all offers.
  static void Press() {
    auto buttons = InWindows<engine::Button>();
    const auto onScreen = ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<engine::Button>();
    if (buttons.empty() && (IsOpen("TreasureBoxOpening") || IsOpen("GachaBoxOpening"))) buttons = onScreen;
    std::erase_if(buttons, [](auto* button) { return !TakesHits(button->object()); });
    if (!buttons.empty()) return buttons.back()->Click();
    if (!InWindows<ui::Dialog>().empty() || Cover() > 0) return;  // waits while a window opens or closes
    for (auto* button : onScreen) {
      const std::string& name = button->object().name;
      if (name != "ButtonStart" && name != "ButtonConfirmation" && name != "ButtonDecide") continue;
      for (auto* box : button->object().parent()->GetAllInChildren<engine::Toggle>()) box->Set(true);
      if (button->isUsable() && TakesHits(button->object())) return button->Click();
    }
  }
  void PressReturn() {
    for (const bool down : {true, false}) input.Inject(engine::KeyEvent{engine::Key::Return, down});
  }
  // Whether an open window can be answered. Windows that are opening or closing don't count.
  static bool CanPress() {
    return std::ranges::any_of(InWindows<engine::Button>(),
                               [](auto* button) { return TakesHits(button->object()); });
  }
  // Whether an object takes taps. It doesn't while its screen moves or waits.
  static bool TakesHits(const engine::Object& object) {
    const auto* group = object.Get<engine::CanvasGroup>();
    return (group == nullptr || group->takesHits()) &&
           (object.parent() == nullptr || TakesHits(*object.parent()));
  }
  template <class T>
  static std::vector<T*> InWindows() {
    std::vector<T*> all;
    for (const char* layer : {"Root System", "Root Foreground"}) {
      const auto found = ui::UIRoot::FindRoot(layer)->GetAllInChildren<T>();
      all.insert(all.end(), found.begin(), found.end());
    }
    return all;
  }
  static app::SequenceManager& flow() { return *app::SequenceManager::instance(); }

  int speaksJapanese = ::setenv("LC_ALL", "ja_JP.UTF-8", 1);
  save::PlayerSave save;
  engine::Engine engine;
  std::unique_ptr<engine::Renderer> renderer;
  engine::SceneDrawer drawer{*renderer};
  engine::Input input{engine};
  engine::Ui ui{input};
  engine::Walker::Steering steering;
  engine::Services services;
  state::Game* state = nullptr;
  const field::Map* map = nullptr;
  int asking = 0;  // frames since a request began to wait for its reply
  std::map<engine::AudioOutput::Voice, engine::RecordedOutput::Heard> heard;
  engine::AudioKit audio{engine, std::make_unique<engine::RecordedOutput>(heard)};
};
