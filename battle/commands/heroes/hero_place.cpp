#include "battle/commands/heroes/hero_place.h"

#include <algorithm>

#include "base/fake_random.h"
#include "battle/combat/heroes/ditai_manager.h"
#include "battle/combat/unit_events.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/commands/heroes/hero_place_commands.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/jskp_players.h"
#include "battle/players/player_events.h"
#include "battle/players/room_players.h"
#include "battle/players/tower_players.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/tutorials/tutorial_reports.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/heroes/hero_utils.h"

// How the players of each mode place heroes and take them back.
namespace game {

namespace {

// What the hero wears in the tower is made anew for each time that it is placed.
void Dress(const Actor& actor, const BasicHero& hero, const S2C_TowerBattleHeroInfo& card) {
    std::vector<int32_t> slots = card.wearing_equips.Keys();
    std::sort(slots.begin(), slots.end());
    for (const int32_t slot : slots) {
        const Equipment item = InGameShopManager::CreatEqipment(card.wearing_equips.At(slot));
        if (!item) continue;
        actor.vo->equipment_backpack.Add(item);
        InGameShopManager::LoadEquipment(actor.session_id, hero.SMID(), item->smid, -1);
    }
}

// A card of the hand goes to the field.
Refusal PlaceFromHand(const Actor& actor, const HeroPlacing& placing) {
    actor.vo->hero_backpack.Remove(placing.skin_id);
    const int32_t smid = InGameShopManager::MakeHeroGoBattle(actor.session_id, placing);
    ShowPlaced(actor, smid, *HeroConfigManager::Instance().GetHeroData(placing.skin_id), placing.ditai_index);
    actor.Refresh();
    return Refusal::none;
}

// The hero goes, and its card comes back.
Refusal TakeBack(const Actor& actor, int32_t hero_smid, int32_t card) {
    InGameShopManager::ClearHeroFromBattle(actor.session_id, hero_smid);
    actor.vo->hero_backpack.Add(card);
    actor.Refresh();
    return Refusal::none;
}

// Where players have all their heroes in the hand, they place them with all stars.
HeroPlacing WithAllStars(const Actor& actor, int32_t skin_id, int32_t ditai_index) {
    return {.skin_id = skin_id,
            .star = BATTLE_DEFINE::HERO_MAX_STAR,
            .level = actor.vo->GetHeroLevel(skin_id),
            .quality = actor.vo->GetHeroQuality(skin_id),
            .ditai_index = ditai_index};
}

Refusal WhyNotPlaceCard(const Actor& actor, int32_t skin_id, int32_t ditai_index) {
    if (actor && !actor.vo->hero_backpack.Contains(skin_id)) return Refusal::no_such_thing;
    return WhyNotPlace(actor, skin_id, ditai_index);
}

// What the player's card of this hero is called in a battle; -1 without one.
int32_t CardOf(const Actor& actor, int32_t hero_skin_id) {
    const BaseGameDataInBattleManager* rules = BaseGameDataInBattleManager::Of(actor.vo->game_mode);
    const bool is_hero = HeroConfigManager::Instance().HasHero(hero_skin_id);
    const int32_t card =
        rules && is_hero ? rules->Cards().GetCardConfigID(actor.session_id, hero_skin_id) : -1;
    return card == -1 ? -1 : HeroConfigManager::Instance().GetSpecialHeroBattleId(card);
}

}  // namespace

Refusal WhyNotPlace(const Actor& actor, int32_t skin_id, int32_t ditai_index) {
    if (!actor) return Refusal::no_such_player;
    const HeroDataVO* config = skin_id == -1 ? nullptr : HeroConfigManager::Instance().GetHeroData(skin_id);
    if (!config || !DitaiManager::Instance().Has(ditai_index)) return Refusal::no_such_thing;
    const DiTaiConfigVO* pad = DitaiManager::Instance().GetDitaiConfigVO(ditai_index);
    const bool is_on_own_side = pad && pad->is_blue_team == actor.vo->is_blue_team;
    if (IsMode(actor.vo->game_mode, ModeFamily::versus) && !is_on_own_side) return Refusal::not_yours;
    if (!PlayerInGameManager::Instance()->ThisDitaiCanPut(ditai_index)) return Refusal::pad_taken;
    return actor.vo->population < config->population ? Refusal::population_full : Refusal::none;
}

void ShowPlaced(const Actor& actor, int32_t hero_smid, const HeroDataVO& config, int32_t ditai_index) {
    ShowLive(EVENT_DEFINE::HERO_MODE_ADD, hero_smid);
    if (const auto hero = actor.OwnHero(hero_smid)) {
        TellTutorial(actor.session_id, EVENT_DEFINE::TUTORIAL_GOBATTLE_HERO, hero->skin_id, ditai_index);
        TellGuide(actor.session_id, EVENT_DEFINE::GUIDE_GOBATTLE_HERO, hero->skin_id, ditai_index);
    }
    const DiTaiConfigVO* pad = DitaiManager::Instance().GetDitaiConfigVO(ditai_index);
    if (!pad || !actor.IsLocal() || !BattleSettingManager::Instance().GetIsAllianceMessage()) return;
    Show(EVENT_DEFINE::HERO_ALLIANCE_MESSAGE, hero_smid, static_cast<int32_t>(DIALOG_TYPE::PUT_HERO));
    Show(EVENT_DEFINE::HERO_POPULATION_TIP, config.population,
         engine::FixedVec3{pad->pos_x, pad->pos_y, pad->pos_z});
}

// Towers and stones are alike.
Refusal InGameShopManager::TowerGoBattleFromBackPack(int32_t session_id, int32_t skin_id,
                                                     int32_t ditai_index) {
    const Actor actor(session_id);
    auto* player = dynamic_cast<TowerPlayerInGameVO*>(actor.vo);
    if (!player) return Refusal::no_such_player;
    if (player->EquipmentIsFull()) return Refusal::backpack_full;
    if (const Refusal refusal = WhyNotPlaceCard(actor, skin_id, ditai_index); refusal != Refusal::none)
        return refusal;
    const S2C_TowerBattleHeroInfo* card = player->hero_dict.Find(HeroUtils::GetHeroOriginalId(skin_id));
    if (!card) return Refusal::no_such_thing;
    PlaceFromHand(actor, {.skin_id = skin_id,
                          .star = card->star,
                          .level = card->max_level,
                          .quality = card->quality,
                          .ditai_index = ditai_index,
                          .onGotoBattle = [&](BasicHero& hero) { Dress(actor, hero, *card); }});
    actor.Tell(EVENT_DEFINE::REFRESH_EQUIP_DRESS);
    return Refusal::none;
}

Refusal InGameShopManager::StoneGoBattleFromBackPack(int32_t session_id, int32_t skin_id,
                                                     int32_t ditai_index) {
    return TowerGoBattleFromBackPack(session_id, skin_id, ditai_index);
}

Refusal InGameShopManager::TowerSellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id) {
    const Actor actor(session_id);
    auto* player = dynamic_cast<TowerPlayerInGameVO*>(actor.vo);
    if (!player) return Refusal::no_such_player;
    const engine::Shared<BasicHero> hero = actor.OwnHero(hero_in_battle_sm_id);
    const S2C_TowerBattleHeroInfo* card = hero ? player->hero_dict.Find(hero->hero_original_id) : nullptr;
    if (!card) return actor.WhyNotOwn(hero_in_battle_sm_id);
    TakeBack(actor, hero_in_battle_sm_id, card->id);
    // The next time that he is placed, what his card brings is made anew.
    for (const int32_t config_id : card->wearing_equips.Values()) {
        const Equipment item = player->equipment_backpack.GetReadOnlyArray().Find(
            [&](const Equipment& one) { return one->equipment_config_id == config_id; });
        player->equipment_backpack.Remove(item);
    }
    actor.Tell(EVENT_DEFINE::REFRESH_HERO_GROUND);
    return Refusal::none;
}

