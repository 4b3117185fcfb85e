#pragma once

#include <string>
#include <string_view>

#include "framework/http/client.h"

// The headers of all requests: who asks, from where, and the proof that it is the player.
namespace network::RequestHeader {

using framework::Headers;

std::string GetLanguage();  // "ja" or "en"

Headers CreateCommonHeader(const std::string& cookie);
// With the session and the player: for our own endpoints only.
Headers CreateApiHeader(const std::string& cookie);

std::string GetLocation();      // "35.5,139.25", or "0.0,0.0" where nobody knows
std::string GetLocationTime();  // Unix milliseconds, or "0"
Headers CreateLocationHeader();

// The location, the id by which the server knows the request again and, once there is a player secret, the
// signature over the URL, the text that stands for the body, the secret and the time. The server makes the
// same one: every character counts.
Headers SignedHeader(std::string_view url, std::string_view bodyToSign, const std::string& requestId,
                     Headers location = CreateLocationHeader());

}  // namespace network::RequestHeader
