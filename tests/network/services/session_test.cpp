/*
 * Plays whole sessions against a server that loses, cuts off, delays or refuses its replies, and
 * compares what the client was told with what the server stored. Every session starts with a
 * signed-up Player, sends visits and notes, and then reads the player and the notes back as the
 * truth. The main rule is that a repeated request must neither count twice nor get lost. One test
 * also searches the log and the saved files for the player's secrets.
 */
#include <gmock/gmock.h>
#include <spdlog/sinks/ostream_sink.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <filesystem>
#include <random>
#include <set>
#include <sstream>

#include "engine/files/files.h"
#include "tests/network/request/walk.h"
#include "tests/network/services/player.h"
#include "tests/support/rounds.h"

namespace {

using server::Fault;
using testing::ElementsAre;
using Type = GameClient::Type;

constexpr records::NoteLocationData kTown = {35.6812, 139.7671};

// Returns the titles of up to 100 notes, in the server's order. The optional tells a reply with no
// notes from a reply that has not come yet.
std::vector<std::string> NoteTitles(Player& game) {
  std::optional<std::vector<std::string>> titles;
  std::make_shared<walk::Notes>()->GetPaging(100, 0, [&](const auto& notes, int) {
    titles.emplace();
    for (const auto& note : notes) titles->push_back(note.title);
  });
  game.RunUntil([&] { return titles.has_value(); });
  return *titles;
}

TEST(Session, FromTheMetaFileToAVisit) {
  Player game;
  game.SignUp();
  EXPECT_NEAR(static_cast<double>(game.clock.GetUnixTime()), static_cast<double>(std::time(nullptr)), 2);

  // Collects both callbacks in one list to check their order: the listener for replies has to run
  // before the visit's own callback. It is added after SignUp, so it hears only the visit.
  std::vector<std::string> told;
  const auto listener = network::ApiRequest::onReply.Add(
      [&](const auto& reply) { told.push_back("events of " + std::to_string(reply.meta->status)); });
  const std::vector<std::string> blocks = BlocksOfTown();
  std::make_shared<walk::Visit>()->Put(
      {blocks[0], blocks[1]}, [&](const walk::Painted& painted) { told.push_back(painted.addedRankExp); });
  game.RunUntil([&] { return told.size() == 2; });
  // Removed before Me sends its request, which would otherwise add another entry to the list.
  network::ApiRequest::onReply.Remove(listener);
  const records::Player player = game.Me();
  EXPECT_THAT(told, ElementsAre("events of 200", player.rankExp));
  EXPECT_EQ(player.blockFantasticCount, 2);
}

// Faults that hide or delay an answer must be invisible to the player, who sees "done" and whose
// request took effect exactly once. Refusals, maintenance and bans are shown, and nothing is
// saved.
TEST(Session, MisbehavingServers) {
  struct Case {
    const char* name;
    Fault fault;
    const char* visit;  // what the player is shown after a visit
    const char* note;
    bool written;  // whether the note was saved
  };
  const Case cases[] = {
      {"answer lost", {.kind = Fault::LoseAnswer}, "done", "done", true},
      {"answer cut off", {.kind = Fault::Truncate}, "done", "done", true},
      {"connection broken", {.kind = Fault::Reset}, "done", "done", true},
      {"overloaded", {.kind = Fault::Error, .status = 503, .code = 1700}, "done", "done", true},
      {"slow", {.kind = Fault::Delay, .delay = std::chrono::milliseconds(50)}, "done", "done", true},
      {"refused", {.kind = Fault::Error, .status = 400, .code = 1004}, "failed 1004", "dialog 1", false},
      {"maintenance", Fault::Maintenance("またあとで", 1), "dialog 5 またあとで", "dialog 5 またあとで",
       false},
      {"ban", Fault::Ban("さようなら", 1), "dialog 4 さようなら", "dialog 4 さようなら", false},
  };
  const std::vector<std::string> blocks = BlocksOfTown();
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    // A new player for each case, so the counts at the end start from zero.
    Player game;
    game.SignUp();
    // Sends one request while the server misbehaves on the given path, and returns what the player
    // was told, from a callback or from a dialog. The fault is taken by value because the path is
    // filled in here.
    const auto outcome = [&](Fault fault, const char* path, const auto& send) {
      fault.path = path;
      game.server.Misbehave(fault);
      std::string told;
      {
        const network::Wait::Scope scope(std::make_shared<network::Wait>());
        send(told);
      }
      game.RunUntil([&] { return !told.empty() || !game.dialogs.empty(); });
      if (game.dialogs.empty()) return told;
      // Copied before the list is cleared, as a reference to the first dialog would no longer be
      // valid when closed is called.
      const GameClient::OpenDialog dialog = game.dialogs.front();
      game.dialogs.clear();
      dialog.closed();
      told = "dialog " + std::to_string(static_cast<int>(dialog.type));
      // The message of an ordinary error is left out, so it reads "dialog 1", while maintenance
      // reads "dialog 5 またあとで".
      return dialog.type == Type::Error ? told : told + " " + dialog.message;
    };
    EXPECT_EQ(outcome(c.fault, "/my/states/visit",
                      [&](std::string& told) {
                        std::make_shared<walk::Visit>()->Put(
                            {blocks[0]}, [&](const auto&) { told = "done"; },
                            [&](const std::string& code) { told = "failed " + code; });
                      }),
              c.visit);
    // Unlike the visit, this request has no failure callback. The same refusal that the visit
    // reports as "failed 1004" therefore ends in a dialog.
    EXPECT_EQ(outcome(c.fault, "/my/notes",
                      [&](std::string& told) {
                        std::make_shared<walk::Notes>()->Post({"ここ", kTown},
                                                              [&](const auto&) { told = "done"; });
                      }),
              c.note);
    // The bool is compared as a number: one block if the visit succeeded, otherwise none. A
    // repeated visit that was counted again would give 2.
    EXPECT_EQ(game.Me().blockFantasticCount, c.visit == std::string("done"));
    EXPECT_EQ(NoteTitles(game).size(), c.written);
  }
}

