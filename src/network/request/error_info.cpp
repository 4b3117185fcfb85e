#include "network/request/error_info.h"

#include <algorithm>

#include "framework/records/json.h"
#include "framework/records/required.h"
#include "network/request/envelope.h"
#include "network/request/hooks.h"
#include "network/request/network_error.h"

namespace network {

ErrorInfo::ErrorInfo(std::string requestUrl, framework::Method requestMethod, int httpStatus)
    : playerId(hooks.account->playerId),
      url(std::move(requestUrl)),
      method(requestMethod),
      status(httpStatus),
      code(std::to_string(httpStatus + NetworkError::NETWORK_ERROR_BASE)),
      message(ClientText("SYSTEM_DIALOG_DEFAULT_ERROR")) {}

// Takes over the server's description of the error. Parts that the reply lacks keep their earlier values.
void ErrorInfo::ReadReply(const std::string& body) {
  using framework::Required;
  try {
    const auto reply = Required(framework::Json<records::Responses::ErrorResponse>::Deserialize(body));
    code = std::to_string(Required(reply.meta).errorCode);
    message = Required(reply.data).message;
    debugMessage = Required(reply.meta).errorMessage;
  } catch (const std::exception&) {
    debugMessage = body;
  }
  if (status == NetworkError::STATUS_TOO_MANY_REQUESTS)  // refused before the server read the request
    code = std::to_string(status + NetworkError::NETWORK_ERROR_BASE);
  if (status == NetworkError::STATUS_GONE) {
    code = NetworkError::ACCESS_DENY_ENDPOINT_UPGRADED;
    debugMessage.clear();
  }
}

bool ErrorInfo::isOfService() const {
  return status / 100 == 4 && !Is(std::to_string(status + NetworkError::NETWORK_ERROR_BASE));
}

bool ErrorInfo::isRefusal() const {
  constexpr const char* kAboutTheAsker[] = {NetworkError::BAD_REQUEST_LAST_LOGIN_UUID,
                                            NetworkError::UNAUTHORIZED,
                                            NetworkError::UNAUTHORIZED_PLAYER_SESSION_REVOKED,
                                            NetworkError::NOT_FOUND_USER,
                                            NetworkError::NOT_FOUND_PLAYER,
                                            NetworkError::MAINTENANCE,
                                            NetworkError::ACCESS_DENY_BAN_PLAYER,
                                            NetworkError::ACCESS_DENY_FROZEN_PLAYER,
                                            NetworkError::ACCESS_DENY_WARNING_PLAYER,
                                            NetworkError::ACCESS_DENY_ENDPOINT_UPGRADED};
  return isOfService() && std::ranges::none_of(kAboutTheAsker, [this](const char* c) { return Is(c); });
}

}  // namespace network
