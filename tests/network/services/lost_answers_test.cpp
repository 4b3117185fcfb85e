#include <gtest/gtest.h>

#include "network/services/blocks.h"
#include "network/services/notes.h"
#include "tests/network/services/player.h"

namespace {

using namespace services::Block;
using std::make_shared;
using Changes = records::Block::StateChangingsResponse;
using records::Block::UseRangePaintType;

// The server has made a change, but its reply got lost. The client sends the request again, and the change
// counts only once.
TEST(LostAnswers, CountOnce) {
  Player game;
  game.SignUp();
  std::vector<std::string> blocks = BlocksOfTown();
  const std::string far = blocks.back();
  blocks.pop_back();
  records::Block::StateUpdatingsWithTapLocation tap;
  tap.blockIds = {blocks[1]};

  const auto lost = [&](const char* path, auto send) {
    SCOPED_TRACE(path);
    const records::Player before = game.Me();
    game.server.Misbehave({.kind = server::Fault::LoseAnswer, .path = path});
    const auto reply = game.Ask<Changes>(send);
    const records::Player after = game.Me();
    EXPECT_EQ(std::stoll(after.rankExp) - std::stoll(before.rankExp), std::stoll(reply.addedRankExp));
    EXPECT_EQ(after.blockFantasticCount, before.blockFantasticCount + 1);
    EXPECT_EQ(before.qmp->qmp - after.qmp->qmp, reply.blocks[0].usedQmp);
  };
  lost("/visit", [&](auto then) { make_shared<StatesVisit>()->Put({{blocks[0]}, {}}, then); });
  lost("/tap", [&](auto then) { make_shared<StatesTap>()->Put(tap, then); });
  game.Ask<Changes>([&](auto then) { make_shared<StatesVisit>()->Put({blocks, {}}, then); });
  game.TakeWelcomeGift();
  game.ChargeQmp();
  lost("/remote", [&](auto then) { make_shared<StatesRemote>()->Put({{far}}, then); });

  game.server.Misbehave({.kind = server::Fault::LoseAnswer, .path = "/happy"});
  const auto happy = game.Ask<records::Block::RangePaintResponse>(
      [](auto then) { make_shared<StatesRangePaint>()->Put({}, then); });
  EXPECT_EQ(happy.useWowResult->actual, UseRangePaintType::Wow) << "a second use would have cost walk stones";
}

// A note is saved only once, and the player doesn't need to write it again.
TEST(LostAnswers, LeaveTheNoteThere) {
  using services::MyNotes;
  Player game;
  game.SignUp();
  const int remaining = game.Me().noteRemain->count;
  records::Notes::NoteCreate note;
  note.location = {35.6812, 139.7671};
  for (const char* path : {"/my/notes", "/my/notes/images"})
    game.server.Misbehave({.kind = server::Fault::LoseAnswer, .path = path});
  note.imageId = game.Ask<records::Notes::NoteImageResult>([](auto then) {
                       make_shared<MyNotes>()->PostImage("\x89PNG...", "a.png", "image/png", then);
                     })
                     .imageId;
  const auto written = game.Ask<records::Notes::NoteCreateResult>(
      [&](auto then) { make_shared<MyNotes>()->Post(note, then); });
  EXPECT_EQ(written.note->imageId, note.imageId);
  EXPECT_EQ(game.Me().noteRemain->count, remaining - 1) << "written once";
}

// The player has gone on before the reply arrives, and requests the same thing again.
TEST(LostAnswers, OfWhatIsAskedTwiceCountOnce) {
  Player game;
  game.SignUp();
  game.TakeWelcomeGift();
  game.Ask<Changes>([&](auto then) { make_shared<StatesVisit>()->Put({BlocksOfTown(), {}}, then); });
  const auto buy = [](auto then) { make_shared<services::MyBillingItemsShop>()->Post({4, 1}, then); };
  const auto stones = [&] {
    return game
        .Ask<records::WalkStoneShop::PurchaseResult>(
            [](auto then) { make_shared<services::MyWalkStones>()->Get(then); })
        .walkStone->freeWalkStone;
  };
  const std::string before = stones();
  game.server.Misbehave(
      {.kind = server::Fault::LateAnswer, .path = "/billingItemsShop", .delay = std::chrono::seconds(1)});
  const auto wait = make_shared<network::Wait>();
  {
    const network::Wait::Scope scope(wait);
    buy([](const records::BillingItemShop::PurchaseResult&) { FAIL() << "nobody waits for it"; });
  }
  game.RunUntil([&] { return game.Requests("/billingItemsShop") > 0; });
  wait->isLeft = true;
  game.Ask<records::BillingItemShop::PurchaseResult>(buy);
  const std::string once = stones();
  EXPECT_LT(std::stoi(once), std::stoi(before));
  game.Ask<records::BillingItemShop::PurchaseResult>(buy);
  EXPECT_EQ(std::stoi(before) - std::stoi(once), std::stoi(once) - std::stoi(stones()));
}

// The player pays for painting a random place. Even if the reply gets lost, the player must learn which one.
TEST(LostAnswers, OfTheRandomPaintCostItOnce) {
  Player game;
  game.SignUp();
  game.TakeWelcomeGift();
  const auto stones = [&] {
    return game
        .Ask<records::WalkStoneShop::PurchaseResult>(
            [](auto then) { make_shared<services::MyWalkStones>()->Get(then); })
        .walkStone->freeWalkStone;
  };
  game.server.Misbehave({.kind = server::Fault::LoseAnswer, .path = "/random"});
  const auto drawn = game.Ask<records::Block::StateRandomResponse>(
      [](auto then) { make_shared<StatesRandom>()->Put(then); });
  ASSERT_TRUE(drawn.random);
  game.RunUntil([&] { return game.Requests("/my/states/random") == 2; });  // logged after the reply
  EXPECT_EQ(stones(), drawn.walkStone->freeWalkStone);
}

}  // namespace
