#pragma once

#include <string>
#include <vector>

#include "server/call.h"

namespace server {

// The routes of the game API, by subject.
extern const std::vector<Route> kAccountRoutes, kBlockRoutes, kPlayerRoutes, kSpotRoutes, kNoteRoutes,
    kShopRoutes, kInboxRoutes, kAchievementRoutes, kGiftRoutes;

std::vector<Route> AllRoutes(bool withGifts);

void RenameRecoveryCode(Call& call);  // call this after renaming the player, whose name is part of the code
nlohmann::json RecentNotes(Call& call);
int64_t SpotsVisited(Call& call, int attribute);
json AnimalsNear(Call& call);   // the animals around the player
void NoteAchieved(Call& call);  // call this after anything that may have completed a goal
int UnreceivedAchievements(Call& call, bool onlyLimited = false);

}  // namespace server
