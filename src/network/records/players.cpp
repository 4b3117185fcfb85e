/*
 * Emits the ShapeOf functions for player records, including those for taking over a player of the
 * earlier game. Records that stand alone have no envelope; those inside Resource are replies with
 * meta, events and optional data.
 */
#include "network/records/players.h"

#include "framework/records/make_shape.h"
#include "network/request/envelope.h"

namespace framework {

using namespace network::records;
using namespace network::records::Responses;

// Written with its full namespace because Players has a PlayerUpdating too, with different
// members; each of the two needs its own instantiation.
template const Shape& ShapeOf<network::records::PlayerPredecessorMigrate::PlayerUpdating>();
template const Shape& ShapeOf<network::records::Players::Appeal>();
template const Shape& ShapeOf<network::records::Players::PlayerMaking>();
template const Shape& ShapeOf<network::records::Players::PlayerUpdating>();
template const Shape& ShapeOf<Resource<BadgeCountResult>>();
template const Shape&
ShapeOf<Resource<network::records::PlayerPredecessorMigrate::PredecessorMigrateCheckResult>>();
template const Shape&
ShapeOf<Resource<network::records::PlayerPredecessorMigrate::PredecessorMigrateResult>>();
template const Shape& ShapeOf<Resource<network::records::Players::GameUserWithCreatedPlayer>>();
template const Shape& ShapeOf<Resource<network::records::Players::PlayerWithOtherParams>>();
template const Shape& ShapeOf<Resource<network::records::Players::RecoveryCodeResponse>>();
template const Shape& ShapeOf<Resource<network::records::Players::ResumeResult>>();

}  // namespace framework
