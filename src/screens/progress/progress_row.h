#pragma once

#include <optional>

#include "engine/canvas/names.h"
#include "ui/theme/shapes.h"
#include "ui/widgets/graphics_group.h"

namespace screens {

// How far the player is with one of many things.
struct Progress {
  ui::theme::Icon icon = ui::theme::Icon::Star;
  std::string title, detail;  // a smaller line
  std::string count;          // beside the bar
  float rate = 0;             // of the bar, 0 to 1; less: it has none
  bool isDone = false;
  bool isOver = false;  // its time has gone
  // The button that takes its reward, and how many walk stones that has.
  struct Reward {
    std::int32_t walkStones;
    bool canReceive;
  };
  std::optional<Reward> reward = {};
  bool hasAppeal = false;  // brings a badge for the player's page
};

// A row of the list of rallies, and of that of achievements.
class ProgressRow : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<ui::GraphicsGroup> m_GraphicsGroup{"m_GraphicsGroup"};  // all of the row
  engine::Wired<engine::Image> m_Icon{"m_Icon"};
  engine::Wired<engine::Text> m_TextTitle{"m_TextTitle"}, m_TextDetail{"m_TextDetail"},
      m_TextCount{"m_TextCount"}, m_TextReward{"m_TextReward"};
  engine::Wired<engine::Slider> m_Slider{"m_Slider"};
  engine::Wired<engine::Object> m_CompleteMark{"m_CompleteMark"}, m_Reward{"m_Reward"},
      m_ImageAppeal{"m_ImageAppeal"};
  engine::Wired<engine::Button> m_ButtonRow{"m_ButtonRow"}, m_ButtonGet{"m_ButtonGet"};

  void Setup(const Progress& progress, std::function<void()> onClick, std::function<void()> onGet = nullptr);

  std::function<void()> onClick, onGet;  // the button takes the reward

 private:
  void ShowWords(const Progress& progress);
};

inline constexpr float kProgressRowHeight = 136;
void BuildProgressRow(engine::Object& row);

}  // namespace screens
