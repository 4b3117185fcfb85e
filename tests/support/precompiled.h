// What most tests include besides.
#include <gmock/gmock.h>

#include "cmake/precompiled.h"
