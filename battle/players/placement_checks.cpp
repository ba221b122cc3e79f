#include "base/string_data.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/heroes/ditai_manager.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/show.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/constants/shared_events.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/log.h"

// What screens ask while a player drags a hero. Commands test for themselves.
namespace game {

using engine::Shared;

namespace {

bool Refuse(std::string_view tip, bool is_show_tips) {
    if (is_show_tips) Show(EVENT_DEFINE::TIPS, tolvi::StringData::Instance().GetString(tip));
    return false;
}

template <class Fits>
int32_t CountHeroes(const PlayerInGameVO& player, const Fits& fits) {
    int32_t count = 0;
    for (const int32_t smid : player.heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (hero && fits(*hero)) ++count;
    }
    return count;
}

}  // namespace

bool PlayerInGameManager::IsCanGotoBattle(int32_t session_id, int32_t card, int32_t ditai_index,
                                          bool is_show_tips) const {
    const DitaiManager& pads = DitaiManager::Instance();
    if (!pads.Has(ditai_index) || jump_target_ditai_list.Contains(ditai_index)) return false;
    const PlayerInGameVO* player = GetPlayerInGameVO(session_id);
    if (!player) {
        engine::LogError("不可上阵  session_id error! ", session_id);
        return false;
    }
    const auto bench = player->hero_backpack.GetReadOnlyArray();
    const bool is_index = rules_.card == PlayerRules::Card::BenchIndex;
    if (is_index ? card < 0 || card >= bench.Count() : !bench.Contains(card)) {
        engine::LogError(is_index ? "不可上阵  backpack_index out ! " : "不可上阵  hero_config_id error ! ",
                         card);
        return false;
    }
    const int32_t skin_id = is_index ? bench[card] : card;
    if (skin_id == PlayerInGameVO::empty_place) return false;  // the screen may still show who was there
    const HeroDataVO* config = HeroConfigManager::Instance().GetHeroData(skin_id);
    if (!config) return false;
    const DiTaiConfigVO* pad = pads.GetDitaiConfigVO(ditai_index);
    if (rules_.tests_pad_side && (!pad || pad->is_blue_team != player->is_blue_team)) return false;

    if (GetHeroInBattleSMID(ditai_index) != -1) return Refuse("GVE_WARNING_09", is_show_tips);
    const int32_t alike = CountHeroes(*player, [&](const BasicHero& hero) {
        return HeroUtils::HasSameHeroInBattle(hero.hero_original_id, skin_id);
    });
    if (alike > 0 && alike >= player->same_hero_can_battle_count) {
        return Refuse("GVE_WARNING_10", is_show_tips);
    }
    if (player->population < config->population) {
        if (is_show_tips) Show(EVENT_DEFINE::POPULATION_LIMIT_TIPS);
        return Refuse("GVE_WARNING_11", is_show_tips);
    }
    if (rules_.tests_condition && player->HasHeroCondition() &&
        !player->trigger_dispatch.PreviewBattleCondition(skin_id)) {
        if (is_show_tips) Show(EVENT_DEFINE::OPEN_BATTLE_CONDITION_TIPS(session_id));
        return Refuse("SYSTEM_TIPS_828", is_show_tips);
    }
    return true;
}

bool PlayerInGameManager::IsCanChangePos(int32_t session_id, int32_t hero_smid, int32_t ditai_index) const {
    if (jump_target_ditai_list.Contains(ditai_index)) return false;
    const PlayerInGameVO* player = GetPlayerInGameVO(session_id);
    if (!player) {
        engine::LogError("不可上阵  session_id error! ", session_id);
        return false;
    }
    if (!player->heroInBattleSMID.Contains(hero_smid)) {
        engine::LogError("不可上阵  hero_smid error! ", hero_smid);
        return false;
    }
    return GetHeroInBattleSMID(ditai_index) == -1;
}

bool PlayerInGameManager::IsCanLevelUp(int32_t session_id, int32_t hero_battle_index) const {
    const PlayerInGameVO* player = GetPlayerInGameVO(session_id);
    if (!player) return false;
    const auto field = player->heroInBattleSMID.GetReadOnlyArray();
    if (hero_battle_index < 0 || hero_battle_index >= field.Count()) return false;
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(field[hero_battle_index]);
    if (!hero || !hero->heroConfigData || hero->star >= BATTLE_DEFINE::HERO_MAX_STAR) return false;
    const int32_t family = hero->heroConfigData->index;
    const int32_t partners = CountHeroes(*player, [&](const BasicHero& other) {
        return other.SMID() != hero->SMID() && other.heroConfigData &&
               other.heroConfigData->index == family && other.star < BATTLE_DEFINE::HERO_MAX_STAR;
    });
    return partners > 0 || player->hero_backpack.GetReadOnlyArray().FindIndex([&](int32_t skin_id) {
        return HeroUtils::HeroCanLevelUp(family, skin_id);
    }) != -1;
}

}  // namespace game
