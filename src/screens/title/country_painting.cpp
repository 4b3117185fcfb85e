/*
 * Paints a map of Japan into a texture on the CPU, along with a smaller texture of the closeness
 * to the shore. Outlines are read as longitude and latitude, become map units, and go through one
 * Place into pixels. There, Coverage collects the colour of the ground, and Distances the way to
 * the nearest line. A last pass over the pixels mixes sea, ground, borders and town lights, and
 * goes back through the same Place to look up the lights. The outlines have to be complete before
 * that pass reads anything.
 */
#include "screens/title/country_painting.h"

#include <algorithm>
#include <boost/describe/class.hpp>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <numeric>
#include <sstream>

#include "engine/files/files.h"
#include "engine/render/picture.h"
#include "field/meshes/map_utilities.h"
#include "masterdata/forms/text.h"

namespace screens {

using engine::Area;
using engine::Texture;
using glm::vec2;
using glm::vec3;
using glm::vec4;

namespace {

// Takes 0xRRGGBB and returns shares from 0 to 1: 0xE8703A becomes 232, 112 and 58, each divided by
// 255.
constexpr vec3 Rgb(int hex) { return vec3(hex >> 16 & 255, hex >> 8 & 255, hex & 255) / 255.f; }

// All colours of one time of day.
struct Palette {
  vec3 seaAbove, seaBelow, shallows, shore, land, border;
};
constexpr Palette kDay{.seaAbove = Rgb(0x7DBEDB),
                       .seaBelow = Rgb(0xB4DFE8),
                       .shallows = Rgb(0xE4F8F4),
                       .shore = Rgb(0xFFFFFF),
                       .land = Rgb(0xFBF6E6),
                       .border = Rgb(0xDCD0B4)};
constexpr Palette kNight{.seaAbove = Rgb(0x141F45),
                         .seaBelow = Rgb(0x27407A),
                         .shallows = Rgb(0x5F86CF),
                         .shore = Rgb(0xA9C6FF),
                         .land = Rgb(0x33457F),
                         .border = Rgb(0x5E74B4)};
constexpr vec3 kLamps = Rgb(0xF2B95C), kHaze = Rgb(0xC97A3A);  // lights of the towns at night

constexpr vec3 kHereEdge = Rgb(0xFFFDF8), kHere = Rgb(0xE8703A);

// A line between two prefectures, by official code; 0 is water.
struct Line {
  int left = 0, right = 0;
  std::string points;
};
BOOST_DESCRIBE_STRUCT(Line, (), (left, right, points))

struct Border {
  // The sides follow from the order of the points, so whoever reverses the points must swap left
  // and right too. There must be at least one point, because the first is read without a check.
  int left, right;
  std::vector<vec2> points;
  bool isCoast() const { return left == 0 || right == 0; }
  // Whether this is an island so far out in the ocean that the country would become small with it.
  bool isFarOut() const { return points[0].x > glm::radians(137.f) && points[0].y < .6f; }
};

// Converts longitude and latitude to the map, where north is up, and a unit is a radian of longitude.
vec2 ToMap(vec2 degrees) {
  const vec2 p = glm::radians(degrees);
  // This is the Mercator projection, which keeps the shapes of small areas. A latitude of 35
  // degrees is .611 radians, but lands at y = .653.
  return {p.x, std::asinh(std::tan(p.y))};
}

std::vector<Border> ReadBorders(const std::filesystem::path& file) {
  const auto text = engine::ReadFile(file);
  if (!text) throw std::runtime_error(file.string() + " can't be opened");
  std::vector<Border> borders;
  for (const Line& line : masterdata::ReadText<Line>(*text)) {
    Border& border = borders.emplace_back(Border{line.left, line.right, {}});
    std::istringstream steps(line.points);
    vec2 at(0);
    // Points are stored as steps in thousandths of a degree, the first one from (0, 0): "135000
    // 35000 10 -5" gives 135, 35 and then 135.01, 34.995 degrees. The sum is scaled only
    // afterwards, since whole numbers of this size are exact in a float and rounding errors can't
    // pile up.
    for (vec2 step; steps >> step.x >> step.y;) border.points.push_back(ToMap((at += step) * .001f));
  }
  return borders;
}

// The position of the map in the picture, in which y points down.
struct Place {
  float scale = 0, turn = 0;
  vec2 origin{0};  // where the turned map has its origin, in pixels

