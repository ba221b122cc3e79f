#include "battle/combat/heroes/frozen_hero.h"

#include "battle/combat/effect_events.h"
#include "battle/combat/heroes/basic_hero.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/lasting_news.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "config/constants/battle_define.h"
#include "engine/core/text.h"

namespace game {

std::string IceEffect(std::string_view part) {
    return engine::Concat("fx/enemy/boss_bingdongyingxiong/boss_bingdongyingxiong_", part, ".prefab");
}

void ShowIce(std::string_view part, engine::FixedVec3 pos, engine::Fixed seconds) {
    if (!BattleSettingManager::Instance().GetIsHasEffect()) return;
    ShowLive(EVENT_DEFINE::PLAY_EFFECT_TIME, IceEffect(part), pos, seconds);
}

void ShowLastingIce(engine::FixedVec3 pos, int32_t frames) {
    ShowFor(frames, [pos](int32_t left) {
        EVENT_DEFINE::PLAY_EFFECT_TIME.Queue(IceEffect("chixu"), pos,
                                             engine::Fixed(left) / BATTLE_DEFINE::FRAME_RATE);
    });
}

void FreezeHero(const BasicHero& hero, int32_t frames) {
    constexpr int32_t melting = 4;  // frames before the end
    const engine::FixedVec3 pos = hero.hero_pos;
    EVENT_DEFINE::ENEMY_DIZZY_HERO_CALL_BACK(hero.SMID()).Raise(frames);
    ShowIce("chuxian", pos, 1);
    ShowLastingIce(pos, frames);
    DelayFrameManager::Instance().AddAction(TimeUtils::GetCurrentTimeIndex() + frames - melting,
                                            [pos] { ShowIce("xiaoshi", pos, 1); });
}

}  // namespace game
