#pragma once

#include "screens/figure/figure_stage.h"
#include "screens/kit/screen.h"
#include "screens/status/status_page.h"

namespace screens {

// The player's own page, and the way to their costumes.
class PlayerStatusScreen : public Screen {
 public:
  using Screen::Screen;

  // -- Parts of the template
  engine::Wired<FigureStage> m_Stage{"m_Stage"};
  engine::Wired<StatusPage> m_Page{"m_Page"};
  engine::Wired<engine::Object> m_Preview{"m_Preview"};  // what is there only while the figure is alone
  void OnEndEditName(const std::string& name);
  void OnClickEditAppeal();
  void OnClickPreview();
  void OnClickInheriting();

  void ConnectFinish(bool success) override;
  void OnClickBack() override;
  void OnUpdate() override;

 protected:
  bool IsReady() override;
  void SetUp() override { m_Page->Setup(); }
  void ShowState() override;

 private:
  // The figure alone, to be looked at from all sides, or with the page.
  void SetPreview(bool on);
  void ShowAppeals();

  std::string newName_;                                  // until the server is asked for it
  std::optional<std::vector<std::int32_t>> appealAlls_;  // asked for once
};

// Puts the screen and its window into the game.
void AddPlayerStatusScreen(state::Game& game, const field::Map& map);

}  // namespace screens
