#include "ui/battle/raid/dragon_boss_hp_ui.h"

#include <algorithm>

#include "battle/combat/unit_events.h"
#include "battle/units/unit_records.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/raid/raid_hp_items.h"

namespace game {

using engine::BigInt;
using engine::Concat;

FIELDS(DragonBossHpUI, boss_icon, name_text, hp_list, Hidden(shield_bar), hp_text, bar_count_text,
       Hidden(tex_gob), state_text, Hidden(txt_limited_enemy_countdown), Hidden(countdown_bar));

void DragonBossHpUI::Open(const BigInt& total_hp) {
    Object().SetActive(true);
    total_hp_ = total_hp;
    hp_list->Open(total_hp);
    SetState({});
    Draw(total_hp);
}

void DragonBossHpUI::SetTotalHp(const BigInt& total_hp) {
    if (total_hp_ > 0 || total_hp <= 0) return;
    total_hp_ = total_hp;
    hp_list->Open(total_hp);
}

void DragonBossHpUI::UpdateBossHp(const BigInt& hp) {
    if (total_hp_ <= 0) return;
    hp_list->ShowHpBar(hp);
    Draw(hp);
}

void DragonBossHpUI::Draw(const BigInt& hp) const {
    ShowHealth(hp_text, std::max<BigInt>(hp, 0), total_hp_);
    bar_count_text.SetActive(hp_list && hp_list->Layers() > 1);
    bar_count_text->SetValue(Concat("x", hp_list ? hp_list->Layers().ToText() : "1"));
}

void DragonBossHpUI::SetInvincible(bool is_invincible) {
    tex_gob.SetActive(is_invincible);
}

void DragonBossHpUI::SetBoss(const std::string& name, const std::string& picture) {
    name_text->SetValue(name);
    engine::ShowAsset(boss_icon, Concat(picture, "/icon"));
}

void DragonBossHpUI::SetState(const std::string& text, int32_t end, int32_t length) {
    state_text->SetValue(text);
    const Widget<FrameCountdown> countdown = FrameCountdown::On(txt_limited_enemy_countdown);
    countdown->share = countdown_bar;
    countdown->Until(end, length);
    countdown_bar.SetActive(txt_limited_enemy_countdown.Active());
}

// ---- before the cannon

void CannonBossHpUI::Open(int32_t smid, const BigInt& total_hp) {
    enemy_smid_ = smid;
    DragonBossHpUI::Open(total_hp);
}

void CannonBossHpUI::OnShow() {
    DragonBossHpUI::OnShow();
    Listen(EVENT_DEFINE::UPDATE_ENEMY_ATTACK_BY_ENEMY_TYPE(EnemyType::CANNON_READY_BOSS),
           engine::Callback<void(int32_t, BigInt, BigInt, BigInt, bool, BigInt)>(
               [this](int32_t smid, const BigInt& hp, const BigInt&, const BigInt&, bool, const BigInt&) {
                   if (smid == enemy_smid_) UpdateBossHp(hp);
               }));
}

}  // namespace game
