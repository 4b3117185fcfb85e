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
  engine::Wired<engine::Object> m_CheckInFrame{"m_CheckInFrame"}, m_Open{"m_Open"};  // done, and not yet
  std::function<void()> onClickItem, onClickMap;
};

// The spots of a rally: which of them the player has been to, and where the others are.
class StampRallySpotsScreen : public ScreenWith<StampRallySpots> {
 public:
  using ScreenWith::ScreenWith;

  // -- Parts of the template
  engine::Wired<engine::Text> m_TextDescription{"m_TextDescription"}, m_TextRate{"m_TextRate"},
      m_TextSort{"m_TextSort"};
  engine::Wired<engine::Slider> m_SliderRate{"m_SliderRate"};
  engine::Wired<engine::Object> m_CompleteMark{"m_CompleteMark"};
  engine::Wired<ui::ListView> m_List{"m_List"};
  engine::Wired<engine::Button> m_ButtonMap{"m_ButtonMap"};  // of all spots
  void OnClickSort();
  void OnClickStampRallyMap() { ShowOnMap(nullptr); }

  void OnClickBack() override;
  void Bootstrap(std::any& parameters, bool forward) override;
  void Backup(std::any& parameters) override;
  void OnUpdate() override;

 protected:
  bool IsReady() override;
  void SetUp() override;

 private:
  using SpotRef = StampRallyWork::SpotRef;

  void Load(const StampRallyRef& rally);
  void ShowRally();
  void ShowList();
  void Fill(StampRallySpotItem& item, const SpotRef& spot);
  void MoveCamera(const field::SpotWork& spot);
  void ShowOnMap(const SpotRef& spot);  // none: all of them
  void FlyTo(const SpotRef& spot);      // and open its page there
  engine::Steps OpenTarget();

  std::chrono::local_days day_;  // when it was loaded
  std::vector<SpotRef> shown_;   // as the list has them
  SpotRef target_;               // of the flight
  std::shared_ptr<void> flight_;
  engine::Ref<ui::TweenAnimation> fade_;  // lets the map be seen meanwhile
  bool isLoaded_ = false;
};

void AddStampRallySpotsScreen(state::Game& game, const field::Map& map);

}  // namespace screens
