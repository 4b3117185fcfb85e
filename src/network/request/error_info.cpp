#include "network/request/error_info.h"

#include "network/request/hooks.h"
#include "network/request/network_error.h"
#include "save/user_data.h"

namespace App::Network {

ErrorInfo::ErrorInfo(std::string requestUrl, std::string verb, int httpStatus)
    : playerId(Work::UserData::instance().playerId),
      url(std::move(requestUrl)),
      method(std::move(verb)),
      status(httpStatus),
      code(std::to_string(httpStatus + NetworkError::NETWORK_ERROR_BASE)),
      message(ClientText("SYSTEM_DIALOG_DEFAULT_ERROR")) {}

}  // namespace App::Network