TEST(Session, SecretsStayInTheProtectedStore) {
  std::ostringstream log;
  // Attached before the player exists, and at the most detailed level, so that the log also covers
  // the start of the game and the sign-up.
  const auto sink = std::make_shared<spdlog::sinks::ostream_sink_mt>(log);
  spdlog::default_logger()->sinks().push_back(sink);
  spdlog::set_level(spdlog::level::trace);
  Player game;
  game.SignUp();
  // The callback throws on purpose, so the log also holds what is written when a caller fails. The
  // visit below must still be answered afterwards.
  std::make_shared<walk::Notes>()->Post({"", kTown},
                                        [](const auto&) { throw std::runtime_error("no room"); });
  game.server.Misbehave({.kind = Fault::Error, .path = "/my/states/visit"});
  bool done = false;
  std::make_shared<walk::Visit>()->Put({BlocksOfTown()[0]}, [&](const auto&) { done = true; });
  game.RunUntil([&] { return done; });
  // The logger is shared by the whole process and the sink writes to a local stream, so both
  // changes must be undone before this test returns.
  spdlog::set_level(spdlog::level::info);
  std::erase(spdlog::default_logger()->sinks(), sink);

  std::string written = log.str();
  EXPECT_NE(written, "");
  // Adds every regular file outside the protected folder to the text of the log, so that one
  // search covers both.
  for (const auto& entry : std::filesystem::recursive_directory_iterator(game.folder.path)) {
    const bool isProtected = entry.path().string().find("/protected/") != std::string::npos;
    if (entry.is_regular_file() && !isProtected) written += engine::ReadFile(entry.path()).value();
  }
  EXPECT_NE(written.find(game.user.playerId), std::string::npos) << "the save was among the files";
  for (const std::string& secret : {game.user.accountSecretKey(), game.user.secretKey(), game.user.uuid}) {
    // An empty secret would be found in any text, and a very short one could turn up by chance.
    ASSERT_GE(secret.size(), 32u);
    EXPECT_EQ(written.find(secret), std::string::npos);
  }
}

