// For --screen: the panels of equipment and what is made of it, mostly over a training battle where players
// have all of it.
#include "app/feature.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/equipment/magic_formations.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/pvp_random_events.h"
#include "battle/players/pvp_players.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/render/world/camera.h"
#include "ui/battle/bonds/gve_fetter_ui.h"
#include "ui/battle/equipment/equip_share_ui.h"
#include "ui/battle/equipment/equipment_drop.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/equipment/pvp_drop_equipment_ui.h"
#include "ui/battle/formations/gve_recommond_battle_arrays_ui.h"
#include "ui/battle/formations/magic_formation_ui.h"
#include "ui/battle/hud/battle_ui.h"
#include "ui/battle/making/alchemy_synthesis_ui.h"
#include "ui/battle/making/equip_synthesis_main_ui.h"
#include "ui/battle/making/equip_synthesis_ui.h"
#include "ui/battle/making/synthesis_result_show_ui.h"
#include "ui/battle/perks/hykes_select_ui.h"
#include "ui/battle/perks/option_vote.h"
#include "ui/battle/shops/equip_and_soul_shop_ui.h"
#include "ui/battle/shops/special_shop_ui.h"
#include "ui/battle/units/hero_mode_manager.h"

namespace game {

namespace {

void ShowMerging(EquipSynthesisMainUI& screen) {
    const auto owned = OwnPlayer::Vo()->equipment_backpack.GetReadOnlyArray();
    int32_t chosen = 0;
    for (const Equipment& item : owned) {
        if (item->level == 2 && ++chosen <= 3) screen.equipSynthesisUI->ChooseItem(item);
    }
}
void ShowMerged(EquipSynthesisMainUI& screen) {
    screen.synthesisResultShowUI->Open(EquipmentLook::OfConfig(103), Making::Better);
}
void ShowSmelting(EquipSynthesisMainUI& screen) {
    screen.SetPage(1);
}

void ShowWearing(BattleUI& hud) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || me->heroInBattleSMID.Count() == 0) return;
    hud.ShowHero(me->heroInBattleSMID[0]);
    hud.equipment_big_bp_ui->Open();
}
void FillBackpack(HeroBigBackPackUI& screen) {
    PlayerInGameVO* me = PlayerInGameManager::GetPlayer(OwnPlayer::Vo()->session_id);
    const std::vector<int32_t>& ids = ShopConfigManager::Instance().GetEquipmentDict().Keys();
    for (size_t i = 0; !me->EquipmentIsFull(); ++i)
        me->equipment_backpack.Add(InGameShopManager::CreatEqipment(ids[i % ids.size()]));
    me->RefreshEquipment();
    screen.Choose(me->equipment_backpack[0]);
}
void ShowLoot(PvpDropEquipmentUI& screen) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (me && me->equipment_key.Count() > 1) screen.ChooseItem(me->equipment_key[1]);
}
void ShowFormulas(BattleUI& hud) {
    ShowWearing(hud);
    HeroBigBackPackUI& backpack = *hud.equipment_big_bp_ui;
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return;
    const auto sword = [](const Equipment& item) { return item->equipment_config_id == 102; };
    backpack.Choose(me->equipment_backpack.GetReadOnlyArray().Find(sword));
    backpack.OpenFormulas();
}
void ShowRecommended(BattleUI& hud) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || me->heroInBattleSMID.Count() == 0) return;
    hud.ShowHero(me->heroInBattleSMID[0]);
    hud.equipment_big_bp_ui->btn_recommend->clicked.Raise();
}
void ShowOffersBesideIt(BattleUI& hud) {
    PlayerInGameVO* me = PlayerInGameManager::GetPlayer(OwnPlayer::Vo()->session_id);
    me->vip_add_heros.Add(600100);
    me->RefreshScreen();
    hud.equipment_big_bp_ui->Open();
}
void ShowWorn(BattleUI& hud) {
    hud.equipment_big_bp_ui->Open();
    hud.equipment_big_bp_ui->EquipListOnClick();
}
// A bond, and one of its heroes.
void ShowBonds(BattleUI& hud) {
    hud.OpenLeftPanel(*hud.fetter_ui);
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || me->has_compose_fetter_list.Get()->empty()) return;
    const Bond bond = Bond::Of(*me->has_compose_fetter_list.Get()->begin());
    if (!bond.Members().empty()) hud.ShowHeroDetail(bond.Members()[0], ShopOperationOpenType::none);
}
void ShowAlchemy(EquipSynthesisMainUI& screen) {
    screen.SetPage(2);
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || !me->alchemy) return;
    for (int32_t i : {3, 0})
        screen.alchemySynthesisUI->ChooseItem(me->alchemy->alchemy_equipment_backpack[i]);
}
void ShowAlchemyHandbook(BattleUI& hud) {
    hud.equipSynthesisMainUI->OpenAlchemy(nullptr);
    hud.equipSynthesisMainUI->alchemySynthesisUI->btn_handbook->clicked.Raise();
}
void ShowAlchemyWorn(EquipSynthesisMainUI& screen) {
    ShowAlchemy(screen);
    screen.alchemySynthesisUI->EquipListOnClick();
}
void ShowAlchemyOfHero(BattleUI& hud) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || !me->alchemy || me->heroInBattleSMID.Count() == 0) return;
    const Equipment item = me->alchemy->alchemy_equipment_backpack[0];
    PutOn(item, EquipmentAdvice::Best(*me, *item)).Do();
    hud.ShowHero(me->heroInBattleSMID[0]);
    hud.equipSynthesisMainUI->OpenAlchemy(item);
}
constexpr int32_t first_formation = 2300001;
void FillFormation(MagicFormationUI& screen) {
    PlayerInGameVO* me = PlayerInGameManager::GetPlayer(OwnPlayer::Vo()->session_id);
    for (int32_t place = 0; const int32_t stone : {12, 22, 22}) {
        const Anima anima = InGameShopManager::CreatAnima(stone);
        me->anima_backpack.Add(anima);
        InGameShopManager::PutAnimaIntoMagicFormation(me->session_id, anima->sm_id, first_formation, place++);
    }
    screen.OpenMagicFormation(first_formation);
}
void PullFormation(BattleUI& hud) {
    hud.magicFormationUI->Open({});
    FillFormation(*hud.magicFormationUI);
    // Waits until the camera has come to its place.
    hud.CallLater(0.5f, [&hud] {
        const HeroModel* hero = HeroModeManager::Instance().GetModel(OwnPlayer::Vo()->heroInBattleSMID[0]);
        const engine::Vec3 place = hero ? hero->Place() : engine::Vec3();
        hud.magicFormationUI->LightPads(first_formation, engine::Camera::Main()->ToScreen(place).XY());
    });
}
void ShowOtherFormation(MagicFormationUI& screen) {
    screen.OpenMagicFormation(first_formation + 1);
}
void ShowHandbook(BattleUI& hud) {
    hud.magicFormationUI->OpenHandbook();
}
void ShowSouls(EquipAndSoulShopUI& screen) {
    screen.SetChosedUI(1);
}
void ShowTowers(EquipAndSoulShopUI& screen) {
    screen.SetChosedUI(2);
}

