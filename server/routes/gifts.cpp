#include "server/bag.h"
#include "server/routes/routes.h"

// Routes for developers, available only if the server was started with gifts.
namespace server {

namespace {

int64_t Count(Call& call, const char* name) {
  constexpr int64_t kMost = 10'000'000;  // enough for the last rank
  const int64_t count = call.body.at(name);
  if (count < 1 || count > kMost) throw Refusal{400, NetworkError::BAD_REQUEST, {}};
  return count;
}

Reply AddItem(Call& call) {
  GiveItem(call, call.body.at("id"), Count(call, "count"));
  return json::object();
}

Reply AddStones(Call& call) {
  const int64_t count = Count(call, "freeWalkStoneCount");
  call.player().free_stones += count;
  return json{{"walkStone", StoneRecord(call, count)}, {"badge", BadgeRecord(call)}};
}

Reply AddRankExp(Call& call) {
  AddExperience(call, Count(call, "rankExp"));
  return json::object();
}

}  // namespace

const std::vector<Route> kGiftRoutes = {
    {"POST", "/debug/addFreeWalkStone", AddStones},
    {"POST", "/debug/addItem", AddItem},
    {"POST", "/debug/addRankExp", AddRankExp},
};

}  // namespace server
