/*
 * Checks how NetworkWindow gathers failures into dialogs and when it calls the waiting requests
 * back. Entry hands over a failure, Frames lets the window show a dialog, and Press answers it.
 * The callbacks add their names to `told`, which thus shows who was answered, and in which order.
 */
#include <gmock/gmock.h>

#include "tests/network/request/offline.h"

namespace {

using network::ErrorInfo;
using testing::ElementsAre;
using testing::IsEmpty;
using Type = GameClient::Type;

struct NetworkWindowTest : testing::Test {
  void Entry(Type type, const std::string& name) {
    client.window.Entry(ErrorInfo(), type, [this, name] { told.push_back(name); });
  }
  OfflineClient client;
  std::vector<std::string> told;
};

TEST_F(NetworkWindowTest, OneDialogAnswersABurstOfFailures) {
  Entry(Type::Retry, "a");
  Entry(Type::Error, "b");
  Entry(Type::Retry, "c");
  client.Frames();
  // The Retry dialog answers "a" and "c" together, while "b" waits for a dialog of another type.
  client.Press(Type::Retry);
  EXPECT_THAT(told, ElementsAre("a", "c"));
  EXPECT_EQ(client.resets, 0);
  client.Frames();
  // The ban arrives while the error dialog is open. It gets no dialog of its own: one press
  // answers both, and the game resets once.
  Entry(Type::Ban, "d");
  client.Press(Type::Error);
  EXPECT_THAT(told, ElementsAre("a", "c", "b", "d"));
  EXPECT_EQ(client.resets, 1);
  client.Frames();
  EXPECT_THAT(client.dialogs, IsEmpty());
}

TEST_F(NetworkWindowTest, AFailingAnswerDoesntKeepBackTheOthers) {
  const ExpectError expected("gone");
  client.window.Entry(ErrorInfo(), Type::Retry, [] { throw std::runtime_error("gone"); });
  Entry(Type::Retry, "b");
  client.Frames();
  client.Press(Type::Retry);
  EXPECT_THAT(told, ElementsAre("b"));
}

TEST_F(NetworkWindowTest, OneWarningIsTakenBackForAllRequestsThatMetIt) {
  Entry(Type::Warning, "a");
  Entry(Type::Warning, "b");
  client.Frames();
  client.Press(Type::Warning);
  EXPECT_THAT(told, IsEmpty()) << "the server doesn't know yet that the player has read it";
  // The press leads to a single DELETE for both entries. Their callbacks run only after its reply.
  client.Frames();
  const std::string url = "http://game/api/my/banStatus/warning";
  EXPECT_THAT(client.plugin.TakeSent(), ElementsAre(url));
  EXPECT_EQ(client.plugin.Waiting(url).method, framework::Method::Delete);
  client.plugin.Answer(url, 200, "{}");
  client.Frames();
  EXPECT_THAT(told, ElementsAre("a", "b"));
}

TEST_F(NetworkWindowTest, ShowsCodesOnlyWhereTheyHelp) {
  ErrorInfo silent;
  silent.showsCode = false;
  // Error and Retry show the default code, unless showsCode is off. AppVersion and Maintenance
  // show none even with the default ErrorInfo.
  for (const auto& [type, info, code] : {std::tuple{Type::Error, ErrorInfo(), "10000"},
                                         {Type::Retry, ErrorInfo(), "10000"},
                                         {Type::Retry, silent, ""},
                                         {Type::AppVersion, ErrorInfo(), ""},
                                         {Type::Maintenance, ErrorInfo(), ""}}) {
    // The dialog of the case before was dropped without a press, so each case starts the window
    // anew.
    client.window.Create();
    client.window.Entry(info, type);
    client.Frames();
    ASSERT_EQ(client.dialogs.size(), 1u);
    EXPECT_EQ(client.dialogs.front().code, code) << static_cast<int>(type);
    client.dialogs.clear();
  }
}

TEST_F(NetworkWindowTest, NothingIsAskedOnceTheGameIsTornDown) {
  Entry(Type::Retry, "a");
  client.Frames();
  // Keeps the button of a dialog that was open before Destroy. Pressing it afterwards must not
  // call "a" back.
  const auto late = client.dialogs.front().closed;
  client.dialogs.clear();
  client.window.Destroy();
  Entry(Type::Retry, "b");
  client.Frames();
  late();
  EXPECT_THAT(client.dialogs, IsEmpty());
  EXPECT_THAT(told, IsEmpty());
}

}  // namespace
