#include <fmt/format.h>

#include <cmath>

#include "devtools/menu/plate.h"
#include "devtools/viewers/figure_receiver.h"
#include "devtools/viewers/stage_viewer.h"
#include "devtools/viewers/viewers.h"
#include "engine/scene/catalogue.h"
#include "engine/scene/maths.h"
#include "field/actions/action_player.h"
#include "field/entities/character_figure.h"
#include "ui/theme/parts.h"

namespace devtools {

using namespace engine;
namespace theme = ui::theme;
namespace fs = std::filesystem;

namespace {

constexpr int kFigure = 109010101;

// Plays the actions of all files in assets/ActionData on a figure. A file is read again whenever one of its
// actions is chosen.
class ActionViewer : public StageViewer {
 public:
  using StageViewer::StageViewer;

  Wired<FigureReceiver> m_Figure{"m_Figure"};
  Wired<Text> m_Words{"m_Words"};

  void OnUpdate() override {
    StageViewer::OnUpdate();
    constexpr float kFrames = 60;  // a second, as actions are counted
    const auto& player = *m_Figure->object().Get<field::Player>();
    m_Words->SetText(fmt::format("frame {:.0f} of {:.0f}", std::round(player.elapsedTime() * kFrames),
                                 std::round(player.totalTime() * kFrames)));
  }

 protected:
  void SetUp() override {
    m_Settings->AddSwitch("Again and again", false, [this](bool isOn) { m_Loops = isOn; });
    m_Figure->object().Get<field::Player>()->onFinish = [this] {
      if (m_Loops) Show(m_Selector->chosen());
    };
    StageViewer::SetUp();
    LookAt(field::kFigureHeight);
  }

  std::vector<std::string> Names() override {
    std::vector<std::string> names;
    const fs::path assets = Catalogue::Current().assets();
    std::error_code absent;
    for (const auto& file : fs::recursive_directory_iterator(assets / "ActionData", absent)) {
      if (!file.is_regular_file()) continue;
      const std::string path = fs::relative(file.path(), assets).replace_extension().string();
      const auto content = Catalogue::Current().Load<field::ContentEntity>(path);
      if (content == nullptr) continue;
      for (const auto& action : content->actions) {
        m_Actions.push_back({path, action.name});
        names.push_back(file.path().stem().string() + ": " + action.name);
      }
    }
    return names;
  }

  void Show(int index) override {
    const auto& [file, action] = m_Actions[index];
    auto& player = *m_Figure->object().Get<field::Player>();
    player.Release();
    if (const auto content = Catalogue::Current().Load<field::ContentEntity>(file))
      player.Setup(*content, *m_Figure);
    player.Play(action);
  }

 private:
  struct Action {
    std::string file, name;
  };
  std::vector<Action> m_Actions;
  bool m_Loops = false;
};

void Fill(ActionViewer& viewer) {
  BuildStage(viewer);
  Object& figure = Object::Create(kRoot, &*viewer.m_Stand);
  figure.SetLocalRotation(FromEuler({0, 180, 0}));
  field::BuildCharacterFigure(figure, kFigure);
  figure.Add<field::Player>();
  viewer.m_Figure = figure.Add<FigureReceiver>();
  figure.SetLayerRecursively(field::kFigureLayer);
  viewer.m_Words = AddPlate(*viewer.m_Room, "Words", TextAnchor::MiddleCenter);
  SheetOf(*viewer.m_Words).Place({.5f, 1}, {0, -24}, {200, 32});
}

}  // namespace

void AddActionViewer(state::Game& game) { AddViewer<ActionViewer>(game, "ActionViewer", true, Fill); }

}  // namespace devtools
