#pragma once

#include "engine/canvas/names.h"
#include "ui/lists/list_view.h"

namespace devtools {

// Chooses one of many by name, from a list that a search narrows.
class Selector : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<ui::ListView> m_List{"m_List"};
  engine::Wired<engine::InputField> m_Search{"m_Search"};

  std::function<void(int index)> onChoose;  // of the names

  // Begins with other names: nothing is searched for, nor chosen. The first `ways` may lead to other lists.
  void SetNames(std::vector<std::string> names, int ways = 0);
  void Choose(int index);
  // On to the next name that the search leaves and that doesn't lead away; the first one follows the last.
  void Step(int by);

  const std::vector<std::string>& names() const { return names_; }
  int chosen() const { return chosen_; }  // below 0: none

  void Search(const std::string& part);
  bool isDescending() const { return isDescending_; }
  void SetDescending(bool isDescending);  // only as they are shown

 private:
  std::vector<std::string> names_;
  std::vector<std::u32string> forSearch_;  // each name, as the search compares it
  int ways_ = 0;                           // so many lead to other lists
  std::vector<int> found_;                 // what the search leaves of them, in rising order
  int chosen_ = -1;
  bool isDescending_ = false;
};

// Fills the room.
Selector& AddSelector(engine::Object& room);

}  // namespace devtools
