/*
 * Keeps a player's gold, souls and population during a battle. Income, prices and rewards go
 * through SetGold and SetSoul, which stop at zero, report the change to the statistics and tell
 * the screen, the guide and the tutorial. UpdateSoul and UpdateDoPay compare the current frame
 * with a stored one, while AddResByWave hangs on the waves. Population follows from a level:
 * AddPopExp raises it, SetPopulationData then works out the limit, and SetPopulationLimit finds
 * what the heroes on the field leave free.
 */
#include <algorithm>

#include "base/fake_random.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/tutorials/tutorial_reports.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/guild_config_manager.h"

// What a player has, earns and pays in a battle: gold, souls and population.
namespace game {

using engine::Fixed;

namespace {

constexpr int32_t training_population = 40;  // times as much

// Of "BATTLE_TIP_GETMONEY".
enum MoneySource : int32_t { TIMED_PAY = 0, GOLD_TOWER = 1 };

void ShowMoney(const PlayerInGameVO& player, int32_t gold, int32_t soul, MoneySource source) {
    Show(EVENT_DEFINE::BATTLE_TIP_GETMONEY, player.name, player.is_blue_team, gold, soul,
         static_cast<int32_t>(source));
}

const BattleConfigManager& Config() {
    return BattleConfigManager::Instance();
}

}  // namespace

bool PlayerInGameVO::GetBuffValue(TriggerBuffType type, Fixed& value) const {
    return BuffManagerV2::Instance().GetBuffValue(session_id, type, value);
}

// Drops the answer whether the buff is there. A caller that must tell a missing buff from a value,
// as IsInBuffChance does, needs the form with two arguments.
Fixed PlayerInGameVO::GetBuffValue(TriggerBuffType type) const {
    Fixed value;
    GetBuffValue(type, value);
    return value;
}

// The buff's value is a chance in percent. Without the buff the && stops before FakeRandom is
// asked.
bool PlayerInGameVO::IsInBuffChance(TriggerBuffType type) const {
    Fixed chance;
    return GetBuffValue(type, chance) && tolvi::FakeRandom::IsInRandom0_100(chance);
}

// Just the first value of a privilege is read. nullopt means that the player lacks the privilege,
// which the sums below turn into 0 with value_or.
std::optional<Fixed> PlayerInGameVO::GetVipPrivilegeValue(VIP_PRIVILEGE_TYPE type) const {
    const auto values = vip_type_value_dict.Get();
    const auto privilege = values->find(type);
    if (privilege == values->end()) return std::nullopt;
    return ItemAt(privilege->second, 0);
}

// Money.

void PlayerInGameVO::SetGold(Fixed value) {
    // Raised to zero before the difference is taken, so that the statistics count what was really
    // lost: with 30 gold, setting -20 gives a change of -30, not -50.
    value = std::max<Fixed>(value, 0);
    const Fixed change = value - gold_;
    StatisticsManager& statistics = StatisticsManager::Instance();
    if (change > 0) {
        additional_interest_gold += change;
        statistics.AddGlod(session_id, change.ToInt());
    } else if (change < 0) {
        statistics.AddSpendGold(session_id, (-change).ToLong());
    }
    if (value > max_gold) {
        gold_ = max_gold.Get();
    } else {
        gold_ = value;
        RefreshMoney();
    }
}

void PlayerInGameVO::SetSoul(Fixed value) {
    value = std::max<Fixed>(value, 0);
    const Fixed change = value - soul_;
    StatisticsManager& statistics = StatisticsManager::Instance();
    // ReduceSoul gets the loss as a positive amount, hence the minus sign. An unchanged value
    // reports nothing, but the refresh below still runs.
    if (change > 0) statistics.AddSoul(session_id, change);
    if (change < 0) statistics.ReduceSoul(session_id, -change);
    soul_ = value;
    RefreshMoney();
}

void PlayerInGameVO::RefreshMoney() const {
    // The event carries no session id, so it is sent only for the player of the current session.
    // The guide and the tutorial are told with the id, whoever the player is.
    if (BattleUserDBManager::Instance().current_session_id == session_id)
        Show(EVENT_DEFINE::REFRESH_PLAYER_RESOURCE);
    SendGuideRefreshResources();
}

void PlayerInGameVO::SendGuideRefreshResources() const {
    TellGuide(session_id, EVENT_DEFINE::GUIDE_CHANGE_RESOURCES);
    TellTutorial(session_id, EVENT_DEFINE::TUTORIAL_CHANGE_RESOURCES);
}

void PlayerInGameVO::SendGuidePopulation(bool islevelup) const {
    TellGuide(session_id, EVENT_DEFINE::GUIDE_CHANGE_POPULATION);
    if (islevelup) {
        TellGuide(session_id, EVENT_DEFINE::GUIDE_PLAYERACTION,
                  static_cast<int32_t>(GuideAction::population_level_up));
    }
    TellTutorial(session_id, EVENT_DEFINE::TUTORIAL_CHANGE_POPULATION);
}

// Souls go in as whole numbers, here and in AddRes, while gold keeps its fraction. Another
// currency type changes nothing.
void PlayerInGameVO::SetRes(BattleCurrencyType res_type, Fixed res_value) {
    if (res_type == BattleCurrencyType::gold) SetGold(res_value);
    if (res_type == BattleCurrencyType::soul) SetSoul(res_value.ToInt());
}

void PlayerInGameVO::AddRes(BattleCurrencyType res_type, Fixed res_value) {
    if (res_type == BattleCurrencyType::gold) SetGold(gold() + res_value);
    if (res_type == BattleCurrencyType::soul) SetSoul(soul() + res_value.ToInt());
}

bool PlayerInGameVO::HasRes(int32_t res_type, Fixed price) const {
    switch (static_cast<BattleCurrencyType>(res_type)) {
        case BattleCurrencyType::gold:
            return gold() >= price;
        case BattleCurrencyType::soul:
            return soul() >= price;
        // An unknown currency pays for nothing. Pay relies on this when it takes whatever is not
        // gold for souls.
        default:
            return false;
    }
}

// Takes the whole price, or returns false and changes nothing.
bool PlayerInGameVO::Pay(int32_t res_type, Fixed price) {
    if (!HasRes(res_type, price)) return false;
    if (static_cast<BattleCurrencyType>(res_type) == BattleCurrencyType::gold) {
        SetGold(gold() - price);
    } else {
        SetSoul(soul() - price);
    }
    return true;
}

// The guild skill gives a fraction and the buff a percentage, so the buff is divided by 100 before
// the two are added. A cost of 20, 0.25 from the skill and a buff of 25 in an endless mode make
// `less` 0.5 and the price 20 - 10 = 10.
int32_t PlayerInGameVO::GetRefreshShopPrice() const {
    if (IsMode(game_mode, ModeFamily::jskp)) return 0;  // the row's prices are others there
    const int32_t cost = FieldOf(PopulationRow(), &PopulationShop::cost);
    Fixed less = GetGuildSkillLevelEffect("guild_skill_10");
    if (IsMode(game_mode, ModeFamily::endless)) {
        less += GetBuffValue(TriggerBuffType::endless_change_refresh_hero_shop_cost) / 100;
    }
    return cost - (cost * less).ToInt();
}

bool PlayerInGameVO::HasEnoughRes() {
    const PopulationShop* row = PopulationRow();
    // Without a row for the level there is no currency to pay in, so the answer is false even
    // where the price would be 0.
    return row && HasRes(row->type, GetRefreshShopPrice());
}

// The effects between players stand behind those of the other modes.
Fixed PlayerInGameVO::GetGuildSkillLevelEffect(std::string_view guild_skill_id) const {
    const auto found = guild_skills.find(guild_skill_id);
    if (found == guild_skills.end()) return 0;
    const GuildSkill* skill = GuildConfigManager::Instance().GetGuildSkill(guild_skill_id);
    if (!skill) return 0;
    // Levels count from 1 and the list from 0. Level 3 with a skill_level_limit of 10 reads index
    // 2 in most modes, and 3 + 10 - 1 = 12 in versus modes.
    const int32_t behind = IsMode(game_mode, ModeFamily::versus) ? skill->skill_level_limit : 0;
    return ItemAt(skill->skill_level_effect, found->second + behind - 1);
}

// Income.

int32_t PlayerInGameVO::SoulIncome() const {
    const int32_t by_shop =
        FieldOf(ShopConfigManager::Instance().GetSoulShopDataByLevel(soul_shop_level), &SoulShop::soul_up);
    const int32_t by_level = FieldOf(PopulationRow(), &PopulationShop::add_soul_num);
    const int32_t by_buff = GetBuffValue(TriggerBuffType::add_extra_soul_up).ToInt();
    const int32_t by_vip = GetVipPrivilegeValue(VIP_PRIVILEGE_TYPE::SOUL_UP).value_or(0).ToInt();
    return by_shop + by_level + by_buff + by_vip;
}

void PlayerInGameVO::UpdateSoul() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    // The stored frame itself does not pay yet: paid in frame 100 with an interval of 30, the next
    // souls come in frame 131 at the earliest.
    if (now <= can_add_soul_time) return;
    can_add_soul_time = now + soul_interval;
    SetSoul(soul() + SoulIncome());
    RefreshScreen();
}

