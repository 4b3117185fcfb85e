#pragma once

#include "server/store.h"

namespace server {

// Converts the data of an earlier version to the current one.
void Upgrade(Store& store);

}  // namespace server
