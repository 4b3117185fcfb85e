/*
 * Fills the menu page with tools for the running game: switches for the frame display, the
 * console, screenshots, and buttons that copy the player's id or take-over code to the clipboard.
 * The handlers run long after the page was built, so they hold references to long-lived objects or
 * their own copy of the tools. The screenshot takes several frames and therefore runs as a
 * coroutine that the menu drives.
 */
#include <fmt/chrono.h>
#include <spdlog/spdlog.h>

#include <ctime>

#include "app/flow/sequence_manager.h"
#include "devtools/start/pages.h"
#include "engine/canvas/event_system.h"
#include "engine/render/picture.h"
#include "engine/services/services.h"
#include "network/services/players.h"
#include "save/account.h"
#include "save/player_save.h"
#include "state/game/game.h"

namespace devtools {

namespace {

void Copy(const std::string& text) { engine::EventSystem::Current().keyboard->SetClipboard(text); }

// Copies the take-over code to the clipboard. The log only mentions that, because the code is secret.
void CopyRecoveryCode() {
  std::make_shared<network::services::MyPlayer>()->GetRecoveryCode([](const auto& reply) {
    Copy(reply.code);
    // The server counts in milliseconds, time_t in seconds.
    spdlog::info("The take-over code is on the clipboard, good until {:%F %R}",
                 fmt::localtime(static_cast<std::time_t>(reply.validUntilMsec / 1000)));
  });
}

// Saves a screenshot of the game without the menu.
engine::Steps TakePicture(Tools tools) {
  // The tools come by value because the coroutine outlasts the call. Closing takes a while, so it
  // waits until the menu is hidden, then lets one more frame pass and reads the image at the end
  // of that frame; reading earlier could still catch the menu.
  tools.menu.Close();
  while (!tools.menu.isHidden()) co_await engine::NextFrame{};
  co_await engine::NextFrame{};
  co_await engine::EndOfFrame{};
  const std::filesystem::path folder = engine::Services::Current().folders.data / "screenshots";
  std::filesystem::create_directories(folder);
  // The name is only exact to the second, so two pictures within the same second get the same file
  // name.
  const auto file = folder / fmt::format("{:%Y%m%d-%H%M%S}.png", fmt::localtime(std::time(nullptr)));
  if (engine::WritePng(file, *tools.renderer.Read())) spdlog::info("Picture saved as {}", file.string());
}

}  // namespace

void AddGamePage(const Tools& tools) {
  Page& page = tools.menu.page("Game");
  FrameDisplay& frames = tools.frames;
  page.AddSwitch("Frame rate", false, [&frames](bool isOn) { frames.ShowRate(isOn); });
  page.AddSwitch("Frame times as a graph", false, [&frames](bool isOn) { frames.ShowGraph(isOn); });
  page.AddSwitch("Memory", false, [&frames](bool isOn) { frames.ShowMemory(isOn); });
  page.AddButton("Console", [tools] {
    tools.console.SetShown(true);
    tools.menu.Close();
  });
  page.AddButton("Take a picture", [tools] { tools.menu.Run(TakePicture(tools)); });
  // The reference lets the id be read at the press, not when the page is built.
  page.AddButton("Copy the player's id", [&account = tools.game.save.account] { Copy(account.playerId); });
  page.AddButton("Copy the take-over code", CopyRecoveryCode);
}

}  // namespace devtools
