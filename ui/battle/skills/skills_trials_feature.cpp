// For --screen: heroes of a battle with their skills, and what players do with them.
#include "app/feature.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "ui/base/drag_item.h"
#include "ui/base/tab_pages.h"
#include "ui/battle/heroes/hero_operation_ui.h"
#include "ui/battle/heroes/hero_replacement_ui.h"
#include "ui/battle/hud/battle_ui.h"
#include "ui/battle/notices/battle_all_tips_ui.h"
#include "ui/battle/notices/battle_damage_tips_ui.h"
#include "ui/battle/shops/wish_list_ui.h"
#include "ui/battle/skills/hand_skills_ui.h"
#include "ui/battle/skills/hero_tutorial_events.h"
#include "ui/battle/skills/hero_tutorial_ui.h"

namespace game {

namespace {

void ShowHero(BattleUI& hud) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (me && me->heroInBattleSMID.Count() > 0) hud.operationUI->Open(me->heroInBattleSMID[0]);
}
template <int page>
void ShowPage(BattleUI& hud) {
    ShowHero(hud);
    TabPages::On(hud.operationUI)->Select(page);
}
// Of somebody whose lamp helps whoever stands near him, also as far as it reaches.
void ShowPassiveSkill(BattleUI& hud) {
    constexpr int32_t lamp_bearer = 600200, free_pad = 7;
    hud.operationUI->Open(
        InGameShopManager::DoMakeHero(OwnPlayer::Vo()->session_id, lamp_bearer, 2, 0, 0, free_pad));
    hud.operationUI->show_passive_skill_item->skill_button->clicked.Raise();
}
void ShowPulledItem(BattleUI& hud) {
    ShowHero(hud);
    DragItem::On(hud.operationUI->operationEquipItems[0]->face)->OnOver({640, 100});
}
void ShowOthersHero(BattleUI& hud) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const BasicHeroManager& heroes = BasicHeroManager::Instance();
    for (const int32_t smid : heroes.GetHeroes()) {
        const engine::Shared<BasicHero> hero = heroes.GetHero(smid);
        if (me && hero && hero->player_session_id != me->session_id) return hud.operationUI->Open(smid);
    }
}
void ShowCard(BattleUI& hud) {
    hud.ShowHeroDetail(OwnPlayer::Vo()->hero_backpack[0], ShopOperationOpenType::hero_backpack, 0);
}
void ShowDamage(BattleUI& hud) {
    hud.damageTipsUI->Open();
}
void ShowWishes(BattleUI& hud) {
    hud.wishListUI->Open();
}
void ShowExchange(BattleUI& hud) {
    hud.heroReplacementUI->SetHeroData(0, {601500, 602100});
}
// Opens the tutorial of the first hero whose skill has one.
void ShowLesson(BattleUI& hud) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    BattleUserDBManager::Instance().is_has_hero_tutorial = true;
    for (const int32_t smid : me->hand_use_spell_skill_hero_list.GetReadOnlyArray()) {
        EVENT_DEFINE::HERO_TUTORIAL_SET_USE_SKILL_HERO.Raise(smid);
        OwnPlayer::Current().changed.Raise();
        if (hud.heroTutorialUI->IsRunning()) return;
    }
}
void ShowTip(BattleUI& hud) {
    const auto& slot = hud.heroSkillUseUI->heroSkillUseItems[2];
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (me)
        hud.battleAllTipsUI->ShowSkillTips(*BasicHeroManager::Instance().GetHero(me->heroInBattleSMID[0]),
                                           "web", slot);
}

// train/skills has all heroes who cast by hand, train/touchedSkills those with buttons of their own kind. The
// others open panels over a battle.
constexpr TrialRow trials[] = {
    Trial<BattleUI>("train/skills", "skills"),
    Trial<BattleUI>("train/touchedSkills", "touched"),
    Trial<BattleUI, ShowHero>("train/operationUI", "skills"),
    Trial<BattleUI, ShowPassiveSkill>("train/passiveSkill", "skills"),
    Trial<BattleUI, ShowOthersHero>("pvp/heroOtherOperationUI", "pvp_won"),
    Trial<BattleUI, ShowPulledItem>("gve/pulledItem", "workshop"),
    Trial<BattleUI, ShowPage<0>>("gve/heroBuffs", "workshop"),
    Trial<BattleUI, ShowPage<2>>("train/heroPropertyTips", "skills"),
    Trial<BattleUI, ShowCard>("train/shopOperationUI", "skills"),
    Trial<BattleUI, ShowDamage>("train/damageTipsUI", "equipment"),
    Trial<BattleUI, ShowWishes>("train/wishListUI", "gve_won"),
    Trial<BattleUI, ShowExchange>("train/heroReplacementUI", "skills"),
    Trial<BattleUI, ShowLesson>("train/heroTutorialUI", "skills"),
    Trial<BattleUI, ShowTip>("train/battleAllTipsUI", "skills"),
};

}  // namespace

namespace features {
extern const Feature skills_trials{.trials = trials};
}

}  // namespace game