// Each payment names the frame of the next one, and the first one also its own: the second follows at once.
void PlayerInGameVO::UpdateDoPay() {
    const int32_t due = next_do_pay_time_index;
    // A due frame of 0 means that no payment is awaited. It is set below as soon as the table has
    // no row for the next index, which ends the series.
    if (due == 0 || TimeUtils::GetCurrentTimeIndex() < due) return;
    const DoPay* payment = Config().GetDoPay(next_do_pay_index);
    if (!payment) {
        next_do_pay_time_index = 0;
        return;
    }
    SetGold(gold() + payment->gold);
    SetSoul(soul() + payment->soul);
    next_do_pay_index += 1;
    // This is the frame for the following row, not for the one just paid. If the first row names
    // 100 and is paid then, the second is due in the next call; if the second names 300, the third
    // waits for frame 300.
    next_do_pay_time_index = payment->do_pay_time_index;
    RefreshScreen();
    ShowMoney(*this, payment->gold, payment->soul, TIMED_PAY);
}

void PlayerInGameVO::CheckGoldTower() {
    if (gold_tower_level < 0) return;
    // Counts down, whatever the name suggests: from 3, the third call pays. Level -1 then marks
    // that no tower is running, and later calls return at the top.
    killed_monsters_number -= 1;
    if (killed_monsters_number <= 0) {
        const std::vector<int32_t>& bounds = FieldOf(
            ShopConfigManager::Instance().GetGoldTowerVOByLevel(gold_tower_level), &GoldTowerVO::gold);
        // A list without both bounds pays 0, and the tower ends all the same.
        const int32_t reward = bounds.size() < 2 ? 0 : tolvi::FakeRandom::Range(bounds[0], bounds[1]);
        SetGold(gold() + reward);
        gold_tower_level = -1;
        ShowMoney(*this, reward, 0, GOLD_TOWER);
    }
    RefreshScreen();
}

