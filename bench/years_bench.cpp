// Ages a player by some years, and measures what the player then waits for, beside the first day.
//   years_bench [YEARS [FILE]]
// The player walks, checks in, writes notes and opens letters every day, up to today. The FILE keeps that
// world; if it exists, only its player is measured. To play there, copy it to DIR/server/world.db, start
// ./run --data-dir DIR, and enter the name and the transfer code that this program prints.
#include <fmt/format.h>
#include <httplib.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "bench/length.h"
#include "engine/random/random.h"
#include "engine/render/picture.h"
#include "framework/text/sha256.h"
#include "server/api.h"
#include "server/signature.h"
#include "tests/engine/services/temp_folder.h"

namespace {

using nlohmann::json;
using Clock = std::chrono::steady_clock;
using Milliseconds = std::chrono::duration<double, std::milli>;

constexpr char kName[] = "Aoi", kAccount[] = "A0", kHost[] = "127.0.0.1", kTime[] = "1700000000000";
constexpr town::Place kHome{34.5960, 133.7716};
constexpr double kNorth = 110'950, kEast = 91'500;  // metres in a degree at home

town::Place Move(town::Place from, double east, double north) {
  return {from.lat + north / kNorth, from.lng + east / kEast};
}

// Returns a photo of the size that the game sends: it allows 256 KB.
std::string MakePhoto() {
  engine::Texture picture(480, 360);
  for (size_t i = 0; i < picture.pixels.size(); ++i)
    picture.pixels[i] = uint8_t(i % 4 == 3 ? 255 : i * i % 251);
  const std::vector<uint8_t> bytes = engine::EncodeJpeg(picture);
  return {bytes.begin(), bytes.end()};
}

// A player with the server, which believes whatever time it is told.
class Life {
 public:
  Life(const std::filesystem::path& file, int64_t begin) : file_(file), now_(begin), born_(begin) {
    Open();
    const json registered = Ask("POST", "/users/registerAccount",
                                {{"hashedAccountId", kAccount}, {"accountProviderId", "Anonymous"}});
    accountSecret_ = registered["secretKey"];
    const json players = Ask("POST", "/users/getPlayers", Proof("hashedAccountId"))["players"];
    if (players.empty()) {
      json wanted = Proof("accountId");
      wanted.update({{"name", kName}, {"skinId", nullptr}, {"secretKey", "bench"}});
      const json player = Ask("POST", "/my/players", wanted)["player"];
      player_ = player["id"];
      session_ = player["uuid"];
      secret_ = "bench";
    } else {
      player_ = players[0]["id"];
      secret_ = players[0]["secretKey"];
      born_ = players[0]["createAtMsec"].get<int64_t>() / 1000;
      LogIn();
    }
  }

