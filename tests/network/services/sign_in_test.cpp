#include "network/services/sign_in.h"

#include <gmock/gmock.h>

#include "tests/network/request/game_client.h"

namespace {

using namespace network::AccountProvider;
using engine::SignInResult;
using testing::ElementsAre;

struct Handler final : IHandler {
  std::string AccountId() const override { return held; }
  void OnSuccess(const IProvider& provider) override { Tell("success " + provider.AccountId(), provider); }
  void OnError(const IProvider& provider) override { Tell("error " + provider.Error(), provider); }
  void OnCancel(const IProvider& provider) override { Tell("cancel", provider); }
  void Tell(const std::string& what, const IProvider& provider) {
    EXPECT_FALSE(provider.Finished()) << "whoever waits for the end must find the handler's work done";
    told.push_back(what);
  }
  std::string held;
  std::vector<std::string> told;
};

// The platform's sign-in, which is answered by the test.
struct FakeSignIn final : engine::SignIn {
  void Begin(const std::string& lastAccount, bool silent,
             std::function<void(const SignInResult&)> done) override {
    attempts.push_back((silent ? "silent " : "asks ") + lastAccount);
    answer = std::move(done);
  }
  std::vector<std::string> attempts;
  std::function<void(const SignInResult&)> answer;
};

TEST(SignIn, EveryAttemptEnds) {
  GameClient game;
  const auto platform = std::make_shared<FakeSignIn>();
  game.services.signIn = platform;
  Factory::loginType = true;
  Handler handler;
  for (const SignInResult& result :
       {SignInResult{SignInResult::Cancel, "", "", "", ""},
        SignInResult{SignInResult::Error, "", "", "", "no network"},
        SignInResult{SignInResult::Success, "aoi", "aoi@example", "token", ""}}) {
    const auto provider = Factory::Create(handler);
    EXPECT_FALSE(provider->Finished());
    platform->answer(result);
    EXPECT_TRUE(provider->Finished());
    EXPECT_EQ(provider->IdToken(), result.idToken);
  }
  EXPECT_THAT(handler.told, ElementsAre("cancel", "error no network", "success aoi"));

  Factory::Create(handler);  // the provider is deleted before the platform answers
  platform->answer({});
  EXPECT_EQ(handler.told.size(), 3u);

  platform->attempts.clear();
  handler.held = "aoi";
  for (int i = 0; i < 2; ++i) Factory::Create(handler);
  EXPECT_THAT(platform->attempts, ElementsAre("silent aoi", "asks aoi")) << "silence is tried once";
}

TEST(SignIn, WithoutAnAccountOfThePlatform) {
  GameClient game;
  Factory::loginType = false;
  Handler handler;
  const std::string first = Factory::Create(handler)->AccountId(),
                    second = Factory::Create(handler)->AccountId();
  EXPECT_EQ(first.size(), 36u);
  EXPECT_NE(first, second);
  handler.held = first;
  EXPECT_EQ(Factory::Create(handler)->AccountId(), first);
}

}  // namespace
