/*
 * Keeps the lists from which a player takes heroes, and answers whether one may be placed or
 * moved. Card pools feed the special shop, the bench holds skins in numbered places, and wishes
 * are kept by base hero. Moving is split in two: WhyNotChangePos only looks and names the
 * obstacle, while UseChangePos takes the payment and starts the wait.
 */
#include <algorithm>

#include "base/fake_random.h"
#include "base/string_data.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/open_offers.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/tutorials/tutorial_reports.h"
#include "config/constants/shared_events.h"
#include "config/managers/lookup.h"

// Where a player's heroes come from, and when they may be placed and moved.
namespace game {

using engine::Fixed;

namespace {

// Both how many heroes are drawn and the fewest that a colour must have, since the draw doesn't
// repeat itself.
constexpr int32_t special_offers = 4;

}  // namespace

std::vector<HeroShopVO> OpenOffers(const PlayerInGameVO& player) {
    const auto offers = player.hero_shop.GetReadOnlyArray();
    const bool has_card = player.GetVipPrivilegeValue(VIP_PRIVILEGE_TYPE::HERO_SHOP_NUM).has_value();
    const int32_t usual = BattleUserDBManager::Instance().userDB.hero_shop_num;
    // Without the card the places past the usual number stay hidden: of 6 places with a usual 4,
    // the first 4 are returned. The smaller number also keeps the copy inside the array when the
    // setting exceeds the places.
    const int32_t open = has_card ? offers.Count() : std::min(offers.Count(), usual);
    return {offers.begin(), offers.begin() + open};
}

HeroShopVO PlayerInGameVO::GetHeroShopVO(int32_t skin_id) const {
    // Compares the exact skin, not the base hero as wishes do. An id of -1 matches an empty place.
    return hero_shop.GetReadOnlyArray().Find(
        [&](const HeroShopVO& place) { return place.hero_skin_id == skin_id; });
}

std::vector<std::vector<int32_t>> PlayerInGameVO::GetCardPool(uint32_t modes) const {
    // The caller's mask decides where the player's own pool counts. Outside it, or in a mode
    // without rules, the answer doesn't depend on the session.
    const BaseGameDataInBattleManager* rules =
        IsMode(game_mode, modes) ? BaseGameDataInBattleManager::Of(game_mode) : nullptr;
    return rules ? rules->GetCardPool(session_id) : BaseGameDataInBattleManager::CardTiers();
}

// The shop is opened once in a battle. Who has too few heroes of that colour finds nobody there.
void PlayerInGameVO::UpdateSpecialHeroShop() {
    if (special_hero_shop_used) return;
    Fixed colour;
    if (!GetBuffValue(TriggerBuffType::special_hero_shop, colour)) return;
    // Set before the pool is examined, so a colour with too few heroes uses up the one chance as
    // well. Without the buff the flag stays false and a later call can still open the shop.
    special_hero_shop_used = true;
    const auto cards = GetCardPool(ModeFamily::versus | ModeFamily::gve | ModeFamily::endless |
                                   ModeFamily::mgve | ModeFamily::prologue | ModeFamily::raid);
    const std::vector<int32_t>& of_colour = ItemAt(cards, colour.ToInt());
    if (static_cast<int32_t>(of_colour.size()) < special_offers) return;
    const std::vector<int32_t> drawn = tolvi::FakeRandom::NoRepeatRandom(special_offers, of_colour);
    special_hero_shop.Clear();
    special_hero_shop.AddRange(drawn);
    RefreshScreen();
}

// The bench.

std::vector<int32_t> PlayerInGameVO::GetProbabilityCorrection(int32_t pop_level, int32_t orange_num) const {
    return BattleConfigManager::Instance().GetHeroStep(pop_level, orange_num);
}

bool PlayerInGameVO::HeroBackpackIsFull() const {
    return !hero_backpack.Contains(empty_place);
}

std::vector<int32_t> PlayerInGameVO::HeroesOnBench() const {
    const auto bench = hero_backpack.GetReadOnlyArray();
    // A copy with the gaps closed up, so a position in it is not the number of a bench place.
    std::vector<int32_t> heroes(bench.begin(), bench.end());
    std::erase(heroes, empty_place);
    return heroes;
}

bool PlayerInGameVO::AddToHeroBackpack(int32_t skin_id) {
    const int32_t place = hero_backpack.IndexOf(empty_place);
    if (place == -1) return false;
    // Fills a gap instead of appending, so the bench keeps its length and the other heroes keep
    // their places.
    hero_backpack.Set(place, skin_id);
    return true;
}

// Wishes. All skins of a hero are one.

void PlayerInGameVO::AddNeedHero(int32_t hero_config_id) {
    // The size is tested before the hero is looked for, so at the limit a repeated wish is refused
    // too. Below it, a repeated wish leaves the set unchanged but still reaches the statistics.
    if (need_heros.Get()->size() < most_wishes) {
        need_heros.Change([hero = GetCurrentHeroIDBySkinID(hero_config_id)](std::set<int32_t>& wishes) {
            wishes.insert(hero);
        });
        StatisticsManager::Instance().AddNeedHeroNum(session_id);
    } else if (BattleUserDBManager::Instance().current_session_id == session_id) {
        Show(EVENT_DEFINE::TIPS, tolvi::StringData::Instance().GetString("GVE_WARNING_21"));
    }
    // Read again because the set may just have grown. The tutorial gets the whole list in
    // ascending order, after a refusal as well.
    const auto wishes = need_heros.Get();
    TellTutorial(session_id, EVENT_DEFINE::TUTORIAL_NEED_HERO, std::vector(wishes->begin(), wishes->end()));
}

void PlayerInGameVO::RemoveNeedHero(int32_t hero_config_id) {
    need_heros.Change(
        [hero = GetCurrentHeroIDBySkinID(hero_config_id)](std::set<int32_t>& wishes) { wishes.erase(hero); });
}

bool PlayerInGameVO::IsNeedHero(int32_t hero_config_id) const {
    return need_heros.Get()->contains(GetCurrentHeroIDBySkinID(hero_config_id));
}

// Moving a hero to another pad. Levels without a price allow none, but for training.

Refusal PlayerInGameVO::WhyNotChangePos() const {
    // Answered before the level is read, so training needs neither a price nor a wait. Otherwise
    // the first obstacle is reported in the order level, time, purse.
    if (game_mode == GameMode::train) return Refusal::none;
    const BattleConfigVO* level = BattleConfigManager::Instance().GetBattleConfigVO();
    if (!level || level->hero_transmit_cost < 1) return Refusal::not_allowed_in_level;
    if (TimeUtils::GetCurrentTimeIndex() < next_change_pos_time_index) return Refusal::too_early;
    const int32_t res_type = level->hero_transmit_cost_type;
    return HasRes(res_type, level->hero_transmit_cost) ? Refusal::none : TooPoor(res_type);
}

void PlayerInGameVO::UseChangePos() {
    const BattleConfigVO* level = BattleConfigManager::Instance().GetBattleConfigVO();
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (!level || now < next_change_pos_time_index) return;
    if (!Pay(level->hero_transmit_cost_type, level->hero_transmit_cost)) return;
    // Reached only once the payment has succeeded, so a failed one starts no wait. With a wait of
    // 90 frames paid for in frame 1000, frame 1089 is too early and 1090 is allowed.
    next_change_pos_time_index = now + level->hero_transmit_cd;
}

// The condition for heroes.

int32_t PlayerInGameVO::current_battle_condition_id() const {
    // Read once, so that the value compared is also the value returned.
    const int32_t own = battle_condition_id;
    return own == no_condition_yet ? BattleConfigManager::Instance().GetBattleConditionID() : own;
}

bool PlayerInGameVO::IsHeroCanPut(int32_t skin_id) {
    if (!HasHeroCondition()) return true;
    // The condition sees the new hero together with those already in battle. A yes needs an answer
    // other than -1, a value stored under that answer, and that value being 1; whatever is missing
    // counts as a no.
    const int32_t answer =
        trigger_dispatch.BattleConditionDoPipeline(skin_id, heroInBattleSMID.GetReadOnlyArray());
    Fixed is_allowed;
    return answer != -1 &&
           trigger_dispatch.TryGetMemoryStorage(answer, PlayerTriggerDispatch::BATTLE_CONDITION_MEM_KEY,
                                                is_allowed) &&
           is_allowed == 1;
}

}  // namespace game
