#include "battle/players/pvp_players.h"

#include <algorithm>

#include "base/fake_random.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/final_rewards.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/draws.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_events.h"
#include "battle/statistics/statistics_manager.h"
#include "config/constants/hero_colour.h"
#include "config/managers/battles/random_event_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"

namespace game {

using engine::Fixed;
using tolvi::FakeRandom;

namespace {

constexpr PlayerRules pvp_rules{.updates_soul = true,
                                .updates_special_hero_shop = true,
                                .has_timed_pay = true,
                                .tests_pad_side = true,
                                .has_pets = true,
                                .fills_soul_shop = false};

constexpr int32_t long_ago = -999'999;  // frame

// Whether there are robots among people.
bool IsAgainstRobots() {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players) return false;
    const auto everybody = players->player_info_list.GetReadOnlyArray();
    return std::any_of(everybody.begin(), everybody.end(), [&](const auto& info) {
        const PlayerInGameVO* player = players->GetPlayerInGameVO(info->session_id);
        return player && player->robot_level >= 1;
    });
}

}  // namespace

void PvpPlayerInGameVO::Construct(int32_t level, GameMode mode, const S2C_RoomPlayerState& player) {
    lucky_ = ShopConfigManager::Instance().GetLuckyVO(player.rank_level_info.rank_level);
    PlayerInGameVO::Construct({.battle_level = level,
                               .game_mode = mode,
                               .session_id = player.session_id,
                               .name = player.name,
                               .player_level = player.level,
                               .image = player.image,
                               .is_blue_team = player.is_blue_team,
                               .lineup_hero_info_map = player.lineup_hero_info_map,
                               .ornament_map = player.ornament_map,
                               .gve_hero_map = player.gve_hero_list,
                               .total_quality = player.total_quality,
                               .robot_level = player.robot_level,
                               .wealth_warehouse_level = player.wealth_warehouse_level});
    const SystemVO* most = SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::PVP_MAX_GOLD);
    if (most) max_gold = most->intvalue;
    if (const BattleConfigVO* config = BattleConfigManager::Instance().GetBattleConfigVO()) {
        same_hero_can_battle_count = config->same_hero_can_battle_count;
        SetGold(config->gold);
        SetSoul(config->soul);
        pop_add_exp = config->pop_add_exp;
        pop_wave_add_exp = config->pop_wave_add_exp;
        add_exp_cost_gold = config->add_exp_cost_gold;
        add_exp_cost_soul = config->add_exp_cost_soul;
    }
    StatisticsManager::Instance().InitPlayerGold(session_id, gold().ToInt());
    SetGold(gold() + GetGuildSkillLevelEffect("guild_skill_3"));
    ResetLuckyValue();
    if (IsMode(mode, ModeFamily::angels)) {
        for (int32_t type = 0; type < challengeLevels.Count(); ++type) {
            challengeLevels.Set(type, {.last_challenge_time_index = long_ago});
        }
    }
    EVENT_DEFINE::PVP_BASE_UNDER_ATTACK.Listen(engine::Bind<&PvpPlayerInGameVO::BaseUnderAttack>(this));
}

void PvpPlayerInGameVO::Clear() {
    EVENT_DEFINE::PVP_BASE_UNDER_ATTACK.Ignore(engine::Bind<&PvpPlayerInGameVO::BaseUnderAttack>(this));
    PlayerInGameVO::Clear();
}

void PvpPlayerInGameVO::BaseUnderAttack(bool is_blue) {
    if (is_blue == is_blue_team) trigger_dispatch.DoPlayerPvpHpChanged();
}

void PvpPlayerInGameVO::ResetLuckyValue() {
    current_lucky_value = ItemAt(FieldOf(lucky_, &LuckyVO::lucky_pro), population_level());
    next_lucky_need_num = 0;
}

void PvpPlayerInGameVO::AddPopExp(int32_t exp) {
    const int32_t level = population_level();
    PlayerInGameVO::AddPopExp(exp);
    if (population_level() != level) ResetLuckyValue();
}

std::vector<int32_t> PvpPlayerInGameVO::GetProbabilityCorrection(int32_t pop_level,
                                                                 int32_t orange_num) const {
    std::vector<int32_t> odds = BattleConfigManager::Instance().GetHeroStep(pop_level, orange_num);
    if (robot_level >= 1 || !IsAgainstRobots()) return odds;
    const std::vector<int32_t>& more = FieldOf(lucky_, &LuckyVO::probability_correction);
    for (size_t colour = 1; colour < odds.size(); ++colour) {
        if (odds[colour] <= 0) continue;
        const int32_t correction = ItemAt(more, colour - 1);
        odds[colour] += correction;
        odds[0] -= correction;
    }
    if (!odds.empty()) odds[0] = std::max(odds[0], 0);
    return odds;
}

