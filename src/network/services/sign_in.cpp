#include "network/services/sign_in.h"

#include <utility>

#include "engine/random/random.h"
#include "engine/services/services.h"

namespace network::AccountProvider {

void PhoneAccount::Initialize(IHandler& handler) {
  const std::string lastAccount = handler.AccountId();
  const bool silent = !lastAccount.empty() && std::exchange(mayTrySilentLogin_, false);
  engine::Services::Current().signIn->Begin(
      lastAccount, silent, [weak = weak_from_this(), &handler](const engine::SignInResult& result) {
        const auto self = weak.lock();
        if (self == nullptr) return;  // the sign-in was given up, and the handler may no longer exist
        switch (result.outcome) {
          case engine::SignInResult::Success:
            self->accountId_ = result.accountId;
            self->email_ = result.email;
            self->idToken_ = result.idToken;
            handler.OnSuccess(*self);
            break;
          case engine::SignInResult::Error:
            self->error_ = result.error;
            handler.OnError(*self);
            break;
          case engine::SignInResult::Cancel:
            handler.OnCancel(*self);
            break;
        }
        self->finished_ = true;
      });
}

void Anonymous::Initialize(IHandler& handler) {
  accountId_ = handler.AccountId();
  if (accountId_.empty()) accountId_ = engine::RandomGuid();
  handler.OnSuccess(*this);
  finished_ = true;
}

std::shared_ptr<IProvider> Factory::Create(IHandler& handler) {
  std::shared_ptr<IProvider> provider;
  if (loginType) {
    provider = std::make_shared<PhoneAccount>();
  } else {
    provider = std::make_shared<Anonymous>();
  }
  provider->Initialize(handler);
  return provider;
}

}  // namespace network::AccountProvider
