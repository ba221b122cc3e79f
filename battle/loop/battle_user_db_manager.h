#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/cell.h"
#include "base/ordered_map.h"
#include "base/singleton.h"
#include "battle/loop/mode_family.h"
#include "config/constants/game_mode.h"
#include "config/constants/tutorial_type.h"
#include "config/records/campaign.h"
#include "engine/math/fixed.h"
#include "net/messages/shared_records.h"

namespace game {

struct BattleStart;

// With what a battle starts. Each begins with a new one, and its mode fills the fields of its own when the
// players come (battle/modes/ready_battle.h). The last one stays for who looks back at it from the hall.
struct BattleUserDB {
    std::vector<int32_t> sites;  // session ids by seat; 0 or less is an empty one
    std::set<int32_t> season_heroes;
    int32_t battle_level = 1;
    GameMode current_game_mode = GameMode::no_in_game;
    bool is_blue_team = false;  // true where one side plays
    int32_t hero_shop_num = 4;

    // Raids.
    std::vector<int32_t> room_states;
    int32_t level = -1;
    int32_t phase = -1;
    int32_t room_index = -1;
    bool is_other_room_lose = false;  // of the two that fight at once
    int32_t difficulty = -1;
    int32_t lobby_room_id = -1;
    int32_t raid_random_seed = 0;
    tolvi::OrderedMap<int32_t, S2C_SimpleUserInfo> raid_all_players;  // of all rooms, by session id

    int32_t leader_session_id = -1;  // Endless

    // Player against player.
    bool pvp_is_rank = false;
    std::string room_uuid;
    int32_t pvp_random_event_id = 0;

    // Families of modes.
    bool is_pvp() const { return IsMode(current_game_mode, ModeFamily::pvp); }  // without angels and demons
    bool is_angle_and_demon() const { return IsMode(current_game_mode, ModeFamily::angels); }
    bool is_gve() const { return IsMode(current_game_mode, ModeFamily::gve); }
    bool is_endless() const { return IsMode(current_game_mode, ModeFamily::endless); }
    bool is_mgve() const { return IsMode(current_game_mode, ModeFamily::mgve); }
    bool is_pve() const { return IsMode(current_game_mode, ModeFamily::pve); }
    bool is_tower() const { return IsMode(current_game_mode, ModeFamily::tower); }
    bool is_story() const { return IsMode(current_game_mode, ModeFamily::story); }
    bool is_guildwar() const { return current_game_mode == GameMode::guild_war; }
    bool is_jskp() const { return IsMode(current_game_mode, ModeFamily::jskp); }
    bool is_bsyz() const { return IsMode(current_game_mode, ModeFamily::bsyz); }
    bool is_single_prologue() const { return IsMode(current_game_mode, ModeFamily::prologue); }
    bool is_raid() const { return IsMode(current_game_mode, ModeFamily::raid); }
    bool is_stone() const { return IsMode(current_game_mode, ModeFamily::stone); }
    // Whether team mates can give each other heroes and equipment.
    bool CanShare() const;
};

enum class ButtonFunctionType : int32_t {
    NONE = 0,
    CHALLENGE_GOLD = 1,
    CHALLENGE_SOUL = 2,
    CHALLENGE_EQUIP = 3,
    SHOP = 4,
    GOLDSHOP = 5,
    EQUIPSHOP = 6,
    SOULSHOP = 7,
    PRIVILEGE_HERO = 8,
    SHARE = 9,
    WISH = 10,
    PETSKILL = 11,
    PACK = 12,
    POPULATION = 13,
    SOUL_LEVELUP = 14,
};
enum class ButtonFunctionValue : int32_t { NORMAL = 0, HIDE = 1, LOCK = 2 };

// The battle that is started or played, as it was agreed on. The main thread fills it before the battle
// begins; afterwards only the cells change.
class BattleUserDBManager : public tolvi::WorldSingleton<BattleUserDBManager> {
  public:
    // A battle at this speed is skipped to its end.
    static constexpr engine::Fixed skipping_speed = 30;

    // Nothing stays of the last battle. Whoever starts one calls BeginBattle.
    void Begin(const BattleStart& start);

    BattleUserDB userDB;
    tolvi::Cell<int32_t> current_session_id = 0;  // of the own player
    tolvi::Cell<engine::Fixed> game_speed;
    tolvi::Cell<bool> is_has_guide = false;
    tolvi::Cell<bool> is_has_hero_tutorial = false;
    tolvi::Cell<bool> is_hero_tutorial_finish = false;
    tolvi::Cell<TutorialType> curTutorial_type = TutorialType::NONE;  // that is played, also in the hall

    // Whether anything is shown of this battle. Other clients may answer otherwise, so nothing that decides
    // it may depend on this.
    bool IsShowEffect() const { return game_speed != skipping_speed; }

    // Of the level that was chosen; "empty" without one.
    const std::string& GetMapKey() const;
    // Whether the animation with this number is over, by the bits that were saved of them.
    static bool IsAnimationFinish(int32_t save_data, int32_t bit_index) {
        return (static_cast<uint32_t>(save_data) >> (bit_index & 31) & 1) != 0;
    }

    // What the buttons of the battle screen do in this level.
    struct ButtonFunction {
        ButtonFunctionValue state = ButtonFunctionValue::NORMAL;
        std::string_view buttonpath;
        std::string_view tips;
    };
    // As the level says, or the tutorial that is played in it. Level -1 says nothing.
    void SetBattleFunction(int32_t level, bool is_prologue, TutorialType type, bool is_channel);
    void ClearButtonFunction() { functions_.clear(); }
    const std::vector<const BattleFounctionVO*>& GetBattleFunctions() const { return functions_; }
    // A normal one when the level says nothing of it.
    ButtonFunction GetBattleFunctionByType(ButtonFunctionType type) const;
    // Whether its button is there, maybe locked.
    bool HasFunction(ButtonFunctionType type) const {
        return GetBattleFunctionByType(type).state != ButtonFunctionValue::HIDE;
    }
    // Why the button with this path is locked; empty when it isn't.
    std::string_view IsHasBattleFunctionLockTip(std::string_view buttonpath) const;

  private:
    std::vector<const BattleFounctionVO*> functions_;
};

}  // namespace game
