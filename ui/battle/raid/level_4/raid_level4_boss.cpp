#include "ui/battle/raid/level_4/raid_level4_boss.h"

#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "ui/battle/raid/dragon_boss_hp_ui.h"
#include "ui/battle/raid/raid_dragons.h"

namespace game::RaidLevel4Boss {

using engine::BigInt;

void Open(DragonBossHpUI& bar, const BigInt& total_hp) {
    if (bar.is_open()) return;
    bar.Open(total_hp);
    bar.SetBoss(TextOf("RAID_KING"), "hero/601100");
}

void ShowHp(DragonBossHpUI& bar, const BigInt& hp, const BigInt& of_life) {
    bar.UpdateBossHp(hp);
    if (of_life <= 0) return;
    const BigInt lives = hp > 0 ? (hp - 1) / of_life + 1 : BigInt(0);
    bar.SetState(lives > 0 ? TextOf("RAID_KING_LIVES", {lives.ToText()}) : TextOf("RAID_DRAGON_DEAD"));
}

void Come() {
    DragonAnimator& king = RaidDragons::Instance()[0];
    // A dragon can only be hurt if it has left before (DragonAnimator::SetState).
    if (!king.IsShown()) king.SetState(DragonState::LEAVE);
    RaidDragons::Instance().Show(0, RaidDragons::red);
}

void Protect(bool is_safe) {
    DragonAnimator& king = RaidDragons::Instance()[0];
    if (king.IsShown()) king.SetState(is_safe ? DragonState::INVINCIBLE : DragonState::STAND);
}

}  // namespace game::RaidLevel4Boss
