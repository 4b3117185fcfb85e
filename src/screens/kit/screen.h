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

// Base of the screens of the game. It waits for what it has to show, sets itself up and opens its view; then
// the player takes one decision, which leaves it.
//   made ── IsReady ──▶ SetUp, ShowState ──▶ open ── Back, Visit or MoveOn ──▶ closing ──▶ gone
// A screen that leaves before it is ready is never seen. AddScreen puts one into the game.
class Screen : public app::SequenceBase {
 public:
  Screen(state::Game& game, const field::Map& map) : game(game), map(map) {}

  state::Game& game;
  const field::Map& map;
  engine::Wired<ScreenView> m_View{"m_View"};

  // What the Back button does, and the back key.
  virtual void OnClickBack() { Back(); }

  // -- Leaving. Only the first decision counts.
  // To another screen, which comes back here: Visit(SpotDetail{.spot = id}). Or for good.
  using Destination = app::SequenceManager::Destination;
  void Visit(Destination to) { Leave(std::move(to), true); }
  void MoveOn(Destination to) { Leave(std::move(to), false); }
  // To the screen below. If it is the one expected, it may get something else to begin with than it has left:
  //   Back<Home>([&](Home& home) { home.randomPlace = place; });
  void Back();
  template <class Below, class Change>
  void Back(Change change) {
    std::any* parameters = decided_ ? nullptr : app::SequenceManager::instance()->GetBackParameters();
    if (auto* below = std::any_cast<Below>(parameters)) change(*below);
    Back();
  }

  // While anybody keeps this, nothing of the screen can be touched.
  virtual std::shared_ptr<void> Hold();

  // Asks the server: see RequestLock.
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
  // Whether all that the screen shows has come. Asked in every frame until then, and not before the server
  // call of the screen has ended.
  virtual bool IsReady() { return true; }
  virtual void SetUp() {}
  // Draws what the screen shows of the game's state: once it is set up, and again whenever an answer of the
  // server has changed that, also one for which the player didn't wait.
  virtual void ShowState() {}

 private:
  void Leave(Destination to, bool comesBack);
  void PushBackKey();
  void PopBackKey();

  bool isSetUp_ = false;
  bool decided_ = false;
  std::uint64_t answerListener_ = 0;
};

// A screen that is opened with more than its name.
template <class Given>
class ScreenWith : public Screen {
 public:
  using Screen::Screen;

  // What it was opened with. What stands here when it is left, it begins with when it is come back to.
  Given visit;

  void Bootstrap(std::any& parameters, bool) override {
    if (auto* given = std::any_cast<Given>(&parameters)) visit = std::exchange(*given, {});
  }
  void Backup(std::any& parameters) override { parameters = visit; }
};

}  // namespace screens
