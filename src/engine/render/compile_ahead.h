#pragma once

namespace engine {

class Renderer;

// Has the renderer compile all known shaders in advance, a little in each frame. Drivers compile a shader
// again for each new way in which it is drawn, which would hold up that frame for up to a tenth of a second.
void CompileAhead(Renderer& renderer);

}  // namespace engine
