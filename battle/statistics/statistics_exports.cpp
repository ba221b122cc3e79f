/*
 * Turns what one player's statistics hold at the end of a battle into the messages that report it.
 * Small helpers cover the recurring shapes: one record per hero, several tallies joined by id,
 * worn equipment with or without levels, and the heroes left standing. The export functions
 * combine these with the player's cells and with singletons for the wave, the perks and the
 * configuration, and they leave the statistics unchanged. AddTo runs a set of the exports over the
 * players through OfAll, then adds lists that it takes from the local player alone.
 */
#include "battle/statistics/statistics_exports.h"

#include <algorithm>

#include "battle/combat/heroes/ditai_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "config/constants/define.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lobby/system_config_manager.h"
#include "net/socket_utils.h"

namespace game {

namespace {

using Tally = PlayerStatisVO::Tally;

// A record for each hero.
template <class Record, class Export>
std::vector<Record> OfHeroes(const HeroStatisTable& heroes, const Export& export_one) {
    // Keeps the order of the table and gives one record per entry, so two lists made from the same
    // table match by position. Each entry is dereferenced, so the table must hold no null
    // pointers. Callers have to name Record, since it appears only in the return type and can't be
    // deduced.
    std::vector<Record> records;
    for (const auto& [id, hero] : heroes) records.push_back(export_one(*hero));
    return records;
}

// A record for each id that any of the tallies has, in the order in which they first name it.
template <class Record>
std::vector<Record> Merge(std::initializer_list<std::pair<const Tally*, int32_t Record::*>> tallies) {
    // Each tally fills its own field of a shared record. With shown {7: 3, 9: 1} and selected {9:
    // 2, 4: 1} the result is 7 with shown 3, then 9 with shown 1 and selected 2, then 4 with
    // selected 1. A field whose tally lacks the id keeps its initial value.
    tolvi::OrderedMap<int32_t, Record> by_id;
    for (const auto& [tally, field] : tallies) {
        for (const auto& [id, count] : *tally) {
            Record& record = by_id[id];
            // An id met in a second tally gets the same value again, which spares a test for
            // whether the record is new.
            record.id = id;
            record.*field += count;
        }
    }
    std::vector<Record> records;
    for (const auto& [id, record] : by_id) records.push_back(record);
    return records;
}

// Levels are dropped, and an item worn twice is listed twice.
std::vector<int32_t> EquipmentOf(const HeroInBattleStaisVO& hero) {
    std::vector<int32_t> ids;
    for (const EquipmentStaisVO& item : *hero.equipmentStaisVOs->Get())
        ids.push_back(item.equipment_config_id);
    return ids;
}

// The same with levels, in the record of a message.
template <class Record>
std::vector<Record> EquipmentWithLevels(const HeroInBattleStaisVO& hero) {
    std::vector<Record> items;
    for (const EquipmentStaisVO& item : *hero.equipmentStaisVOs->Get()) {
        // The values go in by position, so a Record used here must take the id first and the level
        // second.
        items.push_back({item.equipment_config_id, item.level});
    }
    return items;
}

// The hero_id of the message is the skin, not the key under which the table holds the hero. The
// frames, born_index and end_index, and the control time are passed on as frames, without
// conversion to seconds.
C2S_HeroStatistics HeroStatistics(const HeroInBattleStaisVO& hero) {
    return {.hero_id = hero.skin_id,
            .star = hero.star,
            .equipmentStaisVOs = EquipmentWithLevels<C2S_EquipmentStaisVO>(hero),
            .equipmentAlchemy = *hero.alchemy_equipment_staisvos->Get(),
            .born_index = hero.born_index,
            .end_index = hero.end_index,
            .damage = hero.damage,
            .kill = hero.kill,
            .control = hero.control,
            .gold = hero.gold,
            .dps = hero.dps,
            .charging_damage = hero.charging_damage};
}

C2S_HonorHeroInfo HonorHero(const HeroInBattleStaisVO& hero) {
    return {.hero_id = hero.skin_id,
            .damage = hero.damage,
            .start_level = hero.star,
            .equip_list = EquipmentOf(hero)};
}

// The heroes who stand on the field when the battle is decided.
HeroStatisTable AtTheEnd(const HeroStatisTable& heroes) {
    HeroStatisTable standing;
    for (const auto& [id, hero] : heroes) {
        // An exact match of frames decides. If the battle ends in frame 900, a hero with end_index
        // 900 is kept and one that left in frame 640 is dropped. In frame 901 neither would match,
        // so the export can't be put off to a later frame.
        if (hero->end_index == TimeUtils::GetCurrentTimeIndex()) standing.Add(id, hero);
    }
    return standing;
}

int32_t CurrentWave() {
    return StatisticsManager::Instance().GetCurrentWave();
}

// How many players share the pads of the map; 0 where nobody asks.
int32_t PlayersOfRoom(GameMode game_mode, int32_t battle_level) {
    // The mode decides which configuration battle_level is looked up in, so the same number can
    // give different player counts in endless and GVE.
    if (IsMode(game_mode, ModeFamily::endless)) {
        return EndlessBattleConfigManager::Instance().GetRoomPlayerNum(battle_level);
    }
    // The 0 makes ExportHeroDitaiStatistics return an empty message.
    if (!IsMode(game_mode, ModeFamily::gve)) return 0;
    return FieldOf(LevelCampaignConfigManager::Instance().GetLevelInfo(battle_level),
                   &LevelInfo::room_player_num);
}

}  // namespace

namespace StatisticsExports {

C2S_FightStatistics ExportFightStatistics(const PlayerStatisVO& player) {
    // Fetched once and used for both used_hero_ids and heros_statistics, so entry n of one list is
    // the same hero as entry n of the other.
    const HeroStatisTable heroes = player.GetHeroInBattleDict();
    const tolvi::FixedArray<int32_t> perks = HykesInGameManager::Instance().GetHykesIdList(player.session_id);
    // Null for a player who did not start the battle; map_skin is then sent as 0.
    const PlayerStatisVO::RoomInfo info = *player.info.Get();
    // Designated initializers must follow the order in which the message declares its fields, so a
    // new one has to go in at its declared place. Some names differ between the two sides: the
    // challenge counts take the challenge levels, shop_level takes population_level, and
    // population takes pop_limit. For used_soul_ids, Merge gets a single tally, just to turn the
    // map into a list of records.
    return {
        .used_fetters_list = {player.used_fetters_list.begin(), player.used_fetters_list.end()},
        .hero_starup_count = player.hero_starup_count,
        .gold_challenge_count = player.gold_challenge_level,
        .soul_challenge_count = player.soul_challenge_level,
        .equip_challenge_count = player.equip_challenge_level,
        .use_blue_hero_count = player.use_blue_hero_count,
        .use_purple_hero_count = player.use_purple_hero_count,
        .use_orange_hero_count = player.use_orange_hero_count,
        .obtain_equip_num = static_cast<int64_t>(player.obtain_equip.size()),
        .compose_equip_num = player.synthesis_equip_num,
        .use_soul_num = player.use_soul_num,
        .use_hero_skill_count = player.use_hero_skill_count,
        .kill_boss_num = player.kill_boss_num,
        .kill_monster_num = player.kill_monster_num,
        .gold = player.gold,
        .power = player.power,
        .control = player.control,
        .damage = player.damage,
        .full_star_hero_num = player.full_star_hero_num,
        .used_hero_ids =
            OfHeroes<int32_t>(heroes, [](const HeroInBattleStaisVO& hero) { return hero.skin_id.Get(); }),
        .heros_statistics = OfHeroes<C2S_HeroStatistics>(heroes, HeroStatistics),
        .hykes_list = {perks.begin(), perks.end()},
        .res_version = DEFINE::RES_VERSION,
        .version = SocketUtils::CLIENT_VERSION,
        .wave = CurrentWave(),
        .equips = Merge<C2S_EquipSelectStats>({{&player.equips_show, &C2S_EquipSelectStats::show},
                                               {&player.equips_select, &C2S_EquipSelectStats::select},
                                               {&player.equips_sell, &C2S_EquipSelectStats::sell}}),
        .hykeses = Merge<C2S_HykesSelectStats>({{&player.hykes_show, &C2S_HykesSelectStats::show},
                                                {&player.hykes_select, &C2S_HykesSelectStats::select}}),
        .gacha_count = player.gacha_count,
        .shop_level = player.population_level,
        .map_skin = info ? info->map_skin.id : 0,
        .wish_list_times = player.wish_list_times,
        .share_hero_shop = player.share_hero_shop,
        .population = player.pop_limit,
        .total_soul_num = player.soul,
        .final_damage = player.final_boss_damage,
        .pet_id = player.pet_id,
        .battle_skill_id = player.battle_skill_id,
        .used_equip_combine_list = player.used_equip_combine_list,
        .used_equip_list = player.used_equip_list,
        .share_hero_success = player.share_hero_success,
        .share_hero_buy = player.buy_share_hero,
        .used_soul_ids = Merge<C2S_UsedBuffStats>({{&player.buy_soul_buff_num, &C2S_UsedBuffStats::num}}),
        .share_equip_success = player.share_equip_success,
        .use_formation = player.use_formation,
    };
}

C2S_BattleRecordInfo ExportBattleRecordStatistics(const PlayerStatisVO& player) {
    // Here kills, second_damage and control_time are the kill, dps and control of the hero's
    // record; control_time is in frames.
    const auto detail = [](const HeroInBattleStaisVO& hero) {
        return D2D_BattleArrayDetail{.hero_id = hero.skin_id,
                                     .star = hero.star,
                                     .damage = hero.damage,
                                     .kills = hero.kill,
                                     .second_damage = hero.dps,
                                     .control_time = hero.control,
                                     .equips = EquipmentWithLevels<D2D_EquipInfo>(hero)};
    };
    return {
        .session_id = player.session_id,
        .battle_record = {.total_damage = player.damage,
                          .total_gold = player.gold,
                          .total_fight_power = player.power,
                          .details = OfHeroes<D2D_BattleArrayDetail>(player.GetHeroInBattleDict(), detail),
                          .total_soul_num = player.soul}};
}

C2S_GVEHonorStatistics ExportGVEHonorStatistics(const PlayerStatisVO& player) {
    // This table belongs to the current wave alone, while all_hero_list below uses the totals of
    // the battle. The same hero can therefore show less damage in final_hero_list than in
    // all_hero_list.
    const HeroStatisTable last_wave = AtTheEnd(player.GetHeroStaisVODictByWaveIndex(CurrentWave()));
    // The count of kills is 64 bits wide and the field 32, and a braced initializer refuses to
    // narrow without the explicit cast.
    return {.equip_challenge_success_count = player.kill_equip_boss_num,
            .kill_teammate_unit_count = static_cast<int32_t>(player.kill_other_player_enemy_count),
            .teammate_buy_your_orange_hero_times = player.teammate_buy_your_orange_hero_num,
            .fail_by_final_boss = player.fail_by_final_boss,
            .buy_teammate_hero_times = player.buy_teammate_hero_times,
            .total_gold = player.gold,
            .all_hero_list = OfHeroes<C2S_HonorHeroInfo>(player.GetHeroInBattleDict(), HonorHero),
            .final_hero_list = OfHeroes<C2S_HonorHeroInfo>(last_wave, HonorHero)};
}

C2S_PVPHonorStatistics ExportPVPHonorStatistics(const PlayerStatisVO& player) {
    return {.wave = CurrentWave(),
            .end_hp = player.player_hp,
            .kill_boss_count = player.kill_boss_num,
            .all_hero_list = OfHeroes<C2S_HonorHeroInfo>(player.GetHeroInBattleDict(), HonorHero),
            .total_hp = player.total_hp,
            .equip_list = player.obtain_equip,
            .compose_equip_times = player.synthesis_equip_num};
}

C2S_UsedItems ExportUseItemStatistics(const PlayerStatisVO& player) {
    return {.map = player.use_item_dict};
}

// How many of them, a setting tells.
C2S_AllWaveHeroes ExportGVEWaveHeroes(const PlayerStatisVO& player) {
    constexpr int32_t step = 5;
    // The setting is a divisor for the current wave and so limits how many waves are sent; the
    // spacing between them stays at step. With a setting of 10 in wave 34, count is 3 and waves 5,
    // 10 and 15 are considered. A setting of 0 gives none and avoids dividing by zero.
    const int32_t interval = FieldOf(
        SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::HERO_IN_BATTLE_STATISTICS_WAVE),
        &SystemVO::intvalue);
    C2S_AllWaveHeroes waves;
    const int32_t count = interval == 0 ? 0 : CurrentWave() / interval;
    for (int32_t wave = step; wave <= count * step; wave += step) {
        const std::vector<int32_t> known = player.GetHeroInBattleWaveList();
        // A wave without a table gets no entry at all, rather than an empty list. The test must
        // come before hero_ids[wave], which would create the entry.
        if (!Has(known, wave)) continue;
        waves.hero_ids[wave].each_hero_ids =
            OfHeroes<int32_t>(player.GetHeroStaisVODictByWaveIndex(wave),
                              [](const HeroInBattleStaisVO& hero) { return hero.skin_id.Get(); });
    }
    return waves;
}

C2S_IntMap ExportAlchemyObtainInfosStatistic(const PlayerStatisVO& player) {
    return {.map = player.alchemy_obtain_map};
}

C2S_EndlessGVEPlayerFinishHeroWearingAlchemyInfos ExportAlchemyFinishInfosStatistics(
    const PlayerStatisVO& player) {
    C2S_EndlessGVEPlayerFinishHeroWearingAlchemyInfos infos;
    for (const auto& [smid, hero] : player.GetHeroInBattleDict()) {
        // Created before the items are read, so a hero who wears nothing still appears, with an
        // empty map. The keys inside are places counted from 0: items 31 and 48 become {0: 31, 1:
        // 48}.
        C2S_IntMap& worn = infos.finish_hero_wearing_alchemy_infos[smid];
        int32_t place = 0;
        for (const int32_t item : *hero->alchemy_equipment_staisvos->Get()) worn.map[place++] = item;
    }
    return infos;
}

C2S_IntArrHolder ExportBattleHeroStatistics(const PlayerStatisVO& player) {
    C2S_IntArrHolder heroes;
    for (const auto& [smid, hero] : player.GetHeroInBattleDict()) {
        // Two heroes with the same skin are sent once, at the place of the first.
        // ExportPveHerosStatistics, in contrast, keeps an entry for each.
        if (!Has(heroes.int_arr, hero->skin_id.Get())) heroes.int_arr.push_back(hero->skin_id);
    }
    return heroes;
}

std::vector<C2S_WorldBossHeroInfo> ExportPveHerosStatistics(const PlayerStatisVO& player) {
    return OfHeroes<C2S_WorldBossHeroInfo>(player.GetHeroInBattleDict(), [](const HeroInBattleStaisVO& hero) {
        return C2S_WorldBossHeroInfo{.hero_id = hero.skin_id, .hero_equips = EquipmentOf(hero)};
    });
}

C2S_GVEBattleHeroInfo ExportHeroDitaiStatistics(const PlayerStatisVO& player, GameMode game_mode,
                                                int32_t battle_level) {
    const int32_t players = PlayersOfRoom(game_mode, battle_level);
    // Each player's share of the pads, rounded down. With 36 pads and 2 players it is 18. No
    // players, or fewer pads than players, gives 0, and the return below then keeps the remainder
    // from dividing by zero.
    const int32_t pads = players < 1 ? 0 : DitaiManager::Instance().GetDitaiLength() / players;
    C2S_GVEBattleHeroInfo heroes;
    if (pads < 1) return heroes;
    for (const auto& [smid, hero] : AtTheEnd(player.GetHeroInBattleDict())) {
        // The remainder turns an index on the whole map into one within a player's share: with 18
        // pads each, index 25 becomes 7. The key is the base hero found from the skin, so of two
        // standing heroes with the same base hero the later one in the table fills the entry.
        heroes.hero_use_map[HeroUtils::GetHeroOriginalId(hero->skin_id)] = {
            .ditan_index = hero->ditai_index % pads,
            .equip_ids = EquipmentOf(*hero),
            .equip_alchemy_ids = *hero->alchemy_equipment_staisvos->Get()};
    }
    return heroes;
}

void AddTo(C2S_SendGVEBattleResult& result, GameMode game_mode, int32_t battle_level) {
    // These maps are keyed by session id, one entry for each player the manager lists.
    result.statistics = OfAll(ExportFightStatistics);
    result.battle_records = OfAll(ExportBattleRecordStatistics);
    result.honor_statistics = OfAll(ExportGVEHonorStatistics);
    result.used_items = OfAll(ExportUseItemStatistics);
    result.all_wave_heroes = OfAll(ExportGVEWaveHeroes);
    // OfAll passes only the player, so the lambda supplies the mode and the level.
    result.player_battle_hero_map = OfAll([&](const PlayerStatisVO& player) {
        return ExportHeroDitaiStatistics(player, game_mode, battle_level);
    });
    const auto own =
        StatisticsManager::Instance().GetPlayerStaisVO(BattleUserDBManager::Instance().current_session_id);
    // Without statistics for the local session the maps above are still filled, and the three
    // lists below stay as the caller passed them. Anything meant for all players therefore belongs
    // before this line.
    if (!own) return;
    result.monster_keys = {own->enemy_prefabs.begin(), own->enemy_prefabs.end()};
    for (const auto& [formation, animas] : own->activated_formation) {
        result.activated_formation[formation].int_arr = {animas.begin(), animas.end()};
    }
    result.activated_anima = {own->activated_anima.begin(), own->activated_anima.end()};
}

}  // namespace StatisticsExports

}  // namespace game
