#pragma once

#include <chrono>
#include <string>

#include "framework/records/shape.h"

// Texts of single values, the same in JSON and in signed text.
namespace framework {

// Returns the shortest form of a number rounded to `digits` digits: 0.3, 1E-05, 1.5E+20.
std::string NumberText(double number, int digits);

// Returns the name of an enum value, or null if no enumerator has it.
const char* EnumName(const Shape& shape, Wide number);

std::string TimeText(std::chrono::sys_seconds time);  // Returns a time in the form "2026-01-31T12:00:00Z".

}  // namespace framework
