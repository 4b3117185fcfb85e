#pragma once

#include "screens/destinations/boxes.h"
#include "screens/kit/screen.h"
#include "screens/treasure_box/box_results.h"
#include "screens/treasure_box/box_stage.h"
#include "state/game/session/found_boxes.h"
#include "ui/widgets/game_picture.h"

namespace screens {

// Opens boxes: those that the player has found on painted blocks, one after another or all together, or the
// box of the random paint, which contains a place. Items that are new to the player are shown large, and
// explained. A tap skips the animations.
class BoxScreen : public ScreenWith<GachaBoxOpening> {
 public:
  using ScreenWith::ScreenWith;

  // -- Parts of the template
  engine::Wired<BoxStage> m_Stage{"m_Stage"};
  engine::Wired<BoxResults> m_Results{"m_Results"};
  engine::Wired<ui::GamePicture> m_Picture{"m_Picture"};  // what came out of the box last
  engine::Wired<ui::TweenScale> m_PictureTween{"m_PictureTween"};
  engine::Wired<engine::Text> m_TextName{"m_TextName"}, m_TextName2{"m_TextName2"},
      m_TextNumber{"m_TextNumber"},  // number of the box
      m_TextLosses{"m_TextLosses"};  // why some items aren't in the bag
  engine::Wired<engine::Object> m_BackButton{"m_BackButton"};
  engine::Wired<engine::Object> m_NextButtons{"m_NextButtons"};  // shown while there are more boxes
  void OnClickNext(bool opensAll);

  void Open() override;
  void Close() override;
  void OnClickBack() override;

 protected:
  void SetUp() override;

 private:
  using Rewards = state::RewardWork::List;

  engine::Steps Produce();
  engine::Steps OpenPlace();
  engine::Steps OpenBoxes();  // opens the next box, or all of them
  engine::Steps PourOut(const Rewards& rewards);
  Rewards Take(std::size_t boxes);  // returns the contents of the next boxes
  void TellServer(const Rewards& rewards) const;
  engine::Steps ShowPicture(ui::GamePicture::Kind kind, const std::string& name);
  void ShowPlace();
  void ShowNumber(std::size_t left) const;
  void ShowLosses(const Rewards& rewards) const;

  std::vector<std::string> blockIds_;  // blocks of opened boxes; they take no touches until the screen closes
  Rewards rewards_;                    // contents of all boxes so far
  bool opensAll_ = false;
  bool isWaiting_ = false;  // the player has to open the next box
  bool isFinished_ = false;
};

// Adds two screens: one for the boxes that were found, and one for the random place.
void AddBoxScreens(state::Game& game, const field::Map& map);

}  // namespace screens
