// Measures how soon and how evenly the picture reacts to keys and mouse. Times are counted in the game's
// frames, thirty a second, so that a busy machine has little influence:
//   answers   frames until the picture moves; a click itself takes one frame
//   rests     frames from the end of the input until the picture stands still
//   pace      the least and the most movement in a sixth of a second, relative to the mean
//   way       how far a map or a list has moved up or down, in pixels
//   flashes   pictures with something that neither the previous nor the next picture shows
// The optional argument is a folder for the pictures before and after each input, and for all flashes.

#include <numeric>
#include <span>

#include "bench/length.h"
#include "bench/played_game.h"

namespace {

using engine::Area;
using engine::Key;
using Picture = std::shared_ptr<const engine::Texture>;

const bool kIsShort = Length(0, 1) == 1;  // whether to check only that each input has an effect

// What the player does in the frames from 0 to `last`; `play` is called in each of them.
struct Action {
  int last = 0;
  std::function<void(int frame)> play;
  Area button{};  // the clicked button, whose own change isn't an answer
};

// The brightness of a picture in fields of 4 × 4 pixels.
struct Look {
  static constexpr int kField = 4;
  static constexpr glm::ivec2 kSize = PlayedGame::kSize / kField;

  explicit Look(const engine::Texture& picture) : fields(kSize.x * kSize.y) {
    const std::uint8_t* pixel = picture.pixels.data();
    for (int y = 0; y < picture.height; ++y) {
      for (int x = 0; x < picture.width; ++x, pixel += 4)
        fields[y / kField * kSize.x + x / kField] +=
            (pixel[0] + pixel[1] + pixel[2]) / (3.f * kField * kField);
    }
  }

  std::vector<float> fields;  // brightness from 0 to 255, row by row
};

// Measures how much two pictures differ in the fields that didn't change before the input.
class Change {
 public:
  // Excludes the fields that always change, and the button.
  Change(std::span<const Look> before, const Area& button) : counts_(before[0].fields.size()) {
    constexpr float kSame = 3, kShadow = 12;
    for (std::size_t i = 0; i < counts_.size(); ++i) {
      const glm::vec2 place(i % Look::kSize.x * Look::kField,
                            PlayedGame::kSize.y - static_cast<int>(i / Look::kSize.x) * Look::kField);
      counts_[i] = !Area{button.min - kShadow, button.max + kShadow}.Contains(place) &&
                   std::ranges::all_of(before, [&](const Look& look) {
                     return std::abs(look.fields[i] - before[0].fields[i]) < kSame;
                   });
    }
  }
  float operator()(const Look& a, const Look& b) const {
    float sum = 0;
    for (std::size_t i = 0; i < counts_.size(); ++i)
      if (counts_[i]) sum += std::abs(a.fields[i] - b.fields[i]);
    return sum / counts_.size();
  }

 private:
  std::vector<bool> counts_;
};

// Whether something is visible only in the middle one of three pictures.
bool IsFlash(const Look& before, const Look& here, const Look& after) {
  constexpr int kPart = 8, kFew = 1;
  constexpr float kMuch = 18, kLittle = 6;
  int changed = 0, flashes = 0;
  for (int y = 0; y + kPart <= Look::kSize.y; y += kPart) {
    for (int x = 0; x + kPart <= Look::kSize.x; x += kPart) {
      const auto change = [&](const Look& a, const Look& b) {
        float sum = 0;
        for (int i = 0; i < kPart * kPart; ++i) {
          const int field = (y + i / kPart) * Look::kSize.x + x + i % kPart;
          sum += std::abs(a.fields[field] - b.fields[field]);
        }
        return sum / (kPart * kPart);
      };
      if (change(before, here) < kMuch) continue;
      ++changed;
      if (change(here, after) > kMuch && change(before, after) < kLittle) ++flashes;
    }
  }
  return flashes > kFew && flashes > changed / 2;  // if most changes last, something is moving
}

// Measures how far the middle of the picture moves up or down.
class Way {
 public:
  explicit Way(Picture begin) : from_(std::move(begin)) {}

  void Follow(const Picture& picture) {
    constexpr int kFastest = 90, kFar = 150;  // pixels: in a frame; until from_ is replaced
    int best = 0;
    double least = INFINITY;
    for (int way = way_ - kFastest; way <= way_ + kFastest; ++way) {
      const double difference = Difference(*picture, way);
      if (difference >= least) continue;
      least = difference;
      best = way;
    }
    way_ = best;
    if (std::abs(way_) < kFar) return;
    before_ += std::exchange(way_, 0);
    from_ = picture;
  }
  int length() const { return std::abs(before_ + way_); }