// Population.

const PopulationShop* PlayerInGameVO::PopulationRow() const {
    return Config().GetPopulationShopDataByLevel(population_level_);
}

// Changes the level and its statistic only. The limit stays as it was until SetPopulationData
// runs, so the two belong together, as in AddPopExp.
void PlayerInGameVO::SetPopulationLevel(int32_t level) {
    population_level_ = level;
    StatisticsManager::Instance().SetPopulationLevel(session_id, level);
}

int32_t PlayerInGameVO::PopulationBonus() const {
    return GetVipPrivilegeValue(VIP_PRIVILEGE_TYPE::POPULATION_LIMIT).value_or(0).ToInt() +
           GetBuffValue(TriggerBuffType::population_max_limit_up).ToInt();
}

void PlayerInGameVO::SetPopulationData() {
    constexpr int32_t without_limit = 9999;
    // The factor applies to the row's value and not to the bonus: a row of 5 and a bonus of 2 give
    // 5 * 40 + 2 = 202 in training.
    const int32_t factor = IsTraining(game_mode) ? training_population : 1;
    const int32_t of_level = game_mode == GameMode::bsyz_train
                                 ? without_limit
                                 : FieldOf(PopulationRow(), &PopulationShop::population_up) * factor;
    SetPopulationLimit(of_level + PopulationBonus());
    StatisticsManager::Instance().UpdatePopLimit(session_id, population_limit);
    SendGuideRefreshResources();
}

void PlayerInGameVO::SetPopulationLimit(int32_t limit) {
    population_limit = limit;
    // Free population is counted from the whole limit each time, so repeated calls do not add up.
    // It falls below zero when the heroes on the field need more than a lowered limit.
    int32_t free = limit;
    for (const int32_t smid : heroInBattleSMID.GetReadOnlyArray()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (!hero) continue;
        free -= FieldOf(HeroConfigManager::Instance().GetHeroData(hero->skin_id), &HeroDataVO::population);
    }
    population = free;
}

