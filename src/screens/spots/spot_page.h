#pragma once

#include "engine/canvas/names.h"
#include "field/entities/works/spot_work.h"
#include "state/game/game_work.h"
#include "ui/tweens/tween_animation.h"

namespace engine {
struct Texture;
}

namespace screens {

// The sheet about a spot: its picture, its story, the stamps that the player can get there, and whether a
// check-in is possible now.
class SpotPage : public engine::Component {
 public:
  explicit SpotPage(const state::GameWork& work) : work_(work) {}

  // -- Parts of the template
  engine::Wired<engine::RawImage> m_ImagePhoto{"m_ImagePhoto"};
  engine::Wired<engine::Object> m_Placeholder{"m_Placeholder"}, m_ConnectingIcon{"m_ConnectingIcon"};
  engine::Wired<engine::Text> m_TextHours{"m_TextHours"}, m_TextVisits{"m_TextVisits"};
  engine::Wired<engine::Object> m_Story{"m_Story"}, m_Stamps{"m_Stamps"};
  engine::Wired<engine::Text> m_TextState{"m_TextState"}, m_TextButton{"m_TextButton"};
  engine::Wired<engine::Button> m_ButtonCheckin{"m_ButtonCheckin"};
  engine::Wired<engine::Object> m_Postmark{"m_Postmark"};  // a mark on the picture, on the day of a check-in
  std::vector<engine::Ref<ui::TweenAnimation>> m_PostmarkTweens;

  void Setup(const field::SpotWork& spot);
  // Updates what a check-in may have changed.
  void Refresh(const field::SpotWork& spot);
  void SetPicture(std::shared_ptr<engine::Texture> texture);  // null: there is no picture
  // Updates what depends on the player's position and on the time.
  void UpdateState(const field::SpotWork& spot, const field::SpotWork::Player& player);
  void PlayPostmark();

 private:
  void ShowStamps(const field::SpotWork& spot);

  const state::GameWork& work_;
};

// Adds a page that fills the lower part of the room.
SpotPage& AddSpotPage(engine::Object& room, const state::GameWork& work);

}  // namespace screens