  // -- What the player does
  void Close() {  // this keeps a copy of the world
    if (!api_) Open();
    const auto start = Clock::now();
    api_.reset();
    took_ = Clock::now() - start;
    size_ = 0;
  }
  void Open() {
    api_.reset();
    const auto start = Clock::now();
    api_ = std::make_unique<server::Api>(file_, town_, tables_, false, [this] {
      return std::chrono::system_clock::time_point(std::chrono::seconds(now_));
    });
    took_ = Clock::now() - start;
  }
  void LogIn() {
    json proof = Proof("hashedAccountId");
    proof["refreshUuid"] = true;
    session_ = Ask("POST", "/login", proof)["player"]["uuid"];
  }
  void Live() {
    now_ = (now_ / server::kDay + 1) * server::kDay + kNoon;
    const int64_t day = (now_ - born_) / server::kDay;
    LogIn();
    if (day % 7 == 0) TakeLetters();
    constexpr int kTrip = 30;  // days from one trip to the next
    place_ = day % kTrip == kTrip - 1 ? Travel(day / kTrip) : WayOf(day - day / kTrip);
    for (int part = 0; part < 3; ++part) {
      Walk(kEvery * 400);
      CheckIn();
    }
    Try("PUT", "/my/states/happy", {{"useWowType", 0}});
    if (day % 5 != 0) WriteNote(day % 2 == 0);
    UseThings(day);
    now_ += 300;
    Report();
  }
  // Walks east, and reports the positions as the open game does.
  void Walk(int64_t seconds, double pace = 1.4) {
    json points = json::array();
    for (const int64_t end = now_ + seconds; now_ < end;) {
      now_ += kEvery;
      place_ = Move(place_, pace * kEvery, 0);
      points.push_back({{"lat", place_.lat},
                        {"lng", place_.lng},
                        {"timestamp", now_ * 1000},
                        {"radius", 45},
                        {"foreground", true}});
    }
    Ask("PUT", "/my/states/bgVisit", {{"visitPoints", points}, {"isAll", true}}, Harmless);
  }
  void CheckIn() {
    for (const town::SpotFacts& spot : town_.SpotsNear(place_, 40)) {
      const town::Place before = std::exchange(place_, spot.point);
      const bool isIn = Try("PUT", "/my/spots/checkin", {{"spotId", spot.id}});
      place_ = before;
      spot_ = spot.point;
      if (isIn) return;
    }
    throw std::runtime_error("no spot");
  }
  void WriteNote(bool hasPhoto) {  // about the last spot, because a walk may end in a lake
    json note{{"title", "散歩"},
              {"description", "今日は、川ぞいを駅まで歩いた。風が気持ちよかった。"},
              {"location", {{"lat", spot_.lat}, {"lng", spot_.lng}}}};
    if (hasPhoto) note["imageId"] = SendPhoto();
    if (Ask("GET", "/my/player")["player"]["noteRemain"]["count"] == 0)
      Ask("POST", "/my/billingItemsShop", {{"id", tables_.ItemProduct("10_notes")->id}, {"count", 1}});
    note_ = Ask("POST", "/my/notes", note)["note"];
  }
  void EditNote() {
    json note{{"title", "散歩"}, {"description", "駅まで"}, {"imageId", note_["imageId"]}};
    Ask("PUT", "/my/notes/" + note_["id"].get<std::string>(), note);
  }
  void Report() { Ask("POST", "/my/speeds", nullptr, Harmless); }
  void Get(const std::string& path) { Ask("GET", path); }
  void Put(const std::string& path, const json& body) { Ask("PUT", path, body, Harmless); }

  // -- What the player knows
  int64_t painted() { return Ask("GET", "/my/player")["player"]["blockFantasticCount"]; }
  std::string code() { return Ask("GET", "/my/player/recoveryCode")["code"]; }
  std::vector<std::string> blocks() {  // around the player
    std::vector<std::string> ids = town_.BlocksTouched(place_, 1000);
    ids.resize(std::min<size_t>(ids.size(), 128));
    return ids;
  }
  std::vector<std::string> regions() {
    std::vector<std::string> ids;
    for (const auto& region : town::RegionsAround(town_.FindBlock(blocks().at(0))->quarter))
      ids.push_back(region.id);
    return ids;
  }
  town::Place place() const { return place_; }
  Milliseconds took() const { return took_; }  // the last answer
  size_t size() const { return size_; }        // of the last answer, in bytes

 private:
  static constexpr int64_t kNoon = 3 * 3600;  // Unix time of noon in Japan
  static constexpr int64_t kEvery = 3;        // seconds between positions
  using Area = std::pair<int, int>;
  enum Repeat { ById, Harmless };  // Harmless: the server keeps no answer

