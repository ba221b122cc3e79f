#include "battle/commands/actor.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/raid_choices_commands.h"
#include "battle/players/raid_players.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_sync.h"

// What the players of a raid decide together.
namespace game {

namespace InGameShopManager {

namespace {

// The phase hears of it, if it has asked.
template <class Event, class... Arguments>
Refusal Tell(int32_t session_id, const Event& event, const Arguments&... arguments) {
    if (!Actor(session_id)) return Refusal::no_such_player;
    event.Raise(arguments...);
    return Refusal::none;
}

// Where all rooms vote, they have to hear of it: by a message between them.
bool VotesAlone() {
    constexpr int32_t only_level = 1;
    return RaidGameDataInBattleManager::Instance().level() == only_level;
}

}  // namespace

Refusal RaidMakeCannonReadyEnemy(int32_t session_id) {
    if (!VotesAlone()) return Refusal::not_in_this_mode;
    return Tell(session_id, EVENT_DEFINE::START_MAKE_CANNON_READY_ENEMY, session_id);
}
Refusal AgreeRaidMakeCannonReadyEnemy(int32_t session_id, bool is_agree) {
    if (!VotesAlone()) return Refusal::not_in_this_mode;
    return Tell(session_id, EVENT_DEFINE::AGREE_MAKE_CANNON_READY_ENEMY, session_id, is_agree);
}
Refusal RaidUpdateChooseSymbol(int32_t session_id, int32_t place) {
    return Tell(session_id, EVENT_DEFINE::RAID_UPDATE_CHOOSE_SYMBOL, session_id, place);
}
Refusal RaidSetEffectiveDamageType(int32_t session_id, bool is_effective) {
    return Tell(session_id, EVENT_DEFINE::CHANGE_DAMAGE_TYPE, session_id, is_effective);
}
Refusal RaidSetChooseShield(int32_t session_id) {
    return Tell(session_id, EVENT_DEFINE::RAID_CHOOSE_SHIELD, session_id);
}
Refusal RaidStartChangeChield(int32_t session_id) {
    return Tell(session_id, EVENT_DEFINE::RAID_START_CHANGE_SHIELD);
}
Refusal RaidChangeChield(int32_t session_id, int32_t room_index) {
    return Tell(session_id, EVENT_DEFINE::RAID_CHANGE_SHIELD, session_id, room_index);
}

Refusal AddDebuffToBoss(int32_t session_id) {
    const Actor actor(session_id);
    auto* player = dynamic_cast<RaidPlayerInGameVO*>(actor.vo);
    if (!player) return Refusal::no_such_player;
    if (!player->CanAddDebuffToBoss()) return Refusal::too_early;
    if (!player->Pay(static_cast<int32_t>(BattleCurrencyType::gold), player->DebuffPrice()))
        return Refusal::no_gold;
    player->AddDebuffToBoss();
    actor.Refresh();
    return Refusal::none;
}

// The sender may sit in another room.
Refusal SyncMessage(int32_t session_id, int32_t message_type, int32_t frame, int32_t room_index,
                    const std::vector<int32_t>& args) {
    const bool is_heard =
        RaidSyncMeaasgeManager::Instance().SyncMessage(session_id, message_type, frame, room_index, args);
    return is_heard ? Refusal::none : Refusal::not_in_this_mode;
}

}  // namespace InGameShopManager

namespace command_rows {

constexpr CommandRow raid_choices_rows[] = {
    {command::raid_make_cannon_ready_enemy, raid, cmd<&InGameShopManager::RaidMakeCannonReadyEnemy>},
    {command::agree_raid_make_cannon_ready_enemy, raid,
     cmd<&InGameShopManager::AgreeRaidMakeCannonReadyEnemy>},
    {command::add_debuff_to_boss, raid, cmd<&InGameShopManager::AddDebuffToBoss>},
    {command::raid_update_choose_symbol, raid, cmd<&InGameShopManager::RaidUpdateChooseSymbol>},
    {command::raid_set_effective_damage_type, raid, cmd<&InGameShopManager::RaidSetEffectiveDamageType>},
    {command::raid_set_choose_shield, raid, cmd<&InGameShopManager::RaidSetChooseShield>},
    {command::raid_start_change_shield, raid, cmd<&InGameShopManager::RaidStartChangeChield>},
    {command::raid_change_shield, raid, cmd<&InGameShopManager::RaidChangeChield>},
    {command::accept_available_task, raid, cmd<&RaidGameDataInBattleManager::AcceptAvailableTask>},
    {command::refresh_available_task, raid, cmd<&RaidGameDataInBattleManager::RefreshAvailableTask>},
    {command::raid_l4_p3_vote, raid, cmd<&RaidGameDataInBattleManager::OnL4P3PlayerVote>},
    {command::sync_message, raid, cmd<&InGameShopManager::SyncMessage>},
};
extern const CommandRows raid_choices = raid_choices_rows;

}  // namespace command_rows

}  // namespace game