Refusal InGameShopManager::StoneSellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id) {
    return TowerSellHeroFromBattle(session_id, hero_in_battle_sm_id);
}

// Stories.

Refusal InGameShopManager::StoryGoBattleFromBackPack(int32_t session_id, int32_t skin_id,
                                                     int32_t ditai_index) {
    const Actor actor(session_id);
    if (const Refusal refusal = WhyNotPlaceCard(actor, skin_id, ditai_index); refusal != Refusal::none)
        return refusal;
    return PlaceFromHand(actor, WithAllStars(actor, skin_id, ditai_index));
}

// A hero of an earlier part of the story, with what it wore then.
Refusal InGameShopManager::StoryPutBattleHeroGoBattle(int32_t session_id, int32_t skin_id, int32_t hero_star,
                                                      int32_t ditai_index,
                                                      const std::vector<int32_t>& equips) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const int32_t card = CardOf(actor, skin_id);
    if (const Refusal refusal = WhyNotPlace(actor, card, ditai_index); refusal != Refusal::none)
        return refusal;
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
    return PlaceFromHand(actor, placing);
}

Refusal InGameShopManager::StorySellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id) {
    const Actor actor(session_id);
    const engine::Shared<BasicHero> hero = actor ? actor.OwnHero(hero_in_battle_sm_id) : nullptr;
    if (!hero) return actor.WhyNotOwn(hero_in_battle_sm_id);
    return TakeBack(actor, hero_in_battle_sm_id,
                    HeroConfigManager::Instance().GetSpecialHeroBattleId(hero->skin_id));
}