  vec2 Turned(vec2 p) const {
    const float c = std::cos(turn), s = std::sin(turn);
    // Turns anticlockwise as seen in the picture and flips y at once. This combination is its own
    // inverse, which is why ToMap can apply the same formula after undoing origin and scale.
    return {p.x * c - p.y * s, -p.x * s - p.y * c};
  }
  vec2 ToPicture(vec2 map) const { return origin + Turned(map) * scale; }
  vec2 ToMap(vec2 pixel) const {
    const vec2 p = (pixel - origin) / scale;
    const float c = std::cos(turn), s = std::sin(turn);
    return {p.x * c - p.y * s, -p.x * s - p.y * c};
  }
};

// Finds the place at which the country is largest and keeps clear of all texts. In a tall window, the map may
// be turned a little: Japan extends from the south-west to the north-east.
Place FindPlace(const std::vector<Border>& borders, vec2 size, const std::vector<Area>& words) {
  constexpr float kMostTurn = 24, kMargin = .02f, kShrink = .98f, kLargest = 2.4f;
  constexpr float kApart = .002f;  // distance between the tested points, in map units
  constexpr int kTurns = 9, kSteps = 12;
  std::vector<vec2> points;
  for (const Border& border : borders) {
    // Inner borders can't extend beyond the coasts, so the coasts are enough. Far out means east
    // of 137 degrees and south of y = .6, which is about 32.5 degrees north.
    if (!border.isCoast() || border.isFarOut()) continue;
    points.push_back(border.points[0]);
    for (const vec2& p : border.points) {
      // Thins out the coast, because all these points are tested again for each scale, turn and
      // origin.
      if (glm::distance(p, points.back()) > kApart) points.push_back(p);
    }
  }
  const float margin = kMargin * std::min(size.x, size.y);
  // Scales fall by 2 % per round, so the first place that fits is the largest one within that
  // step. Turns go from 0 to 24 degrees by 3, so at equal scale the least turned map wins.
  for (float scale = kLargest * size.y;; scale *= kShrink) {
    for (int i = 0; i < kTurns; ++i) {
      Place place{.scale = scale, .turn = glm::radians(kMostTurn * i / (kTurns - 1))};
      // The bounds are measured while the origin is still 0; the candidates below are shifted by
      // them.
      Area all{vec2(INFINITY), vec2(-INFINITY)};
      for (const vec2& p : points) {
        const vec2 at = place.ToPicture(p);
        all = {glm::min(all.min, at), glm::max(all.max, at)};
      }
      const vec2 room = size - 2 * margin - all.size();
      if (room.x < 0 || room.y < 0) continue;
      std::vector<vec2> free;
      // Runs through a grid of 13 by 13 origins, as 12 * 14 = 168 is the last index. The remainder
      // gives the column and the quotient the row, so step 0 puts the map at the upper left margin
      // and step 168 at the lower right one.
      for (int step = 0; step <= kSteps * (kSteps + 2); ++step) {
        place.origin =
            margin - all.min + room * vec2(step % (kSteps + 1), step / (kSteps + 1)) / float(kSteps);
        const bool isFree = std::ranges::none_of(points, [&](const vec2& p) {
          const vec2 at = place.ToPicture(p);
          return std::ranges::any_of(words, [&](const Area& area) { return area.Contains(at); });
        });
        if (isFree) free.push_back(place.origin);
      }
      if (free.empty()) continue;
      // The mean of the free origins may itself be blocked, for example by a text between two free
      // regions. Hence the free origin nearest to it is taken.
      const vec2 middle = std::accumulate(free.begin(), free.end(), vec2(0)) / float(free.size());
      place.origin = *std::ranges::min_element(free, {}, [&](vec2 p) { return glm::distance(p, middle); });
      return place;
    }
  }
}

// Fills areas with smooth edges. It adds up the changes of colour from the left to each pixel, so that a
// pixel gets the exact shares of its colours, and neighbouring areas leave no gap.
class Coverage {
 public:
  // Two columns more than the picture has, because AddRow writes up to one column behind the pixel
  // of the line's right end, and that end may be at x = size.x.
  explicit Coverage(glm::ivec2 size) : size_(size), sums_(std::size_t(size.x + 2) * size.y) {}

