#include "network/request/error_info.h"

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

}  // namespace network
