#include "engine/services/sign_in.h"
#include "engine/random/random.h"

namespace engine {

namespace {

constexpr const char* kAccount = "LOCAL_ACCOUNT_ID";
constexpr const char* kToken = "LOCAL_ACCOUNT_TOKEN";

}  // namespace

void LocalSignIn::Begin(const std::string& lastAccount, bool silent,
                        std::function<void(const SignInResult&)> done) {
  answers_.Post([result = Attempt(lastAccount, silent), done = std::move(done)] { done(result); });
}

SignInResult LocalSignIn::Attempt(const std::string& lastAccount, bool silent) {
  if (!store_->Has(kAccount)) {
    if (silent && lastAccount.empty())
      return {SignInResult::Error, "", "", "", "nobody has signed in here yet"};
    // The attempt fails if the account can't be saved, because the next start wouldn't know it.
    if (!store_->Set(kToken, RandomHex(32)) ||
        !store_->Set(kAccount, lastAccount.empty() ? RandomHex(16) : lastAccount)) {
      store_->Delete(kAccount);
      return {SignInResult::Error, "", "", "", "the account can't be kept on this machine"};
    }
  }
  return {SignInResult::Success, store_->Get(kAccount), "player@localhost", store_->Get(kToken), ""};
}

}  // namespace engine