  // Adds a line. `more` is the colour on its right side minus that on its left, in a picture in which y
  // points down.
  void Add(vec2 a, vec2 b, const vec4& more) {
    if (a.y == b.y) return;
    // Sums run from left to right. On a line that goes down, the right-hand side lies to the left
    // in the picture, so crossing it changes the colour by -more.
    const vec4 sign = a.y < b.y ? -more : more;
    if (a.y > b.y) std::swap(a, b);
    const float slope = (b.x - a.x) / (b.y - a.y);
    const int last = std::min(size_.y, int(std::ceil(b.y)));
    for (int row = std::max(0, int(std::floor(a.y))); row < last; ++row) {
      const float top = std::max(a.y, float(row)), low = std::min(b.y, row + 1.f);
      // A line that spans just a part of the row's height changes the colour by that part.
      if (low > top) AddRow(row, a.x + (top - a.y) * slope, a.x + (low - a.y) * slope, sign * (low - top));
    }
  }
  // Turns the changes into colours. Call it once, after the last Add and before reading with At; a
  // second call would sum up the sums.
  void Finish() {
    for (int y = 0; y < size_.y; ++y) {
      vec4 sum(0);
      for (int x = 0; x < size_.x + 2; ++x) At(x, y) = sum += At(x, y);
    }
  }
  vec4& At(int x, int y) { return sums_[std::size_t(size_.x + 2) * y + x]; }

 private:
  // Writes how much the covered share changes from pixel to pixel. A vertical line at x = 2.5
  // covers half of pixel 2 and all of pixel 3, so both get .5 of `more`, and the running sum is
  // .5, then 1 from there on. Ends beyond the left edge are moved to 0, so they still colour the
  // whole row.
  void AddRow(int row, float from, float to, const vec4& more) {
    const float left = std::clamp(std::min(from, to), 0.f, float(size_.x)),
                right = std::clamp(std::max(from, to), 0.f, float(size_.x));
    const auto covered = [&](float end) {  // this row's area between the line and x = end
      if (end <= left) return 0.f;
      if (end >= right) return end - (left + right) / 2;
      // Not reached if left equals right, since one of the two cases above applies then; so there
      // is no division by zero.
      return (end - left) * (end - left) / (2 * (right - left));
    };
    float before = 0, beforeArea = 0;
    for (int x = int(left); x <= int(right) + 1; ++x) {
      const float area = covered(x + 1.f), share = area - beforeArea;
      At(x, row) += more * (share - before);
      before = share;
      beforeArea = area;
    }
  }

  glm::ivec2 size_;
  std::vector<vec4> sums_;
};

// The distance of each pixel from the nearest line, up to `reach`.
class Distances {
 public:
  Distances(glm::ivec2 size, float reach)
      : size(size), reach(reach), far_(std::size_t(size.x) * size.y, reach) {}

  void Add(vec2 a, vec2 b) {
    // Pixels further away than `reach` can't change, as they start with that value.
    const glm::ivec2 from = glm::max(glm::ivec2(glm::floor(glm::min(a, b) - reach)), 0);
    const glm::ivec2 to = glm::min(glm::ivec2(glm::ceil(glm::max(a, b) + reach)), size);
    const vec2 way = b - a;
    // The lower limit keeps a line without length from dividing by zero; it then counts as the
    // point a.
    const float inverse = 1 / std::max(glm::dot(way, way), 1e-9f);
    for (int y = from.y; y < to.y; ++y) {
      for (int x = from.x; x < to.x; ++x) {
        const vec2 p = vec2(x + .5f, y + .5f) - a;
        float& far = far_[std::size_t(size.x) * y + x];
        far = std::min(far, glm::length(p - way * std::clamp(glm::dot(p, way) * inverse, 0.f, 1.f)));
      }
    }
  }
  float At(int x, int y) const { return far_[std::size_t(size.x) * y + x]; }
  // Interpolates between the middles of pixels.
  float At(vec2 p) const {
    const vec2 q = glm::clamp(p - .5f, vec2(0), vec2(size) - 1.001f);
    const int x = int(q.x), y = int(q.y);
    const vec2 t = q - vec2(x, y);
    // Matters for a grid that is one cell wide or high, where x + 1 or y + 1 would be outside.
    const int right = std::min(x + 1, size.x - 1), low = std::min(y + 1, size.y - 1);
    return glm::mix(glm::mix(At(x, y), At(right, y), t.x), glm::mix(At(x, low), At(right, low), t.x), t.y);
  }

