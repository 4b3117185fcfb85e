#pragma once

#include "devtools/menu/page.h"
#include "devtools/viewers/selector.h"
#include "screens/kit/screen_template.h"

namespace field {
struct Map;
}

namespace devtools {

// A screen that shows one thing after another of a kind: the thing above, and below it a list of all there
// are, and what can be changed about them. The Back button leads to where the menu was opened.
class Viewer : public screens::Screen {
 public:
  using Screen::Screen;

  // -- Parts of the template
  engine::Wired<engine::Object> m_Room{"m_Room"};  // above the list
  engine::Wired<Selector> m_Selector{"m_Selector"};
  engine::Wired<Page> m_Settings{"m_Settings"};
  engine::Wired<engine::Text> m_SettingsTitle{"m_SettingsTitle"};  // of its tab

 protected:
  void SetUp() override;
  void List();  // anew

  virtual std::vector<std::string> Names() = 0;
  virtual int Ways() const { return 0; }  // so many of the names, the first ones, lead to other lists
  virtual void Show(int index) = 0;
};

// A viewer for what is written.
class TextViewer : public Viewer {
 public:
  using Viewer::Viewer;

  engine::Wired<engine::Text> m_Words{"m_Words"};
};
void FillWithWords(TextViewer& viewer);

// Puts one into the game; the menu of the developers lists it by its name. `fill` adds what stands in its
// room. What stands in space is drawn behind it.
void BuildViewer(Viewer& viewer, engine::Object& room, const std::string& title);
template <class Main>
void AddViewer(state::Game& game, const field::Map& map, const std::string& name, bool isInSpace,
               std::function<void(Main&)> fill) {
  screens::AddScreen<Main>(game, map, {.name = name, .group = app::FadeGroup::Viewer, .followsPlayer = false},
                           {.paper = !isInSpace}, [name, fill](Main& viewer, engine::Object& room) {
                             BuildViewer(viewer, room, name);
                             fill(viewer);
                           });
}

}  // namespace devtools
