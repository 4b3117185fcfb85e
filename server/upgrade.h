#pragma once

#include "server/store.h"

namespace server {

// Takes a world that an earlier version has left to where this one goes on.
void Upgrade(Store& store);

}  // namespace server
