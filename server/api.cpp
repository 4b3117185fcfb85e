#include "server/api.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <limits>

#include "engine/address/address.h"
#include "server/place.h"
#include "server/regions.h"
#include "server/routes/routes.h"
#include "server/signature.h"

namespace server {

namespace {

// Whether a path follows a route's pattern; `stars` gets what stands for the stars.
bool Follows(std::string_view path, std::string_view pattern, std::vector<std::string>& stars) {
  stars.clear();
  while (!pattern.empty() && !path.empty()) {
    if (pattern[0] == '*') {
      const size_t end = std::min(path.find('/'), path.size());
      stars.emplace_back(path.substr(0, end));
      path.remove_prefix(end);
    } else if (pattern[0] == path[0]) {
      path.remove_prefix(1);
    } else {
      break;
    }
    pattern.remove_prefix(1);
  }
  return pattern.empty() && path.empty();
}

// Where the player says to be; clients without a position leave it out.
town::Place PlaceOf(const httplib::Request& request) {
  const std::string text = request.get_header_value("x-location");
  if (text.empty()) return {};
  const size_t comma = text.find(',');
  return ReadPlace(text.substr(0, comma), comma == text.npos ? "" : text.substr(comma + 1));
}

// Ids travel as they are, brackets included; only %xx is read back.
std::vector<std::pair<std::string, std::string>> ReadQuery(std::string_view target) {
  std::vector<std::pair<std::string, std::string>> query;
  size_t at = target.find('?');
  while (at != std::string_view::npos) {
    const size_t end = target.find('&', at + 1);
    const std::string_view pair = target.substr(at + 1, end == std::string_view::npos ? end : end - at - 1);
    const size_t equals = std::min(pair.find('='), pair.size());
    query.emplace_back(pair.substr(0, equals),
                       engine::Unescaped(pair.substr(std::min(equals + 1, pair.size()))));
    at = end;
  }
  return query;
}

// Without numbers that no integer could take over.
json ReadBody(const std::string& body) {
  return json::parse(body, [](int, json::parse_event_t event, const json& value) {
    constexpr double kLimit = std::numeric_limits<int>::max();
    return event != json::parse_event_t::value || !value.is_number_float() ||
           std::abs(value.get<double>()) < kLimit;
  });
}

}  // namespace

bool IsEnglish(const httplib::Request& request) {
  return request.get_header_value("Accept-Language").starts_with("en");
}

Answer ErrorAnswer(int status, int code, const std::string& message, const std::string& detail) {
  return {status, json{{"meta", {{"status", status}, {"errorCode", code}, {"errorMessage", detail}}},
                       {"data", {{"message", message}}}}
                      .dump(-1, ' ', false, json::error_handler_t::replace)};
}

std::vector<Route> AllRoutes(bool with_gifts) {
  std::vector<Route> all;
  for (const auto* routes : {&kBlockRoutes, &kPlayerRoutes, &kAccountRoutes, &kSpotRoutes, &kNoteRoutes,
                             &kShopRoutes, &kInboxRoutes, &kAchievementRoutes, &kGiftRoutes}) {
    if (with_gifts || routes != &kGiftRoutes) all.insert(all.end(), routes->begin(), routes->end());
  }
  return all;
}

Player& Call::player() {
  if (!loaded) {
    auto row = store.Query("SELECT record FROM players WHERE id = ?", player_id);
    if (!row.Next()) throw Refusal{404, 1302, {"プレイヤーが見つかりません。", "There is no such player."}};
    loaded = json::parse(row.Text(0)).get<Player>();
    loaded->last_wow = Past(loaded->last_wow);
    // What lasts from a time ahead on has just begun.
    loaded->points_at = std::min(loaded->points_at, now);
    for (Efficacy& each : loaded->efficacies) each.applied = std::min(each.applied, now);
  }
  return *loaded;
}

void Call::SavePlayer() {
  if (loaded) store.Run("UPDATE players SET record = ? WHERE id = ?", json(*loaded).dump(), player_id);
}

std::string Call::Param(std::string_view name) const {
  const std::vector<std::string> values = Params(name);
  return values.empty() ? "" : values[0];
}

std::vector<std::string> Call::Params(std::string_view name) const {
  std::vector<std::string> values;
  for (const auto& [key, value] : query) {
    if (key == name) values.push_back(value);
  }
  return values;
}

json Call::Page(const std::vector<json>& all) const {
  const auto number = [&](const char* name, size_t fallback) {
    const std::string text = Param(name);
    std::from_chars(text.data(), text.data() + text.size(), fallback);
    return std::min(fallback, all.size());
  };
  const size_t from = number("_offset", 0), count = std::min(number("_limit", all.size()), all.size() - from);
  return {{"values", std::vector<json>(all.begin() + from, all.begin() + from + count)},
          {"totalCount", all.size()}};
}

std::optional<json> Call::Find(Kind kind, std::string_view id) {
  auto row = store.Query("SELECT record FROM things WHERE player = ? AND kind = ? AND id = ?", player_id,
                         kind.name, id);
  return row.Next() ? std::optional(json::parse(row.Text(0))) : std::nullopt;
}

std::vector<json> Call::All(Kind kind) {
  std::vector<json> records;
  auto row = store.Query("SELECT record FROM things WHERE player = ? AND kind = ?", player_id, kind.name);
  while (row.Next()) records.push_back(json::parse(row.Text(0)));
  return records;
}

void Call::Put(Kind kind, std::string_view id, const json& record) {
  store.Run("INSERT OR REPLACE INTO things VALUES(?, ?, ?, ?)", player_id, kind.name, id, record.dump());
}

void Call::Remove(Kind kind, std::string_view id) {
  store.Run("DELETE FROM things WHERE player = ? AND kind = ? AND id = ?", player_id, kind.name, id);
}

Api::Api(const std::filesystem::path& data, town::Town& town, Tables& tables, bool gives_gifts, Clock clock)
    : routes_(AllRoutes(gives_gifts)), state_(data), town_(town), tables_(tables), clock_(std::move(clock)) {
  if (state_.store()) CountRegions(*state_.store(), town_);
}

std::string Api::NoteImage(const std::string& id) {
  std::lock_guard lock(mutex_);
  if (!state_.store()) return "";
  auto row =
      state_.store()->Query("SELECT record FROM things WHERE kind = ? AND id = ?", kinds::kImage.name, id);
  return row.Next() ? row.Text(0) : "";
}

void Api::Authenticate(const httplib::Request& request, bool open, Call& call) {
  const std::string id = request.get_header_value("X-Player-Id"),
                    given = request.get_header_value("x-signature");
  if (open && (id.empty() || given.empty())) return;  // no player yet
  if (id.empty()) throw Refusal{401, 1100, {"ログインしてください。", "Please log in."}};

  auto row = call.store.Query("SELECT secret, session FROM players WHERE id = ?", id);
  if (!row.Next()) {
    if (open) return;  // the route itself says what is unknown
    throw Refusal{401, 1101, {}};
  }
  for (const auto& [name, file] : request.files) call.form.emplace_back(name, file.content);
  std::string body;
  try {
    if (!call.form.empty()) body = CanonicalText(call.form);
    if (!request.body.empty()) body = CanonicalText(request.body);
  } catch (const std::invalid_argument&) {
    throw Refusal{400, 1000, {}};
  }
  const std::string wanted = Signature(request.get_header_value("Host") + request.target, body, row.Text(0),
                                       request.get_header_value("x-location-time"));
  const bool current = call.session == row.Text(1);
  // A device whose player was taken over elsewhere signs with the old secret, from an old session.
  if (given != wanted)
    throw current ? Refusal{404, 1302, {"署名が正しくありません。", "The signature is wrong."}}
                  : Refusal{401, 1101, {}};
  if (!open && !current)
    throw Refusal{400, 1001, {"ほかの端末でログインしています。", "You have logged in on another device."}};
  call.player_id = id;
}

// The game knows by the folder's name what to tell the player.
Answer Api::TellOfFullDisk(const std::exception& error) const {
  constexpr int kInsufficientStorage = 507;
  spdlog::error("{}", error.what());
  return ErrorAnswer(kInsufficientStorage, 1500, state_.folder());
}

// The game shows it as a warning of the server, whose button removes the warning and repeats the request.
Answer Api::AskToGoOn(const httplib::Request& request, std::string_view path) {
  constexpr int kWarning = 2002;
  if (request.method != "DELETE" || path != "/my/banStatus/warning")
    return ErrorAnswer(403, kWarning, state_.Question(IsEnglish(request)));
  state_.GoOnWithoutIt();
  if (state_.store()) CountRegions(*state_.store(), town_);
  return {200, R"({"meta":{"status":200},"ev":[],"data":{}})"};
}

Answer Api::Handle(const httplib::Request& request, std::string path) {
  while (path.ends_with('/')) path.pop_back();
  std::vector<std::string> stars;
  const auto route = std::ranges::find_if(routes_, [&](const Route& each) {
    return request.method == each.method && Follows(path, each.path, stars);
  });
  if (route == routes_.end()) return ErrorAnswer(404, 1300, "");

  std::lock_guard lock(mutex_);
  if (!state_.store()) return AskToGoOn(request, path);
  Answer answer = Run(*route, request, path, std::move(stars));
  answer.written = clock_();
  return answer;
}

Answer Api::Run(const Route& route, const httplib::Request& request, const std::string& path,
                std::vector<std::string> stars) {
  Store& store = *state_.store();
  const auto now = clock_().time_since_epoch();
  Call call{store, town_, tables_, std::chrono::duration_cast<std::chrono::seconds>(now).count()};
  tables_.TurnTo(call.now);
  call.path = std::move(stars);
  call.query = ReadQuery(request.target);
  call.host = request.get_header_value("Host");
  call.session = request.get_header_value("X-UUID");
  call.sign_in = request.get_header_value("x-qmr-sign-in");
  call.english = IsEnglish(request);
  try {
    Authenticate(request, route.open, call);
    call.place = PlaceOf(request);
    call.asked = std::atoll(request.get_header_value("x-qmr-asked").c_str()) / 1000;
    call.request_id = request.get_header_value("x-qmr-request-id");
    if (!request.body.empty()) call.body = ReadBody(request.body);
    const auto answer = [&] {
      const std::string data = route.handle(call).text;
      return fmt::format(R"({{"meta":{{"status":200}},"ev":{},"data":{}}})", call.events.dump(), data);
    };
    Store::Transaction transaction(store);
    if (request.method == "GET") {  // some put things in order before they tell of them
      Answer result{200, answer()};
      transaction.Commit();
      return result;
    }
    const std::string asker = route.open ? "" : call.player_id;  // those routes may change who it is
    // On another route it is another one.
    const std::string request_id =
        call.request_id.empty() ? "" : request.method + ' ' + path + ' ' + call.request_id;
    if (!request_id.empty()) {
      auto row =
          store.Query("SELECT answer FROM answers WHERE player = ? AND request = ?", asker, request_id);
      if (row.Next()) return {200, row.Text(0)};
    }
    Answer result{200, answer()};
    if (call.loaded) NoteAchieved(call);
    call.SavePlayer();
    if (!request_id.empty()) {
      store.Run("INSERT INTO answers VALUES(?, ?, ?, ?)", asker, request_id, result.body, call.now);
    }
    transaction.Commit();
    return result;
  } catch (const Refusal& refusal) {
    return ErrorAnswer(refusal.status, refusal.code, call.Say(refusal.message));
  } catch (const json::exception& error) {
    return ErrorAnswer(400, 1000, "", error.what());  // a body without the parts it must have
  } catch (const DamagedFile& damage) {
    state_.Close(damage);
    return AskToGoOn(request, path);
  } catch (const framework::UnwritableFile& full) {
    return TellOfFullDisk(full);
  } catch (const std::exception& error) {
    spdlog::error("{} {}: {}", request.method, path, error.what());
    return ErrorAnswer(500, 1500, "");
  }
}

}  // namespace server
