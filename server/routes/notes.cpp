#include <algorithm>
#include <cctype>
#include <cmath>
#include <set>
#include <tuple>

#include "engine/random/random.h"
#include "server/place.h"
#include "server/routes/routes.h"
#include "server/sign_ins.h"

namespace server {

namespace {

constexpr int kNoteZoom = 14;

json TileOf(town::Place place) {
  const town::Vec ground = town::FromPlace(place);
  const double side = std::ldexp(town::kWorld, -kNoteZoom);
  return {{"z", kNoteZoom}, {"x", int(ground.x / side)}, {"y", int((town::kWorld - ground.y) / side)}};
}

// Returns what the map shows of the notes in a tile: the newest ones of each place, because those of a diary
// would bury the player's home. SQL chooses them, because the game asks often, and some players have
// thousands of notes.
json NotesInTile(Call& call, const json& tile) {
  constexpr int kPlaces = 5000, kMost = 5;  // places in a degree, each about 20 metres wide; notes in a place
  auto row = call.store.Query(
      "SELECT record FROM (SELECT record, row_number() OVER ("
      "PARTITION BY round(? * (record ->> '$.noteLocation.location.lat')), "
      "round(? * (record ->> '$.noteLocation.location.lng')) ORDER BY record ->> '$.updated' DESC) AS age "
      "FROM things WHERE player = ? AND kind = ? AND record -> '$.noteLocation.tiles[0]' = ?) WHERE age <= ?",
      kPlaces, kPlaces, call.playerId, kinds::kNote.name, tile.dump(), kMost);
  json notes = json::array();
  while (row.Next()) {
    const json note = json::parse(row.Text(0));
    notes.push_back(
        {{"id", note["id"]}, {"mapTitle", note["mapTitle"]}, {"noteLocation", note["noteLocation"]}});
  }
  return notes;
}

std::string ViewNameOf(Call& call, town::Place place) {
  const auto [column, row] = town::CellAt(town::FromPlace(place));
  const auto quarter = town::QuarterAt(column, row);
  if (!quarter) return call.Say({"水辺", "By the water"});
  const town::Text city = town::Japan().Find(town::MunicipalityOf(*quarter)).name,
                   own = town::NameOf(*quarter);
  return call.Say(*quarter < 0 ? city : town::Text{city.ja + own.ja, own.en + ", " + city.en});
}

json Locate(Call& call, town::Place place) {
  if (call.town.BlocksTouched(place, 100).empty())
    throw Refusal{400,
                  NetworkError::BAD_REQUEST_INVALID_NOTE_RANGE,
                  {"ここにはメモを残せません。", "No note can be left here."}};
  return {{"location", {{"lat", place.lat}, {"lng", place.lng}}},
          {"viewName", ViewNameOf(call, place)},
          {"tiles", json::array({TileOf(place)})}};
}

// Prepares a note for the client. The server's address and the language may differ each time.
json Shown(Call& call, json note) {
  const std::string image = note["imageId"];
  note["imageUrl"] = image.empty() ? "" : "http://" + call.host + "/resource/notes/" + image;
  json& location = note["noteLocation"];
  location["viewName"] = ViewNameOf(call, {location["location"]["lat"], location["location"]["lng"]});
  return note;
}

// Returns the client's id for a new note, because the client may already be working with it before the first
// answer.
std::string NameOfNew(const Call& call) {
  return call.requestId.empty() ? engine::RandomHex(12) : call.requestId;
}

json NoteOf(Call& call) {
  const auto note = call.Find(kinds::kNote, call.path[0]);
  if (!note)
    throw Refusal{404, NetworkError::NOT_FOUND_NOTE, {"メモが見つかりません。", "There is no such note."}};
  return *note;
}

// Returns the picture for a changed note. If the wanted picture isn't on the server, it was refused or has
// been replaced, and the note keeps its current one.
std::string ImageOf(Call& call, const json& note, const std::string& wanted) {
  const char* kIsThere = "SELECT 1 FROM things WHERE player = ? AND kind = ? AND id = ?";
  const bool isKnown =
      wanted.empty() || call.store.Query(kIsThere, call.playerId, kinds::kImage.name, wanted).Next();
  return isKnown ? wanted : note.value("imageId", "");
}

void DropImage(Call& call, const std::string& image) {
  const char* kIsShown = "SELECT 1 FROM things WHERE player = ? AND kind = ? AND record ->> '$.imageId' = ?";
  if (!call.store.Query(kIsShown, call.playerId, kinds::kNote.name, image).Next())
    call.Remove(kinds::kImage, image);
}

void Fill(Call& call, json& note) {
  const auto text = [&](const char* name) {
    return call.body.contains(name) && call.body[name].is_string() ? call.body[name] : json("");
  };
  note["title"] = note["mapTitle"] = text("title");
  note["description"] = text("description");
  note["imageId"] = ImageOf(call, note, text("imageId"));
  note["userDate"] = call.body.value("userDate", call.now);
  note["updated"] = call.now;
}

Reply Validate(Call& call) { return Locate(call, ReadPlace(call.Param("lat"), call.Param("lng"))); }

std::string Lower(std::string text) {
  std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
  return text;
}

// Returns the ids of all notes in an order that the player can choose.
std::vector<json> Sorted(Call& call, const std::string& order) {
  auto row = call.store.Query(
      "SELECT id, record ->> ?, record ->> '$.title', record ->> '$.noteLocation.location.lat', "
      "record ->> '$.noteLocation.location.lng' FROM things WHERE player = ? AND kind = ?",
      order == "updatedDesc" ? "$.updated" : "$.userDate", call.playerId, kinds::kNote.name);
  std::set<std::tuple<bool, std::string, int64_t, std::string>> notes;
  while (row.Next()) {
    std::string words;
    if (order == "title") words = Lower(row.Text(2));
    if (order == "location") words = ViewNameOf(call, ReadPlace(row.Text(3), row.Text(4)));
    notes.emplace(order == "title" && words.empty(), words, -row.Number(1), row.Text(0));
  }
  std::vector<json> ids;
  for (const auto& [isLast, words, date, id] : notes) ids.emplace_back(id);
  return ids;
}

Reply Create(Call& call) {
  Player& player = call.player();
  if (player.notes_left <= 0)
    throw Refusal{
        403, NetworkError::BAD_REQUEST_OUT_OF_NOTE, {"残せるメモがありません。", "You have no notes left."}};
  json note{{"id", NameOfNew(call)}, {"created", call.now}};
  note["noteLocation"] = Locate(call, ReadPlace(call.body.at("location")));
  Fill(call, note);
  call.Put(kinds::kNote, note["id"].get<std::string>(), note);
  --player.notes_left;
  ++player.counters[Counter::PostNoteCount];
  return json{{"note", Shown(call, note)},
              {"recentNotes", RecentNotes(call)},
              {"player", {{"noteRemain", {{"count", player.notes_left}}}}},
              {"badge", BadgeRecord(call)}};
}

json Edited(Call& call, const json& note) {
  return {{"note", Shown(call, note)},
          {"recentNotes", RecentNotes(call)},
          {"notes", json::array()}};  // the game doesn't read them, and the answer is kept for years
}

Reply Edit(Call& call) {
  json note = NoteOf(call);
  Overwrite(call, "note " + call.path[0]);
  const std::string image = note["imageId"];
  Fill(call, note);
  call.Put(kinds::kNote, call.path[0], note);
  DropImage(call, image);
  return Edited(call, note);
}

Reply Delete(Call& call) {
  const json note = NoteOf(call);
  Overwrite(call, "note " + call.path[0]);
  call.Remove(kinds::kNote, call.path[0]);
  DropImage(call, note["imageId"]);
  return Edited(call, note);
}

Reply TakeImage(Call& call) {
  for (const auto& [name, bytes] : call.form) {
    const bool picture = bytes.starts_with("\x89PNG") || bytes.starts_with("\xff\xd8");
    if (name != "image" || !picture) continue;
    const std::string id = NameOfNew(call);
    call.store.Run("REPLACE INTO things VALUES(?, ?, ?, ?)", call.playerId, kinds::kImage.name, id, bytes);
    return json{{"imageId", id}};
  }
  throw Refusal{400,
                NetworkError::BAD_REQUEST_INVALID_NOTE_IMAGE_TYPE,
                {"この形式の写真は使えません。", "Pictures of this kind can't be used."}};
}

Reply List(Call& call) {
  json page = call.Page(Sorted(call, call.Param("_sort")));
  for (json& note : page["values"]) note = Shown(call, *call.Find(kinds::kNote, note.get<std::string>()));
  return page;
}

Reply ReadTile(Call& call) {
  const json tile{{"z", std::atoi(call.path[0].c_str())},
                  {"x", std::atoi(call.path[1].c_str())},
                  {"y", std::atoi(call.path[2].c_str())}};
  return json{{"notes", NotesInTile(call, tile)}};
}

}  // namespace

json RecentNotes(Call& call) {
  auto row = call.store.Query(
      "SELECT record FROM things WHERE player = ? AND kind = ? ORDER BY record ->> '$.updated' DESC, id "
      "LIMIT 2",
      call.playerId, kinds::kNote.name);
  json notes = json::array();
  while (row.Next()) notes.push_back(Shown(call, json::parse(row.Text(0))));
  return notes;
}

const std::vector<Route> kNoteRoutes = {
    {"GET", "/my/notes/validate", Validate},
    {"GET", "/my/notes", List},
    {"POST", "/my/notes", Create},
    {"POST", "/my/notes/images", TakeImage},
    {"GET", "/my/notes/*", [](Call& call) -> Reply { return Shown(call, NoteOf(call)); }},
    {"PUT", "/my/notes/*", Edit},
    {"DELETE", "/my/notes/*", Delete},
    {"GET", "/my/tiles/*/*/*", ReadTile},
};

}  // namespace server
