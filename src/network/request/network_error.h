#pragma once

// The server's error codes, as ErrorInfo::code has them, and the HTTP statuses that services test.
namespace network::NetworkError {

inline constexpr int STATUS_BAD_REQUEST = 400;
inline constexpr int STATUS_UNAUTHORIZED = 401;
inline constexpr int STATUS_FORBIDDEN = 403;
inline constexpr int STATUS_NOT_FOUND = 404;
inline constexpr int STATUS_CONFLICT = 409;
inline constexpr int STATUS_GONE = 410;
inline constexpr int STATUS_TOO_MANY_REQUESTS = 429;
inline constexpr int STATUS_INTERNAL_SERVER_ERROR = 500;
inline constexpr int STATUS_NOT_IMPLEMENTED = 501;
inline constexpr int STATUS_SERVICE_UNAVAILABLE = 503;
inline constexpr int STATUS_INSUFFICIENT_STORAGE = 507;

inline constexpr int NETWORK_ERROR_BASE = 10000;  // added to a status that came without a code

inline constexpr char BAD_REQUEST[] = "1000";
inline constexpr char BAD_REQUEST_LAST_LOGIN_UUID[] = "1001";
inline constexpr char BAD_REQUEST_BATTLE_ENCOUNT[] = "1002";
inline constexpr char BAD_REQUEST_TREASURE_BOX_OPEN[] = "1003";
inline constexpr char BAD_REQUEST_BLOCK_RANGE[] = "1004";
inline constexpr char BAD_REQUEST_NO_INVENTORY_SPACE[] = "1005";
inline constexpr char BAD_REQUEST_NO_ITEM_SPACE[] = "1006";
inline constexpr char BAD_REQUEST_OUT_OF_QMP[] = "1007";
inline constexpr char BAD_REQUEST_NOT_ENOUGH_POINTS[] = "1008";
inline constexpr char BAD_REQUEST_MAX_GOLD[] = "1009";
inline constexpr char BAD_REQUEST_MAX_INVENTORY_COUNT[] = "1010";
inline constexpr char BAD_REQUEST_OUT_OF_SALE_TERM[] = "1011";
inline constexpr char BAD_REQUEST_MAX_CURRENT_HP[] = "1012";
inline constexpr char BAD_REQUEST_MAX_CURRENT_MP[] = "1013";
inline constexpr char BAD_REQUEST_OUT_OF_STATUS_ABNORMAL[] = "1014";
inline constexpr char BAD_REQUEST_MAX_TREASURE_BOX_SLOT[] = "1015";
inline constexpr char BAD_REQUEST_MAX_PERMANENT_ATTACK[] = "1016";
inline constexpr char BAD_REQUEST_MAX_PERMANENT_DEFENCE[] = "1017";
inline constexpr char BAD_REQUEST_MAX_PERMANENT_HP[] = "1018";
inline constexpr char BAD_REQUEST_MAX_PERMANENT_MP[] = "1019";
inline constexpr char BAD_REQUEST_MAX_MAGIC_LV[] = "1020";
inline constexpr char BAD_REQUEST_INVALID_PLAYER_NAME[] = "1021";
inline constexpr char BAD_REQUEST_INVALID_BLOCK_STATE_CHANGE[] = "1022";
inline constexpr char BAD_REQUEST_INVALID_ALL_EFFICACY_ACTIVATED_ERROR[] = "1023";
inline constexpr char BAD_REQUEST_PLAYER_ALREADY_EXISTS_FOR_ACCOUNT_ID[] = "1025";
inline constexpr char SPOTS_INVALID[] = "1026";
inline constexpr char SPOTS_RESTRICTED_BY_TIME[] = "1027";
inline constexpr char BAD_REQUEST_PREDECESSOR_MIGRATION_INVALID_PREDECESSOR_PLAYER_ID[] = "1029";
inline constexpr char BAD_REQUEST_PREDECESSOR_MIGRATION_PREDECESSOR_PLAYER_NOT_FOUND[] = "1030";
inline constexpr char BAD_REQUEST_PREDECESSOR_MIGRATION_PREDECESSOR_PLAYER_ALREADY_MIGRATED[] = "1031";
inline constexpr char BAD_REQUEST_PREDECESSOR_MIGRATION_PREDECESSOR_PLAYER_BLOCK_PAINT_NOT_FOUND[] = "1032";
inline constexpr char BAD_REQUEST_INVALID_OR_EXPIRED_RECOVERY_CODE[] = "1052";
inline constexpr char BAD_REQUEST_MAX_NOTES_IN_TILE[] = "1053";
inline constexpr char BAD_REQUEST_INVALID_NOTE_RANGE[] = "1054";
inline constexpr char BAD_REQUEST_OUT_OF_NOTE[] = "1055";
inline constexpr char BAD_REQUEST_INVALID_NOTE_IMAGE_TYPE[] = "1056";
inline constexpr char UNAUTHORIZED[] = "1100";
inline constexpr char UNAUTHORIZED_PLAYER_SESSION_REVOKED[] = "1101";
inline constexpr char FORBIDDEN[] = "1200";
inline constexpr char NOT_FOUND[] = "1300";
inline constexpr char NOT_FOUND_USER[] = "1301";
inline constexpr char NOT_FOUND_PLAYER[] = "1302";
inline constexpr char NOT_FOUND_SPOT[] = "1303";
inline constexpr char SPOTS_NOTFOUND[] = "1303";
inline constexpr char NOT_FOUND_NOTE[] = "1304";
inline constexpr char CONFLICT[] = "1400";
inline constexpr char CONFLICT_STATES_RANDOM[] = "1401";
inline constexpr char INTERNAL_SERVER_ERROR[] = "1500";
inline constexpr char NOT_IMPLEMENTED[] = "1600";
inline constexpr char SERVICE_UNAVAILABLE[] = "1700";
inline constexpr char MAINTENANCE[] = "1800";
inline constexpr char ACCESS_DENY_BAN_PLAYER[] = "2000";
inline constexpr char ACCESS_DENY_FROZEN_PLAYER[] = "2001";
inline constexpr char ACCESS_DENY_WARNING_PLAYER[] = "2002";
inline constexpr char ACCESS_DENY_ENDPOINT_UPGRADED[] = "3000";

}  // namespace network::NetworkError
