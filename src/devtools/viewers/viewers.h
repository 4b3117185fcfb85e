#pragma once

// The viewers, each a screen of its own. Once, at start-up.
namespace devtools {

void AddActionViewer();
void AddEffectViewer();
void AddModelViewer();
void AddTableViewer();
void AddRequestViewer();
void AddSoundTest();
void AddPictureViewer();

}  // namespace devtools
