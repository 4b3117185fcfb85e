#pragma once

#include <deque>

#include "engine/canvas/layout_group.h"
#include "ui/field_dialogs/field_dialog.h"
#include "ui/widgets/running_number.h"

namespace masterdata {
class Database;
struct PlayerRank;
}  // namespace masterdata

namespace ui {

// Tells of every rank that the player has gained, a page each: the rank, what it brings, and what there is to
// say about it.
class RankUpDialog : public FieldDialog {
 public:
  static constexpr DialogKind kKind = FieldDialogKind("RankUpDialog");

  // `onLimitRank` hears of each rank when its page is shown, and `onRankupCircle` when a page shows a
  // wider circle.
  static void Show(int oldRank, int newRank, std::function<void(int)> onLimitRank, OnClick onClickClose,
                   OnClick onRankupCircle);

  // Another one that was gained while the window is open: its page follows.
  static void Add(int newRank);

  // -- Parts of the template
  engine::Wired<engine::LayoutElement> m_Page{"m_Page"};
  engine::Wired<engine::Text> m_MessageText{"m_MessageText"};
  // What grows with the rank, as numbers that are seen growing.
  engine::Wired<engine::Object> m_Changes{"m_Changes"};
  engine::Wired<RunningNumber> m_PointsText{"m_PointsText"}, m_CircleText{"m_CircleText"};
  void OnClickClose();  // turns the page

  explicit RankUpDialog(const masterdata::Database& tables) : FieldDialog(kKind), m_Tables(tables) {}

 private:
  struct Page {
    std::string text;
    OnClick onShown;
    bool hasChanges;
  };
  void AddRanks(int newRank);
  void AddRank(const masterdata::PlayerRank& before, const masterdata::PlayerRank& now);
  void MakeRoom();
  void ShowPage();
  void OnBackKey() override { OnClickClose(); }

  const masterdata::Database& m_Tables;
  std::deque<Page> m_Pages;  // the first is on the screen
  int m_LastRank = 0;        // that they tell of
  std::function<void(int)> m_OnLimitRank;
  OnClick m_OnClickClose, m_OnRankupCircle;
};

// What the rank above this one opens, by its names in the game; where that is nothing, its walk stones. Empty
// at the top.
std::string NewsOfNextRank(const masterdata::Database& tables, int rank);

}  // namespace ui