// Takes the player's present bonus, but not the training factor.
int32_t PlayerInGameVO::FullPopulationLevelLimit() {
    return FieldOf(Config().GetFullPopulationLevelLimit(), &PopulationShop::population_up) +
           PopulationBonus();
}

// A buff has changed the limit, and counts after the next buff step.
void PlayerInGameVO::UpdatePopulationData() {
    // The id is captured instead of `this`, because the player may be gone when the action runs;
    // the lookup then gives null and nothing happens.
    DelayFrameManager::Instance().AddAction(TimeUtils::GetCurrentTimeIndex() + 2, [id = session_id] {
        PlayerInGameVO* player = PlayerInGameManager::GetPlayer(id);
        if (!player) return;
        player->SetPopulationData();
        player->RefreshScreen();
    });
}

// Raises the level by at most one per call and carries the rest over: 3 experience plus 4 against
// a row of 5 leaves 2 on the next level. A max_population_level of -1 stops all gain, just like a
// level that has reached the maximum.
void PlayerInGameVO::AddPopExp(int32_t exp) {
    if (max_population_level == -1 || population_level_ >= max_population_level) return;
    current_pop_exp += exp;
    const PopulationShop* row = PopulationRow();
    const bool rises = row && current_pop_exp >= row->exp;
    if (rises) {
        current_pop_exp -= row->exp;
        SetPopulationLevel(population_level_ + 1);
        SetPopulationData();
        ShowLive(EVENT_DEFINE::POPULATION_LEVEL_UP(session_id));
    }
    RefreshScreen();
    SendGuidePopulation(rises);
}

std::optional<PlayerInGameVO::PopulationPrice> PlayerInGameVO::NextPopulationPrice() const {
    if (max_population_level == -1 || population_level_ >= max_population_level) return std::nullopt;
    const Fixed part = 1 - GetBuffValue(TriggerBuffType::population_level_up_discount) / 100;
    // The discount is a percentage and comes before the rebate, which lowers gold only. At 100
    // gold, a discount of 25 and a rebate of 10 the price is 75 - 10 = 65; max keeps a large
    // rebate from making it negative.
    return PopulationPrice{
        .gold = std::max(0, (add_exp_cost_gold.Get() * part).ToInt() - population_rebate_gold),
        .soul = std::max(0, (add_exp_cost_soul.Get() * part).ToInt())};
}

// Both prices are checked before either is taken, so a refusal leaves gold, souls and experience
// as they were.
Refusal PlayerInGameVO::PopLevelUp() {
    const PopulationShop* row = PopulationRow();
    const std::optional<PopulationPrice> price = NextPopulationPrice();
    if (!price) return Refusal::highest_level;
    if (gold() < price->gold) return Refusal::no_gold;
    if (soul() < price->soul) return Refusal::no_soul;
    const int32_t level_before = population_level_, exp_before = current_pop_exp;
    SetGold(gold() - price->gold);
    SetSoul(soul() - price->soul);
    AddPopExp(pop_add_exp);
    trigger_dispatch.DoPlayerPopulationExpChanged(pop_add_exp, price->soul);
    // When the level rose, current_pop_exp has already lost the old row's experience, so that is
    // added back. With a row of 10, 8 before and 4 gained, 2 remain, and 10 + 2 - 8 = 4 is shown.
    // This is why `row` is fetched before AddPopExp.
    const int32_t of_level = population_level_ == level_before ? 0 : FieldOf(row, &PopulationShop::exp);
    ShowLive(EVENT_DEFINE::ADD_POP_EXP(session_id), of_level + current_pop_exp - exp_before);
    TellTutorial(session_id, EVENT_DEFINE::TUTORIAL_POPULATION_LEVEL, population_level_.Get(),
                 current_pop_exp.Get());
    return Refusal::none;
}

void PlayerInGameVO::AddResByWave(int32_t) {
    // This experience costs nothing, so the dispatch hears of 0 souls paid.
    if (pop_wave_add_exp < 1 || Config().PoplationIsHighestLevel(population_level_)) return;
    AddPopExp(pop_wave_add_exp);
    trigger_dispatch.DoPlayerPopulationExpChanged(pop_wave_add_exp, 0);
}

}  // namespace game
