#pragma once

#include "engine/canvas/names.h"
#include "network/request/network_config.h"
#include "network/services/accounts.h"
#include "network/services/sign_in.h"
#include "screens/kit/screen.h"
#include "state/game/game.h"

namespace save {
struct PlayerSave;
}

namespace screens {

class GameFace;

// The first screen, to which the game also returns when it restarts. It loads the game's data, logs the
// player in, and shows the progress.
class LoadingScreen : public Screen, public network::AccountProvider::IHandler {
 public:
  using Screen::Screen;

  std::shared_ptr<GameFace> m_Face;  // passed on to the title screen
  engine::Wired<engine::Text> m_TextMessage{"m_TextMessage"}, m_TextLoading{"m_TextLoading"};
  engine::Wired<engine::Slider> m_SliderLoading{"m_SliderLoading"};
  engine::Wired<engine::Object> m_Progress{"m_Progress"};  // contains the texts, the bar and the button
  engine::Wired<engine::Object> m_WayOut{"m_WayOut"};      // restarts the game if the server doesn't answer

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

  // Callbacks of the provider with which the player signs in.
  std::string AccountId() const override;
  void OnSuccess(const network::AccountProvider::IProvider& provider) override;
  void OnError(const network::AccountProvider::IProvider&) override {}
  void OnCancel(const network::AccountProvider::IProvider&) override;

 protected:
  void SetUp() override;

 private:
  using OnAnswer = std::function<void()>;
  engine::Steps Ask(const std::function<void(OnAnswer done)>& request);
  engine::Steps Start();
  engine::Steps ReadMeta();
  engine::Steps PurgeCache();
  engine::Steps LoadData();
  void ShowFullDownload();
  engine::Steps ShowFieldMessages();
  engine::Steps ShowFieldMessage(std::string text);
  engine::Steps SignIn();
  engine::Steps TellWhoLeft(const std::string& before, bool isSameAccount);
  engine::Steps ShowUnsentWords();
  engine::Steps RegisterAccount();
  engine::Steps FindPlayer();
  engine::Steps Login();
  void Arrange();
  void ShowMessage(const std::string& id);
  network::services::OnCode BeginAnew(std::function<void()> done);
  void SetLoading(int numerator, int denominator);

  save::PlayerSave& save_ = game.save;
  bool isFullDownload_ = false;  // a full download is running, or the player hasn't closed its window yet
  std::string messageId_ = "SYSTEM_DOWNLOAD";
  bool isUnknown_ = false;  // the server doesn't know the account or its player
  bool hasBegunAnew_ = false;
  std::string lastShownMessage_;  // shown again before another attempt to sign in
  std::shared_ptr<network::AccountProvider::IProvider> authProvider_;
};

void AddLoadingScreen(state::Game& game, const field::Map& map);

}  // namespace screens
