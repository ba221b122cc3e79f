// For --screen: the screen of battles, and what is offered there.
#include "app/feature.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/gve_players.h"
#include "ui/battle/effects/crystal_fall.h"
#include "ui/battle/hud/battle_ui.h"
#include "ui/battle/hud/boss_hp_ui.h"
#include "ui/battle/hud/energy_bar_ui.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/hud/scene_animator.h"
#include "ui/battle/notices/battle_condition_ui.h"
#include "ui/battle/perks/hykes_chosed_ui.h"
#include "ui/battle/shops/battle_buy_first_charge_ui.h"
#include "ui/battle/shops/battle_buy_vip_ui.h"
#include "ui/battle/shops/resource_preview_ui.h"
#include "ui/battle/shops/shop_ui.h"

namespace game {

namespace {

constexpr double long_enough = 3600;  // seconds, to look at it

void ShowExp(SceneAnimator& message) {
    message.Init("", "show", "+2", long_enough);
}
void ShowLevelUp(PopLevelUpSceneAnimator& message) {
    message.SetSteps({80, 20, 0, 0}, {60, 30, 10, 0});
    message.Init("", "show", "2", long_enough);
}

void ShowCharging(EnergyBarUI& bar) {
    bar.energy_gob.SetActive(true);
    bar.own_shandian.SetActive(true);
}

// Shows the offer as a beginner sees it who has never paid.
void OfferFirstCharge(BattleUI&) {
    BattleUserDBManager::Instance().userDB.current_game_mode = GameMode::gve;
    Store<FunctionOpening>().open_first_pay_reward_battle = true;
    Store<Offers>().battle_has_bought = false;
    Store<FunctionOpening>().open_vip_resource = true;
    OwnPlayer::Current().changed.Raise();
}
void ShowBoss(BattleUI& hud) {
    constexpr int32_t perk = 1;
    hud.gveFinalBossHpUI->Open(1'000'000, 3);
    hud.hykesChosedUI->Open(perk);
}
void OpenConditions(BattleUI& hud) {
    hud.battleConditionUI->Open();
}
void PutCardsAway(BattleUI& hud) {
    hud.shop_new_ui->HideShopUI();
}

// Shows the panel as a player sees it who has fought without a card for a while.
void MissResources(VipResourcePreviewUI& preview) {
    if (auto* me =
            dynamic_cast<GvePlayerInGameVO*>(PlayerInGameManager::GetPlayer(OwnPlayer::Vo()->session_id))) {
        me->vip_preview_gold = 46;
        me->vip_preview_soul = 12;
        me->vip_preview_equipment.Set(InGameShopManager::CreatEqipment(102));
    }
    preview.Open();
}
void OfferLastCard(NewbieResourcePreviewUI& preview) {
    preview.Open();
}
void OfferCards(BattleBuyVipUI& offer) {
    offer.Open();
}
void OpenFirstCharge(BattleBuyFirstChargeUI& offer) {
    Store<UserCurrentDBVO>().create_time = Server::Now();
    offer.Open();
}

// As the winner of a duel sees it.
void BreakRedCrystal(BattleUI&) {
    BreakCrystal(false);
}

constexpr TrialRow trials[] = {
    // Modes that share this hud. A mode with a hud of its own has such an address beside its canvas.
    Trial<BattleUI>("pvp/hud"),
    Trial<BattleUI, BreakRedCrystal>("pvp/victory", "pvp_won"),
    Trial<BattleUI, OfferFirstCharge>("gve/first_charge", "workshop"),
    Trial<BattleUI, PutCardsAway>("single_prologue/cards_away"),
    Trial<BattleUI, ShowBoss>("gve/boss", "gve_won"),
    Trial<BattleUI>("angle_and_demon/hud", "angels_won"),
    Trial<BattleUI, OpenConditions>("angle_and_demon/conditions", "angels_won"),
    Trial<EnergyBarUI, ShowCharging>("pvp/energy", "pvp_won"),
    Trial<BattleUI>("mgve/hud"),
    Trial<BattleUI>("endless/hud"),
    Trial<BattleUI>("bsyz/hud"),
    Trial<BattleBuyFirstChargeUI, OpenFirstCharge>("test/battle_first_charge"),
    Trial<BattleBuyVipUI, OfferCards>("gve/buy_vip", "workshop"),
    Trial<VipResourcePreviewUI, MissResources>("gve/vip_resource", "workshop"),
    Trial<NewbieResourcePreviewUI, OfferLastCard>("gve/newbie_resource", "workshop"),
    // What the PopulationBlock tells, by the same addresses.
    Trial<SceneAnimator, ShowExp>("FX/UI_texiao/song_ge_tan_zi2"),
    Trial<PopLevelUpSceneAnimator, ShowLevelUp>("FX/UI_texiao/song_ge_tan_zi"),
};

}  // namespace

namespace features {
extern const Feature hud_trials{.trials = trials};
}

}  // namespace game
