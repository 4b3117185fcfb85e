#include "server/api.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <algorithm>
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

// Whether a path matches a route's pattern; `stars` gets the segments that match its stars.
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

// Returns the position that the client reports. Clients without a position omit the header.
town::Place PlaceOf(const httplib::Request& request) {
  const std::string text = request.get_header_value("x-location");
  if (text.empty()) return {};
  const size_t comma = text.find(',');
  return ReadPlace(text.substr(0, comma), comma == text.npos ? "" : text.substr(comma + 1));
}

// Reads the query of an address. Brackets in names aren't encoded; only %xx is decoded.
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

// Parses a request's body, without the numbers that are too large for an integer.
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

Answer ErrorAnswer(int status, ErrorCode code, const std::string& message, const std::string& detail) {
  return {status, json{{"meta", {{"status", status}, {"errorCode", code.number}, {"errorMessage", detail}}},
                       {"data", {{"message", message}}}}
                      .dump(-1, ' ', false, json::error_handler_t::replace)};
}

std::vector<Route> AllRoutes(bool withGifts) {
  std::vector<Route> all;
  for (const auto* routes : {&kBlockRoutes, &kPlayerRoutes, &kAccountRoutes, &kSpotRoutes, &kNoteRoutes,
                             &kShopRoutes, &kInboxRoutes, &kAchievementRoutes, &kGiftRoutes}) {
    if (withGifts || routes != &kGiftRoutes) all.insert(all.end(), routes->begin(), routes->end());
  }
  return all;
}

Api::Api(const std::filesystem::path& data, town::Town& town, Tables& tables, bool givesGifts, Clock clock)
    : routes_(AllRoutes(givesGifts)), state_(data), town_(town), tables_(tables), clock_(std::move(clock)) {
  if (state_.store()) CountRegions(*state_.store(), town_);
}

std::string Api::NoteImage(const std::string& id) {
  std::lock_guard lock(mutex_);
  if (!state_.store()) return "";
  auto row = state_.store()->Query(
      "SELECT record FROM things WHERE player IN (SELECT id FROM players) AND kind = ? AND id = ?",  // by key
      kinds::kImage.name, id);
  return row.Next() ? row.Text(0) : "";
}

void Api::Authenticate(const httplib::Request& request, bool open, Call& call) {
  const std::string id = request.get_header_value("X-Player-Id"),
                    given = request.get_header_value("x-signature");
  if (open && (id.empty() || given.empty())) return;  // before its first login, the client has no player
  if (id.empty())
    throw Refusal{401, NetworkError::UNAUTHORIZED, {"ログインしてください。", "Please log in."}};

  auto row = call.store.Query("SELECT secret, session FROM players WHERE id = ?", id);
  if (!row.Next()) {
    if (open) return;  // the route itself reports an unknown player
    // The game logs in again, and tells the player what it learns there.
    throw Refusal{
        400,
        NetworkError::BAD_REQUEST_LAST_LOGIN_UUID,
        {"タイトル画面から、もう一度始めてください。", "Please start again from the title screen."}};
  }
  for (const auto& [name, file] : request.files) call.form.emplace_back(name, file.content);
  std::string body;
  try {
    if (!call.form.empty()) body = CanonicalText(call.form);
    if (!request.body.empty()) body = CanonicalText(request.body);
  } catch (const std::invalid_argument&) {
    throw Refusal{400, NetworkError::BAD_REQUEST, {}};
  }
  const std::string wanted = Signature(request.get_header_value("Host") + request.target, body, row.Text(0),
                                       request.get_header_value("x-location-time"));
  const bool current = call.session == row.Text(1);
  // If the player has moved to another device, this one still signs with the old secret and has an old
  // session.
  if (given != wanted)
    throw current ? Refusal{404,
                            NetworkError::NOT_FOUND_PLAYER,
                            {"署名が正しくありません。", "The signature is wrong."}}
                  : Refusal{401, NetworkError::UNAUTHORIZED_PLAYER_SESSION_REVOKED, {}};
  if (!open && !current)
    throw Refusal{400,
                  NetworkError::BAD_REQUEST_LAST_LOGIN_UUID,
                  {"タイトル画面から、もう一度始めてください。\n"
                   "別のフォルダーでも、このプレイヤーで遊んでいるかもしれません。",
                   "Please start again from the title screen.\n"
                   "You may be playing as this player in another folder, too."}};
  call.playerId = id;
}

