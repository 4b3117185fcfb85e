#include "tests/ui/dialogs/every_window.h"

#include "ui/productions/production.h"
#include "ui/productions/templates.h"

namespace ui {
namespace {

const bool kWorld = (
    addWorld =
        [] {
          engine::Catalogue::Current().SetAssets("assets");
          hooks.loadPicture = [](auto, const auto&, auto) {};
          AddProductionTemplates();
        },
    true);

// After this time, a production can be skipped, but hasn't ended by itself.
constexpr int kSecondAndAHalf = 45;
Way Skipped(const char* name, std::function<void(std::function<void()>)> show) {
  return {.name = name,
          .show = [show](auto answer, auto) { show(answer); },
          .button = kBack,
          .framesToSettle = kSecondAndAHalf};
}

const Way kWays[] = {
    Skipped("BlockBonus", [](auto a) { BlockBonusProduction::Show("a|b", 0, a); }),
    Skipped("Rankup", [](auto a) { RankupProduction::Show(1, 2, a); }),
    Skipped("PlaceLvup", [](auto a) { PlaceLvupProduction::Show(1, a); }),
    Skipped("StampRallyComplete", [](auto a) { StampRallyCompleteProduction::Show("a", a); }),
};
INSTANTIATE_TEST_SUITE_P(, EveryWindow, testing::ValuesIn(kWays));

}  // namespace
}  // namespace ui
