#include "screens/title/country_painting.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace screens {
namespace {

using engine::Area;

class CountryPaintingTest : public testing::Test {
 protected:
  static CountryPainting Paint(const CountryPainting::Wish& wish) {
    return CountryPainting::Paint(wish, "assets/japan");
  }
  // Returns a pixel. As in the texture, the first one is at the upper left.
  static const std::uint8_t* At(const engine::Texture& picture, int x, int y) {
    return &picture.pixels[(std::size_t(picture.width) * y + x) * 4];
  }
  static bool IsWater(const engine::Texture& picture, int x, int y) { return At(picture, x, y)[3] == 255; }
};

TEST_F(CountryPaintingTest, ShowsAllLandAsLargeAsTheWordsLeaveIt) {
  struct Case {
    glm::ivec2 size;
    std::vector<Area> words;
  };
  const Case kCases[] = {{{270, 480}, {{{10, 350}, {150, 470}}, {{30, 0}, {240, 120}}}},
                         {{400, 250}, {{{10, 30}, {130, 220}}}},
                         {{300, 300}, {}}};
  for (const auto& [size, words] : kCases) {
    SCOPED_TRACE(size.x);
    const auto painting = Paint({size, words, false, {}, {}, {}});
    ASSERT_EQ(glm::ivec2(painting.picture->width, painting.picture->height), size);
    glm::ivec2 from = size, to(0);
    for (int y = 0; y < size.y; ++y) {
      for (int x = 0; x < size.x; ++x) {
        if (IsWater(*painting.picture, x, y)) continue;
        from = glm::min(from, glm::ivec2(x, y));
        to = glm::max(to, glm::ivec2(x, y));
        const glm::vec2 pixel(x + .5f, size.y - y - .5f);
        const auto covers = [&](const Area& area) { return area.Contains(pixel); };
        EXPECT_TRUE(std::ranges::none_of(words, covers)) << x << ", " << y;
      }
    }
    EXPECT_GT(std::min(from.x, from.y), 0);
    EXPECT_LT(to.x, size.x - 1);
    EXPECT_LT(to.y, size.y - 1);
    EXPECT_GT(std::max(float(to.x - from.x) / size.x, float(to.y - from.y) / size.y), .85f);
  }
}

TEST_F(CountryPaintingTest, ColoursWhatIsPaintedAndNothingElse) {
  constexpr int kHokkaido = 1;
  CountryPainting::Wish wish{{300, 300}, {}, false, {}, {}, {}};
  const auto before = Paint(wish);
  wish.painted = {{kHokkaido, .01f}};
  const auto after = Paint(wish);
  int north = 0, south = 0;
  for (int y = 0; y < wish.size.y; ++y) {
    for (int x = 0; x < wish.size.x; ++x) {
      const std::uint8_t *a = At(*before.picture, x, y), *b = At(*after.picture, x, y);
      if (!std::equal(a, a + 3, b)) ++(y < wish.size.y / 2 ? north : south);
    }
  }
  EXPECT_GT(north, 500);
  EXPECT_EQ(south, 0);
}

}  // namespace
}  // namespace screens
