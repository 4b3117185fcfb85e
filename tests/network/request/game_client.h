#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <deque>
#include <functional>
#include <stdexcept>
#include <string>
#include <thread>
#include <utility>

#include "engine/services/services.h"
#include "framework/clock/time_manager.h"
#include "framework/connection/connection_manager.h"
#include "network/request/hooks.h"
#include "network/request/outbox.h"
#include "save/account.h"
#include "save/player_save.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/support/patience.h"

// The client without its screens, on a separate device. Dialogs wait until the test presses their button.
struct GameClient {
  using Type = network::NetworkWindow::Type;
  struct OpenDialog : network::NetworkWindow::Dialog {
    std::function<void()> closed;
  };

  GameClient() {
    network::hooks = {
        .account = &user,
        .location = [this] { return place; },
        .language = [this] { return language; },
        .clientText = nullptr,
        .showDialog = [this](const auto& dialog,
                             auto closed) { dialogs.push_back({dialog, std::move(closed)}); },
        .clearDialogs = nullptr,
        .hotReset = [this] { ++resets; },
        .readLateAnswer = nullptr,
    };
    window.Create();
    save.Load();
    engine.Step(0);
  }
  ~GameClient() {
    save.Close();
    network::hooks = {};
  }

  // Presses the button of the only open dialog.
  void Press(Type type) {
    ASSERT_EQ(dialogs.size(), 1u);
    const OpenDialog dialog = std::exchange(dialogs, {}).front();
    EXPECT_EQ(static_cast<int>(dialog.type), static_cast<int>(type)) << dialog.message << dialog.code;
    dialog.closed();
  }

  // Runs frames in real time until `done`, so that replies arrive in time on a busy machine, too. Retries
  // don't wait for their pauses. For the game, a frame lasts a quarter of a second at most.
  void RunUntil(const std::function<bool()>& done) {
    using Clock = std::chrono::steady_clock;
    constexpr float kLongest = .25f;
    Patience patience;
    for (auto last = Clock::now(); !done(); std::this_thread::sleep_for(std::chrono::microseconds(50))) {
      const auto now = Clock::now();
      if (patience.isOver()) throw std::runtime_error("nothing came");
      connections.RetryNow();
      engine.Step(std::min(kLongest, std::chrono::duration<float>(now - std::exchange(last, now)).count()));
    }
  }

  engine::TempFolder folder;
  engine::Engine engine;
  engine::Services services{engine, {.app = "walkmap", .version = "1.1.1.374", .dataDir = folder.path}};
  engine::Object& managers = engine::Object::Create("managers");
  framework::ConnectionManager& connections = managers.Add<framework::ConnectionManager>();
  framework::TimeManager& clock = managers.Add<framework::TimeManager>();
  network::NetworkWindow& window = managers.Add<network::NetworkWindow>();
  engine::Ref<network::Outbox> outbox = managers.Add<network::Outbox>();
  save::PlayerSave save;
  save::Account& user = save.account;

  network::Hooks::Location place;
  std::string language = "en";
  std::deque<OpenDialog> dialogs;
  int resets = 0;
};