// Plays with a server that loses replies. What the client was told must add up to the server's numbers, and
// no note may exist twice.
void PlayWithLostAnswers(int seed) {
  std::mt19937 random(seed);
  // Returns a number from 0 to below - 1; below must not be 0. All choices come from this
  // generator, so a seed repeats the same choices.
  const auto draw = [&](std::size_t below) { return random() % below; };
  static const std::vector<std::string> blocks = BlocksOfTown();

  Player game;
  game.SignUp();
  int visits = 0, visitsTold = 0, notes = 0, notesTold = 0;
  std::int64_t experience = 0;
  std::set<std::string> titles, written;
  // Each burst sets up to two faults, sends one to three visits without waiting between them, and
  // in about half the cases adds a note. Only then does it wait for all the answers.
  for (int burst = 0; burst < 3; ++burst) {
    for (std::size_t n = draw(3); n > 0; --n) {
      // LoseAnswer is listed twice and is therefore drawn half of the time.
      constexpr Fault::Kind kKinds[] = {Fault::LoseAnswer, Fault::LoseAnswer, Fault::Truncate, Fault::Reset};
      game.server.Misbehave({.kind = kKinds[draw(4)],
                             .path = draw(3) == 0 ? "/my/notes" : "/my/states/visit",
                             .times = 1 + static_cast<int>(draw(2))});
    }
    for (std::size_t n = 1 + draw(3); n > 0; --n, ++visits) {
      std::vector<std::string> ids;
      for (std::size_t i = 1 + draw(5); i > 0; --i) ids.push_back(blocks[draw(blocks.size())]);
      std::make_shared<walk::Visit>()->Put(ids, [&](const walk::Painted& painted) {
        ++visitsTold;
        experience += std::stoll(painted.addedRankExp);
      });
    }
    if (draw(2) == 0) {
      // The counter makes each title unique, so a title that is found twice later means a note was
      // saved twice.
      const std::string title = "note " + std::to_string(notes++);
      titles.insert(title);
      std::make_shared<walk::Notes>()->Post({title, kTown}, [&, title](const auto&) {
        ++notesTold;
        written.insert(title);
      });
    }
    game.RunUntil([&] {
      while (!game.dialogs.empty()) {  // tells the player that a note may or may not have been saved
        // Only notes may end in a dialog, so it counts as the answer to a note. The title is not
        // added to written, because the note may be missing on the server.
        EXPECT_EQ(static_cast<int>(game.dialogs.front().type), static_cast<int>(Type::Error));
        ++notesTold;
        std::exchange(game.dialogs, {}).front().closed();
      }
      // Also true if too many answers arrive, so that the exact comparisons below report the
      // mistake and the loop doesn't wait in vain.
      return visitsTold >= visits && notesTold >= notes;
    });
  }
  game.server.Behave();
  EXPECT_EQ(visitsTold, visits);
  EXPECT_EQ(notesTold, notes);
  // The gains from all answered visits must add up to the server's total. A visit that was
  // repeated and counted twice would make the two differ.
  EXPECT_EQ(std::to_string(experience), game.Me().rankExp);
  const std::vector<std::string> kept = NoteTitles(game);
  EXPECT_EQ(std::set(kept.begin(), kept.end()).size(), kept.size()) << "written twice";
  // std::includes needs sorted ranges, so the server's list must come in ascending order of
  // titles. Confirmed notes must all be kept, and every kept note must be one that was sent; a
  // note that ended in a dialog may be either kept or missing.
  EXPECT_TRUE(std::includes(kept.begin(), kept.end(), written.begin(), written.end())) << "lost";
  EXPECT_TRUE(std::includes(titles.begin(), titles.end(), kept.begin(), kept.end()));
}

TEST(Session, NothingCountsTwiceOrIsLostWithLostAnswers) { PlayRounds(50, PlayWithLostAnswers); }

}  // namespace
