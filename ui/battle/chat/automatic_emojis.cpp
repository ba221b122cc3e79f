#include "ui/battle/chat/automatic_emojis.h"

#include <algorithm>
#include <utility>

#include "app/stores/belongings/offers.h"
#include "app/stores/store.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/commands/chatter_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/battle_data.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/lookup.h"
#include "ui/battle/effects/view_random.h"
#include "ui/battle/hud/own_player.h"

namespace game {

using engine::Bind;

namespace {

constexpr int32_t emoji_kind = 0;  // of what is said; phrases have another one

// What robots say of themselves.
constexpr int32_t greeting = 1'400'021, threat = 1'400'025, triumph = 1'400'022, grief = 1'400'028;
constexpr int32_t answers[] = {1'400'023, 1'400'024, 1'400'026, 1'400'027};

int32_t Self() {
    return BattleUserDBManager::Instance().current_session_id;
}
bool IsDuel() {
    return IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::versus);
}

}  // namespace

void AutomaticEmojis::Enter(const StageStart&, engine::SceneObject&) {
    has_begun_ = is_nearly_won_ = is_nearly_lost_ = false;
    rests_ = 0;
    Listen(EVENT_DEFINE::BATTLE_SEND_EMOJI_INDEX(Self()), Bind<&AutomaticEmojis::Send>(this));
    if (!IsDuel()) return;
    Listen(EVENT_DEFINE::PVP_HP_CHANGE_UI, Bind<&AutomaticEmojis::HpChange>(this));
    Listen(EVENT_DEFINE::BATTLE_SHOW_EMOJI_ID, Bind<&AutomaticEmojis::HearEmoji>(this));
}

void AutomaticEmojis::Send(int32_t moment) {
    constexpr float pause = 3;
    constexpr int32_t no_item = -1;
    const Offers& offers = Store<Offers>();
    const int32_t emoji =
        ItemAt(IsDuel() ? offers.pvp_emoji_config_auto_list : offers.gve_emoji_config_auto_list, moment);
    if (emoji != 0 && rests_ <= 0 && SendCommand(command::pet_emoji, emoji, no_item)) rests_ = pause;
}

void AutomaticEmojis::Follow(float seconds) {
    constexpr int32_t begins_at = 91, too_late = 300;  // frames: who comes back has greeted before
    rests_ -= seconds;
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (IsDuel() && now >= begins_at && !std::exchange(has_begun_, true) && now < too_late) {
        EVENT_DEFINE::BATTLE_SEND_EMOJI_INDEX(Self()).Raise(begins);
        Plan(greeting);
    }
    for (Planned& planned : planned_) planned.seconds -= seconds;
    const auto due = std::partition(planned_.begin(), planned_.end(),
                                    [](const Planned& one) { return one.seconds > 0; });
    const std::vector<Planned> said(due, planned_.end());
    planned_.erase(due, planned_.end());
    for (const Planned& one : said) EVENT_DEFINE::BATTLE_SHOW_EMOJI_ID.Raise(one.robot, one.emoji, emoji_kind);
}

void AutomaticEmojis::HpChange() {
    constexpr int32_t little = 10;
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const BattleData* data = BattleData::Of(battle.current_game_mode);
    if (!data) return;
    if (data->BaseOf(!battle.is_blue_team).left <= little && !std::exchange(is_nearly_won_, true)) {
        EVENT_DEFINE::BATTLE_SEND_EMOJI_INDEX(Self()).Raise(nearly_won);
        Plan(grief);
    }
    if (data->BaseOf(battle.is_blue_team).left <= little && !std::exchange(is_nearly_lost_, true))
        Plan(RandomUtils::Instance().NextInt(0, 2) == 0 ? triumph : threat);
}

void AutomaticEmojis::HearEmoji(int32_t session_id, int32_t, int32_t) {
    constexpr int32_t count = std::size(answers);
    if (session_id == Self()) Plan(answers[RandomUtils::Instance().NextInt(0, count)]);
}

// As people do: not at once, and not always.
void AutomaticEmojis::Plan(int32_t emoji) {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    for (const int32_t session_id : battle.sites) {
        const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
        const bool is_robot = player && player->robot_level >= 1;
        if (!is_robot || player->is_blue_team == battle.is_blue_team) continue;
        RandomUtils& random = RandomUtils::Instance();
        if (random.NextInt(0, 3) > 0) planned_.push_back({session_id, emoji, random.NextFloat(1, 4)});
    }
}

}  // namespace game

INSTANCE(game::AutomaticEmojis)