  bool Try(const std::string& method, const std::string& path, const json& body, Repeat repeat = ById) {
    httplib::Request request;
    request.body = body.is_null() ? "" : body.dump();
    return Send(request, method, path, body.is_null() ? "" : server::CanonicalText(request.body), repeat);
  }
  json Ask(const std::string& method, const std::string& path, const json& body = nullptr,
           Repeat repeat = ById) {
    if (!Try(method, path, body, repeat)) throw std::runtime_error(method + " " + path + ": " + error_);
    return answer_;
  }
  bool Send(httplib::Request& request, const std::string& method, const std::string& path,
            const std::string& text, Repeat repeat) {
    request.method = method;
    request.target = "/api/v1" + path;
    request.headers = {{"Host", kHost},
                       {"X-UUID", session_},
                       {"x-location", fmt::format("{},{}", place_.lat, place_.lng)},
                       {"x-location-time", kTime}};
    if (!player_.empty()) {
      request.headers.emplace("X-Player-Id", player_);
      request.headers.emplace("x-signature", server::Signature(kHost + request.target, text, secret_, kTime));
    }
    if (method != "GET" && repeat == ById) request.headers.emplace("x-qmr-request-id", engine::RandomGuid());
    const auto start = Clock::now();
    const server::Answer answer = api_->Handle(request, path.substr(0, path.find('?')));
    took_ = Clock::now() - start;
    size_ = answer.body.size();
    if (answer.status != 200) error_ = answer.body;
    if (answer.status == 200) answer_ = json::parse(answer.body)["data"];
    return answer.status == 200;
  }
  json Proof(const char* account) const {
    return {{account, kAccount},
            {"accountProviderId", "Anonymous"},
            {"nonce", "1"},
            {"signature", framework::Sha256(std::string("Anonymous") + kAccount + accountSecret_ + "1")}};
  }

  // Returns where a walk begins. The walks fill one neighbourhood after another, the nearest first.
  town::Place WayOf(int64_t walk) {
    constexpr double kSide = 5000, kApart = 250;  // metres
    constexpr int kWays = int(kSide / kApart), kFarthest = 15;
    const auto at = [](Area area) { return Move(kHome, area.first * kSide, area.second * kSide); };
    if (areas_.empty()) {
      for (int x = -kFarthest; x <= kFarthest; ++x)
        for (int y = -kFarthest; y <= kFarthest; ++y)
          if (!town_.BlocksTouched(at({x, y}), kSide / 4).empty()) areas_.push_back({x, y});
      std::ranges::stable_sort(areas_, {}, [](Area area) { return std::hypot(area.first, area.second); });
    }
    return Move(at(areas_.at(size_t(walk / kWays))), -kSide / 2, double(walk % kWays - kWays / 2) * kApart);
  }
  // Goes to another part of the country, the last of the way by train.
  town::Place Travel(int64_t trip) {
    for (double far = 30'000 + double(trip % 20) * 30'000, angle = double(trip) * 2.4;; angle += .3) {
      place_ = Move(kHome, far * std::cos(angle), far * std::sin(angle));
      if (town_.BlocksTouched(place_, 500).empty()) continue;
      now_ -= 600;
      Walk(600, 25);
      return place_;
    }
  }
  void TakeLetters() {
    json ids = json::array();
    const json presents = Ask("GET", "/my/presentBoxes");
    for (const json& present : presents["values"]) ids.push_back(present["id"]);
    Ask("POST", "/my/presentBoxes/receive2", {{"ids", ids}});
    Ask("POST", "/my/messageBoxes/receiveAll");
  }
  // Uses an item of the bag, and takes rewards.
  void UseThings(int64_t day) {
    const auto& item = tables_.goods[size_t(day) % tables_.goods.size()];
    Try("POST", fmt::format("/my/inventory/{}/use", item.id), nullptr);
    if (day % 7 != 0) return;
    for (int category = 0; category <= 5; ++category)
      Ask("POST", "/my/unlockStatuses/receiveAll", {{"category", category}});
  }
  json SendPhoto() {
    static const std::string photo = MakePhoto();
    httplib::Request request;
    request.files.emplace("image", httplib::MultipartFormData{"image", photo, "a.jpg", "image/jpeg"});
    if (!Send(request, "POST", "/my/notes/images", server::CanonicalText({{"image", photo}}), ById))
      throw std::runtime_error(error_);
    return answer_["imageId"];
  }

