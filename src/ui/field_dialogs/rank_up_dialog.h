#pragma once

#include "ui/field_dialogs/field_dialog.h"

namespace masterdata {
class Database;
}

namespace ui {

// Celebrates the ranks that the player has gained, several in one window: what they bring, and a text about
// each feature that they unlock. The button and the back key turn the pages.
class RankUpDialog : public FieldDialog {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("RankUpDialog");

  // `onLimitRank` is called with the highest rank when it is shown, and `onRankupCircle` if the ranks widen
  // the circle.
  static void Show(int oldRank, int newRank, std::function<void(int)> onLimitRank, OnClick onClickClose,
                   OnClick onRankupCircle);

  // Adds a rank that was gained while the window is open.
  static void Add(int newRank);

  // -- Parts of the template
  engine::Wired<engine::Text> m_MessageText{"m_MessageText"}, m_ButtonText{"m_ButtonText"};
  void OnClickClose();

  explicit RankUpDialog(const masterdata::Database& tables) : FieldDialog(kKind), tables_(tables) {}

 private:
  void Tell(int newRank);
  void ShowPage();
  void OnBackKey() override { OnClickClose(); }

  const masterdata::Database& tables_;
  int oldRank_ = 0, newRank_ = 0;  // the player's rank before and after
  int stones_ = 0;                 // walk stones that the ranks bring
  std::vector<std::string> pages_;
  std::size_t page_ = 0;  // the one that is shown
  std::function<void(int)> onLimitRank_;
  OnClick onClickClose_, onRankupCircle_;
};

// Returns the names of the features that the next rank unlocks, or its walk stones if there are none. Empty
// at the highest rank.
std::string NewsOfNextRank(const masterdata::Database& tables, int rank);

}  // namespace ui