void ShowSharedHero(EquipShareUI& screen) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return;
    const std::vector<ShareHeroVO> heroes =
        PlayerInGameManager::Instance()->GetShareHeroList(me->is_blue_team);
    if (!heroes.empty()) screen.Choose(heroes[0].share_herosmid);
}

void ShowVote(OptionVote&) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return;
    constexpr int32_t undecided = 0;  // somebody who never votes
    std::vector<int32_t> players = BattleUserDBManager::Instance().userDB.sites;
    players.push_back(undecided);
    PvpRandomEventsManager& events = PvpRandomEventsManager::Instance();
    events.Init(1, tolvi::FixedArray<int32_t>(players), GameRandomEventType::god_bless);
    const auto offer = events.GetCurrentGodBlessList();
    for (const int32_t player : players) {
        if (player != undecided) events.ChooseGodBless(player, offer[player == me->session_id ? 1 : 2]);
    }
}

void OfferManyPerks(BattleUI& hud) {
    const int32_t perks[] = {1, 2, 3, 4, 5, 6, 7};
    hud.hykesSelectUI->Open(tolvi::FixedArray<int32_t>(perks));
    hud.hykesSelectUI->OnSelectHykes(1);
}
void OfferFinalReward(BattleUI&) {
    if (auto* players = PlayerInGameManager::GetInstance<PvpPlayerInGameManager>())
        players->PopupFinalReward();
}

