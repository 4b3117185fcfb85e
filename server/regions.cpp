#include "server/regions.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>

#include "server/painting.h"

namespace server {

namespace {

int64_t BlocksIn(const town::RegionFacts& region) { return town::TotalsOfJapan().BlocksIn(region); }

// The regions in which a player has painted something.
class Begun {
 public:
  explicit Begun(Call& call) {
    auto row = call.store.Query(
        "SELECT region, painted FROM regions WHERE player = ? AND region >= 'q' AND region < 'r'",
        call.playerId);
    while (row.Next()) {
      const town::Quarter quarter = std::atoi(row.Text(0).c_str() + 1);
      Municipality& municipality = municipalities_[town::MunicipalityOf(quarter)];
      municipality.quarters.push_back({quarter, row.Number(1)});
      municipality.painted += row.Number(1);
    }
  }

  // Adds the painted share of each smaller region in a large one. For the country, it also adds a point for
  // each municipality, because the painted shapes would be too small to be visible.
  void Tell(const town::RegionFacts& region, json& percent) const {
    json& parts = percent["parts"] = json::array();
    const auto add = [&](const std::string& id, int level, int number, int64_t painted) {
      const double share = double(painted) / double(std::max<int64_t>(1, BlocksIn({id, level, {}, number})));
      parts.push_back({{"blockId", id}, {"share", std::ceil(std::min(share, 1.) * 1e4) / 1e4}});
    };
    if (region.level == 3) {
      const auto municipality = municipalities_.find(region.number);
      if (municipality == municipalities_.end()) return;
      for (const auto& [quarter, painted] : municipality->second.quarters)
        add("q" + std::to_string(quarter), 2, quarter, painted);
      return;
    }
    if (region.level == 4) {
      for (const auto& [number, municipality] : municipalities_) {
        if (town::Japan().Find(number).parent == region.number)
          add(IdOf(number), 3, number, municipality.painted);
      }
      return;
    }
    json& places = percent["places"] = json::array();
    std::map<int, int64_t> prefectures;
    for (const auto& [number, municipality] : municipalities_) {
      prefectures[town::Japan().Find(number).parent] += municipality.painted;
      const town::Place at = town::ToPlace(municipality.Middle());
      places.push_back({{"lat", at.lat}, {"lng", at.lng}, {"painted", municipality.painted}});
    }
    for (const auto& [prefecture, painted] : prefectures) add(IdOf(prefecture), 4, prefecture, painted);
  }

 private:
  struct Municipality {
    int64_t painted = 0;
    std::vector<std::pair<town::Quarter, int64_t>> quarters;

    town::Vec Middle() const {  // the centre of the painted area
      town::Vec sum{};
      for (const auto& [quarter, blocks] : quarters) {
        const town::Vec middle =
            quarter < 0 ? town::Japan().Find(~quarter).middle : town::Japan().FindQuarter(quarter).middle;
        sum = sum + middle * (double(blocks) / double(painted));
      }
      return sum;
    }
  };
  static std::string IdOf(int region) { return town::RegionsFrom(region)[0].id; }

  std::map<int, Municipality> municipalities_;
};

}  // namespace

int64_t PaintedIn(Call& call, const std::string& region) {
  auto row =
      call.store.Query("SELECT painted FROM regions WHERE player = ? AND region = ?", call.playerId, region);
  return row.Next() ? row.Number(0) : 0;
}

int64_t Percent(int64_t painted, const town::RegionFacts& region) {
  const int64_t blocks = BlocksIn(region);
  return blocks > 0 ? painted * 100 / blocks : 0;
}

int64_t PercentOf(Call& call, const town::RegionFacts& region) {
  return Percent(PaintedIn(call, region.id), region);
}

json TellPercents(Call& call, const std::vector<std::string>& ids) {
  json percents = json::array();
  std::optional<Begun> begun;
  for (const std::string& id : ids) {
    const auto region = town::FindRegion(id);
    const int64_t painted = region ? PaintedIn(call, id) : 0;
    json& percent =
        percents.emplace_back(json{{"blockId", id},
                                   {"percent", region ? json(Percent(painted, *region)) : json(nullptr)},
                                   {"painted", painted}});  // above 0 even if the percentage is 0
    if (painted == 0 || region->level < 3) continue;
    if (!begun) begun.emplace(call);
    begun->Tell(*region, percent);
  }
  return percents;
}

bool IsNewlyWhole(Call& call, const town::RegionFacts& region) {
  if (PercentOf(call, region) < 100 || call.Find(kinds::kWhole, region.id)) return false;
  call.Put(kinds::kWhole, region.id, true);
  return true;
}

town::RegionFacts WithSameBlocks(const town::RegionFacts& region) {
  const auto around =
      region.level == 2 ? town::RegionsAround(region.number) : town::RegionsFrom(region.number);
  return around.size() > 1 && BlocksIn(around[1]) == BlocksIn(region) ? around[1] : region;
}

void CountRegions(Store& store, town::Town& town) {
  const std::string map = std::to_string(town::Japan().edition() ^ town::TotalsOfJapan().edition());
  auto known = store.Query("SELECT record FROM things WHERE player = '' AND kind = ?", kinds::kMap.name);
  if (known.Next() && known.Text(0) == map) return;
  Store::Transaction all(store);
  std::map<std::pair<std::string, town::Quarter>, int64_t> painted;
  auto row = store.Query("SELECT player, block FROM blocks WHERE state = ?", int64_t(BlockState::kPainted));
  while (row.Next()) {
    const auto block = town.FindBlock(row.Text(1));
    if (block && !block->isFarOut) ++painted[{row.Text(0), block->quarter}];
  }
  store.Run("DELETE FROM regions");
  for (const auto& [where, count] : painted) {
    for (const town::RegionFacts& region : town::RegionsAround(where.second)) {
      store.Run(
          "INSERT INTO regions VALUES(?, ?, ?) ON CONFLICT DO UPDATE SET painted = painted + "
          "excluded.painted",
          where.first, region.id, count);
    }
  }
  store.Run("INSERT OR REPLACE INTO things VALUES('', ?, '', ?)", kinds::kMap.name, map);
  all.Commit();
}

}  // namespace server
