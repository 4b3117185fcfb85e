#pragma once

#include <functional>

#include "network/request/network_window.h"

namespace App::UI {

// The windows of failed requests: see Network::Hooks.
void ShowNetworkDialog(const Network::NetworkWindow::Dialog& dialog, std::function<void()> closed);
// Those that wait for an answer nobody needs any more.
void ClearNetworkDialogs();

}  // namespace App::UI
