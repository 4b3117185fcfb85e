#include "network/services/sign_in.h"

#include <utility>

#include "engine/random/random.h"
#include "engine/services/services.h"

namespace network::AccountProvider {

void PhoneAccount::Initialize(IHandler& handler) {
  const std::string lastAccount = handler.AccountId();
  const bool silent = !lastAccount.empty() && std::exchange(_mayTrySilentLogin, false);
  engine::Services::Current().signIn->Begin(
      lastAccount, silent, [weak = weak_from_this(), &handler](const engine::SignInResult& result) {
        const auto self = weak.lock();
        if (self == nullptr) return;  // and the handler may be gone, too
        switch (result.outcome) {
          case engine::SignInResult::Success:
            self->m_AccountId = result.accountId;
            self->m_Email = result.email;
            self->m_IdToken = result.idToken;
            handler.OnSuccess(*self);
            break;
          case engine::SignInResult::Error:
            self->m_Error = result.error;
            handler.OnError(*self);
            break;
          case engine::SignInResult::Cancel:
            handler.OnCancel(*self);
            break;
        }
        self->m_Finished = true;
      });
}

void Anonymous::Initialize(IHandler& handler) {
  m_AccountId = handler.AccountId();
  if (m_AccountId.empty()) m_AccountId = engine::RandomGuid();
  handler.OnSuccess(*this);
  m_Finished = true;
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
