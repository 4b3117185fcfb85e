#pragma once

namespace field {

// Puts the pictures of skins and items into the catalogue, drawn from the same solids as what stands on the
// map. Their names end in a number, such as that of the skin's model.
void AddGamePictures();

}  // namespace field