  const glm::ivec2 size;
  const float reach;

 private:
  std::vector<float> far_;
};

// The lights at night, which show how densely people live, from 0 to 1.
class Lights {
 public:
  explicit Lights(const std::filesystem::path& file) {
    const auto picture = engine::ReadPicture(file);
    if (picture == nullptr) throw std::runtime_error(file.string() + " can't be read");
    size_ = {picture->width, picture->height};
    for (std::size_t i = 0; i < picture->pixels.size(); i += 4) {
      // The picture holds square roots in its first channel, which leaves finer steps for faint
      // lights: 51 becomes .2 and then .04.
      const float root = picture->pixels[i] / 255.f;
      lamps_.push_back(root * root);
    }
    haze_ = lamps_;
    for (int i = 0; i < 2; ++i) Blur();
  }
  float Lamps(vec2 map) const { return At(lamps_, map); }
  float Haze(vec2 map) const { return At(haze_, map); }

 private:
  float At(const std::vector<float>& values, vec2 map) const {
    static const Area all{ToMap({122.5f, 24}), ToMap({149.5f, 46})};
    // The picture covers 122.5 to 149.5 degrees east, with its top row in the north. Height uses
    // the same scale as width, because map units are equal in both directions. Longitude 136 falls
    // on the middle column.
    const vec2 p = vec2(map.x - all.min.x, all.max.y - map.y) / all.width() * float(size_.x) - .5f;
    if (p.x < 0 || p.y < 0 || p.x >= size_.x - 1 || p.y >= size_.y - 1) return 0;
    const glm::ivec2 at(p);
    const vec2 t = p - vec2(at);
    const float* row = &values[std::size_t(size_.x) * at.y + at.x];
    return glm::mix(glm::mix(row[0], row[1], t.x), glm::mix(row[size_.x], row[size_.x + 1], t.x), t.y);
  }
  // Blurs the haze along the rows, then along the columns.
  void Blur() {
    constexpr int kReach = 5;
    for (const int step : {1, size_.x}) {
      std::vector<float> soft(haze_.size());
      const std::size_t reach = std::size_t(kReach) * step;
      // Averages 11 values. Those without a full window at the start and end of the array stay 0.
      for (std::size_t i = reach; i + reach < haze_.size(); ++i) {
        for (std::size_t j = i - reach; j <= i + reach; j += step) soft[i] += haze_[j] / (2 * kReach + 1);
      }
      haze_ = std::move(soft);
    }
  }

