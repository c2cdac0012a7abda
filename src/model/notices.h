// App-wide notices by name; what a notice carries stands behind it.
#pragma once
#include <string_view>

namespace notice {
using Name = std::string_view;
inline constexpr Name CHAT_HORN_TOP = "chat_horn_top";            // isBattleField
inline constexpr Name CHAT_MAIL = "chat_mail";                    // chat
inline constexpr Name CHAT_ROOM_ALLIANCE = "chat_room_alliance";  // chat, isBattleField
inline constexpr Name CHAT_ROOM_KINGDOM = "chat_room_kingdom";    // chat, isBattleField
inline constexpr Name COLLEGE_STUDY_SKILL = "collegeStudySkill";
inline constexpr Name DISMISS_ACTIVITY = "dismiss_activity";
inline constexpr Name DISMISS_MASS = "dismiss_mass";
inline constexpr Name EXIT_GAME_STATE = "exit_game_state";
inline constexpr Name FINISH_TRAIN = "FinishTrain";  // location, trainingNum
inline constexpr Name GET_REWARD = "GetReward";      // code: of a mission
inline constexpr Name GO_BACK = "GoBack";
inline constexpr Name GO_TO_OPEN_UPGRADE_FACE = "go_to_open_upgrade_face";
inline constexpr Name GO_TO_XIEHUO = "gotoxiehuo";
inline constexpr Name GUIDE_STEP_CHANGED = "guide_step_changed";
inline constexpr Name INVITE_JOIN_UNION = "invite_join_union";        // mailId
inline constexpr Name LOGGED_IN_AGAIN = "logged_in_again";            // what was pushed meanwhile is missing
inline constexpr Name ON_HAMMER_FREE_CLICK = "on_hammer_free_click";  // id, buildingId, buildingCode
inline constexpr Name ON_USE_PROTECT_PROP = "on_use_protect_prop";
inline constexpr Name PELMORA_PAY = "pelmora_pay";  // success, message
inline constexpr Name POPUPLAYER_EXIT = "popuplayer_exit";
inline constexpr Name RECORD_ANIMAL_PUSH = "record_animal_push";            // firstParam (the push body)
inline constexpr Name REFRESH_CITY_BUILD = "refresh_city_build";            // csbFile
inline constexpr Name REFRESH_EQUIPMENT_FORGE = "refresh_equipment_forge";  // buildingInfo
inline constexpr Name REFRESH_PANDECT_MARCH = "refresh_pandect_march";
inline constexpr Name REFRESH_PANDECT_XYCLOCK = "refresh_pandect_xyclock";
inline constexpr Name REFRESH_TROOPS_DETAILS = "refresh_troops_details";
inline constexpr Name REFRESH_WORKSHOP = "refresh_workshop";    // buildingInfo
inline constexpr Name REFUSE_JOIN_UNION = "refuse_join_union";  // type
inline constexpr Name SERVER_TIME_CHANGED = "server_time_changed";
inline constexpr Name SPEED_UP = "SpeedUp";                   // buildingId, message, info
inline constexpr Name SPEED_UP_GOODS = "SpeedUpGoods";        // buildingId, message
inline constexpr Name STATE_CHANGED = "state_changed";        // see stateChanged()
inline constexpr Name TOAST = "toast";                        // text: what the player shall read for a moment
inline constexpr Name TO_BE_BUILT = "to_be_built";            // code, location
inline constexpr Name TREBUCHET_ANIMAL = "trebuchet_animal";  // object
inline constexpr Name UPDATE_ALLEMAIL = "UpdateAllEmail";
inline constexpr Name UPDATE_CASTLE_LEVEL = "update_castle_level";
inline constexpr Name UPDATE_CASTLE_LEVEL_GIFT = "update_castle_level_gift";
inline constexpr Name UPDATE_GUILDINFO = "UpdateGuildInfo";
inline constexpr Name UPDATE_RECHARGE_STATE = "update_recharge_state";
inline constexpr Name UPDATE_WAR = "update_war";
inline constexpr Name UPDATE_WORLD_BOSS = "update_world_boss";
inline constexpr Name USER_BUY_PACKAGE = "user_buy_package";
inline constexpr Name USER_POWER_CHANGED = "user_power_changed";
inline constexpr Name WISH_COMPLETE_POP = "wish_complete_pop";  // calculation, inCome
inline constexpr Name WORLD_MARCH = "world_march";  // _x, _y, _type, _army (in the order of those in the city), _aim
}  // namespace notice
