#pragma once

#include <functional>

#include "network/request/network_window.h"

namespace ui {

// The windows of failed requests: see network::Hooks.
void ShowNetworkDialog(const network::NetworkWindow::Dialog& dialog, std::function<void()> closed);
// Closes the windows that wait for an answer nobody needs any more.
void ClearNetworkDialogs();

}  // namespace ui
