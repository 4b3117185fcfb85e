#pragma once

#include "screens/home/view/home_view.h"
#include "screens/kit/screen.h"

namespace screens {

class HomeCamera;

// The screen with the map on which the game is played. It controls the mode of the map; the other components
// of its object handle the rest:
//   HomeCamera   the view of the map             MapTaps     taps, and remote painting
//   RallyOnMap   the spots of a stamp rally      HomeNotes   the note menu
//   WalkOnMap    walks that were recorded        Announcer   what has happened, one event after another
//   Circles      the area around the player
class HomeScreen : public ScreenWith<Home> {
 public:
  using ScreenWith::ScreenWith;

  // -- Parts of the template
  engine::Wired<HomeView> m_Home{"m_Home"};

  // -- The mode of the map
  FieldMode fieldMode() const { return visit.fieldMode; }
  void SetFieldMode(FieldMode fieldMode);
  void ApplyFieldMode();                        // brings the map into the mode of this visit
  engine::Steps GoOverTo(FieldMode fieldMode);  // changes the mode with a cross-fade
  void ReturnToNormalMode();                    // from a rally, returns to the rally's screen
  HomeCamera& camera() const;

  // -- Flows. While a Busy handle exists, the map can't be moved, and nothing else is shown or can be tapped.
  // A flow captures the handle in its callbacks, and ends with the last of them.
  using Busy = std::shared_ptr<void>;
  Busy Hold() override;
  bool isBusy() const { return !busy_.expired(); }

  // Buys a product for walk stones. `failureId` is the client text for a failure; the title has the same id
  // with "_TITLE" added.
  void Buy(const std::string& productId, int count, const std::string& failureId, std::function<void()> then);

  void ShowShop();  // opens the shop that sells walk stones
  void ExplainRank();

  // What the map explains once. The message history stores these numbers beside the ids of the table Message.
  enum class Topic { Marks = 101, Record, Rides, Chests, Menu };
  // Shows the words if the player hasn't read them before. Returns whether it does.
  bool ExplainOnce(Topic topic, const std::string& words);

  void ConnectFinish(bool) override {}  // the map opens even if the server hasn't answered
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
  void Renew() override;

 private:
  HomeView::Events MakeEvents();
  void ShowGainsInStatus();
  void ShowOpening();
  void UpdatePlayer();
  // Called every frame while something that the player has earned flies to the character. Returns whether it
  // has arrived.
  bool OnGain(const glm::vec3& position);
  void OnRootMenuChanged(bool isOpen);

  std::weak_ptr<void> busy_;
  int lastSecond_ = -1;  // the second in which the walking points were last shown
};

// Base of the components of the home screen, such as HomeCamera.
class HomePart : public engine::Component {
 public:
  explicit HomePart(HomeScreen& screen) : screen_(screen), game_(screen.game), map_(screen.map) {}

 protected:
  using Busy = HomeScreen::Busy;

  const engine::Ref<HomeScreen> screen_;
  state::Game& game_;
  const field::Map& map_;
};

void AddHomeScreen(state::Game& game, const field::Map& map);

}  // namespace screens
