#pragma once

#include "network/records/blocks.h"
#include "screens/kit/screen.h"
#include "screens/treasure_box/box_results.h"
#include "screens/treasure_box/box_stage.h"
#include "state/game/session/announce_manager.h"
#include "ui/widgets/game_picture.h"

namespace screens {

// Opens a box: one that stood on a painted block, with things in it, or that of the random paint, with a
// place. Things that the player has never had come out large, and are explained. A tap skips what goes by
// itself.
class BoxScreen : public Screen {
 public:
  using Screen::Screen;

  // -- Parts of the template
  engine::Wired<BoxStage> m_Stage{"m_Stage"};
  engine::Wired<BoxResults> m_Results{"m_Results"};
  engine::Wired<ui::GamePicture> m_Picture{"m_Picture"};  // of what has just come out
  engine::Wired<ui::TweenScale> m_PictureTween{"m_PictureTween"};
  engine::Wired<engine::Text> m_TextName{"m_TextName"}, m_TextName2{"m_TextName2"};
  engine::Wired<engine::Object> m_BackButton{"m_BackButton"};

  // Gets "CriterionReward", a CriterionBoxRewardAnnounce, or "Result", a Block::Random.
  void Bootstrap(const framework::Parameters& parameters, bool forward) override;
  void Open() override;
  void Close() override;
  void OnClickBack() override;

 protected:
  bool IsReady() override { return true; }
  void SetUp() override;

 private:
  void Take(const state::CriterionBoxRewardAnnounce& announce);
  void TellServer() const;
  static void HoldGains(bool hold);
  engine::Steps Produce();
  void ShowPicture(ui::GamePicture::Kind kind, const std::string& name);
  void ShowPlace();
  void Finish();

  std::string m_BlockId;  // takes no touches until the player has seen what was in its box
  state::RewardWork::List m_Rewards;
  std::optional<network::records::Block::Random> m_Place;
  bool m_IsFinished = false;
};

// Puts the screens "TreasureBoxOpening" and "GachaBoxOpening" into the game.
void AddBoxScreens(state::Game& game);

}  // namespace screens
