#pragma once

#include "ui/field_dialogs/field_dialog.h"

namespace masterdata {
class Database;
}

namespace ui {

// Tells of the ranks that the player has gained, of all at once: what they bring, and what there is to say
// about them.
class RankUpDialog : public FieldDialog {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("RankUpDialog");

  // `onLimitRank` hears of the last one when it is told, and `onRankupCircle` when the circle grows by them.
  static void Show(int oldRank, int newRank, std::function<void(int)> onLimitRank, OnClick onClickClose,
                   OnClick onRankupCircle);

  // Adds a rank that was gained while the window is open.
  static void Add(int newRank);

  // -- Parts of the template
  engine::Wired<engine::Text> m_MessageText{"m_MessageText"};
  void OnClickClose() { Answer(onClickClose_); }

  explicit RankUpDialog(const masterdata::Database& tables) : FieldDialog(kKind), tables_(tables) {}

 private:
  void Tell(int newRank);
  void OnBackKey() override { OnClickClose(); }

  const masterdata::Database& tables_;
  int oldRank_ = 0, newRank_ = 0;  // from which to which it tells
  int stones_ = 0;                 // that they bring
  std::function<void(int)> onLimitRank_;
  OnClick onClickClose_, onRankupCircle_;
};

// What the rank above this one opens, by its names in the game; where that is nothing, its walk stones. Empty
// at the top.
std::string NewsOfNextRank(const masterdata::Database& tables, int rank);

}  // namespace ui
