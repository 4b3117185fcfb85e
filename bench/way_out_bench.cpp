// Zooms from the street to the whole country and back as fast as possible, and counts the pictures that show
// painted land as unpainted. Each picture is compared with the complete view from the same distance. There
// are three runs: after a start without cached files, after a start with them, and once more. The optional
// argument is a folder for the pictures that differ, and the complete ones.

#include <numbers>
#include <set>

#include "bench/length.h"
#include "bench/played_game.h"
#include "field/environment/environment.h"
#include "field/loading/map_manager.h"
#include "server/painting.h"
#include "server/record_kinds.h"
#include "server/regions.h"
#include "server/store.h"

namespace {

using engine::GeoPoint;

struct Painter {
  const char* name;
  double reach;                  // radius of the painted area around the player, in metres
  std::vector<int> prefectures;  // half-painted prefectures
};

// Paints the land that `painter` describes, directly in the server's file, and chooses places all over it.
class Painted {
 public:
  Painted(const std::filesystem::path& world, const Painter& painter) : store_(world) {
    {  // Closes the query before the next transaction, which would fail if the server had written meanwhile.
      auto player = store_.Query("SELECT id FROM players");
      player.Next();
      player_ = player.Text(0);
    }
    PaintAround({app::kHomeTown.latitude, app::kHomeTown.longitude}, painter.reach);
    PaintHalf(painter.prefectures);
  }
  const std::vector<GeoPoint>& places() const { return places_; }

 private:
  void PaintAround(town::Place home, double reach) {
    town::Town town;
    server::Store::Transaction all(store_);
    for (const std::string& block : town.BlocksTouched(home, reach)) {
      store_.Run("INSERT OR REPLACE INTO blocks VALUES(?, ?, ?, 1, 0, 0)", player_, block,
                 std::int64_t{server::BlockState::kPainted});
    }
    // Deletes the record of the last count, so that CountRegions counts everything again.
    store_.Run("DELETE FROM things WHERE kind = ?", server::kinds::kMap.name);
    all.Commit();
    server::CountRegions(store_, town);
    constexpr int kRings = 12, kRays = 24;
    for (int i = 0; i < kRings * kRays; ++i) {
      const double far = reach * (i / kRays + .5) / kRings, turn = 2 * std::numbers::pi * i / kRays;
      Add(town::FromPlace(home) + town::Vec{std::cos(turn), std::sin(turn)} * far);
    }
  }
  void PaintHalf(const std::vector<int>& prefectures) {
    const town::Country& japan = town::Japan();
    server::Store::Transaction all(store_);
    for (town::Quarter quarter = 0; quarter < japan.quarters(); ++quarter) {
      const int prefecture = japan.Find(japan.MunicipalityOf(quarter)).parent;
      if (std::ranges::count(prefectures, japan.Find(prefecture).code) == 0) continue;
      const auto regions = town::RegionsAround(quarter);
      const std::int64_t half = town::TotalsOfJapan().BlocksIn(regions[0]) / 2;
      if (half == 0) continue;
      for (const town::RegionFacts& region : regions) {
        store_.Run(
            "INSERT INTO regions VALUES(?, ?, ?) ON CONFLICT DO UPDATE SET painted = painted + "
            "excluded.painted",
            player_, region.id, half);
      }
      Add(town::MiddleOf(quarter));
    }
    all.Commit();
  }
  void Add(town::Vec ground) {
    const town::Place place = town::ToPlace(ground);
    places_.push_back({place.lat, place.lng});
  }

  server::Store store_;
  std::string player_;
  std::vector<GeoPoint> places_;
};

// A picture of the map from one distance, and the positions in it of the places that are compared.
struct Look {
  float distance;
  std::shared_ptr<const engine::Texture> picture;
  std::vector<std::optional<glm::ivec2>> places;

  glm::ivec3 ColourAt(const glm::ivec2& place) const {
    const std::uint8_t* pixel =
        &picture
             ->pixels[(static_cast<std::size_t>(picture->height - 1 - place.y) * picture->width + place.x) *
                      4];
    return {pixel[0], pixel[1], pixel[2]};
  }
  // Whether the place has the same colour in both pictures, with a tolerance of one pixel in position.
  bool LooksLike(const Look& other, std::size_t place) const {
    constexpr int kSame = 16;
    for (const int x : {0, -1, 1}) {
      for (const int y : {0, -1, 1}) {
        const glm::ivec3 change =
            glm::abs(ColourAt(*places[place]) - other.ColourAt(*other.places[place] + glm::ivec2(x, y)));
        if (std::max({change.r, change.g, change.b}) <= kSame) return true;
      }
    }
    return false;
  }
};

class WayOutBench {
 public:
  WayOutBench(PlayedGame& game, std::string folder) : game_(game), folder_(std::move(folder)) {
    fmt::print("{:14}{:>6}{:>16}{:>16}{:>16}\n", "painted", "hour", "without files", "with files", "again");
  }

