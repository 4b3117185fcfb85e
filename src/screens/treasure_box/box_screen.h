#pragma once

#include "screens/destinations/boxes.h"
#include "screens/kit/screen.h"
#include "screens/treasure_box/box_results.h"
#include "screens/treasure_box/box_stage.h"
#include "state/game/session/found_boxes.h"
#include "ui/widgets/game_picture.h"

namespace screens {

// Opens boxes: all that the player has found on painted blocks, one after the other or the rest at once, or
// that of the random paint, with a place. Things that the player has never had come out large, and are
// explained. A tap skips what goes by itself.
class BoxScreen : public ScreenWith<GachaBoxOpening> {
 public:
  using ScreenWith::ScreenWith;

  // -- Parts of the template
  engine::Wired<BoxStage> m_Stage{"m_Stage"};
  engine::Wired<BoxResults> m_Results{"m_Results"};
  engine::Wired<ui::GamePicture> m_Picture{"m_Picture"};  // of what has just come out
  engine::Wired<ui::TweenScale> m_PictureTween{"m_PictureTween"};
  engine::Wired<engine::Text> m_TextName{"m_TextName"}, m_TextName2{"m_TextName2"},
      m_TextNumber{"m_TextNumber"},  // which of the boxes it is
      m_TextLosses{"m_TextLosses"};  // why some of it isn't in the bag
  engine::Wired<engine::Object> m_BackButton{"m_BackButton"};
  engine::Wired<engine::Object> m_NextButtons{"m_NextButtons"};  // while there are more boxes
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
  engine::Steps OpenBoxes();  // the next one, or all
  engine::Steps PourOut(const Rewards& rewards);
  Rewards Take(std::size_t boxes);  // what the next ones hold
  void TellServer(const Rewards& rewards) const;
  void ShowPicture(ui::GamePicture::Kind kind, const std::string& name);
  void ShowPlace();
  void ShowNumber(std::size_t left) const;
  void ShowLosses(const Rewards& rewards) const;

  std::vector<std::string> blockIds_;  // take no touches until the player has seen what was in their boxes
  Rewards rewards_;                    // of all boxes so far
  bool opensAll_ = false;
  bool isWaiting_ = false;  // for the player to go on
  bool isFinished_ = false;
};

// Puts both screens into the game: that of the found boxes, and that of the random place.
void AddBoxScreens(state::Game& game, const field::Map& map);

}  // namespace screens
