#pragma once

#include <string>

namespace server {

class Call;

// A player is on one device at a time. When the player comes back to one, it may still bring changes from
// before: they must not take the place of what another device has changed since.

// The player moves on to another device, and gets another secret.
void EndSignIn(Call& call);

// Refuses an older change than the last one of the thing. Within one sign-in the client keeps their order.
void Overwrite(Call& call, const std::string& thing);

}  // namespace server
