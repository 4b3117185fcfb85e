#pragma once

#include <string>

namespace server {

class Call;

// Orders changes from several devices. A player is signed in on one device at a time. A device to which the
// player returns may still send older changes, which must not overwrite later ones from another device.

// Call this when the player moves to another device and gets a new secret.
void EndSignIn(Call& call);

// Refuses a change that is older than the last one of the same thing. Within one sign-in, the client keeps
// the order.
void Overwrite(Call& call, const std::string& thing);

}  // namespace server
