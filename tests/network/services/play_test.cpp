/*
 * Plays the game through its network services against a local game server and checks what the
 * player is told. Each test builds its own Player, which brings a separate server and loads its
 * metadata on construction. Ask sends one request and runs the client until the reply or a dialog
 * arrives, so the steps of a test run strictly in turn. Later steps rely on server state left by
 * earlier ones, for instance blocks that must be painted or still unpainted, so their order
 * matters.
 */
#include <gmock/gmock.h>

#include "network/services/achievements.h"
#include "network/services/blocks.h"
#include "network/services/inbox.h"
#include "network/services/inventory.h"
#include "network/services/notes.h"
#include "network/services/spots.h"
#include "tests/network/services/player.h"
#include "tests/server/town/spread.h"

namespace {

using namespace services::Block;
using namespace services;
using std::make_shared;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::Optional;
using testing::SizeIs;
using Changes = records::Block::StateChangingsResponse;
using records::Block::StateNumber;

// Goes through the steps of SignUp by hand, so that the state between them can be checked: an
// account without players first, then one player, then a login with a new session.
TEST(Play, FromTheMetaFileToThePaintedTown) {
  Player game;
  // The login type has to be set before Create. The player is passed as the handler whose
  // OnSuccess stores the account id and the provider's name in game.user, and Newcomer reads the
  // user when it builds the player.
  network::AccountProvider::Factory::loginType = false;
  network::AccountProvider::Factory::Create(game);
  const auto account = game.Ask<records::User::Account>(
      [&](auto then) { make_shared<services::Users>(game.user)->RegisterAccount(then); });
  EXPECT_EQ(game.user.accountSecretKey(), account.secretKey);
  // Asks the server anew on every call, so the same lambda shows the list before and after the
  // player is created.
  const auto players = [&] {
    return game
        .Ask<records::User::PlayerList>(
            [&](auto then) { make_shared<services::Users>(game.user)->GetPlayers(then); })
        .players;
  };
  EXPECT_THAT(players(), IsEmpty());

  const auto created = game.Ask<records::Players::GameUserWithCreatedPlayer>(
      [&](auto then) { make_shared<MyPlayers>(game.user)->Post(game.Newcomer(), then); });
  EXPECT_EQ(game.user.playerId, created.player->id);
  ASSERT_THAT(players(), SizeIs(1));
  EXPECT_EQ(players()[0].secretKey, game.user.secretKey());

  // Keeps the old session id to show that the login replaces it. The badge is emptied because
  // earlier replies may have filled it; a value found below must have come through the
  // reflectBadgeCount hook after this point.
  const std::string session = game.user.uuid;
  game.badge.reset();
  game.Ask<records::User::GameUserPlayerUuidAndBlockBonus>(
      [&](auto then) { make_shared<services::Login>(game.user)->Post(true, then); });
  EXPECT_NE(game.user.uuid, session);
  EXPECT_EQ(game.badge->presentBox, 2) << "a present and a message to welcome the player";

  // The first ten blocks are walked on. Those from index 10 on must stay unpainted until the
  // remote steps below, which need blocks that the player has not visited.
  town::Town map;
  const std::vector<std::string> town = town::Spread(map, BlocksOfTown()[0], 200),
                                 walked(town.begin(), town.begin() + 10);
  const auto visit =
      game.Ask<Changes>([&](auto then) { make_shared<StatesVisit>()->Put({walked, {}}, then); });
  ASSERT_THAT(visit.blocks, SizeIs(10));
  EXPECT_EQ(visit.blocks[0].stateNumber, StateNumber::Painted);
  // The gain equals the total only because a new player starts without experience. An earlier step
  // that earns some would break this comparison.
  EXPECT_EQ(visit.addedRankExp, visit.playerUpdates->rankExp);

  // Taps a block that the visit has already painted, so only the block id in the reply is checked,
  // not a change of its state.
  records::Block::StateUpdatingsWithTapLocation tap;
  tap.lat = "35.6812";
  tap.lng = "139.7671";
  tap.blockIds = {town[0]};
  const auto tapped = game.Ask<Changes>([&](auto then) { make_shared<StatesTap>()->Put(tap, then); });
  EXPECT_EQ(tapped.blocks[0].blockId, town[0]);

  // The success callback is null and the failure callback feeds Ask, so the refusal itself becomes
  // the answer. This has to come before the points are charged below, while the player can't pay
  // for so many blocks.
  const std::string far = town[10];
  const std::vector<std::string> tooMany(town.begin() + 10, town.end());
  EXPECT_EQ(game.Ask<StatesRemote::FailureReason>(
                [&](auto then) { make_shared<StatesRemote>()->Put({tooMany}, nullptr, then); }),
            StatesRemote::FailureReason::OutOfWalkingPoints);
  // The gift comes first because ChargeQmp pays with the walk stones it contains. Only then is
  // there enough to paint the far block.
  game.TakeWelcomeGift();
  game.ChargeQmp();
  const auto painted = game.Ask<Changes>([&](auto then) { make_shared<StatesRemote>()->Put({{far}}, then); });
  EXPECT_GT(painted.blocks[0].usedQmp, 0);

  // town[11] was part of the refused request, so finding it unpainted shows that the refusal
  // painted nothing, not even some of the blocks. It still has a price, while town[10] was painted
  // by the single request after it.
  const auto states = game.Ask<std::vector<records::Block::StateResponse>>(
      [&](auto then) { make_shared<States>()->Get({far, town[11]}, true, then); });
  ASSERT_THAT(states, SizeIs(2));
  EXPECT_EQ(states[0].stateNumber, StateNumber::Painted);
  EXPECT_NE(states[1].stateNumber, StateNumber::Painted);
  EXPECT_GT(states[1].remoteQmp, 0);
  EXPECT_THAT(game.messages, IsEmpty());
}

// Covers range painting and visits made in the background, whose replies list reserved blocks, and
// then the percentages that change with a visit.
TEST(Play, OtherWaysToPaint) {
  Player game;
  game.SignUp();
  const auto happy = game.Ask<records::Block::RangePaintResponse>(
      [](auto then) { make_shared<StatesRangePaint>()->Put({}, then); });
  EXPECT_THAT(happy.reservedBlockIds, Not(IsEmpty()));
  EXPECT_EQ(happy.useWowResult->actual, records::Block::UseRangePaintType::Wow);

  // The position is given with the longitude first, unlike the latitude-first pairs elsewhere in
  // these tests. Its time is 377 later than the one in the player's starting place, and as the
  // only position sent it must come back as the last one processed.
  const auto away = game.Ask<records::Block::BackGroundVisitResponse>([](auto then) {
    make_shared<BgVisit>()->PutBgVisit({{139.78, 35.69, 1700000000500, 60.5f, false}}, then);
  });
  EXPECT_THAT(away.reservedBlockIds, Not(IsEmpty()));
  EXPECT_EQ(away.lastProcessedTimestamp, 1700000000500u);
  EXPECT_FALSE(game.Ask<records::Block::ReservedCountResponse>(
                       [](auto then) { make_shared<ReservedCount>()->Get(then); })
                   .running);

  const auto changes =
      game.Ask<Changes>([](auto then) { make_shared<StatesVisit>()->Put({{BlocksOfTown()[5]}, {}}, then); });
  // An unknown id still gets an entry, only without a percentage. Two ids therefore give two
  // results in the order asked, and the first must agree with what the visit reported.
  const auto percents = game.Ask<std::vector<records::Block::BlockPercent>>([&](auto then) {
    make_shared<MyBlockPercents>()->Put({changes.blocks[0].blockPercents[0].blockId, "nowhere"}, then);
  });
  ASSERT_THAT(percents, SizeIs(2));
  EXPECT_EQ(percents[0].percent, changes.blocks[0].blockPercents[0].afterPercent);
  EXPECT_EQ(percents[1].percent, std::nullopt);
}

TEST(Play, SpotsAndRallies) {
  Player game;
  game.SignUp();
  // Searches around the same coordinates at which the Player constructor places the player, so the
  // check-in happens where the player stands. Two spots are needed: one to check in at, and one
  // that stays unvisited.
  const auto near = town::Town().SpotsNear({35.6812, 139.7671}, 2);
  const auto checkin = game.Ask<records::Spots::SpotsCheckinResponse>(
      [&](auto then) { make_shared<MySpotsCheckin>()->Put(near[0].id, then); });
  EXPECT_EQ(checkin.checkinCount, 1);
  // The failure callback receives the server's error code as text, and here that text is the
  // expected answer.
  EXPECT_EQ(game.Ask<std::string>(
                [&](auto then) { make_shared<MySpotsCheckin>()->Put(near[0].id, nullptr, then); }),
            "1027")
      << "once a day";
  const auto spots = game.Ask<std::vector<records::SpotsResponse>>(
      [&](auto then) { make_shared<MySpots>()->Get({near[0].id, near[1].id}, then); });
  ASSERT_THAT(spots, SizeIs(2));
  EXPECT_EQ(spots[0].checkinCount, 1);
  EXPECT_EQ(spots[1].name, near[1].name.en);

  const auto rallies = game.Ask<std::vector<records::StampRalliesResponse>>(
      [](auto then) { make_shared<MyStampRallies>()->Get(false, {}, then); });
  ASSERT_THAT(rallies, Not(IsEmpty()));
  // An unknown rally such as -1 gives an empty list and not a failure; with a dialog, Ask would
  // throw.
  const auto of = [&](int rally) {
    return game.Ask<std::vector<records::SpotsResponse>>(
        [&](auto then) { make_shared<MyStampRalliesSpots>()->Get(rally, then); });
  };
  EXPECT_THAT(of(rallies[0].id), Not(IsEmpty()));
  EXPECT_THAT(of(-1), IsEmpty());
  EXPECT_EQ(
      game.Ask<records::Spots::Speed>([](auto then) { make_shared<MySpeeds>()->Post(then); }).validSpeed,
      true);
}

// More ids than fit into one request: the caller gets a single reply with all of them, in their order.
TEST(Play, ManyRalliesComeAsOneAnswer) {
  Player game;
  game.SignUp();
  const auto ask = [&](const std::vector<std::int32_t>& ids) {
    std::vector<int> found;
    for (const auto& rally : game.Ask<std::vector<records::StampRalliesResponse>>(
             [&](auto then) { make_shared<MyStampRallies>()->Get(false, ids, then); })) {
      found.push_back(rally.id);
    }
    return found;
  };
  // Without ids the server returns the rallies it knows, which provides two real ids for the mixed
  // list below.
  const std::vector<int> known = ask({});
  ASSERT_GE(known.size(), 2u);
  // 450 ids, nearly all of them unknown. The known ones stand at 10, 250 and 449, and the first
  // and last are the same. Three results in exactly this order show that unknown ids are left out,
  // a repeated id is kept, and the parts are joined in the order of the ids.
  std::vector<std::int32_t> ids(450, -1);
  ids[10] = ids[449] = known[1];
  ids[250] = known[0];
  EXPECT_EQ(ask(ids), (std::vector{known[1], known[0], known[1]}));
}

TEST(Play, PlayerAndAchievements) {
  Player game;
  game.SignUp();
  const auto renamed = game.Ask<records::Players::PlayerWithOtherParams>([&](auto then) {
    make_shared<MyPlayer>()->Put({game.user.playerId, "葵", game.Me().skinId, 1}, then);
  });
  EXPECT_EQ(renamed.player->name, "葵");
  // A blank name is refused. The callback without arguments is the failure callback here, so Do
  // returns only because the refusal was reported.
  game.Do([&](auto then) { make_shared<MyPlayer>()->Put({game.user.playerId, " ", 1, 1}, nullptr, then); });

  const auto code = game.Ask<records::Players::RecoveryCodeResponse>(
      [](auto then) { make_shared<MyPlayer>()->GetRecoveryCode(then); });
  EXPECT_THAT(code.code, Not(IsEmpty()));
  EXPECT_GT(code.validUntil(), game.clock.GetDateTime());
  EXPECT_FALSE(
      game.Ask<records::Players::ResumeResult>([](auto then) { make_shared<MyResumes>()->Get(then); })
          .isDummy);

  // Visits the whole tile to unlock achievements. Without it there might be no reward to receive
  // in the steps below.
  game.Ask<Changes>([](auto then) { make_shared<StatesVisit>()->Put({BlocksOfTown(), {}}, then); });
  const auto statuses = game.Ask<std::vector<records::Achievements::AchievementUnlockStatus>>(
      [](auto then) { make_shared<MyUnlockStatuses>()->Get(then); });
  ASSERT_THAT(statuses, Not(IsEmpty()));
  const auto earned = [&](auto send) {
    return game.Ask<records::Achievements::ReceiveRewardResponse>(send).walkStone->earned;
  };
  // A second request for the same reward is answered normally with nothing earned, and is not
  // refused.
  const auto one = [](auto then) { make_shared<MyUnlockStatusesReceive>()->Post("1", then); };
  EXPECT_GT(earned(one), 0);
  EXPECT_EQ(earned(one), 0) << "only once";

  const auto appeals =
      game.Ask<std::vector<std::int32_t>>([](auto then) { make_shared<MyAppeals>()->Get(then); });
  ASSERT_THAT(appeals, Not(IsEmpty()));
  // The appeal is taken from the list that the server has just returned, and then read back
  // through a fresh request for the player.
  game.Do([&](auto then) { make_shared<MyPlayerAppeals>()->Put({appeals[0]}, then); });
  EXPECT_THAT(game.Me().appeals, Optional(ElementsAre(appeals[0])));

  // Categories 0 to 5. The reward received above can't count again, so a sum above zero must come
  // from other achievements.
  int all = 0;
  for (int category = 0; category < 6; ++category) {
    all += earned([&](auto then) { make_shared<MyUnlockStatusesReceiveAll>()->Post(category, then); });
  }
  EXPECT_GT(all, 0);
}

TEST(Play, Notes) {
  Player game;
  game.SignUp();
  const auto place = game.Ask<records::NoteLocation>(
      [](auto then) { make_shared<MyNotes>()->GetValidate({35.6812, 139.7671}, then); });
  ASSERT_THAT(place.tiles, SizeIs(1));
  const records::NoteTile at = place.tiles[0];
  // Counts the notes on the tile that belongs to the location. The request goes through the file
  // cache, so a second call may return an older count.
  const auto onTile = [&] {
    return game
        .Ask<records::Notes::Tile>([&](auto then) { make_shared<MyTiles>()->Get(at.z, at.x, at.y, then); })
        .notes.size();
  };
  EXPECT_EQ(onTile(), 0u);

  // The quotes in the file name check that the upload copes with them. The image id from this
  // reply is used for the note below.
  const auto image = game.Ask<records::Notes::NoteImageResult>(
      [](auto then) { make_shared<MyNotes>()->PostImage("\x89PNG...", "a \"b\".png", "image/png", then); });
  EXPECT_EQ(game.Ask<MyNotes::PostImageError>([](auto then) {
    make_shared<MyNotes>()->PostImage("no picture", "a.txt", "text/plain", nullptr, then);
  }),
            MyNotes::PostImageError::InvalidType);

  records::Notes::NoteCreate draft;
  draft.title = "お茶";
  draft.location = {35.6812, 139.7671};
  draft.imageId = image.imageId;
  draft._viewName = "stays here";
  draft._imageData = {1, 2, 3};
  const auto created = game.Ask<records::Notes::NoteCreateResult>(
      [&](auto then) { make_shared<MyNotes>()->Post(draft, then); });
  EXPECT_THAT(created.note->imageUrl, testing::HasSubstr(image.imageId));
  EXPECT_EQ(onTile(), 0u) << "from the file cache";
  // Posting a note leaves the cached tile as it is, which is why the count above is still 0. A
  // caller who wants to see the new note at once has to remove the tile from the cache first.
  make_shared<MyTiles>()->RemoveTileCache(at.z, at.x, at.y);
  EXPECT_EQ(onTile(), 1u);

  // _workId selects the note to change. It goes into the address of the request and not into its
  // body.
  records::Notes::NoteEdit edit;
  edit.title = "コーヒー";
  edit._workId = created.note->id;
  game.Ask<records::Notes::NoteEditResult>([&](auto then) { make_shared<MyNotes>()->Put(edit, then); });
  draft.title = "あ";
  game.Ask<records::Notes::NoteCreateResult>([&](auto then) { make_shared<MyNotes>()->Post(draft, then); });
  std::vector<std::string> titles;
  // Asks for one note after skipping one, sorted by title. あ comes before コーヒー, so the page holds
  // only コーヒー, the edited title, while the count still covers both notes.
  const int total = game.Ask<int>([&](auto then) {
    make_shared<MyNotes>()->GetPaging(
        MyNotes::Sort::Title,
        [&, then](const auto& notes, int count) {
          for (const auto& note : notes) titles.push_back(note.title);
          then(count);
        },
        1, 1);
  });
  EXPECT_EQ(total, 2);
  EXPECT_THAT(titles, ElementsAre("コーヒー")) << "the second of two";

  // The id is copied once and used for both requests. After the deletion, reading the note must
  // fail with NotFound.
  const std::string id = created.note->id;
  game.Ask<records::Notes::NoteEditResult>([&](auto then) { make_shared<MyNotes>()->Delete(id, then); });
  EXPECT_EQ(game.Ask<MyNotes::GetError>([&](auto then) { make_shared<MyNotes>()->Get(id, nullptr, then); }),
            MyNotes::GetError::NotFound);
}

TEST(Play, PresentsAndMessages) {
  Player game;
  game.SignUp();
  using Present = MyPresentBoxes::PresentBox;
  // Fetches the box again on each call, so the checks below see the effect of the request before
  // them. The total count is dropped, and 99 is the page limit.
  const auto presents = [&] {
    return game.Ask<std::vector<Present>>([](auto then) {
      make_shared<MyPresentBoxes>()->GetPaging(
          MyPresentBoxes::Sort::New, [then](const auto& page, int) { then(page); }, 99, 0);
    });
  };
  ASSERT_THAT(presents(), SizeIs(1));
  EXPECT_TRUE(presents()[0].isNew);
  // Only clears the mark for new presents; the present itself stays in the box until it is
  // received.
  game.Do([](auto then) { make_shared<MyPresentBoxes>()->DropNewPost(then); });
  EXPECT_FALSE(presents()[0].isNew);
  const auto taken = game.Ask<records::PresentBoxes::ReceiveResult>(
      [&](auto then) { make_shared<MyPresentBoxes>()->ReceivePost({presents()[0].id}, then); });
  EXPECT_TRUE(taken.presentBoxes[0].isReceived);
  EXPECT_THAT(presents(), IsEmpty());

  const auto messages = game.Ask<std::vector<records::MyMessageBox>>([](auto then) {
    make_shared<MyMessageBoxes>()->GetPaging([then](const auto& page, int) { then(page); }, 30, 0);
  });
  ASSERT_THAT(messages, SizeIs(1));
  using Received = records::MessageBoxes::ReceiveResult;
  // Reading and receiving are separate steps: after this one readAt is set but receiveAt is still
  // empty, so the message is left for ReceiveAllPost.
  const auto read =
      game.Ask<Received>([&](auto then) { make_shared<MyMessageBoxes>()->ReadPost({messages[0].id}, then); });
  EXPECT_TRUE(read.messageBoxes[0].readAt);
  EXPECT_FALSE(read.messageBoxes[0].receiveAt);
  const auto received =
      game.Ask<Received>([](auto then) { make_shared<MyMessageBoxes>()->ReceiveAllPost(then); });
  EXPECT_THAT(received.receivedMessageBoxes, SizeIs(1));
  // After a login the count is 2, one present and one message. Both have been received here, so it
  // must have dropped to 0.
  const auto badge = game.Ask<records::BadgeCountResult>(
      [](auto then) { make_shared<MyBadge>()->BadgeCountGet(MyBadge::Filter::All, then); });
  EXPECT_EQ(badge.presentBox, 0);
}

}  // namespace
