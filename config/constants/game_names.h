#pragma once

#include <cstdint>
#include <iterator>
#include <string_view>

// Small sets of names that screens and services share. Their numbers are those of the server.
namespace game {

// Who hands out this build.
enum class ChannelType : int32_t {
    VISITOR = 0,
    QD = 1,
    OPPO = 2,
    VIVO = 3,
    MI = 4,
    HUAWEI = 5,
    TAPTAP = 6,
    DOUYIN = 8,
    ZHUBO = 12,
    YYB_QQ = 13,
    YYB_WX = 14,
    YYB = 15,
    GUANGDIANTONG = 16,
    IOS = 17,
    JULIANG = 18,
    KUAISHOU = 19,
    WEIBO = 20,
    B1 = 21,
    B2 = 22,
    B3 = 23,
    JULIANG_1 = 24,
    JULIANG_2 = 25,
    JULIANG_3 = 26,
    JULIANG_XF = 27,
    GUANGDIANTONG_XF = 28,
    KUAISHOU_ZHIJIAN = 29,
    BAIDU = 30,
    UC = 31,
    P4399 = 32,
    P7732 = 33,
    HAOYOUKUAIBAO = 34,
    CHONGCHONGZHUSHOU = 35,
    BAIDUSHOUJIZHUSHOU = 36,
    YINGYONGHUI = 39,
    IQIYI = 40,
    NUBIA = 43,
    LENOVO = 44,
    P2345 = 45,
    P233 = 46,
    LEIDIAN = 47,
    HONOR = 66,
    QQ_GAME = 68,
    WYYD = 74,
    YYB2 = 75,
    YYB2_QQ = 76,
    YYB2_WX = 77,
    TAPTAP_PC = 78,
    LENOVO_PC = 79,
    SAMSUNG = 82,
};

// What is shown.
enum class GameScene : int32_t {
    logo_scene = 0,
    main_scene = 1,
    login_scene = 2,
    battle_clean_scene = 3,
    tower_main_scene = 4,
    gve_scene = 5,
    pvp_scene = 6,
    mgve_scene = 7,
    pve_scene = 8,
    tower_scene = 9,
    story_scene = 10,
    endless_scene = 11,
    guild_war_battle_array_scene = 12,
    single_prologue_scene = 13,
    jskp_scene = 14,
    bsyz_scene = 15,
    raid_scene = 16,
    angle_and_demon_scene = 17,
    battle_editor_scene = 18,
    pvp_fair_scene = 19,
    stone_scene = 20,
};

// Of tasks.
enum class QuestType : int32_t {
    daily = 0,
    week = 1,
    main = 2,
    tower = 3,
};

// Of a team or its room.
enum class TeamState : int32_t {
    unready = 0,
    ready = 1,
    matching = 2,
    ingame = 3,
    tutotial_not_finish = 4,
    upper_limit = 5,
    unexist = 6,
};

// Of somebody in a room.
enum class PlayerState : int32_t {
    disconnect = 0,
    pending = 1,
    ready = 2,
    matching = 3,
    ingame = 4,
    watch_war = 5,
};

// Of a payment.
enum class PayStateWaiting : int32_t {
    Close = 0,
    Paying = 1,
    CheckOrder = 2,
};

// The events on the timeline of a skill.
enum class F_EVENT_TYPE : int32_t {
    MAKE_DAMAGE = 0,
    SELECT_RANGE = 1,
    PLAY_ANIMATION = 2,
    PLAY_EFFECT = 3,
    SUMMON = 4,
    ADD_BUFF = 5,
    MAKE_BULLET = 6,
    ADD_PLAYER_DAMAGE = 8,
    PLAY_DP_EFFECT = 9,
    PLAY_BULLET_EFFECT = 10,
    SPELL_SKILL = 11,
    DO_ACTION = 12,
    USE_TRIGGER = 13,
    PLAY_SOUND_FX = 14,
    SELECT_TARGET = 15,
    COUNT = 16,
};

// Why a guild request was refused.
enum class GUILD_ERROR_TYPE : int32_t {
    ALREADY_IN_GUILD = 1001,
    GUILD_NAME_EXISTS = 1002,
    RESOURCE_NOT_ENOUGH = 1003,
    GUILD_NOT_JOIN = 1004,
    GUILD_NOT_EXIST = 1005,
    GUILD_APPLIED = 1006,
    GUILD_NOT_APPLIED = 1007,
    GUILD_QUIT_CD = 1008,
    GUILD_LEADER_CANNOT_QUIT = 1009,
    GUILD_AUTH_LIMIT = 1010,
    GUILD_APPLIER_JOINED = 1011,
    GUILD_APPLIER_QUIT_CD = 1012,
    GUILD_MEMBER_IS_GONE = 1013,
    GUILD_APPLY_HAS_PROCESSED = 1014,
    GUILD_ALL_REFUSE = 1015,
    GUILD_MEMBER_MAX = 1016,
    GUILD_CANNOT_KICK_SELF = 1017,
};

// Who somebody is in a guild.
enum class GUILD_TITLE_TYPE : int32_t {
    LEADER = 1,
    ELDER = 2,
    MEMBER = 3,
};

// Why a mail request was refused.
enum class MAIL_ERROR_TYPE : int32_t {
    MAIL_NOT_EXISTS = 2001,
    MAIL_RECEIVED = 2002,
    MAIL_DELETED = 2003,
    MAIL_HAS_NOT_ATTACH = 2004,
    MAIL_ATTACH_NOT_RECEIVED = 2005,
    MAIL_HAS_NOT_CAN_RECEIVE = 2006,
    MAIL_HAS_NOT_CAN_DELETE = 2007,
};

// The clips of unit models.
enum class AnimationNameIndex : int32_t {
    idle = 0,
    run = 1,
    walk = 2,
    attack_A = 3,
    attack_B = 4,
    death_A = 5,
    death_B = 6,
};

// Products of special offers.
namespace OTHER_PAY_ID {
inline constexpr std::string_view FIRST_PAY = "first_pay";
inline constexpr std::string_view BATTLEPASS_PAY = "battlepass_pay";
inline constexpr std::string_view LUXURY_BATTLEPASS_PAY = "luxury_battlepass_pay";
inline constexpr std::string_view YEAR_SIGN_IN_PAY = "year_sign_in_pay";
inline constexpr std::string_view FIRST_PAY_NEW = "first_pay_new";
inline constexpr std::string_view FIRST_PAY_NEW_HALF = "first_pay_new_half";
inline constexpr std::string_view BATTLE_PAY_LVBU = "battle_pay_lvbu";
inline constexpr std::string_view BATTLE_PAY_LVBU_DISCOUNT = "battle_pay_lvbu_discount";
}  // namespace OTHER_PAY_ID

// Notices of the time that is left until the servers stop.
namespace GameNoticeStopSerive {
inline constexpr std::string_view current_time = "current_time";
inline constexpr std::string_view one_hour = "one_hour";
inline constexpr std::string_view half_hour = "half_hour";
inline constexpr std::string_view fifteen_minutes = "fifteen_minutes";
inline constexpr std::string_view ten_minutes = "ten_minutes";
inline constexpr std::string_view five_minutes = "five_minutes";
inline constexpr std::string_view four_minutes = "four_minutes";
inline constexpr std::string_view three_minutes = "three_minutes";
inline constexpr std::string_view two_minutes = "two_minutes";
inline constexpr std::string_view one_minute = "one_minute";
}  // namespace GameNoticeStopSerive

// The scenes that are loaded by these names; battles have their own. Empty for those.
constexpr std::string_view GetSceneName(GameScene scene) {
    constexpr std::string_view names[] = {"logo", "main", "login", "battle_clean", "tower_main"};
    const auto index = static_cast<size_t>(scene);
    return index < std::size(names) ? names[index] : std::string_view();
}

}  // namespace game
