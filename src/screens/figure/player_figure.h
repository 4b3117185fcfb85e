#pragma once

namespace App::Field::Maps {
class CharacterObjectController;
}

namespace App::Sequence {

// The player's figure on the map; none until it has been put there.
Field::Maps::CharacterObjectController* PlayerFigure();
// Puts it where the player is, or in the middle of the map while nobody knows.
Field::Maps::CharacterObjectController& PlacePlayerFigure();

}  // namespace App::Sequence
