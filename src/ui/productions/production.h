#pragma once

#include "ui/dialogs/dialog.h"
#include "ui/timeline/timeline_controller.h"
#include "ui/widgets/numbers_image.h"
#include "ui/widgets/sprite_table.h"

namespace ui {

constexpr DialogKind ProductionKind(const char* name) { return {.name = name, .layer = "Root Foreground"}; }

// A short celebration over the map that ends by itself. What happens in it when, and from when on a tap or
// the back key ends it early, stands in assets/timelines.tsv.
class Production : public Dialog {
 public:
  using OnFinish = std::function<void()>;  // once, however it ends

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

// The player has completed an area, whose names, from the largest down, stand between "|", and so many
// others.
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
  engine::Wired<NumbersImage> m_Number{"m_Number"};  // of the new rank
  RankupProduction() : Production(kKind) {}
};

// `prefabId`: the model of the place.
class PlaceLvupProduction : public Production {
 public:
  static constexpr DialogKind kKind = ProductionKind("PlaceLvupProduction");
  static void Show(int prefabId, OnFinish onFinish);
  SpriteTable<int> m_PlaceIcons;  // else it keeps its own
  PlaceLvupProduction() : Production(kKind) {}
};

class StampRallyCompleteProduction : public Production {
 public:
  static constexpr DialogKind kKind = ProductionKind("StampRallyCompleteProduction");
  static void Show(const std::string& name, OnFinish onFinish);
  StampRallyCompleteProduction() : Production(kKind) {}
};

}  // namespace ui
