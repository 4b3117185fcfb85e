#pragma once

#include <gmock/gmock.h>

#include "engine/canvas/player_input.h"
#include "engine/canvas/selectable.h"
#include "engine/input/input.h"
#include "engine/scene/catalogue.h"
#include "tests/engine/canvas/canvas_test.h"
#include "ui/dialogs/templates.h"
#include "ui/roots/back_key.h"
#include "ui/roots/fade.h"
#include "ui/roots/layers.h"
#include "ui/roots/ui_root.h"
#include "ui/text/localize_manager.h"
#include "ui/widgets/hooks.h"

namespace ui {

// Provides the layers of the interface with the game's own texts and the back key. Records what windows call,
// and which sounds they play.
class DialogWorld : public testing::Test {
 protected:
  DialogWorld() {
    engine::Screen::SetSize({540, 960});
    CreateLayers();
    Fade::instance()->SetAlpha(0);
    engine::Instantiate("texts", nullptr, [](engine::Object& o) {
      o.Add<LocalizeManager>().m_TableFolder = MASTERDATA_FOLDER;
    });
    AddDialogTemplates();
    hooks.playSound = [this](const std::string& id) { sounds.push_back(id); };
  }
  ~DialogWorld() override { hooks.playSound = nullptr; }

  bool PressBack() { return backKey.PressBackKey(); }
  void PressReturn() {
    for (const bool down : {true, false}) {
      input.Inject(engine::KeyEvent{engine::Key::Return, down});
      Frames();
    }
  }
  void Frames(int count = 1) {
    while (count-- > 0) engine.Step(engine::kFrame);
  }
  // Waits until any window has opened or closed.
  void Settle() { Frames(25); }

  std::function<void()> Note(const char* what) {
    return [this, what] { calls.push_back(what); };
  }

  static std::vector<engine::Object*> Windows() {
    std::vector<engine::Object*> found;
    for (const char* root : {"Root Foreground", "Root System"}) {
      for (const auto& window : UIRoot::FindRoot(root)->children()) found.push_back(window.get());
    }
    return found;
  }
  // Returns the buttons that can be pressed in the newest window, by their labels. A button without a label
  // has its object's name.
  static std::map<std::string, engine::Button*> Buttons() {
    std::map<std::string, engine::Button*> found;
    if (Windows().empty()) return found;
    for (auto* button : Windows().back()->GetAllInChildren<engine::Button>()) {
      if (!TakesHits(button->object())) continue;
      const auto* label = button->object().GetInChildren<engine::Text>();
      found.emplace(label != nullptr ? label->text() : button->object().name, button);
    }
    return found;
  }
  static bool TakesHits(const engine::Object& object) {
    const auto* group = object.Get<engine::CanvasGroup>();
    if (group != nullptr && !group->takesHits()) return false;
    return object.parent() == nullptr || TakesHits(*object.parent());
  }
  // Whether a window shows the text, regardless of its line breaks.
  static bool Shows(std::string text) {
    std::erase(text, '\n');
    for (auto* window : Windows()) {
      for (auto* label : window->GetAllInChildren<engine::Text>()) {
        std::string shown = label->text();
        std::erase(shown, '\n');
        if (shown == text) return true;
      }
    }
    return false;
  }

  engine::Engine engine;
  engine::Ui ui;
  engine::Input input{engine};
  std::shared_ptr<void> passing = engine::PassOn(input, ui.events);
  BackKey& backKey = engine::Object::Create("back key").Add<BackKey>();
  std::vector<std::string> calls, sounds;
};

}  // namespace ui
