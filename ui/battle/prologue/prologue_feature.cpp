#include "app/feature.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/items/shop_config_manager.h"
#include "ui/battle/bench/hero_back_pack_ui.h"
#include "ui/battle/bonds/gve_fetter_ui.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/equipment/pvp_drop_equipment_ui.h"
#include "ui/battle/heroes/hero_operation_ui.h"
#include "ui/battle/hud/battle_ui.h"
#include "ui/battle/hud/enemy_icon_ui.h"
#include "ui/battle/making/equip_synthesis_main_ui.h"
#include "ui/battle/perks/hykes_select_ui.h"
#include "ui/battle/shops/shop_ui.h"

namespace game {

namespace {

constexpr CanvasRow canvases[] = {SceneCanvas<SinglePrologueBattleSceneCanvasUI>("single_prologue", -1)};

void ShowWearing(SinglePrologueBattleUI& hud) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || me->heroInBattleSMID.Count() == 0) return;
    hud.operationUI->Open(me->heroInBattleSMID[0]);
    hud.equipment_big_bp_ui->Open();
}

void FillBackpack(HeroBigBackPackUI& screen) {
    PlayerInGameVO* me = PlayerInGameManager::GetPlayer(BattleUserDBManager::Instance().current_session_id);
    if (!me) return;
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
void ShowMerging(EquipSynthesisMainUI& screen) {
    screen.Open({});
}
void ShowFetters(GveFetterUI& screen) {
    screen.OpenFetterUI();
}
void ShowPerks(HykesSelectUI& screen) {
    constexpr int32_t perks[] = {1, 2, 3};
    screen.Open(tolvi::FixedArray<int32_t>(perks));
    screen.OnSelectHykes(1);
}

// Each panel alone, over the recorded battle: ./run --screen single_prologue/shop_new_ui
constexpr TrialRow trials[] = {
    Trial<ShopUI>("single_prologue/shop_new_ui"),
    Trial<HeroBackPackUI>("single_prologue/hero_bp_ui"),
    Trial<EnemyIconUI>("single_prologue/enemyIconUI"),
    Trial<HeroBigBackPackUI, FillBackpack>("single_prologue/equipment_big_bp_ui", "equipment"),
    Trial<EquipSynthesisMainUI, ShowMerging>("single_prologue/equipSynthesisMainUI", "equipment"),
    Trial<GveFetterUI, ShowFetters>("single_prologue/fetter_ui", "gve_won"),
    Trial<HykesSelectUI, ShowPerks>("single_prologue/hykesSelectUI"),
    Trial<PvpDropEquipmentUI, ShowLoot>("single_prologue/pvpDropEquipment", "equipment"),
    Trial<SinglePrologueBattleUI, ShowWearing>("single_prologue/equipment", "equipment"),
};

}  // namespace

namespace features {
extern const Feature prologue{.canvases = canvases, .trials = trials};
}

}  // namespace game