  const std::filesystem::path file_;
  int64_t now_, born_;
  town::Town town_;
  server::Tables tables_{MASTERDATA_FOLDER};
  std::unique_ptr<server::Api> api_;
  std::string accountSecret_, player_, secret_, session_, error_;
  town::Place place_ = kHome, spot_ = kHome;
  std::vector<Area> areas_;  // neighbourhoods on land
  json answer_, note_;
  Milliseconds took_{};
  size_t size_ = 0;
};

void ReadStates(Life& life) {
  std::string path = "/my/states?";
  for (const std::string& id : life.blocks()) path += "&blockIds[]=" + id;
  life.Get(path);
}
void ReadTile(Life& life) {
  const town::Vec at = town::FromPlace(life.place());
  const double side = std::ldexp(town::kWorld, -14);
  life.Get(fmt::format("/my/tiles/14/{}/{}", int(at.x / side), int((town::kWorld - at.y) / side)));
}
struct Question {
  std::string name;
  std::function<void(Life&)> ask;
};
Question Read(const std::string& name, const std::string& path) {
  return {name, [path](Life& life) { life.Get(path); }};
}

const std::vector<Question> kQuestions{
    {"close the world", &Life::Close},
    {"open the world", &Life::Open},
    {"log in", &Life::LogIn},
    Read("player", "/my/player"),
    Read("news of the day", "/my/resumes"),
    Read("walk stones", "/my/walkStones"),
    Read("shop", "/my/billingItemsShop"),
    Read("goals", "/my/unlockStatuses"),
    Read("presents", "/my/presentBoxes?_limit=20&_offset=0"),
    Read("messages", "/my/messageBoxes?_limit=20&_offset=0"),
    Read("costumes", "/my/usableSkins"),
    Read("notes", "/my/notes?_sort=updatedDesc&_limit=20&_offset=0"),
    Read("notes by place", "/my/notes?_sort=location&_limit=20&_offset=0"),
    {"notes of a tile", ReadTile},
    Read("rallies", "/my/stampRallies"),
    Read("spots of a rally", "/my/stampRallies/spots?stampRallyId=6"),
    Read("passed blocks", "/my/states/reservedCount"),
    {"states of blocks", ReadStates},
    {"percentages", [](Life& life) { life.Put("/my/blockPercents", {{"blockIds", life.regions()}}); }},
    {"minute's report", &Life::Report},
    {"steps", [](Life& life) { life.Walk(15); }},
    {"check-in", &Life::CheckIn},
    {"new note", [](Life& life) { life.WriteNote(false); }},
    {"changed note", &Life::EditNote},
};

struct Figure {
  double milliseconds = 0, kilobytes = 0;
};
std::vector<Figure> Measure(Life& life) {
  std::vector<Figure> figures;
  for (const Question& question : kQuestions) {
    std::vector<double> times;
    for (int i = 0; i < Length(5, 1); ++i) {
      question.ask(life);
      times.push_back(life.took().count());
    }
    std::ranges::sort(times);
    figures.push_back({times[times.size() / 2], double(life.size()) / 1024});
  }
  return figures;
}

}  // namespace

int main(int count, char** arguments) {
  const engine::TempFolder folder;
  const int64_t days = Length(int(365 * (count > 1 ? std::atof(arguments[1]) : 1)), 2);
  const std::filesystem::path file = count > 2 ? arguments[2] : folder / "world.db";
  const bool isOld = std::filesystem::exists(file);
  Life life(file, std::time(nullptr) - (isOld ? 1 : days + 1) * server::kDay);
  life.Live();
  std::vector<std::vector<Figure>> figures{Measure(life)};
  if (!isOld) {
    for (int64_t day = 1; day < days; ++day) life.Live();
    figures.push_back(Measure(life));
  }
  fmt::print("{} blocks, {:.0f} MB; to play there: {}, {}\n", life.painted(),
             double(std::filesystem::file_size(file)) / (1 << 20), kName, life.code());
  for (size_t i = 0; i < kQuestions.size(); ++i) {
    fmt::print("{:18}", kQuestions[i].name);
    for (const auto& day : figures)
      fmt::print("{:10.1f} ms{:8.1f} KB", day[i].milliseconds, day[i].kilobytes);
    fmt::print("\n");
  }
}
