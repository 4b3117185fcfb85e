#pragma once

#include "screens/figure/figure_stage.h"
#include "screens/kit/screen.h"
#include "screens/status/status_page.h"

namespace screens {

// Shows the player's own page, which also leads to the costumes.
class PlayerStatusScreen : public Screen {
 public:
  using Screen::Screen;

  // -- Parts of the template
  engine::Wired<FigureStage> m_Stage{"m_Stage"};
  engine::Wired<StatusPage> m_Page{"m_Page"};
  engine::Wired<engine::Object> m_Preview{"m_Preview"};  // shown only while the character is alone
  void OnEndEditName(const std::string& name);
  void OnClickEditAppeal();
  void OnClickPreview();
  void OnClickInheriting();

  void ConnectFinish(bool success) override;
  void OnClickBack() override;
  void OnUpdate() override;

 protected:
  bool IsReady() override;
  void ShowState() override;

 private:
  // Shows the character alone, so that it can be viewed from all sides, or together with the page.
  void SetPreview(bool on);
  void ShowAppeals();

  std::string newName_;                                  // a name that isn't sent to the server yet
  std::optional<std::vector<std::int32_t>> appealAlls_;  // all badges of the player, loaded once
};

void AddPlayerStatusScreen(state::Game& game, const field::Map& map);

}  // namespace screens
