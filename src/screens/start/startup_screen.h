#pragma once

#include "engine/canvas/names.h"
#include "screens/kit/screen.h"

namespace screens {

// Shown between the title and the map: it places the player's character, and shows messages about what has
// happened while the player was away.
class StartupScreen : public Screen {
 public:
  using Screen::Screen;

  void Open() override;
  void OnUpdate() override;

 protected:
  bool IsReady() override;

 private:
  engine::Steps Resume();

  bool showSpeedAlertWindow_ = false;  // the warning about speed waits until no other window is open
  bool hasReadSpeedAlert_ = false;
};

// The first thing that a new player sees on the map: the camera comes down from the sky to the character, and
// a short text explains how to walk.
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

void AddStartScreens(state::Game& game, const field::Map& map);

}  // namespace screens
