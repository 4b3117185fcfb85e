#include <set>

#include "field/blocks/city_block.h"
#include "field/camera/camera_controller.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_selection.h"
#include "field/city/city_block_taps.h"
#include "field/labels/paint_percent_manager.h"
#include "server/painting.h"
#include "state/game/session/block_paint.h"
#include "tests/wiring/on_the_map.h"

namespace wiring {
namespace {

// Tests the last blocks of Toshima, an island that is a single town without quarters.
struct WholeTown : OnTheMap {
  static constexpr char kTown[] = "m13362", kQuarter[] = "q-715";
  static constexpr engine::GeoPoint kPlace{34.5205, 139.2795};
  static constexpr std::size_t kBlocks = 412;

  void PaintTheOthers() {
    ChangeOnServer([](server::Call& call) {
      call.player().points = 100'000;
      call.player().experience = call.tables.ranks.back().rankExp;
      const town::Place place{kPlace.latitude, kPlace.longitude};
      const auto near = call.town.BlocksTouched(place, 180), all = call.town.BlocksTouched(place, 4000);
      ASSERT_EQ(all.size(), kBlocks);
      server::Painting painting(call, server::Painting::kNothing);
      for (const std::string& id : all) {
        if (std::ranges::count(near, id) == 0) painting.Apply(id, server::Touch::Walk);
      }
    });
  }
  template <class Fits>
  std::vector<const field::CityBlock*> Blocks(Fits fits) {
    std::vector<const field::CityBlock*> blocks;
    game.map->city->ForEachBlock([&](const field::CityBlock& block) {
      if (block.sectionBlockId() == kQuarter && !block.painted() && fits(block)) blocks.push_back(&block);
    });
    return blocks;
  }
  int Percent(int level, const std::string& id) {
    const auto* paint = game.state->work.blockPaints().Find(level, id);
    return paint != nullptr ? paint->percent.value_or(-1) : -1;
  }
  // Waits until the label of a region on the map shows this percentage.
  void RunUntilShown(const std::string& region, float distance, const std::string& percent) {
    game.RunUntil([&] {
      game.Press();
      game.map->rig->zoom().SetIdealAmountZ(-distance);  // again, as a message may have changed the zoom
      const auto* label = game.map->regionNames->live().Find(region);
      return label != nullptr && label->isShown() && label->m_TextPercent->text() == percent;
    });
  }
};

TEST_F(WholeTown, IsToldAlikeEverywhereAndWholeWithItsLastBlock) {
  PaintTheOthers();
  StandAt(kPlace);
  // Paints the blocks one after another, once all remaining ones are visible. The player's circle also paints
  // some.
  const auto isLeft = [](const field::CityBlock&) { return true; };
  const auto isNext = [](const field::CityBlock& block) {
    return block.selected() && block.canCommunicate();
  };
  const auto isUnknown = [](const field::CityBlock& block) { return !block.initialized(); };
  // Whether the game has announced that the area is complete.
  bool isCelebrated = false;
  const auto press = [&] {
    isCelebrated |= game.Words().find("エリア達成！利島村") != std::string::npos;
    game.Press();
  };
  std::set<int> seen;
  while (seen.empty() || !Blocks(isLeft).empty()) {
    std::string id;
    game.RunUntil([&] {
      auto& selection = game.map->city->selection();
      if (!selection.remoteMode()) selection.SetRemoteMode(true);  // again, as opened chests end this mode
      press();
      const auto next = Blocks(isNext);
      if (!next.empty() && Blocks(isUnknown).empty()) id = next.front()->uniqId();
      return !id.empty() || (!seen.empty() && Blocks(isLeft).empty());
    });
    if (id.empty()) break;
    game.map->city->taps().RemoteState(id, game.map->city->GetBlock(id)->position());
    game.RunUntil([&] {
      const int percent = static_cast<int>((kBlocks - Blocks(isLeft).size()) * 100 / kBlocks);
      const bool isTold = game.map->city->GetBlock(id)->painted() && Blocks(isUnknown).empty() &&
                          Percent(3, kTown) == percent && Percent(2, kQuarter) == percent;
      if (isTold) seen.insert(percent);
      press();
      return isTold;
    });
  }
  EXPECT_GT(seen.size(), 2);
  game.RunUntil([&] {
    press();
    return isCelebrated;
  });
  RunUntilMap();
  RunUntilShown(kQuarter, 2200, "100%");
  RunUntilShown(kTown, 9000, "100%");
}

}  // namespace
}  // namespace wiring
