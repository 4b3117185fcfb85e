#pragma once

namespace DevTools {

// A small scene that shows the engine at work: a lit field with walking figures, a label, a button.
void BuildShowcase();

}  // namespace DevTools
