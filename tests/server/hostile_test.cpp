// Sends requests that no well-behaved client would send. Their routes come from the server's own table, so
// that new routes are tested automatically.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <map>
#include <vector>

#include "server/game_server.h"
#include "server/routes/routes.h"
#include "server/signature.h"
#include "tests/server/player_client.h"

using nlohmann::json;
using server::Route;

namespace {

// A hostile value, which a test puts in place of everything that a route reads.
struct Value {
  const char* number;
  std::string text;
  int count = 1;  // how often a list repeats the value
};
const Value kValues[] = {
    {"-450", "-450"},
    {"1e300", "1e300"},
    {"-999999999", "nan"},
    {"9223372036854775807", "9223372036854775807"},
    {"0", ""},
    {"35.6812", "1048576-1048576-1048576"},
    {"35.6812", "spot-1048576-1048576-1048576", 1500},
    {"35.6812", "64677-44144-1", 3000},
    {"1", "'OR'1'='1"},
};

// A request body for a route: each field that the route reads has the hostile value, in the expected type.
class Body {
 public:
  explicit Body(const Value& value) : value_(value) {}

  json Whole() const {
    const json number = json::parse(value_.number);
    json inner;
    for (const auto& [name, form] : forms_) inner[name] = number;
    json body = json::object();
    for (const auto& [name, form] : forms_) {
      body[name] =
          std::vector<json>{number, value_.text, inner, List(number), List(value_.text), List(inner)}[form];
    }
    return body;
  }

  // Adapts the body to an error message of the server. Returns false if there is nothing left to try.
  bool Learn(const std::string& complaint) {
    constexpr size_t kForms = 6;
    const std::string kKey = "key '";
    if (const size_t at = complaint.find(kKey); at != complaint.npos) {
      last_ = complaint.substr(at + kKey.size(), complaint.find('\'', at + kKey.size()) - at - kKey.size());
      return forms_.emplace(last_, 0).second;
    }
    return complaint.find("type_error") != complaint.npos && !last_.empty() && ++forms_[last_] < kForms;
  }

 private:
  json List(const json& of) const { return std::vector<json>(size_t(value_.count), of); }

  const Value& value_;
  std::map<std::string, size_t> forms_;
  std::string last_;
};

class Hostile : public testing::Test {
 protected:
  Hostile() : server({.masterdata = MASTERDATA_FOLDER, .gifts = true}), client(server.port()) {
    client.http().set_url_encode(false);
    client.Register("AA");
    client.CreatePlayer("Aoi");
  }

  // Sends a request that also has the value in its path and query.
  PlayerClient::Reply Send(const Route& route, const std::string& value, const json& body) {
    std::string path = route.path;
    for (size_t star = path.find('*'); star != path.npos; star = path.find('*')) path.replace(star, 1, value);
    char before = '?';
    for (const char* name : {"lat", "lng", "_limit", "_offset", "blockIds[]", "spotIds[]", "stampRallyId"})
      path += std::exchange(before, '&') + std::string(name) + "=" + value;
    const std::string text = route.method == std::string("GET") ? "" : body.dump();
    return client.Send(route.method, path, text, text.empty() ? "" : server::CanonicalText(text));
  }

  server::GameServer server;
  PlayerClient client;
  const std::vector<Route> routes = server::AllRoutes(true);
};

}  // namespace

TEST_F(Hostile, ValuesHurtNobody) {
  for (const Route& route : routes) {
    for (const Value& value : kValues) {
      SCOPED_TRACE(fmt::format("{} {} {} {}", route.method, route.path, value.number, value.text));
      Body body(value);
      PlayerClient::Reply reply;
      do {
        reply = Send(route, value.text, body.Whole());
        ASSERT_NE(reply.status, 0) << "no answer";
        ASSERT_LT(reply.status, 500);
      } while (reply.status == 400 && body.Learn(reply.body["meta"]["errorMessage"]));
    }
  }
  EXPECT_EQ(client.Get("/my/player").status, 200);
  const json stones = client.Get("/my/walkStones").data()["walkStone"];
  EXPECT_GE(std::stoll(stones["freeWalkStone"].get<std::string>()), 0);
}

TEST_F(Hostile, WhatCantBeInAListHoldsUpNothingElse) {
  const auto send = [&](const char* method, const std::string& path, const json& body) {
    const std::string text = body.dump();
    const auto reply = client.Send(method, path, text, server::CanonicalText(text));
    EXPECT_EQ(reply.status, 200) << path << reply.body;
    return reply.body.value("data", json::object());
  };
  const auto among = [](const json& good) { return json{nullptr, 7, "nowhere", good, json::object()}; };
  constexpr int kPaint = 500001002;
  send("POST", "/debug/addItem", {{"id", kPaint}, {"count", 2}});
  const json letter = client.Get("/my/messageBoxes").data()["values"][0]["id"],
             present = client.Get("/my/presentBoxes").data()["values"][0]["id"];
  const struct {
    const char *method, *path, *list, *answer;
    json good;
  } cases[] = {{"PUT", "/my/states/visit", "blockIds", "blocks", "64677-44144-1"},
               {"PUT", "/my/states/tap", "blockIds", "blocks", "64677-44144-1"},
               {"POST", "/my/messageBoxes/receive", "ids", "receivedMessageBoxes", letter},
               {"POST", "/my/presentBoxes/receive2", "ids", "presentBoxes", present}};
  for (const auto& c : cases)
    EXPECT_EQ(send(c.method, c.path, {{c.list, among(c.good)}})[c.answer].size(), 1) << c.path;
  const json percents = send("PUT", "/my/blockPercents", {{"blockIds", among("japan")}})["blockPercents"];
  EXPECT_EQ(percents.back()["painted"], 1);
  send("POST", "/my/inventory/sell", among({{"id", kPaint}, {"count", 2}}));
  EXPECT_GT(client.Get("/my/player").data()["player"]["gold"], 0);
}

TEST_F(Hostile, StrangersCantFillTheWorldWithLongIds) {
  const auto status = [&](const std::string& account, const std::string& requestId) {
    const std::string text = json{{"hashedAccountId", account}, {"accountProviderId", "Anonymous"}}.dump();
    return client.Send("POST", "/users/registerAccount", text, server::CanonicalText(text), requestId).status;
  };
  const std::string hash(64, 'A'), longer(5000, 'A');
  EXPECT_EQ(status(hash, hash), 200);
  EXPECT_EQ(status(longer, "1"), 400);
  EXPECT_EQ(status(hash, longer), 400);
}

TEST_F(Hostile, APlaceThatLiesNowhereIsRefused) {
  for (const Route& route : routes) {
    for (const char* place : {"nan,nan", "-90,-200", "1e300,0", "35.6", "north,east"}) {
      client.place = place;
      EXPECT_EQ(Send(route, "1", {}).status, 400) << route.method << route.path << " from " << place;
    }
  }
}
