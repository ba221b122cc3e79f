#include "ui/battle/hud/boss_hp_ui.h"

#include <algorithm>
#include <utility>

#include "app/text/game_utils.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/units/unit_records.h"
#include "config/constants/battle_define.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/hud/slide_bar.h"
#include "ui/battle/units/battle_units.h"

namespace game {

using engine::BigInt;
using engine::Concat;

FIELDS(BossHpUI, hp_bar, hp_text, bar_count_text, Hidden(In(shield_obj, shield_bar, shield_text)),
       Hidden(In(obj_countdown, txt_limited_enemy_countdown)));

std::string BossHpUI::Share(const BigInt& now, const BigInt& total) {
    return Concat(GameUtils::GetSimpleValue(now), '/', GameUtils::GetSimpleValue(total));
}

void BossHpUI::Open(const BigInt& total_hp, int32_t boss_count, int32_t frames) {
    const int32_t end = frames > 0 ? TimeUtils::GetCurrentTimeIndex() + frames : 0;
    if (Object().Active()) {
        // Told while the battle caught up, it counted from a frame that was long over.
        end_ = std::min(end_, end);
        return;
    }
    const PlayerInGameVO* me = OwnPlayer::Vo();
    is_blue_ = !me || me->is_blue_team;
    total_hp_ = total_hp;
    boss_count_ = boss_count;
    end_ = end;
    seconds_ = -1;
    closes_ = closes_in_time_ = false;
    bosses_.clear();
    others_.clear();
    Object().SetActive(true);
    hp_bar->Open(total_hp);
    obj_countdown.SetActive(end_ > 0);
    Show();
}

void BossHpUI::Close() {
    Object().SetActive(false);
}

void BossHpUI::OnShow() {
    BasicUIScreen::OnShow();
    const auto hear = [&](int32_t type) {
        Listen(EVENT_DEFINE::UPDATE_ENEMY_ATTACK_BY_ENEMY_TYPE(type), Bind<&BossHpUI::UpdateBossHp>(this));
    };
    if (end_ > 0) {
        hear(EnemyType::LIMITED_TIME_BOSS);
        Listen(EVENT_DEFINE::HIDE_LIMITET_TIME_BOSS_HP, Bind<&BossHpUI::BossDead>(this));
        return;
    }
    hear(EnemyType::FINAL_BOSS_1);
    hear(EnemyType::FINAL_BOSS_2);
    Listen(EVENT_DEFINE::HIDE_FINAL_BOSS_HP, engine::Callback<void()>([this] { closes_ = true; }));
    Listen(EVENT_DEFINE::QUIT_GAME_UPDATE_HP, Bind<&BossHpUI::UpdateTotalHP>(this));
}

void BossHpUI::UpdateBossHp(int32_t smid, BigInt hp, BigInt total_shield, BigInt shield, bool is_blue,
                            BigInt) {
    if (is_blue != is_blue_) {
        others_.insert(smid);
        return;
    }
    const auto positive = [](BigInt value) { return std::max<BigInt>(std::move(value), 0); };
    bosses_[smid] = {positive(std::move(hp)), positive(std::move(total_shield)), positive(std::move(shield))};
    Show();
}

void BossHpUI::BossDead(int32_t smid) {
    if (others_.contains(smid)) return;
    bosses_[smid] = {};
    Show();
    if (Left() == 0) Close();
}

bool BossHpUI::AreSomeLeft() {
    return std::ranges::any_of(BattleUnits::Instance().All(), [](const Unit& unit) {
        const bool is_there = unit.left < 0;
        return is_there && (unit.type == EnemyType::FINAL_BOSS_1 || unit.type == EnemyType::FINAL_BOSS_2);
    });
}

BigInt BossHpUI::Left() const {
    if (bosses_.empty()) return total_hp_;  // the shares may not add up to it
    BigInt left;
    for (const auto& [smid, boss] : bosses_) left += boss.hp;
    const int32_t unheard = boss_count_ - static_cast<int32_t>(bosses_.size());
    return unheard > 0 ? left + total_hp_ / boss_count_ * unheard : left;
}

void BossHpUI::Show() {
    const BigInt left = Left();
    hp_bar->ShowHpBar(left);
    hp_text->SetValue(Share(left, total_hp_));
    bar_count_text.SetActive(hp_bar->Layers() > 1);
    bar_count_text->SetValue(Concat("x", hp_bar->Layers().ToText()));
    BigInt shield, total_shield;
    for (const auto& [smid, boss] : bosses_) {
        shield += boss.shield;
        total_shield += boss.total_shield;
    }
    // As long as a shield is left, its number stands in place of the health.
    shield_obj.SetActive(shield > 0);
    hp_text.SetActive(shield == 0);
    shield_text->SetValue(Share(shield, total_shield));
    const double share = total_shield > 0 ? shield.ToDouble() / total_shield.ToDouble() : 0;
    SlideBar::On(shield_bar)->SlideTo(static_cast<float>(share));
}

void BossHpUI::OnStep() {
    if (closes_ && !AreSomeLeft()) return Close();
    if (end_ == 0) return;
    if (closes_in_time_ && TimeUtils::GetCurrentTimeIndex() >= end_) return Close();
    const int32_t left = std::max(end_ - TimeUtils::GetCurrentTimeIndex(), 0) / BATTLE_DEFINE::FRAME_RATE;
    if (std::exchange(seconds_, left) != left)
        txt_limited_enemy_countdown->SetValue(GameUtils::GetSecondDesc(left));
}

}  // namespace game
