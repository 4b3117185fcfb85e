#pragma once

#include "engine/canvas/names.h"
#include "screens/kit/screen.h"

namespace screens {

// Between the title and the street: the player's figure comes to its place, and what happened while the
// player was away is told.
class StartupScreen : public Screen {
 public:
  using Screen::Screen;

  void Open() override;
  void OnUpdate() override;

 protected:
  bool IsReady() override;

 private:
  engine::Steps Resume();

  bool showSpeedAlertWindow_ = false;  // as soon as no other one is open
  bool hasReadSpeedAlert_ = false;
};

// What a new player sees first: the camera comes down from the sky to the figure, with a few words on how to
// walk.
class PrologueScreen : public Screen {
 public:
  using Screen::Screen;

  engine::Wired<engine::Text> m_TextWelcome{"m_TextWelcome"};

  void Open() override;
  void OnDestroy() override;

 protected:
  bool IsReady() override;
  void SetUp() override;

 private:
  engine::Steps ComeDown();
};

// Puts both into the game.
void AddStartScreens(state::Game& game, const field::Map& map);

}  // namespace screens
