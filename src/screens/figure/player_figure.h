#pragma once

namespace field {
class CharacterObjectController;
}

namespace screens {

// The player's figure on the map; none until it has been put there.
field::CharacterObjectController* PlayerFigure();
// Puts it where the player is, or in the middle of the map while nobody knows.
field::CharacterObjectController& PlacePlayerFigure();

}  // namespace screens
