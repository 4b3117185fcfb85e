#pragma once

#include "devtools/menu/page.h"
#include "devtools/viewers/selector.h"
#include "screens/kit/screen_template.h"

namespace field {
struct Map;
}

namespace devtools {

// A screen that shows one thing, such as a model or a table, above a list of all things of its kind and a
// page of settings. The Back button returns to the screen where the menu was opened.
class Viewer : public screens::Screen {
 public:
  using Screen::Screen;

  // -- Parts of the template
  engine::Wired<engine::Object> m_Room{"m_Room"};  // contains the thing that was chosen from the list
  engine::Wired<Selector> m_Selector{"m_Selector"};
  engine::Wired<Page> m_Settings{"m_Settings"};
  engine::Wired<engine::Text> m_SettingsTitle{"m_SettingsTitle"};  // the label on the tab of the settings

 protected:
  void SetUp() override;
  void List();  // updates the list

  virtual std::vector<std::string> Names() = 0;
  virtual int Ways() const { return 0; }  // the number of names, at the beginning, that open other lists
  virtual void Show(int index) = 0;
};

// A viewer for text.
class TextViewer : public Viewer {
 public:
  using Viewer::Viewer;

  engine::Wired<engine::Text> m_Words{"m_Words"};
};
void FillWithWords(TextViewer& viewer);

void BuildViewer(Viewer& viewer, engine::Object& room, const std::string& title);
// Registers a viewer, and lists it by its name in the developers' menu. `fill` adds the content of its room;
// if the thing is a 3D model, it is drawn behind this content.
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
