#pragma once

#include <optional>

#include "engine/canvas/names.h"
#include "ui/theme/shapes.h"
#include "ui/widgets/graphics_group.h"

namespace screens {

// The player's progress in a rally or towards a goal.
struct Progress {
  ui::theme::Icon icon = ui::theme::Icon::Star;
  std::string title, detail;  // `detail`: smaller text below the title
  std::string count;          // text beside the bar
  float rate = 0;             // value of the bar, 0 to 1; below 0: no bar
  bool isDone = false;
  bool isOver = false;  // the time for the rally or goal is over
  // The button that takes the reward, and the number of walk stones in it.
  struct Reward {
    std::int32_t walkStones;
    bool canReceive;
  };
  std::optional<Reward> reward = {};
  bool hasAppeal = false;  // the reward includes a badge for the player's page
};

// A row in the list of rallies or of achievements.
class ProgressRow : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<ui::GraphicsGroup> m_GraphicsGroup{"m_GraphicsGroup"};  // the whole row
  engine::Wired<engine::Image> m_Icon{"m_Icon"};
  engine::Wired<engine::Text> m_TextTitle{"m_TextTitle"}, m_TextDetail{"m_TextDetail"},
      m_TextCount{"m_TextCount"}, m_TextReward{"m_TextReward"};
  engine::Wired<engine::Slider> m_Slider{"m_Slider"};
  engine::Wired<engine::Object> m_CompleteMark{"m_CompleteMark"}, m_Reward{"m_Reward"},
      m_ImageAppeal{"m_ImageAppeal"};
  engine::Wired<engine::Button> m_ButtonRow{"m_ButtonRow"}, m_ButtonGet{"m_ButtonGet"};

  void Setup(const Progress& progress, std::function<void()> onClick, std::function<void()> onGet = nullptr);

  std::function<void()> onClick, onGet;  // onGet: the button for the reward

 private:
  void ShowWords(const Progress& progress);
};

inline constexpr float kProgressRowHeight = 136;
void BuildProgressRow(engine::Object& row);

}  // namespace screens
