#include "ui/battle/chat/automatic_emojis.h"

#include <utility>

#include "app/stores/belongings/offers.h"
#include "app/stores/store.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/commands/chatter_commands.h"
#include "battle/commands/command_tables.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_events.h"
#include "config/managers/items/emoji_rules.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/lookup.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/training/replay_ui.h"

namespace game {

using engine::Bind;

namespace {

int32_t Self() {
    return BattleUserDBManager::Instance().current_session_id;
}
bool IsDuel() {
    return IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::versus);
}

}  // namespace

void AutomaticEmojis::Enter(const StageStart&, engine::SceneObject&) {
    has_begun_ = is_nearly_won_ = false;
    rests_ = 0;
    Listen(EVENT_DEFINE::BATTLE_SEND_EMOJI_INDEX(Self()), Bind<&AutomaticEmojis::Send>(this));
    if (IsDuel()) Listen(EVENT_DEFINE::PVP_HP_CHANGE_UI, Bind<&AutomaticEmojis::HpChange>(this));
}

// Sends only emojis that the player owns for good: others cost an item each time.
void AutomaticEmojis::Send(int32_t moment) {
    constexpr float pause = 3;
    constexpr int32_t no_item = -1;
    const Offers& offers = Store<Offers>();
    const int32_t id =
        ItemAt(IsDuel() ? offers.pvp_emoji_config_auto_list : offers.gve_emoji_config_auto_list, moment);
    const ExpressionInfo* emoji = ItemConfigManager::Instance().GetEmojiConfig(id);
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    if (!CommandsOf(mode).Find(command::pet_emoji) || !emoji || EmojiRules::IsUsedUp(*emoji) || rests_ > 0 ||
        ReplayUI::IsWatching())
        return;
    if (SendCommand(command::pet_emoji, id, no_item)) rests_ = pause;
}

void AutomaticEmojis::Follow(float seconds) {
    constexpr int32_t begins_at = 91, too_late = 300;  // frames: who comes back has greeted before
    rests_ -= seconds;
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (!IsDuel() || now < begins_at || std::exchange(has_begun_, true) || now > too_late) return;
    EVENT_DEFINE::BATTLE_SEND_EMOJI_INDEX(Self()).Raise(begins);
}

void AutomaticEmojis::HpChange() {
    constexpr int32_t little = 10;
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const BaseGameDataInBattleManager* data = BaseGameDataInBattleManager::Of(battle.current_game_mode);
    if (!data || data->BaseOf(!battle.is_blue_team).left > little || std::exchange(is_nearly_won_, true))
        return;
    EVENT_DEFINE::BATTLE_SEND_EMOJI_INDEX(Self()).Raise(nearly_won);
}

}  // namespace game

INSTANCE(game::AutomaticEmojis)
