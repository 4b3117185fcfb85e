#pragma once

#include "app/flow/sequence_manager.h"
#include "screens/kit/screen_view.h"
#include "ui/roots/request_lock.h"

namespace field {
struct Map;
}
namespace state {
class Game;
}

namespace screens {

// Base of the game's screens. A screen waits for its data, sets itself up and opens its view; the player's
// first decision leaves it.
//   made ── IsReady ──▶ SetUp, ShowState ──▶ open ── Back, Visit or MoveOn ──▶ closing ──▶ gone
// A screen that leaves before it is ready never becomes visible. AddScreen adds a screen to the game.
class Screen : public app::SequenceBase {
 public:
  Screen(state::Game& game, const field::Map& map) : game(game), map(map) {}

  state::Game& game;
  const field::Map& map;
  engine::Wired<ScreenView> m_View{"m_View"};

  // Called by the Back button and by the back key.
  virtual void OnClickBack() { Back(); }

  // -- Leaving. Only the first decision counts.
  // Visit opens a screen that returns to this one, for example Visit(SpotDetail{.spot = id}). MoveOn doesn't
  // return.
  using Destination = app::SequenceManager::Destination;
  void Visit(Destination to) { Leave(std::move(to), true); }
  void MoveOn(Destination to) { Leave(std::move(to), false); }
  // Returns to the screen below. `change` can set the parameters of that screen first:
  //   Back<Home>([&](Home& home) { home.randomPlace = place; });
  void Back();
  template <class Below, class Change>
  void Back(Change change) {
    std::any* parameters = decided_ ? nullptr : app::SequenceManager::instance()->GetBackParameters();
    if (auto* below = std::any_cast<Below>(parameters)) change(*below);
    Back();
  }

  // Blocks all touches on the screen until the returned handle is released.
  virtual std::shared_ptr<void> Hold();

  // Begins a request to the server; see RequestLock.
  ui::RequestLock Request(ui::RequestLock::Parameter parameter = {}) {
    return ui::RequestLock(Hold(), std::move(parameter), this);
  }

  // -- The screen flow
  void ConnectFinish(bool success) override;
  bool IsInitialized() override;
  void Open() override;
  void Close() override;
  void OnDestroy() override;

 protected:
  // Whether all data of the screen has arrived. Called in every frame until it has, but not before the server
  // call of the screen has ended.
  virtual bool IsReady() { return true; }
  virtual void SetUp() {}
  // Shows the game's state. Called once after SetUp, and again after each answer of the server, even if the
  // player no longer waited for it.
  virtual void ShowState() {}
  // Loads what changes with the day, such as events and offers. Called when a day begins while the screen is
  // open.
  virtual void Renew() {}

  // Plays the music of the map, which may be another piece by night: the player's, or that of a costume.
  void PlayFieldMusic() const;
  void PlayFieldMusic(const std::string& soundId) const;

 private:
  void Leave(Destination to, bool comesBack);
  void PushBackKey();
  void PopBackKey();

  bool isSetUp_ = false;
  bool decided_ = false;
  std::uint64_t answerListener_ = 0, dayListener_ = 0;
};

// A screen that is opened with parameters.
template <class Given>
class ScreenWith : public Screen {
 public:
  using Screen::Screen;

  // The parameters. When the player returns to this screen, it gets them back as they were when it was left.
  Given visit;

  void Bootstrap(std::any& parameters, bool) override {
    if (auto* given = std::any_cast<Given>(&parameters)) visit = std::exchange(*given, {});
  }
  void Backup(std::any& parameters) override { parameters = visit; }
};

}  // namespace screens
