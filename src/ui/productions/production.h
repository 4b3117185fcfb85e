#pragma once

#include "ui/dialogs/dialog.h"
#include "ui/timeline/timeline_controller.h"
#include "ui/widgets/game_picture.h"
#include "ui/widgets/numbers_image.h"
#include "ui/widgets/sprite_table.h"

namespace ui {

constexpr DialogKind ProductionKind(const char* name) { return {.name = name, .layer = "Root Foreground"}; }

// A short celebration over the map that ends by itself. assets/timelines.tsv defines what happens when, and
// from which moment a tap or the back key ends it early.
class Production : public Dialog {
 public:
  using OnFinish = std::function<void()>;  // called once, however the celebration ends

  // -- Parts of the template
  engine::Wired<engine::Text> m_TitleText{"m_TitleText"}, m_NameText{"m_NameText"};
  engine::Wired<engine::Image> m_ImageIcon{"m_ImageIcon"};
  engine::Wired<TimelineController> m_Timeline{"m_Timeline"};
  void OnClickSkip();

 protected:
  using Dialog::Dialog;

  void Play(const std::string& title, const std::string& name, OnFinish onFinish);

 private:
  void OnBackKey() override { OnClickSkip(); }
};

// Celebrates that the player has completed an area, and `others` more. `blockName` lists the names of the
// area, from the largest down, separated by "|".
class BlockBonusProduction : public Production {
 public:
  static constexpr DialogKind kKind = ProductionKind("BlockBonusProduction");
  static void Show(const std::string& blockName, int others, OnFinish onFinish);
  BlockBonusProduction() : Production(kKind) {}
};

class RankupProduction : public Production {
 public:
  static constexpr DialogKind kKind = ProductionKind("RankupProduction");
  static void Show(int oldRank, int newRank, OnFinish onFinish);
  engine::Wired<NumbersImage> m_Number{"m_Number"};  // the new rank
  RankupProduction() : Production(kKind) {}
};

// Celebrates that a place has reached a new level. `prefabId` is the id of the place's model.
class PlaceLvupProduction : public Production {
 public:
  static constexpr DialogKind kKind = ProductionKind("PlaceLvupProduction");
  static void Show(int prefabId, OnFinish onFinish);
  SpriteTable<int> m_PlaceIcons;  // icons by prefab id; all other places have the default icon
  PlaceLvupProduction() : Production(kKind) {}
};

class StampRallyCompleteProduction : public Production {
 public:
  static constexpr DialogKind kKind = ProductionKind("StampRallyCompleteProduction");
  static void Show(const std::string& name, OnFinish onFinish);
  engine::Wired<GamePicture> m_RawImageMonster{"m_RawImageMonster"};  // an animal that joins the celebration
  StampRallyCompleteProduction() : Production(kKind) {}
};

}  // namespace ui
