#pragma once

#include <string>
#include <vector>

#include "server/call.h"

namespace server {

// The game API, by subject.
extern const std::vector<Route> kAccountRoutes, kBlockRoutes, kPlayerRoutes, kSpotRoutes, kNoteRoutes,
    kShopRoutes, kInboxRoutes, kAchievementRoutes, kGiftRoutes;

std::vector<Route> AllRoutes(bool withGifts);

void RenameRecoveryCode(Call& call);  // after the player, whose name belongs to it
nlohmann::json RecentNotes(Call& call);
int64_t SpotsVisited(Call& call, int attribute);
json AnimalsNear(Call& call);   // what crosses the player's way
void NoteAchieved(Call& call);  // after whatever may have brought the player closer to one
int UnreceivedAchievements(Call& call, bool onlyLimited = false);

}  // namespace server
