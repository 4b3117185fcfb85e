#pragma once

#include <chrono>
#include <string>

#include "framework/records/shape.h"

// How single values are written, in JSON and in signed text alike.
namespace framework {

// The shortest form of a number rounded to so many digits: 0.3, 1E-05, 1.5E+20.
std::string NumberText(double number, int digits);

// The name of an enum's member; null when none has this value.
const char* EnumName(const Shape& shape, Wide number);

std::string TimeText(std::chrono::sys_seconds time);  // "2026-01-31T12:00:00Z"

}  // namespace framework