  void Measure(const Painter& painter, int hour) {
    field::Environment::localHour = [hour] { return hour; };
    places_ = Painted(game_.world(), painter).places();
    std::string row = fmt::format("{:14}{:>6}", painter.name, hour);
    for (int way = 0; way < Length(3, 1); ++way) {
      if (way < 2) game_.StartAnew(way == 1);
      const std::vector<Look> looks = Travel();
      row += fmt::format("{:>16}", fmt::format("{} of {}", CountBare(looks), looks.size()));
    }
    fmt::print("{}\n", row);
    std::fflush(stdout);
  }

 private:
  std::vector<Look> Travel() {
    constexpr int kClicks = 11, kEach = 4;            // number of clicks, and frames for each
    game_.map().rig->m_SubCamera->SetEnabled(false);  // hides the names
    std::vector<Look> looks;
    for (const char* button : {"ButtonZoomOut", "ButtonZoomIn"}) {
      game_.Point(game_.PlaceOf(button).centre());
      for (int frame = 0; frame < kClicks * kEach + PlayedGame::kSecond; ++frame) {
        if (frame < kClicks * kEach && frame % kEach < 2) game_.Press(1, frame % kEach == 0);
        looks.push_back(See());
      }
    }
    return looks;
  }

  Look See() {
    static constexpr engine::Area kClear{{40, 240}, {410, 780}};  // an area without controls
    constexpr float kPlayer = 60;  // radius in pixels of the area that the player may cover
    const auto picture = game_.Frame();
    Look look{game_.map().rig->zoom().amountZ(), picture, {}};
    std::set<std::pair<int, int>> fields;  // fields of 6 × 6 pixels with a place; each counts once
    for (const GeoPoint& place : places_) {
      const glm::vec2 at = engine::Camera::Main()->WorldToScreen(game_.map().tiles->PlaceOf(place));
      const glm::ivec2 field = at / 6.f;
      const bool counts = kClear.Contains(at) &&
                          glm::distance(at, glm::vec2(PlayedGame::kSize) / 2.f) > kPlayer &&
                          fields.emplace(field.x, field.y).second;
      look.places.push_back(counts ? std::optional<glm::ivec2>(at) : std::nullopt);
    }
    return look;
  }

  // Returns the map from a distance after everything has loaded.
  Look SeeAll(float distance) {
    field::CameraZoom& zoom = game_.map().rig->zoom();
    zoom.SetIdealAmountZ(distance);
    game_.Hurry([&] { return std::abs(zoom.amountZ() / distance - 1) < 2e-4f; });
    game_.Hurry([steps = 0]() mutable { return ++steps > 3; });
    return See();
  }

  int CountBare(const std::vector<Look>& looks) {
    constexpr float kStreet = -700;  // camera position; nearer than this, the street is drawn over the map
    int bare = 0;
    std::optional<Look> whole;
    for (const Look& look : looks) {
      if (look.distance > kStreet) continue;
      if (!whole || std::abs(whole->distance / look.distance - 1) > 1e-3f) whole = SeeAll(look.distance);
      int seen = 0, other = 0;
      for (std::size_t place = 0; place < places_.size(); ++place) {
        if (!look.places[place] || !whole->places[place]) continue;
        ++seen;
        other += !look.LooksLike(*whole, place);
      }
      if (other * 8 <= seen) continue;  // moving things may hide some places
      ++bare;
      if (folder_.empty()) continue;
      engine::WritePng(fmt::format("{}/{} seen.png", folder_, saved_), *look.picture);
      engine::WritePng(fmt::format("{}/{} there.png", folder_, saved_++), *whole->picture);
    }
    return bare;
  }

  PlayedGame& game_;
  const std::string folder_;
  std::vector<GeoPoint> places_;
  int saved_ = 0;
};

void Play(PlayedGame& game, const std::string& folder) {
  game.HurryToMap();
  game.RiseInRank();
  WayOutBench bench(game, folder);
  bench.Measure({"a town", 1500, {}}, 13);
  if (Length(1, 0) == 0) return;
  bench.Measure({"a town", 1500, {}}, 22);
  for (const int hour : {13, 22}) bench.Measure({"prefectures", 2500, {13, 28, 33, 34, 37}}, hour);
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
