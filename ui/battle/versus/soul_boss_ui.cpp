#include "ui/battle/versus/soul_boss_ui.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "app/text/text_of.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/combat/soldiers/pvp_soldier_system.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/soul_bosses.h"
#include "battle/modes/wave_events.h"
#include "battle/units/ecs_data_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/battle/hud/boss_hp_ui.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/hud/slide_bar.h"
#include "ui/battle/units/battle_units.h"

namespace game {

using engine::BigInt;
using engine::Concat;

FIELDS(PvpBattleStateBar, Hidden(state_time_bar), Hidden(In(time_skill_boss_root, time_skill_boss_num)));
FIELDS(PvpBossHpCom, bar, hp_num);
FIELDS(PvpBossTipCom, enemy_icon, boss_name, hp_num, skill_context, close_button);
FIELDS(PvpChargeUITips, tips);
FIELDS(SoulBossUI, battleStateBar, chargeUITips, soul_boss_hp_bar, pvp_boss_tip);

namespace {

// Of the boss that the opponent has sent to the player; null when there is none, or it has fallen.
const HpComponentData* HealthOfSentBoss() {
    const ECSDataManager& units = ECSDataManager::Instance();
    for (const int32_t smid : PVPSoldierSystem::Instance().GetAllSoilder()) {
        const EnemyConfigComponent* unit = units.soliderConfigDataDict.TryGetRefValue(smid);
        if (!unit || unit->enemy_type() != EnemyType::PVP_CHARGE_BOSS_ATTAKC ||
            unit->owner_smid != BattleUserDBManager::Instance().current_session_id)
            continue;
        const HpComponentData* health = units.soliderHpDataDict.TryGetRefValue(smid);
        if (health && health->hp > 0) return health;
    }
    return nullptr;
}

}  // namespace

// ---- the phase

void PvpBattleStateBar::OnShow() {
    BasicUIScreen::OnShow();
    phase_end_ = boss_end_ = 0;
    state_time_bar->SetColors(engine::look::note, engine::look::line);
    Listen(EVENT_DEFINE::PVP_STATE_SET_TIME, Bind<&PvpBattleStateBar::SetStateTimeMax>(this));
    Listen(EVENT_DEFINE::PVP_SET_SKILL_BOSS_TIME, Bind<&PvpBattleStateBar::SetKillBossTime>(this));
}

void PvpBattleStateBar::SetStateTimeMax(int32_t end) {
    phase_begin_ = TimeUtils::GetCurrentTimeIndex();
    phase_end_ = end;
}
void PvpBattleStateBar::SetKillBossTime(int32_t end) {
    boss_end_ = end;
}

void PvpBattleStateBar::OnStep() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    state_time_bar.SetActive(now < phase_end_);
    if (now < phase_end_)
        state_time_bar->SetValue(static_cast<float>(phase_end_ - now) /
                                 static_cast<float>(phase_end_ - phase_begin_));
    if (now < boss_end_ && !HealthOfSentBoss()) boss_end_ = 0;
    time_skill_boss_root.SetActive(now < boss_end_);
    FrameCountdown::On(time_skill_boss_num)->Until(boss_end_);
}

// ---- its health

void PvpBossHpCom::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::PVP_UPDATE_BOSS_HP, Bind<&PvpBossHpCom::CallUpdateHp>(this));
}

void PvpBossHpCom::Open(const BigInt& total_hp) {
    Object().SetActive(true);
    bar->SetValue(1);
    CallUpdateHp(total_hp, total_hp);
}

void PvpBossHpCom::CallUpdateHp(const BigInt& hp, const BigInt& total_hp) {
    const double share = total_hp > 0 ? hp.ToDouble() / total_hp.ToDouble() : 0;
    SlideBar::On(bar)->SlideTo(static_cast<float>(std::clamp(share, 0.0, 1.0)));
    hp_num->SetValue(BossHpUI::Share(hp, total_hp));
}

// ---- who it is

void PvpBossTipCom::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, [this] { Object().SetActive(false); });
}

void PvpBossTipCom::Open(int32_t type) {
    static constexpr std::array<std::string_view, 4> pictures = {"boss_card/boss1", "boss_card/boss3",
                                                                 "boss_card/boss7", "boss_card/boss4"};
    const int32_t kind = std::clamp(type, 0, static_cast<int32_t>(pictures.size()) - 1);
    boss_name->SetValue(TextOf(Concat("PVP_SOUL_NAME_", kind + 1)));
    skill_context->SetValue(TextOf(Concat("PVP_SOUL_SKILL_", kind + 1)));
    hp_num->SetValue("0");  // before it has eaten anybody
    SetAddressableRawImage(enemy_icon, std::string(pictures[static_cast<size_t>(kind)]),
                           {"evil-minion", engine::look::bad});
    Object().SetActive(true);
}

// ---- advice

void PvpChargeUITips::OnShow() {
    BasicUIScreen::OnShow();
    pvp_show_type_count_ = 0;
    ends_ = {};
    Listen(EVENT_DEFINE::UI_PVP_CHARGE_UI_TIP, Bind<&PvpChargeUITips::ShowChargeUITip>(this));
}

void PvpChargeUITips::ShowChargeUITip(int32_t type, int32_t end) {
    if (type < 0 || type >= std::ssize(ends_) || end <= TimeUtils::GetCurrentTimeIndex()) return;
    if (type == 0 && ++pvp_show_type_count_ > pvp_show_type_max) return;
    ends_[static_cast<size_t>(type)] = end;
    ShowTips();
}

void PvpChargeUITips::ShowTips() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    for (size_t type = 0; type < ends_.size(); ++type) tips[type].SetActive(now < ends_[type]);
}

// ---- all of it

void SoulBossUI::OnShow() {
    BasicUIScreen::OnShow();
    soul_boss_hp_bar.SetActive(false);
    pvp_boss_tip.SetActive(false);
    Listen(EVENT_DEFINE::PVP_SHOW_BOSS_HP, Bind<&SoulBossUI::ShowSoulBossHpBar>(this));
    Listen(EVENT_DEFINE::PVP_OPEN_BOSS_TIP_UI, Bind<&SoulBossUI::ShowSoulTipUI>(this));
}

void SoulBossUI::OnStep() {
    if (!soul_boss_hp_bar.Active()) return;
    if (const HpComponentData* boss = HealthOfSentBoss()) {
        soul_boss_hp_bar->CallUpdateHp(boss->hp, boss->total_hp);
    } else {
        soul_boss_hp_bar.SetActive(false);
    }
}

void SoulBossUI::ShowSoulBossHpBar(bool is_shown, const BigInt& total_hp) {
    if (!is_shown) return soul_boss_hp_bar.SetActive(false);
    soul_boss_hp_bar->Open(total_hp);
}

void SoulBossUI::ShowSoulTipUI(bool is_shown) {
    pvp_boss_tip.SetActive(false);
    if (!is_shown) return;
    for (const Unit& unit : BattleUnits::Instance().All()) {
        const EnemyConfigComponent* boss =
            unit.is_soul ? ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(unit.smid)
                         : nullptr;
        if (boss && boss->owner_smid == BattleUserDBManager::Instance().current_session_id)
            return pvp_boss_tip->Open(SoulStateBehaviorData::Instance().GetBossType(boss->soul_boss_index));
    }
}

}  // namespace game
