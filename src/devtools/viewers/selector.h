#pragma once

#include "engine/canvas/names.h"
#include "ui/lists/list_view.h"

namespace devtools {

// A searchable list of names, from which one is chosen.
class Selector : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<ui::ListView> m_List{"m_List"};
  engine::Wired<engine::InputField> m_Search{"m_Search"};

  std::function<void(int index)> onChoose;  // index among all names

  // Sets new names, and resets search and choice. The first `ways` names may open other lists.
  void SetNames(std::vector<std::string> names, int ways = 0);
  void Choose(int index);
  // Chooses the next search result that doesn't open another list. After the last one, the first follows.
  void Step(int by);

  const std::vector<std::string>& names() const { return names_; }
  int chosen() const { return chosen_; }  // negative: none

  void Search(const std::string& part);
  bool isDescending() const { return isDescending_; }
  void SetDescending(bool isDescending);  // changes only the order on the screen, no index

 private:
  std::vector<std::string> names_;
  std::vector<std::u32string> forSearch_;  // the normalised names
  int ways_ = 0;                           // the number of names, at the beginning, that open other lists
  std::vector<int> found_;                 // indices of the search results, ascending
  int chosen_ = -1;
  bool isDescending_ = false;
};

// Adds a selector that fills the room.
Selector& AddSelector(engine::Object& room);

}  // namespace devtools
