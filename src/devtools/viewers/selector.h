#pragma once

#include "engine/canvas/input_field.h"
#include "ui/lists/list_view.h"

namespace devtools {

// Chooses one of many by name, from a list that a search narrows.
class Selector : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<ui::ListView> m_List{"m_List"};
  engine::Wired<engine::InputField> m_Search{"m_Search"};

  std::function<void(int index)> onChoose;  // of the names

  // Other names: nothing is searched for, nor chosen.
  void SetNames(std::vector<std::string> names);
  void Choose(int index);
  void Step(int by);  // among those that the search leaves; the first one follows the last

  const std::vector<std::string>& names() const { return m_Names; }
  int chosen() const { return m_Chosen; }  // below 0: none

  void Search(const std::string& part);

 private:
  std::vector<std::string> m_Names;
  std::vector<int> m_Found;  // what the search leaves of them
  int m_Chosen = -1;
};

// Fills the room.
Selector& AddSelector(engine::Object& room);

}  // namespace devtools
