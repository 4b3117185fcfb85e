#pragma once

namespace engine {

class Renderer;

// Drivers compile a shader once more for each new way in which it is drawn, which holds up that frame for up
// to a tenth of a second. From now on the renderer does so ahead, a little in each frame, until no shader is
// left that it knows.
void CompileAhead(Renderer& renderer);

}  // namespace engine
