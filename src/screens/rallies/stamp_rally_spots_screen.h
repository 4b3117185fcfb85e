#pragma once

#include "screens/kit/screen.h"
#include "screens/rallies/rally_list.h"
#include "ui/lists/list_view.h"
#include "ui/tweens/tween_animation.h"

namespace screens {

// A row of the list of spots.
class StampRallySpotItem : public engine::Component {
 public:
  engine::Wired<engine::Button> m_Button{"m_Button"}, m_MapButton{"m_MapButton"};
  engine::Wired<engine::Text> m_TextTitle{"m_TextTitle"}, m_TextInfo{"m_TextInfo"};
  // m_CheckInFrame is shown after a check-in, m_Open before it.
  engine::Wired<engine::Object> m_CheckInFrame{"m_CheckInFrame"}, m_Open{"m_Open"};
  std::function<void()> onClickItem, onClickMap;
};

// Shows the spots of a rally: which of them the player has visited, and where the others are.
class StampRallySpotsScreen : public ScreenWith<StampRallySpots> {
 public:
  using ScreenWith::ScreenWith;

  // -- Parts of the template
  engine::Wired<engine::Text> m_TextDescription{"m_TextDescription"}, m_TextRate{"m_TextRate"},
      m_TextSort{"m_TextSort"};
  engine::Wired<engine::Slider> m_SliderRate{"m_SliderRate"};
  engine::Wired<engine::Object> m_CompleteMark{"m_CompleteMark"};
  engine::Wired<ui::ListView> m_List{"m_List"};
  engine::Wired<engine::Button> m_ButtonMap{"m_ButtonMap"};  // shows all spots
  void OnClickSort();
  void OnClickStampRallyMap() { ShowOnMap(nullptr); }

  void OnClickBack() override;
  void Bootstrap(std::any& parameters, bool forward) override;
  void Backup(std::any& parameters) override;

 protected:
  bool IsReady() override;
  void SetUp() override;
  void Renew() override;

 private:
  using SpotRef = StampRallyWork::SpotRef;

  void Load(const StampRallyRef& rally);
  void ShowRally();
  void ShowList();
  void Fill(StampRallySpotItem& item, const SpotRef& spot);
  void MoveCamera(const field::SpotWork& spot);
  void ShowOnMap(const SpotRef& spot);  // null: all spots
  void FlyTo(const SpotRef& spot);      // moves the map to the spot, and opens its page
  engine::Steps OpenTarget();

  std::vector<SpotRef> shown_;            // spots in the order of the list
  SpotRef target_;                        // the spot to which the map flies
  engine::Ref<ui::TweenAnimation> fade_;  // makes the map visible during the flight
  bool isLoaded_ = false;
};

void AddStampRallySpotsScreen(state::Game& game, const field::Map& map);

}  // namespace screens