 private:
  double Difference(const engine::Texture& picture, int way) const {
    constexpr int kTop = 260, kBottom = 760, kLeft = 60, kRight = 400, kEach = 3;  // without controls
    std::int64_t sum = 0, count = 0;
    for (int y = std::max(kTop, kTop - way); y < std::min(kBottom, kBottom - way); y += kEach) {
      for (int x = kLeft; x < kRight; x += kEach, ++count)
        sum += std::abs(Green(*from_, x, y) - Green(picture, x, y + way));
    }
    return static_cast<double>(sum) / count;
  }
  static int Green(const engine::Texture& picture, int x, int y) {
    return picture.pixels[(static_cast<std::size_t>(y) * picture.width + x) * 4 + 1];
  }

  Picture from_;
  int way_ = 0, before_ = 0;  // vertical movement in pixels: since from_, and until then
};

std::string PaceOf(std::span<const float> steps) {
  constexpr std::size_t kSixth = PlayedGame::kSecond / 6;
  std::vector<float> paces;
  for (std::size_t i = 0; i + kSixth <= steps.size(); ++i)
    paces.push_back(std::accumulate(&steps[i], &steps[i] + kSixth, 0.f));
  if (paces.empty()) return "";
  const auto [slowest, fastest] = std::ranges::minmax(paces);
  const float mean = std::accumulate(paces.begin(), paces.end(), 0.f) / paces.size();
  return fmt::format("{:.1f} to {:.1f}", slowest / mean, fastest / mean);
}

class AnswerBench {
 public:
  AnswerBench(PlayedGame& game, std::string folder) : game_(game), folder_(std::move(folder)) {
    Print("", "answers", "rests", "pace", "way", "flashes");
  }

  void Measure(const std::string& name, const Action& action, bool isWay = false) {
    constexpr int kLongest = 5 * PlayedGame::kSecond, kCalm = PlayedGame::kSecond / 2;
    constexpr float kStill = .15f;  // smaller changes, such as distant animations, don't count as movement

    game_.Rest();
    Picture seen = game_.Frame();
    std::vector<Look> looks{Look(*seen)};
    while (looks.size() < (kIsShort ? 5 : kCalm)) looks.emplace_back(*(seen = game_.Frame()));
    const Change change(looks, action.button);
    Save(name + " 1", *seen);

    std::vector<float> steps;
    Way way(seen);
    int first = -1, last = 0, flashes = 0;  // first and last frame with movement; number of flashes
    for (int frame = 0;; ++frame) {
      if (kIsShort && first >= 0) frame = action.last;
      if (frame <= action.last) action.play(frame);
      const Picture previous = std::exchange(seen, game_.Frame());
      looks.emplace_back(*seen);
      const auto look = looks.end() - 1;
      steps.push_back(change(look[-1], *look));
      if (steps.back() > kStill) last = frame;
      if (steps.back() > kStill && first < 0) first = frame;
      if (isWay) way.Follow(seen);
      if (IsFlash(look[-2], look[-1], *look)) Save(fmt::format("{} flash {}", name, ++flashes), *previous);
      const int still = frame - std::max(last, action.last);
      if (frame >= action.last && (first < 0 ? still > kLongest : kIsShort || still > kCalm)) break;
    }
    Save(name + " 2", *seen);
    if (first < 0) {
      isAnswered_ = false;
      return Print(name, "never", "", "", "", "");
    }
    if (kIsShort) return Print(name, Time(first + 1), "", "", "", "");

    // The pace of a long input is measured while it lasts, that of a short one until the picture stands
    // still.
    const int end = action.last > PlayedGame::kSecond / 2 ? action.last : last;
    Print(name, Time(first + 1), Time(std::max(last - action.last, 0)),
          PaceOf(std::span(steps).subspan(first, std::max(end - first, 0))),
          isWay ? std::to_string(way.length()) : "", std::to_string(flashes));
  }
  bool isAnswered() const { return isAnswered_; }  // whether every input had an effect

 private:
  static void Print(const std::string& name, const std::string& answers, const std::string& rests,
                    const std::string& pace, const std::string& way, const std::string& flashes) {
    fmt::print("{:32}{:>12}{:>13}{:>13}{:>6}{:>9}\n", name, answers, rests, pace, way, flashes);
    std::fflush(stdout);
  }
  static std::string Time(int frames) {
    return fmt::format("{} = {} ms", frames, frames * 1000 / PlayedGame::kSecond);
  }
  void Save(const std::string& name, const engine::Texture& picture) const {
    if (!folder_.empty()) engine::WritePng(fmt::format("{}/{}.png", folder_, name), picture);
  }

