#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "framework/http/client.h"

namespace network {

// Describes a failed attempt of a request. Dialogs show `message` and `code`. The body of the request is left
// out, because it may hold secrets.
struct ErrorInfo {
  ErrorInfo() : ErrorInfo("", framework::Method::Get, 0) {}
  ErrorInfo(std::string url, framework::Method method, int status);

  void ReadReply(const std::string& body);  // reads an error reply of the game's service

  // Whether the server answered with this code, and this HTTP status where one is given.
  bool Is(std::string_view errorCode) const { return code == errorCode; }
  bool Is(int httpStatus, std::string_view errorCode) const { return status == httpStatus && Is(errorCode); }

  // Whether the service itself understood the request and refused it. Otherwise, something on the way to the
  // service may have answered instead.
  bool isOfService() const;
  // Whether the service refuses this particular request, and not every request of this player or session.
  bool isRefusal() const;

  std::string playerId;
  std::string url;
  framework::Method method;
  int status;             // HTTP status, or one of BaseRequest::Error
  std::string code;       // the server's code, or the status plus 10000
  bool showsCode = true;  // dialogs show the code too
  std::string message;
  std::string debugText;      // the client's description of the error
  std::string debugMessage;   // the server's description, or its whole reply
  int currentErrorCount = 0;  // failed attempts of the same call before this one
};

}  // namespace network
