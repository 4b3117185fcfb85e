#pragma once

namespace App::Sequence {

// Puts the scene "Map" into the catalogue: the managers of the map, its cameras and the daylight. Once, at
// start-up.
void AddMapScene();

}  // namespace App::Sequence