  PlayedGame& game_;
  const std::string folder_;
  bool isAnswered_ = true;
};

void Play(PlayedGame& game, const std::string& folder) {
  constexpr int kSecond = PlayedGame::kSecond, kLeft = 1, kRight = 3;
  static constexpr glm::vec2 kMiddle(230, 480);
  const auto hold = [&](Key key, int frames) {
    return Action{frames, [&game, key, frames](int frame) {
                    if (frame == 0 || frame == frames) game.Press(key, frame == 0);
                  }};
  };
  const auto click = [&](const Area& place, int frames = 1) {
    return Action{frames,
                  [&game, place, frames](int frame) {
                    if (frame == 0) game.Point(place.centre());
                    if (frame == 0 || frame == frames) game.Press(kLeft, frame == 0);
                  },
                  place};
  };
  const auto drag = [&](int button, float up, int frames) {
    return Action{frames, [&game, button, up, frames](int frame) {
                    game.Point(kMiddle + glm::vec2(0, up * (static_cast<float>(frame) / frames - .5f)));
                    if (frame == 0 || frame == frames) game.Press(button, frame == 0);
                  }};
  };
  const auto wheel = [&](float notches, int times = 1) {
    return Action{times - 1, [&game, notches](int) {
                    game.Point(kMiddle);
                    game.Wheel(notches);
                  }};
  };

  game.HurryToMap();
  game.RiseInRank();
  AnswerBench bench(game, folder);

  game.SeeFrom(10);  // the street
  bench.Measure("wheel, a notch out", wheel(-1));
  bench.Measure("wheel, a notch in", wheel(1));
  bench.Measure("minus, a click", click(game.PlaceOf("ButtonZoomOut")));
  bench.Measure("plus, a click", click(game.PlaceOf("ButtonZoomIn")));
  bench.Measure("minus, 1.5 s", click(game.PlaceOf("ButtonZoomOut"), kSecond * 3 / 2));
  bench.Measure("plus, 1.5 s", click(game.PlaceOf("ButtonZoomIn"), kSecond * 3 / 2));

  game.SeeFrom(8);  // the flat map
  bench.Measure("map: left drag, 100 px in 1 s", drag(kLeft, -100, kSecond), true);
  bench.Measure("map: right drag, 100 px in 1 s", drag(kRight, 100, kSecond), true);
  bench.Measure("map: flick, 150 px in 70 ms", drag(kLeft, -150, 2), true);
  bench.Measure("map: back to the player", click(game.PlaceOf("ButtonCameraReset")), true);
  game.SeeFrom(3);  // the prefecture
  bench.Measure("wheel from afar, a notch in", wheel(1));
  bench.Measure("wheel from afar, a notch out", wheel(-1));

  game.SeeFrom(6);  // a level at which spots have names
  game.HurryToMap();
  bench.Measure("window: open", hold(Key::Escape, 1));
  bench.Measure("window: close", hold(Key::Escape, 1));
  game.HurryToMap();
  bench.Measure("spot: open", click(game.PlaceOfSpot()));
  bench.Measure("spot: close", click(game.PlaceOf("ButtonBack")));
  game.SeeFrom(10);
  constexpr struct {
    const char *name, *button;
  } kScreens[] = {{"status", "PlayerStatus"},
                  {"goals", "Achievement"},
                  {"settings", "OptionSetting"},
                  {"inbox", "ButtonPresentBox"},
                  {"notes", "Note"}};
  for (const auto& [name, button] : kScreens) {
    game.HurryToMap();
    bench.Measure(fmt::format("{}: open", name), click(game.PlaceOf(button)));
    bench.Measure(fmt::format("{}: close", name), click(game.PlaceOf("ButtonBack")));
  }

  game.HurryToMap();
  bench.Measure("arrow key, 3 s", hold(Key::Up, 3 * kSecond));
  game.Press(Key::LeftShift, true);
  bench.Measure("Shift + arrow key, 3 s", hold(Key::Up, 3 * kSecond));
  game.Press(Key::LeftShift, false);

  WholeGame::flow().RequestChange(app::SequenceManager::Destination("StampRally"), true, false);
  game.Hurry([] { return WholeGame::IsOpen("StampRally"); });
  bench.Measure("list: wheel, a notch", wheel(-1), true);
  bench.Measure("list: flick, 150 px in 70 ms", drag(kLeft, 150, 2), true);
  bench.Measure("list: wheel to its end", wheel(1, kSecond / 2), true);
  if (!bench.isAnswered()) throw std::runtime_error("The game doesn't answer to everything.");
}

}  // namespace

int main(int count, char** words) {
  try {
    PlayedGame::Run([&](PlayedGame& game) { Play(game, count > 1 ? words[1] : ""); });
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