// Battles against a boss. Where the heroes stood is kept for its end.

Refusal InGameShopManager::PveGoBattleFromBackPack(int32_t session_id, int32_t skin_id, int32_t ditai_index) {
    const Actor actor(session_id);
    auto* player = dynamic_cast<PvePlayerInGameVO*>(actor.vo);
    if (!player) return Refusal::no_such_player;
    const Refusal refusal = StoryGoBattleFromBackPack(session_id, skin_id, ditai_index);
    if (refusal == Refusal::none)
        player->pve_hero_dic.Change([&](auto& pads) { pads[skin_id] = ditai_index; });
    return refusal;
}

Refusal InGameShopManager::PveSellHeroFromBattle(int32_t session_id, int32_t hero_in_battle_sm_id) {
    const Actor actor(session_id);
    auto* player = dynamic_cast<PvePlayerInGameVO*>(actor.vo);
    const engine::Shared<BasicHero> hero = player ? actor.OwnHero(hero_in_battle_sm_id) : nullptr;
    const int32_t card = hero ? CardOf(actor, hero->skin_id) : -1;
    if (card == -1) return actor.WhyNotOwn(hero_in_battle_sm_id);
    player->pve_hero_dic.Change([&](auto& pads) { pads.erase(card); });
    return TakeBack(actor, hero_in_battle_sm_id, card);
}

// In place of all that are there, one in each frame.
Refusal InGameShopManager::PveHerosGoBattleFromBackPack(int32_t session_id,
                                                        const std::vector<int32_t>& heroes_and_pads) {
    const Actor actor(session_id);
    if (!dynamic_cast<PvePlayerInGameVO*>(actor.vo)) return Refusal::no_such_player;
    const auto field = actor.vo->heroInBattleSMID.GetReadOnlyArray();
    for (int32_t i = field.Count() - 1; i >= 0; --i) PveSellHeroFromBattle(session_id, field[i]);
    const size_t pads = static_cast<size_t>(DitaiManager::Instance().GetDitaiLength());
    const size_t count = std::min(heroes_and_pads.size() / 2, pads);
    for (size_t i = 0; i < count; ++i) {
        const int32_t skin_id = heroes_and_pads[2 * i], pad = heroes_and_pads[2 * i + 1];
        DelayFrameManager::Instance().AddAction(
            TimeUtils::GetCurrentTimeIndex() + static_cast<int32_t>(i) + 1,
            [=] { PveGoBattleFromBackPack(session_id, skin_id, pad); });
    }
    return Refusal::none;
}

// Monsters against cities. The heroes who defend them are those of the level, a group in each frame, and each
// stands on one of the pads of the group.

