#pragma once

#include "screens/home/view/home_view.h"
#include "screens/kit/screen.h"

namespace screens {

class HomeCamera;

// The map on which the game is played. It knows what the map is for at the moment; the other parts of its
// object know the rest:
//   HomeCamera   from where the map is seen      MapTaps     taps, and painting from afar
//   RallyOnMap   the spots of a stamp rally      HomeNotes   the note menu
//   Circles      everything around the player    Announcer   what has happened, one thing after the other
class HomeScreen : public ScreenWith<Home> {
 public:
  using ScreenWith::ScreenWith;

  // -- Parts of the template
  engine::Wired<HomeView> m_Home{"m_Home"};

  // -- What the map is for
  FieldMode fieldMode() const { return visit.fieldMode; }
  void SetFieldMode(FieldMode fieldMode);
  engine::Steps GoOverTo(FieldMode fieldMode);  // softly
  void ReturnToNormalMode();                    // from a rally by its screen
  HomeCamera& camera() const;

  // -- Flows. While anybody keeps one of these, the map stands still and nothing else is shown or tapped.
  // Whoever begins something hands it on with the callbacks, and it ends with the last of them.
  using Busy = std::shared_ptr<void>;
  Busy Hold() override;
  bool isBusy() const { return !busy_.expired(); }

  // Buys for walk stones. `failureId` is the text that tells why not; its title has that id with "_TITLE".
  void Buy(const std::string& productId, int count, const std::string& failureId, std::function<void()> then);

  void ShowShop();  // where walk stones come from
  void ExplainRank();

  void ConnectFinish(bool) override {}  // what is known of the player will do
  void Backup(std::any& parameters) override;
  void Open() override;
  void Close() override;
  void OnClickBack() override;
  void OnUpdate() override;
  void OnDestroy() override;

 protected:
  bool IsReady() override;
  void SetUp() override;
  void ShowState() override;

 private:
  HomeView::Events MakeEvents();
  void ApplyFieldMode();
  void ShowGainsInStatus();
  void ShowOpening();
  void UpdatePlayer();
  void PlayMusic();
  bool OnGain();  // what the player earns has reached the figure
  void OnRootMenuChanged(bool isOpen);

  std::weak_ptr<void> busy_;
  int lastSecond_ = -1;  // when the walking points were last shown
};

// Base of those parts.
class HomePart : public engine::Component {
 public:
  explicit HomePart(HomeScreen& screen) : screen_(screen), game_(screen.game), map_(screen.map) {}

 protected:
  using Busy = HomeScreen::Busy;

  const engine::Ref<HomeScreen> screen_;
  state::Game& game_;
  const field::Map& map_;
};

// Puts the screen into the game.
void AddHomeScreen(state::Game& game, const field::Map& map);

}  // namespace screens