int32_t PvpPlayerInGameVO::UpdateLucky(int32_t pop_level) {
    next_lucky_need_num -= 1;
    if (next_lucky_need_num > 0) return -1;
    next_lucky_need_num = FieldOf(lucky_, &LuckyVO::next_lucky_need_num);
    if (!FakeRandom::IsInRandom0_100(current_lucky_value.Get())) return -1;

    std::vector<std::vector<int32_t>> cards = GetCardPool(ModeFamily::versus);
    cards.resize(std::max<size_t>(cards.size(), HeroColour::orange + 1));
    const std::vector<int32_t> odds =
        GetProbabilityCorrection(pop_level, static_cast<int32_t>(cards[HeroColour::orange].size()));
    // First those that suit a hero on the field; some of them more than once.
    const auto draw = [&](size_t colour) -> const int32_t* {
        const ShopConfigManager& shop = ShopConfigManager::Instance();
        std::vector<int32_t> wanted;
        for (const int32_t smid : heroInBattleSMID.GetReadOnlyArray()) {
            const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
            if (!hero) continue;
            const int32_t id = FieldOf(hero->heroConfigData, &HeroDataVO::hero_config_id);
            for (const int32_t card :
                 colour == HeroColour::orange ? shop.GetLuckyOrange(id) : shop.GetLuckyPurple(id)) {
                if (std::find(cards[colour].begin(), cards[colour].end(), card) != cards[colour].end()) {
                    wanted.push_back(card);
                }
            }
        }
        if (!wanted.empty()) cards[colour] = std::move(wanted);
        return DrawOne(cards[colour]);
    };
    const auto has = [&](size_t colour) { return ItemAt(odds, colour) > 0 && !cards[colour].empty(); };
    const int32_t* card = has(HeroColour::orange)   ? draw(HeroColour::orange)
                          : has(HeroColour::purple) ? draw(HeroColour::purple)
                                                    : nullptr;
    if (!card || hero_shop.Count() == 0) return -1;
    hero_shop.Set(0, {.hero_skin_id = *card});
    return *card;
}

void PvpPlayerInGameVO::SetFinalRewardInfo() {
    constexpr int32_t time_to_choose = 900;  // frames
    // Before the offer: screens that see it ask how long it stands.
    final_reward_until = TimeUtils::GetCurrentTimeIndex() + time_to_choose;
    std::vector<int32_t> ids;
    for (const int32_t type : {0, 1, 2}) {
        int32_t drawn = FakeRandom::Range(0, 100);
        int32_t id = 0;
        for (const FinalShopVO* offer : ShopConfigManager::Instance().GetFinalShopListByType(type)) {
            if (drawn < offer->step) {
                id = offer->id;
                break;
            }
            drawn -= offer->step;
        }
        ids.push_back(id);
    }
    final_reward_id_list.AddRange(ids);
    DelayFrameManager::Instance().AddAction(final_reward_until, [id = session_id] {
        const auto* player = dynamic_cast<PvpPlayerInGameVO*>(PlayerInGameManager::GetPlayer(id));
        const int32_t offers = player ? player->final_reward_id_list.Count() : 0;
        if (offers > 0) InGameShopManager::FinalRewardChoose(id, FakeRandom::Range(0, offers));
    });
}

void PvpPlayerInGameVO::RandomEventAddExclusiveEquip(int32_t hero_colour) {
    const std::vector<std::vector<int32_t>> cards = GetCardPool(ModeFamily::versus);
    while (hero_colour > 0 && ItemAt(cards, hero_colour).empty()) --hero_colour;
    const std::vector<int32_t>& of_colour = ItemAt(cards, hero_colour);
    if (const int32_t* card = DrawOne(of_colour)) {
        const int32_t config_id =
            ShopConfigManager::Instance().GetExclusiveEquipmentByHeroID(HeroUtils::GetHeroOriginalId(*card));
        const Equipment item = InGameShopManager::CreatEqipment(config_id);
        if (item) hykes_equip.Add(item);
    }
    RefreshScreen();
}

void PvpPlayerInGameVO::RandomEventAddDiTaiBuff(int32_t ditai_config_id, int32_t ditai_index) {
    const DiTaiEventDataConfigVO* event =
        RandomEventConfigManager::Instance().GetDiTaiEventConfigVO(ditai_config_id);
    const int32_t source_id =
        tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_HYKES);
    AddDiTaiBuff(ditai_index, FieldOr(event, &DiTaiEventDataConfigVO::trigger_id, -1), source_id);
}

void PvpPlayerInGameManager::PopupFinalReward() {
    for (const int32_t session_id : player_session_ids.GetReadOnlyArray()) {
        auto* player = GetPlayerInGameVO<PvpPlayerInGameVO>(session_id);
        if (!player) continue;
        player->SetFinalRewardInfo();
        Show(EVENT_DEFINE::FINAL_REWARD_CHOOSE_POP(session_id));
        player->RefreshScreen();
    }
}

void PvpPlayerInGameVO::AddTo(StateDigest& digest) const {
    PlayerInGameVO::AddTo(digest);
    digest.AddAll(current_lucky_value, next_lucky_need_num);
    digest.AddList(final_reward_id_list.GetReadOnlyArray());
}

PvpPlayerInGameManager::PvpPlayerInGameManager()
    : RoomPlayerInGameManager(pvp_rules, MakeOne<PvpPlayerInGameVO>) {}

}  // namespace game
