#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "framework/http/client.h"

namespace network {

// What is known of one failed attempt of a request. Dialogs show `message` and `code`. The body that was sent
// is not part of it, since that may hold secrets.
struct ErrorInfo {
  ErrorInfo() : ErrorInfo("", framework::Method::Get, 0) {}
  ErrorInfo(std::string url, framework::Method method, int status);

  void ReadReply(const std::string& body);  // of the game's service

  // Whether the server answered with this code, and this HTTP status where one is given.
  bool Is(std::string_view errorCode) const { return code == errorCode; }
  bool Is(int httpStatus, std::string_view errorCode) const { return status == httpStatus && Is(errorCode); }

  // Whether the service itself has understood the request and doesn't do it; something between here and
  // there may have answered instead.
  bool isOfService() const;
  // The service says no to this very request, and not to whoever asks.
  bool isRefusal() const;

  std::string playerId;
  std::string url;
  framework::Method method;
  int status;             // of HTTP, or one of BaseRequest::Error
  std::string code;       // the server's, or the status plus 10000
  bool showsCode = true;  // dialogs show the code, too
  std::string message;
  std::string debugText;      // what the client makes of it
  std::string debugMessage;   // the server's own words, or its whole reply
  int currentErrorCount = 0;  // failed attempts of the same call before this one
};

}  // namespace network