  glm::ivec2 size_{0};
  std::vector<float> lamps_, haze_;
};

// Draws a line with round ends, or a disc if it has no length.
void Draw(Texture& picture, vec2 from, vec2 to, float width, const vec3& colour) {
  const float reach = width / 2 + 1;
  const glm::ivec2 size(picture.width, picture.height);
  const glm::ivec2 low = glm::clamp(glm::ivec2(glm::min(from, to) - reach), glm::ivec2(0), size),
                   high = glm::clamp(glm::ivec2(glm::max(from, to) + reach + 1.f), glm::ivec2(0), size);
  const vec2 way = to - from;
  for (int y = low.y; y < high.y; ++y) {
    for (int x = low.x; x < high.x; ++x) {
      const vec2 p = vec2(x, y) + .5f - from;
      const float along = std::clamp(glm::dot(p, way) / std::max(glm::dot(way, way), 1e-6f), 0.f, 1.f);
      // The edge is one pixel soft: with a width of 8, the colour is full up to 3.5 pixels from
      // the line, half at 4 and gone at 4.5. Alpha is left alone, so it remains the share of
      // water.
      const float covered = std::clamp(reach - .5f - glm::distance(p, way * along), 0.f, 1.f);
      std::uint8_t* pixel = &picture.pixels[(std::size_t(size.x) * y + x) * 4];
      for (int i = 0; i < 3; ++i)
        pixel[i] = std::uint8_t(glm::mix(float(pixel[i]), colour[i] * 255, covered));
    }
  }
}

}  // namespace

CountryPainting::Wish CountryPainting::Wish::Coarse() const {
  constexpr float kMostPixels = 100'000;
  // A window of 1080 x 1920 gets the scale .2196 and becomes 237 x 421. The areas are in pixels
  // and must shrink with it, while the position is geographic and stays.
  const float scale = std::min(1.f, std::sqrt(kMostPixels / (float(size.x) * float(size.y))));
  const auto shrink = [scale](Area& area) { area = {area.min * scale, area.max * scale}; };
  Wish wish = *this;
  wish.size = glm::max(glm::ivec2(vec2(size) * scale), 1);
  std::ranges::for_each(wish.words, shrink);
  shrink(wish.lens);
  return wish;
}

CountryPainting CountryPainting::Paint(const Wish& wish, const std::filesystem::path& folder) {
  const Palette& colours = wish.night ? kNight : kDay;
  std::vector<Border> borders = ReadBorders(folder / "prefectures.tsv");
  const Lights lights(folder / "lights.png");
  const float unit = std::min(wish.size.x / 540.f, wish.size.y / 960.f);  // pixels per canvas unit
  std::vector<Area> words;
  for (const Area& area : wish.words) {
    // Areas count y from below, the picture from above, so the upper edge becomes the minimum. The
    // gap keeps the coast from touching the texts.
    const float gap = 3 * unit;
    words.push_back({{area.min.x - gap, wish.size.y - area.max.y - gap},
                     {area.max.x + gap, wish.size.y - area.min.y + gap}});
  }
  const Place place = FindPlace(borders, wish.size, words);
  // FindPlace ignored the far islands, so they may lie outside or under a text; such ones are
  // dropped. Their outlines must go as a whole, or Coverage would carry their colour on to the
  // right edge.
  std::erase_if(borders, [&](const Border& border) {
    const vec2 at = place.ToPicture(border.points[0]);
    const bool isFree = Area{kShallows * .5f * vec2(1), vec2(wish.size) - kShallows * .5f}.Contains(at) &&
                        std::ranges::none_of(words, [&](const Area& area) { return area.Contains(at); });
    return border.isFarOut() && !isFree;
  });

  const auto groundOf = [&](int prefecture) {
    // Water is 0 in all four channels, so the summed alpha is the share of land in a pixel.
    if (prefecture == 0) return vec4(0);
    const auto painted = wish.painted.find(prefecture);
    if (painted == wish.painted.end()) return vec4(colours.land, 1);
    const field::MapColours& map = field::kPartColours;
    return field::MapUtilities::CalcAreaColor(wish.night ? map.night : map.day,
                                              std::max(painted->second, field::kLeastShare), true);
  };

  constexpr int kCoarse = 2;  // pixels per cell of the distances to the shore, whose glow is soft
  Coverage land(wish.size);
  Distances inner(wish.size, 1.5f * unit + 1),
      shore((wish.size + kCoarse - 1) / kCoarse, kShallows * unit / kCoarse);
  const auto addGround = [&](const Border& border, const auto& addLine) {
    const vec4 more = groundOf(border.right) - groundOf(border.left);
    for (std::size_t i = 1; i < border.points.size(); ++i) {
      const vec2 a = place.ToPicture(border.points[i - 1]), b = place.ToPicture(border.points[i]);
      land.Add(a, b, more);
      addLine(a, b);
    }
  };
  for (const Border& border : borders) {
    addGround(border, [&](vec2 a, vec2 b) {
      if (border.isCoast()) return shore.Add(a / float(kCoarse), b / float(kCoarse));
      inner.Add(a, b);
    });
  }
  // Lakes have no glow along their shores, because it would fill the whole lake.
  for (const Border& lake : ReadBorders(folder / "lakes.tsv")) addGround(lake, [](vec2, vec2) {});
  // Lakes work as changes on top of the prefectures, so they too have to be added before this.
  land.Finish();

  CountryPainting painting;
  painting.shores = std::make_shared<Texture>(shore.size.x, shore.size.y, engine::PixelFormat::R8);
  for (int y = 0; y < shore.size.y; ++y) {
    for (int x = 0; x < shore.size.x; ++x)
      painting.shores->pixels[std::size_t(shore.size.x) * y + x] =
          std::uint8_t(255 * (1 - shore.At(x, y) / shore.reach));
  }
  painting.picture = std::make_shared<Texture>(wish.size.x, wish.size.y);
  std::uint8_t* pixel = painting.picture->pixels.data();
  std::uint32_t noise = 1;
  for (int y = 0; y < wish.size.y; ++y) {
    for (int x = 0; x < wish.size.x; ++x) {
      const vec2 at(x + .5f, y + .5f);
      // Capped at kShallows. The glow below has shrunk to about .002 by then, so its end can't be
      // seen.
      const float far = shore.At(at / float(kCoarse)) * kCoarse / unit;  // distance in canvas units
      const float down = at.y / wish.size.y * .8f + at.x / wish.size.x * .2f;
      vec3 colour = glm::mix(colours.seaAbove, colours.seaBelow, down);
      colour = glm::mix(colour, colours.shallows, .25f * std::exp(-far / 9));
      colour = glm::mix(colour, colours.shore, .8f * std::exp(-far * far / 3));
      const vec4 ground = land.At(x, y);
      // The sum is weighted by the share of land; dividing by it restores the pure colour. The
      // limit avoids dividing by nearly nothing, such as rounding remainders over the sea.
      if (ground.a > .001f) {
        const vec2 map = place.ToMap(at);
        vec3 inside = vec3(ground) / ground.a;
        const float haze = lights.Haze(map);
        if (!wish.night) inside *= glm::mix(vec3(.90f, .95f, .86f), vec3(1), std::min(1.f, haze * 14));
        const float line = std::clamp(.7f * unit + .3f - inner.At(x, y), 0.f, 1.f);
        inside = glm::mix(inside, colours.border, line);
        if (wish.night) {
          // Both terms level off, so dense towns don't grow without limit. Their sum can still
          // exceed 1, which the clamp at the end catches.
          inside += kHaze * (1 - std::exp(-1.6f * haze)) + kLamps * (1 - std::exp(-2 * lights.Lamps(map)));
          inside = glm::mix(inside, colours.shore, .5f * std::exp(-far * far / 2));
        }
        colour = glm::mix(colour, inside, std::min(ground.a, 1.f));
      }
      noise = noise * 1664525u + 1013904223u;  // hides the steps between the colours of the sea
      // Lies from 0 to just below 1 and is added before the fraction is cut off: 100.3 becomes 101
      // in about 30 % of the pixels. The fixed start value gives equal wishes equal grain.
      const float grain = float(noise >> 8) / float(1 << 24);
      for (int i = 0; i < 3; ++i) *pixel++ = std::uint8_t(std::clamp(colour[i] * 255 + grain, 0.f, 255.f));
      *pixel++ = std::uint8_t(std::lround(255 * (1 - std::clamp(ground.a, 0.f, 1.f))));
    }
  }
  if (wish.here) {
    const vec2 at = place.ToPicture(ToMap({wish.here->longitude, wish.here->latitude}));
    const vec2 lens(wish.lens.centre().x, wish.size.y - wish.lens.centre().y);
    // The order matters: the discs cover the end of the line, and the smaller one leaves a rim of
    // the larger.
    Draw(*painting.picture, at, lens, 2 * unit, kHereEdge);
    Draw(*painting.picture, at, at, 13 * unit, kHereEdge);
    Draw(*painting.picture, at, at, 8 * unit, kHere);
  }
  return painting;
}

}  // namespace screens
