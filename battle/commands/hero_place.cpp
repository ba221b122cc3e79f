#include <algorithm>

#include "battle/combat/heroes/ditai_manager.h"
#include "battle/combat/unit_events.h"
#include "battle/commands/in_game_shop_manager.h"
#include "battle/commands/placing.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/battle_data.h"
#include "battle/players/player_events.h"
#include "battle/players/room_players.h"
#include "battle/players/tower_players.h"
#include "config/managers/heroes/hero_utils.h"

// How the players of each mode place heroes and take them back.
namespace game {

namespace {

enum DialogType : int32_t { PUT_HERO = 2 };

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

const HeroDataVO* FindInHand(const Actor& actor, int32_t skin_id, int32_t ditai_index) {
    const bool has_it = actor && actor.vo->hero_backpack.Contains(skin_id);
    return has_it ? FindPlaceable(actor, skin_id, ditai_index) : nullptr;
}

// A card of the hand goes to the field.
int32_t PlaceFromHand(const Actor& actor, const HeroDataVO& config, const HeroPlacing& placing) {
    actor.vo->hero_backpack.Remove(placing.skin_id);
    const int32_t smid = InGameShopManager::Instance().MakeHeroGoBattle(actor.session_id, placing);
    ShowPlaced(actor, smid, config, placing.ditai_index);
    actor.Refresh();
    return 1;
}

// The hero goes, and its card comes back.
int32_t TakeBack(const Actor& actor, int32_t hero_smid, int32_t card) {
    InGameShopManager::Instance().ClearHeroFromBattle(actor.session_id, hero_smid);
    actor.vo->hero_backpack.Add(card);
    actor.Refresh();
    return 1;
}

// Where players have all their heroes in the hand, they place them with all stars.
HeroPlacing WithAllStars(const Actor& actor, int32_t skin_id, int32_t ditai_index) {
    return {.skin_id = skin_id,
            .star = BATTLE_DEFINE::HERO_MAX_STAR,
            .level = actor.vo->GetHeroLevel(skin_id),
            .quality = actor.vo->GetHeroQuality(skin_id),
            .ditai_index = ditai_index};
}

// What the player's card of this hero is called in a battle; -1 without one.
int32_t CardOf(const Actor& actor, int32_t hero_skin_id) {
    const BattleData* rules = BattleData::Of(actor.vo->game_mode);
    const bool is_hero = HeroConfigManager::Instance().GetSkinDict().Has(hero_skin_id);
    const int32_t card =
        rules && is_hero ? rules->Cards().GetCardConfigID(actor.session_id, hero_skin_id) : -1;
    return card == -1 ? -1 : HeroConfigManager::Instance().GetSpecialHeroBattleId(card);
}

}  // namespace

const HeroDataVO* FindPlaceable(const Actor& actor, int32_t skin_id, int32_t ditai_index) {
    if (!actor || skin_id == -1 || !DitaiManager::Instance().Has(ditai_index)) return nullptr;
    if (!PlayerInGameManager::Instance()->ThisDitaiCanPut(ditai_index)) return nullptr;
    const HeroDataVO* config = HeroConfigManager::Instance().GetHeroData(skin_id);
    return config && actor.vo->population >= config->population ? config : nullptr;
}

void ShowPlaced(const Actor& actor, int32_t hero_smid, const HeroDataVO& config, int32_t ditai_index) {
    Show(EVENT_DEFINE::HERO_MODE_ADD, hero_smid);
    const DiTaiConfigVO* pad = DitaiManager::Instance().GetDitaiConfigVO(ditai_index);
    if (!pad || !actor.IsLocal() || !BattleSettingManager::Instance().GetIsAllianceMessage()) return;
    Show(EVENT_DEFINE::HERO_ALLIANCE_MESSAGE, hero_smid, static_cast<int32_t>(PUT_HERO));
    Show(EVENT_DEFINE::HERO_POPULATION_TIP, config.population,
         engine::FixedVec3{pad->pos_x, pad->pos_y, pad->pos_z});
}

// Towers and stones are alike.
int32_t InGameShopManager::TowerGoBattleFromBackPack(int32_t session_id, int32_t skin_id,
                                                     int32_t ditai_index) {
    const Actor actor(session_id);
    auto* player = dynamic_cast<TowerPlayerInGameVO*>(actor.vo);
    if (!player || player->EquipmentIsFull()) return 0;
    const HeroDataVO* config = FindInHand(actor, skin_id, ditai_index);
    if (!config) return 0;
    const S2C_TowerBattleHeroInfo* card = player->hero_dict.Find(HeroUtils::GetHeroOriginalId(skin_id));
    if (!card) return 0;
    PlaceFromHand(actor, *config,
                  {.skin_id = skin_id,
                   .star = card->star,
                   .level = card->max_level,
                   .quality = card->quality,
                   .ditai_index = ditai_index,
                   .onGotoBattle = [&](BasicHero& hero) { Dress(actor, hero, *card); }});
    actor.Tell(EVENT_DEFINE::REFRESH_EQUIP_DRESS);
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
    TakeBack(actor, hero_in_battle_sm_id, card->id);
    actor.Tell(EVENT_DEFINE::REFRESH_HERO_GROUND);
    return 1;
}

int32_t InGameShopManager::StoneSellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id) {
    return TowerSellHeroFromBattle(session_id, hero_in_battle_sm_id);
}

