#include <algorithm>

#include "battle/combat/heroes/ditai_manager.h"
#include "battle/commands/actor.h"
#include "battle/commands/in_game_shop_manager.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/players/tower_players.h"
#include "config/managers/hero_utils.h"

// How the players of each mode place heroes and take them back.
namespace game {

namespace {

enum DialogType : int32_t { PUT_HERO = 2 };

void ShowPlaced(const Actor& actor, int32_t hero_smid, const HeroDataVO& config, int32_t ditai_index) {
    Show("HERO_MODE_ADD", hero_smid);
    const DiTaiConfigVO* pad = DitaiManager::Instance().GetDitaiConfigVO(ditai_index);
    if (!pad || !actor.IsLocal() || !BattleSettingManager::Instance().GetIsAllianceMessage()) return;
    Show("HERO_ALLIANCE_MESSAGE", hero_smid, static_cast<int32_t>(PUT_HERO));
    Show("HERO_POPULATION_TIP", config.population, engine::FixedVec3{pad->pos_x, pad->pos_y, pad->pos_z});
}

// What the hero wears in the tower is made anew for each time that it is placed.
void Dress(const Actor& actor, const BasicHero& hero, const S2C_TowerBattleHeroInfo& card) {
    InGameShopManager& shop = InGameShopManager::Instance();
    std::vector<int32_t> slots = card.wearing_equips.Keys();
    std::sort(slots.begin(), slots.end());
    for (const int32_t slot : slots) {
        const Equipment item = shop.CreatEqipment(card.wearing_equips.At(slot));
        if (!item) continue;
        actor.vo->equipment_backpack.Add(item);
        shop.LoadEquipment(actor.session_id, hero.SMID(), item->smid, -1);
    }
}

}  // namespace

// Towers and stones are alike.
int32_t InGameShopManager::TowerGoBattleFromBackPack(int32_t session_id, int32_t skin_id,
                                                     int32_t ditai_index) {
    const Actor actor(session_id);
    auto* player = dynamic_cast<TowerPlayerInGameVO*>(actor.vo);
    if (!player || !DitaiManager::Instance().Has(ditai_index)) return 0;
    if (!PlayerInGameManager::Instance()->ThisDitaiCanPut(ditai_index)) return 0;
    if (player->EquipmentIsFull()) return 0;
    if (skin_id == -1 || !player->hero_backpack.Contains(skin_id)) return 0;
    const HeroDataVO* config = HeroConfigManager::Instance().GetHeroData(skin_id);
    const S2C_TowerBattleHeroInfo* card = player->hero_dict.Find(HeroUtils::GetHeroOriginalId(skin_id));
    if (!config || !card || player->population < config->population) return 0;

    player->hero_backpack.Remove(skin_id);
    const int32_t smid =
        MakeHeroGoBattle(session_id, {.skin_id = skin_id,
                                      .star = card->star,
                                      .level = card->max_level,
                                      .quality = card->quality,
                                      .ditai_index = ditai_index,
                                      .onGotoBattle = [&](BasicHero& hero) { Dress(actor, hero, *card); }});
    ShowPlaced(actor, smid, *config, ditai_index);
    actor.Tell("REFRESH_EQUIP_DRESS");
    actor.Refresh();
    return 1;
}

int32_t InGameShopManager::StoneGoBattleFromBackPack(int32_t session_id, int32_t skin_id,
                                                     int32_t ditai_index) {
    return TowerGoBattleFromBackPack(session_id, skin_id, ditai_index);
}

int32_t InGameShopManager::TowerSellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id) {
    const Actor actor(session_id);
    auto* player = dynamic_cast<TowerPlayerInGameVO*>(actor.vo);
    if (!player) return 0;
    const engine::Shared<BasicHero> hero = actor.OwnHero(hero_in_battle_sm_id);
    const S2C_TowerBattleHeroInfo* card = hero ? player->hero_dict.Find(hero->hero_original_id) : nullptr;
    if (!card) return 0;
    ClearHeroFromBattle(session_id, hero_in_battle_sm_id);
    player->hero_backpack.Add(card->id);
    actor.Tell("REFRESH_HERO_GROUND");
    actor.Refresh();
    return 1;
}

int32_t InGameShopManager::StoneSellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id) {
    return TowerSellHeroFromBattle(session_id, hero_in_battle_sm_id);
}

}  // namespace game
