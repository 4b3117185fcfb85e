#pragma once

namespace field {

// Adds the pictures of skins and items to the catalogue. They are drawn from the same solids as the models on
// the map. Their names end in a number, such as the number of the skin's model.
void AddGamePictures();

}  // namespace field
