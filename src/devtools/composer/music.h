/*
 * Gives access to the three songs, each a shared constant.
 */
#pragma once

#include "devtools/composer/band.h"

namespace composer {

const Song& DaySong();
const Song& NightSong();
const Song& TitleSong();

}  // namespace composer