// Reports a full disk. The message contains the folder, from which the game can tell the player which disk it
// is.
Answer Api::TellOfFullDisk(const std::exception& error) const {
  spdlog::error("{}", error.what());
  return ErrorAnswer(NetworkError::STATUS_INSUFFICIENT_STORAGE, NetworkError::INTERNAL_SERVER_ERROR,
                     state_.folder());
}

// Asks whether to continue after the state file was damaged. The game shows the question as a warning from
// the server; its button deletes the warning and repeats the request.
Answer Api::AskToGoOn(const httplib::Request& request, std::string_view path) {
  if (request.method != "DELETE" || path != "/my/banStatus/warning")
    return ErrorAnswer(403, NetworkError::ACCESS_DENY_WARNING_PLAYER, state_.Question(IsEnglish(request)));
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
  if (route == routes_.end()) return ErrorAnswer(404, NetworkError::NOT_FOUND, "");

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
  call.signIn = request.get_header_value("x-qmr-sign-in");
  call.english = IsEnglish(request);
  try {
    state_.KeepDailyCopy(clock_());
    Authenticate(request, route.kind == Route::Open, call);
    call.place = PlaceOf(request);
    call.asked = std::atoll(request.get_header_value("x-qmr-asked").c_str()) / 1000;
    call.requestId = request.get_header_value("x-qmr-request-id");
    if (call.requestId.size() > kLongestId) throw Refusal{400, NetworkError::BAD_REQUEST, {}};
    if (!request.body.empty()) call.body = ReadBody(request.body);
    Store::Transaction transaction(store);
    // An open route may switch to another player.
    const std::string asker = route.kind == Route::Open ? "" : call.playerId;
    // The key includes the route, because the same request id on another route means another request.
    const std::string requestId =
        call.requestId.empty() ? "" : request.method + ' ' + path + ' ' + call.requestId;
    if (!requestId.empty()) {
      auto row = store.Query("SELECT answer FROM answers WHERE player = ? AND request = ?", asker, requestId);
      if (row.Next()) return {200, row.Text(0)};
    }
    const std::string data = route.handle(call).text;
    const Answer result{
        200, fmt::format(R"({{"meta":{{"status":200}},"ev":{},"data":{}}})", call.events.dump(), data)};
    if (call.loaded) NoteAchieved(call);
    // Most GET requests change nothing, and don't have to wait for the disk.
    if (request.method != "GET" || call.HasChangedPlayer()) call.SavePlayer();
    if (!requestId.empty()) {
      store.Run("INSERT INTO answers VALUES(?, ?, ?, ?)", asker, requestId, result.body, call.now);
    }
    transaction.Commit();
    return result;
  } catch (const Refusal& refusal) {
    return ErrorAnswer(refusal.status, refusal.code, call.Say(refusal.message));
  } catch (const json::exception& error) {  // the body lacks a required member
    return ErrorAnswer(400, NetworkError::BAD_REQUEST, "", error.what());
  } catch (const DamagedFile& damage) {
    state_.Close(damage);
    return AskToGoOn(request, path);
  } catch (const framework::UnwritableFile& full) {
    return TellOfFullDisk(full);
  } catch (const std::exception& error) {
    spdlog::error("{} {}: {}", request.method, path, error.what());
    return ErrorAnswer(500, NetworkError::INTERNAL_SERVER_ERROR, "");
  }
}

}  // namespace server
