#pragma once

#include <string>
#include <string_view>

#include "framework/http/client.h"

// The headers of all requests: the player, the position, and a signature that proves the player's identity.
namespace network::RequestHeader {

using framework::Headers;

std::string GetLanguage();  // "ja" or "en"

Headers CreateCommonHeader(const std::string& cookie);
// Includes the session and the player, so it is only for the game's own endpoints.
Headers CreateApiHeader(const std::string& cookie);

std::string GetLocation();      // "35.5,139.25", or "0.0,0.0" if unknown
std::string GetLocationTime();  // Unix milliseconds, or "0"
Headers CreateLocationHeader();

// Returns headers with the location, the id by which the server recognises a repeated request and, if there
// is a player secret, the signature. The signature covers the URL, the text that represents the body, the
// secret and the time. The server computes the same one, so every character counts.
Headers SignedHeader(std::string_view url, std::string_view bodyToSign, const std::string& requestId,
                     Headers location = CreateLocationHeader());

}  // namespace network::RequestHeader
