#include "ui/battle/hud/battle_music.h"

#include "app/services/sound_play_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "engine/scene/runtime.h"

namespace game {

using engine::Bind;

namespace {
constexpr double shortest = 62;  // seconds, so that it doesn't change with each enemy

void Play(const SoundPlayManager::Music& music) {
    SoundPlayManager::Instance().PlayBgMusics(music, SoundPlayManager::Follow::Early);
}
}  // namespace

void BattleMusic::OnShow() {
    Component::OnShow();
    is_tense_ = is_final_ = false;
    Listen(EVENT_DEFINE::PVP_HP_CHANGE_UI, Bind<&BattleMusic::HpChange>(this));
}

void BattleMusic::OnHide() {
    EndListening();
    Component::OnHide();
}

void BattleMusic::HpChange() {
    constexpr int32_t nearly_broken = 5;
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const BaseGameDataInBattleManager* data = BaseGameDataInBattleManager::Of(battle.current_game_mode);
    if (is_final_ || !data || data->BaseOf(battle.is_blue_team).left > nearly_broken) return;
    is_final_ = true;
    Play(SoundPlayManager::music_shhengli_id);
}

bool BattleMusic::IsCrowded() {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const BaseGameDataInBattleManager* data = BaseGameDataInBattleManager::Of(battle.current_game_mode);
    const int32_t limit = data ? data->GetEnemyLimit() : 0;  // 0: none
    return limit > 0 && GVESoldierSystem::Instance().AliveEnemyCount(battle.is_blue_team) > limit;
}

void BattleMusic::OnStep() {
    if (is_final_) return;
    const double now = engine::Runtime::Current().Clock().total;
    if (IsCrowded()) {
        if (!is_tense_) Play(SoundPlayManager::music_shhengli_id);
        if (!is_tense_) calms_at_ = now + shortest;
        is_tense_ = true;
    } else if (is_tense_ && now >= calms_at_) {
        is_tense_ = false;
        Play(BattleConfigManager::Instance().GetBackgroundMusic());
    }
}

}  // namespace game