// Stories.

int32_t InGameShopManager::StoryGoBattleFromBackPack(int32_t session_id, int32_t skin_id,
                                                     int32_t ditai_index) {
    const Actor actor(session_id);
    const HeroDataVO* config = FindInHand(actor, skin_id, ditai_index);
    if (!config) return 0;
    return PlaceFromHand(actor, *config, WithAllStars(actor, skin_id, ditai_index));
}

// A hero of an earlier part of the story, with what it wore then.
int32_t InGameShopManager::StoryPutBattleHeroGoBattle(int32_t session_id, int32_t skin_id, int32_t hero_star,
                                                      int32_t ditai_index,
                                                      const std::vector<int32_t>& equips) {
    const Actor actor(session_id);
    if (!actor) return 0;
    const int32_t card = CardOf(actor, skin_id);
    const HeroDataVO* config = FindPlaceable(actor, card, ditai_index);
    if (!config) return 0;
    const auto items = actor.vo->equipment_backpack.GetReadOnlyArray();
    HeroPlacing placing = WithAllStars(actor, card, ditai_index);
    placing.star = std::clamp(hero_star, 0, BATTLE_DEFINE::HERO_MAX_STAR);
    placing.onGotoBattle = [&](BasicHero& hero) {
        for (const int32_t config_id : equips) {
            const Equipment item =
                items.Find([&](const Equipment& one) { return one->equipment_config_id == config_id; });
            if (item) LoadEquipment(session_id, hero.SMID(), item->smid, -1);
        }
    };
    return PlaceFromHand(actor, *config, placing);
}

int32_t InGameShopManager::StorySellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id) {
    const Actor actor(session_id);
    const engine::Shared<BasicHero> hero = actor ? actor.OwnHero(hero_in_battle_sm_id) : nullptr;
    if (!hero) return 0;
    return TakeBack(actor, hero_in_battle_sm_id,
                    HeroConfigManager::Instance().GetSpecialHeroBattleId(hero->skin_id));
}

// Battles against a boss. Where the heroes stood is kept for its end.

int32_t InGameShopManager::PveGoBattleFromBackPack(int32_t session_id, int32_t skin_id, int32_t ditai_index) {
    const Actor actor(session_id);
    auto* player = dynamic_cast<PvePlayerInGameVO*>(actor.vo);
    if (!player || !StoryGoBattleFromBackPack(session_id, skin_id, ditai_index)) return 0;
    player->pve_hero_dic.Change([&](auto& pads) { pads[skin_id] = ditai_index; });
    return 1;
}

int32_t InGameShopManager::PveSellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id) {
    const Actor actor(session_id);
    auto* player = dynamic_cast<PvePlayerInGameVO*>(actor.vo);
    const engine::Shared<BasicHero> hero = player ? actor.OwnHero(hero_in_battle_sm_id) : nullptr;
    const int32_t card = hero ? CardOf(actor, hero->skin_id) : -1;
    if (card == -1) return 0;
    player->pve_hero_dic.Change([&](auto& pads) { pads.erase(card); });
    return TakeBack(actor, hero_in_battle_sm_id, card);
}

// In place of all that are there, one in each frame.
int32_t InGameShopManager::PveHerosGoBattleFromBackPack(int32_t session_id,
                                                        const std::vector<int32_t>& hero_config_ids,
                                                        const std::vector<int32_t>& ditai_indexs) {
    const Actor actor(session_id);
    if (!dynamic_cast<PvePlayerInGameVO*>(actor.vo)) return 0;
    const auto field = actor.vo->heroInBattleSMID.GetReadOnlyArray();
    for (int32_t i = field.Count() - 1; i >= 0; --i) PveSellHeroFromBattle(session_id, field[i]);
    const size_t pads = static_cast<size_t>(DitaiManager::Instance().GetDitaiLength());
    const size_t count = std::min({hero_config_ids.size(), ditai_indexs.size(), pads});
    for (size_t i = 0; i < count; ++i) {
        const int32_t skin_id = hero_config_ids[i], pad = ditai_indexs[i];
        DelayFrameManager::Instance().AddAction(
            TimeUtils::GetCurrentTimeIndex() + static_cast<int32_t>(i) + 1,
            [=] { Instance().PveGoBattleFromBackPack(session_id, skin_id, pad); });
    }
    return 1;
}

}  // namespace game