constexpr std::string_view workshop = "workshop";

constexpr TrialRow trials[] = {
    Trial<HeroBigBackPackUI, FillBackpack>("single_prologue/equipment_big_bp_ui", "equipment"),
    Trial<EquipSynthesisMainUI>("single_prologue/equipSynthesisMainUI", "equipment"),
    Trial<PvpDropEquipmentUI, ShowLoot>("single_prologue/pvpDropEquipment", "equipment"),
    Trial<BattleUI, ShowWearing>("single_prologue/equipment", "equipment"),
    Trial<BattleUI>("gve/hud", workshop),
    Trial<EquipSynthesisMainUI>("gve/equipSynthesisMainUI", workshop),
    Trial<EquipSynthesisMainUI, ShowMerging>("gve/merging", workshop),
    Trial<EquipSynthesisMainUI, ShowMerged>("gve/synthesisResultShowUI", workshop),
    Trial<EquipSynthesisMainUI, ShowSmelting>("gve/smeltEquipmentPopUI", workshop),
    Trial<EquipAndSoulShopUI>("gve/equipShopUI", workshop),
    Trial<EquipAndSoulShopUI, ShowSouls>("gve/soulShopUI", workshop),
    Trial<EquipAndSoulShopUI, ShowTowers>("gve/goldTowerUI", workshop),
    Trial<SpecialShopUI>("gve/specialShopUI", workshop),
    Trial<BattleUI, ShowWearing>("gve/equipment", workshop),
    Trial<BattleUI, ShowFormulas>("gve/equipTipsSmeltUI", workshop),
    Trial<BattleUI, ShowRecommended>("gve/equipmentRecommendUI", workshop),
    Trial<BattleUI, ShowOffersBesideIt>("gve/heroOffersUI", workshop),
    Trial<BattleUI, ShowWorn>("gve/equipmentLoadListUI", workshop),
    Trial<BattleUI, ShowBonds>("gve/gveFetterHeroInfoUI", "bonds"),
    Trial<GveRecommondBattleArraysMainUI>("gve/gveRecommondBattleArraysMainUI", "bonds"),
    Trial<MagicFormationUI>("gve/magicFormationUI", workshop),
    Trial<MagicFormationUI, FillFormation>("gve/fullFormation", workshop),
    Trial<MagicFormationUI, ShowOtherFormation>("gve/otherFormation", workshop),
    Trial<BattleUI, PullFormation>("gve/pulledFormation", workshop),
    Trial<BattleUI, ShowHandbook>("gve/magicFormationHandbookUI", workshop),
    Trial<EquipShareUI>("gve/equipShareUI", workshop),
    Trial<EquipShareUI, ShowSharedHero>("gve/heroCardDescUI", workshop),
    Trial<OptionVote, ShowVote>("pvp/optionVote", "pvp_won"),
    Trial<BattleUI, OfferManyPerks>("gve/selectHykesUI", workshop),
    Trial<BattleUI, OfferFinalReward>("pvp/finalReward", "pvp_won"),
    Trial<EquipSynthesisMainUI, ShowAlchemy>("endless/alchemySynthesisUI", "alchemy"),
    Trial<BattleUI, ShowAlchemyHandbook>("endless/alchemyHandBookSmallUI", "alchemy"),
    Trial<BattleUI, ShowAlchemyOfHero>("endless/alchemyOfHero", "alchemy"),
    Trial<EquipSynthesisMainUI, ShowAlchemyWorn>("endless/alchemyEquipmentLoadListUI", "alchemy"),
};

}  // namespace

namespace features {
extern const Feature equipment_trials{.trials = trials};
}

}  // namespace game
