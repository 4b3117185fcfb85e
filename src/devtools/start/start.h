#pragma once

namespace App::DevTools {

// Puts the tools into the running game. After its first scene has been built.
void Start();

}  // namespace App::DevTools
