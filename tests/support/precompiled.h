// Headers that most tests include.
#include <gmock/gmock.h>

#include "cmake/precompiled.h"