Refusal InGameShopManager::JSKPHerosGoBattleFromBackPack(int32_t session_id) {
    const Actor actor(session_id);
    if (!dynamic_cast<JSKPPlayerInGameVO*>(actor.vo)) return Refusal::no_such_player;
    const JSKPBattleConfigManager& table = JSKPBattleConfigManager::Instance();
    const std::vector<std::vector<int32_t>>& groups = table.GetBattleHeros(actor.vo->battle_level);
    int32_t frame = TimeUtils::GetCurrentTimeIndex();
    for (size_t i = 0; i < groups.size(); ++i) {
        ++frame;
        const std::vector<int32_t>& pads =
            ItemAt(table.GetTargetDitai(actor.vo->battle_level), static_cast<int32_t>(i));
        const size_t count = std::min(groups[i].size(), pads.size());
        const std::vector<int32_t> drawn =
            tolvi::FakeRandom::NoRepeatRandom(static_cast<int32_t>(count), pads);
        for (size_t j = 0; j < count; ++j) {
            DelayFrameManager::Instance().AddAction(frame, [session_id, hero = groups[i][j], pad = drawn[j]] {
                StoryGoBattleFromBackPack(session_id, hero, pad);
            });
        }
    }
    return Refusal::none;
}

// A player who sends monsters to a lane without room has paid for nothing: all clients agree on that.
Refusal InGameShopManager::JskpEnemyGoBattleFromEnemyBackPack(int32_t session_id, int32_t smid,
                                                              int32_t door_index) {
    const Actor actor(session_id);
    auto* player = dynamic_cast<JSKPPlayerInGameVO*>(actor.vo);
    if (!player) return Refusal::no_such_player;
    const auto cards = player->enemy_backpack.GetReadOnlyArray();
    const int32_t place = cards.FindIndex([&](const EnemyCard& card) { return card.smid == smid; });
    const JSKPEnemyBattleVO* monster =
        place == -1 ? nullptr : JSKPBattleConfigManager::Instance().GetBattleEnemyVO(cards[place].enemy_id);
    if (!monster) return Refusal::no_such_thing;
    if (!player->Pay(static_cast<int32_t>(BattleCurrencyType::gold), monster->cost)) return Refusal::no_gold;
    player->enemy_backpack.RemoveAt(place);
    EVENT_DEFINE::JSKP_MAKE_SP_ENEMY_GROUP.Raise(session_id, cards[place].enemy_id, door_index);
    StatisticsManager::Instance().AddPlaceMonsterNum(session_id);
    actor.Refresh();
    return Refusal::none;
}

namespace command_rows {

constexpr CommandRow hero_place_rows[] = {
    {command::sell_hero_from_battle, pve, cmd<&InGameShopManager::PveSellHeroFromBattle>},
    {command::sell_hero_from_battle, story, cmd<&InGameShopManager::StorySellHeroFromBattle>},
    {command::sell_hero_from_battle, stone, cmd<&InGameShopManager::StoneSellHeroFromBattle>},
    {command::sell_hero_from_battle, tower, cmd<&InGameShopManager::TowerSellHeroFromBattle>},
    {command::shangzhen_by_skin, pve, cmd<&InGameShopManager::PveGoBattleFromBackPack>},
    {command::shangzhen_by_skin, story, cmd<&InGameShopManager::StoryGoBattleFromBackPack>},
    {command::shangzhen_by_skin, stone, cmd<&InGameShopManager::StoneGoBattleFromBackPack>},
    {command::shangzhen_by_skin, tower, cmd<&InGameShopManager::TowerGoBattleFromBackPack>},
    {command::jskp_shangzhen_from_backpack, jskp, cmd<&InGameShopManager::JSKPHerosGoBattleFromBackPack>},
    {command::pve_shangzhen_from_backpack, pve, cmd<&InGameShopManager::PveHerosGoBattleFromBackPack>},
    {command::story_put_save_hero_to_battle, story, cmd<&InGameShopManager::StoryPutBattleHeroGoBattle>},
    {command::jskp_shangzhen_enemy_from_enemy_backpack, jskp,
     cmd<&InGameShopManager::JskpEnemyGoBattleFromEnemyBackPack>},
};
extern const CommandRows hero_place = hero_place_rows;

}  // namespace command_rows

}  // namespace game
