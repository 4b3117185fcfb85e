#pragma once

namespace App::UI {

// Gives the dialogs of failed requests their windows. Once, at start-up.
void ConnectNetworkDialogs();

}  // namespace App::UI
