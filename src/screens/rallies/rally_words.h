#pragma once

#include "screens/progress/progress_row.h"
#include "screens/rallies/work/stamp_rally_work.h"

namespace screens {

std::string CountText(const StampRallyWork& rally);  // such as "3/5"
Progress ProgressOf(const StampRallyWork& rally);
std::string SortText(const char* orderTextId);

}  // namespace screens
