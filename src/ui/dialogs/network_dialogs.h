#pragma once

#include <functional>

#include "network/request/network_window.h"

namespace ui {

// Shows the window for a failed request, see network::Hooks.
void ShowNetworkDialog(const network::NetworkWindow::Dialog& dialog, std::function<void()> closed);
// Closes the windows whose answers are no longer needed.
void ClearNetworkDialogs();

}  // namespace ui
