#include "app/tutorials/hall_facts.h"

#include <algorithm>
#include <tuple>

#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/hero_step.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/people/friends.h"
#include "app/stores/player/data_state_manager.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/pvp_ranks.h"
#include "app/stores/store.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "config/constants/game_function.h"

namespace game {

namespace {

using HallCheck = bool(const StepValues& values, bool otherwise);

UserCurrentDBVO& User() {
    return Store<UserCurrentDBVO>();
}
HeroCollection& Heroes() {
    return Store<HeroCollection>();
}

// Unlike in battles, "=" asks nothing.
bool HoldsInHall(int64_t value, std::string_view how, int64_t with, bool otherwise) {
    return how == "=" ? otherwise : Compare(value, how, with).value_or(otherwise);
}

// About one number,
template <auto holds>
bool Of(const StepValues& values, bool) {
    const std::optional<int32_t> number = NumberAt(values, 0);
    return number && holds(*number);
}
// about any of several heroes,
bool OwnsAny(const StepValues& values, bool) {
    return std::ranges::any_of(NumbersOf(values), [](int32_t hero) { return Heroes().HasGveHero(hero); });
}
// or how something compares: what of it, how, with what.
template <auto value>
bool Compared(const StepValues& values, bool otherwise) {
    const std::optional<int32_t> what = NumberAt(values, 0), with = NumberAt(values, 2);
    return what && with && HoldsInHall(value(*what), TextAt(values, 1), *with, otherwise);
}
template <auto value>
bool OfHero(const StepValues& values, bool otherwise) {
    return Of<[](int32_t hero) { return Heroes().HasGveHero(hero); }>(values, otherwise) &&
           Compared<value>(values, otherwise);
}

// The level of whoever has come farthest.
bool ComparesBest(const StepValues& values, bool otherwise) {
    int32_t best = 0;
    for (const auto& [hero, owned] : Heroes().gve_card_package)
        best = std::max(best, Heroes().GetGveHeroCardLevel(hero));
    const std::optional<int32_t> with = NumberAt(values, 1);
    return with && HoldsInHall(best, TextAt(values, 0), *with, otherwise);
}

// Levels first, then experience.
bool ComparesExperience(const StepValues& values, bool otherwise) {
    const std::optional<int32_t> level = NumberAt(values, 1), exp = NumberAt(values, 2);
    if (!level || !exp) return false;
    const std::tuple<int64_t, int64_t> own = {User().level, User().exp}, other = {*level, *exp};
    const std::string_view how = TextAt(values, 0);
    return how == "<" ? own < other : how == ">" ? own > other : otherwise;
}

bool HasSoMany(const StepValues& values, bool) {
    const std::optional<int32_t> item = NumberAt(values, 0), count = NumberAt(values, 1);
    const int32_t held = item ? Store<Backpack>().GetItemNumByConfigyID(*item) : 0;
    return item && count && held > 0 && held >= *count;
}
bool HasSoManyCards(const StepValues& values, bool) {
    const std::optional<int32_t> hero = NumberAt(values, 0), count = NumberAt(values, 1);
    return hero && count && Heroes().HasGveHero(*hero) && Heroes().GetGveHeroCardNum(*hero) >= *count;
}

bool ComparesRank(const StepValues& values, bool otherwise) {
    const std::optional<int32_t> with = NumberAt(values, 1);
    return with && HoldsInHall(Store<PvpRanks>().MaxRankLevel(), TextAt(values, 0), *with, otherwise);
}

// 1 and 0 ask, all else is true.
bool IsInSpecialChannel(const StepValues& values, bool) {
    const std::optional<int32_t> wanted = NumberAt(values, 0);
    const bool is_question = wanted == 0 || wanted == 1;
    return !is_question || Store<CampaignProgress>().IsOpenSpecialChannel == (wanted == 1);
}

bool ComparesRaids(const StepValues& values, bool) {
    constexpr int32_t is_on = 1;
    const std::optional<int32_t> wanted = NumberAt(values, 0);
    return wanted && Store<FunctionOpening>().IsFunctionOff(GameFunction::raids) != (*wanted == is_on);
}

// 1 or more asks whether there has been one, less whether not.
bool HasSettled(const StepValues& values, bool) {
    const std::optional<int32_t> wanted = NumberAt(values, 0);
    return !wanted || DataStateManager::Instance().isGveSettlement == (*wanted >= 1);
}

// The first battles with others, by the way into them.
template <bool is_to_come>
bool IsTaughtGve(const StepValues& values, bool) {
    const std::string_view way = TextAt(values, 0);
    if (way != "gve" && way != "gve_channel") return true;
    const TutorialDBManager& tutorials = TutorialDBManager::Instance();
    return is_to_come == (tutorials.GetIsOpenTutorial(TutorialType::GVE, way == "gve_channel") &&
                          !tutorials.IsFinish(TutorialType::GVE));
}

// A battle, by its TutorialType: whether he has been led through it, or with 0 whether that is to come.
bool IsTaughtBattle(const StepValues& values, bool) {
    const std::optional<int32_t> type = NumberAt(values, 0), wanted = NumberAt(values, 1);
    return type && wanted &&
           TutorialDBManager::Instance().IsFinish(static_cast<TutorialType>(*type)) == (*wanted != 0);
}

bool AreGroupsOver(const StepValues& values, bool) {
    const std::vector<int32_t> groups = NumbersOf(values);
    return !groups.empty() && std::ranges::all_of(groups, [](int32_t group) {
        return TutorialDBManager::Instance().IsFinishGroup(TutorialType::MAIN, group);
    });
}

constexpr auto has_hero = [](int32_t hero) { return Heroes().HasGveHero(hero); };
constexpr auto has_no_hero = [](int32_t hero) { return !Heroes().HasGveHero(hero); };
constexpr auto is_open = [](int32_t level) { return Store<CampaignProgress>().GveIsOpenLevel(level); };
constexpr auto is_closed = [](int32_t level) { return !Store<CampaignProgress>().GveIsOpenLevel(level); };
constexpr auto is_passed = [](int32_t level) { return User().IsPassLevel(level); };
constexpr auto is_reached = [](int32_t level) { return User().level >= level; };
constexpr auto has_experience = [](int32_t amount) { return Heroes().GetHeroExpPool() >= amount; };
constexpr auto level_of = [](int32_t hero) { return Heroes().GetGveHeroCardLevel(hero); };
constexpr auto quality_of = [](int32_t hero) { return Heroes().GetHeroCardQuality(hero); };
constexpr auto can_better = [](int32_t hero) {
    const HeroStep step = HeroStep::ToQuality(Heroes().WornSkin(hero));
    return step.IsOpen() && !step.Missing();
};
constexpr auto number_of = [](int32_t item) { return Store<Backpack>().GetItemNumByConfigyID(item); };

// Some have another name where they end a step.
constexpr WordRow<HallCheck> hall_facts[] = {
    {"passlevel", Of<is_passed>},
    {"playlevel", Of<is_reached>},
    {"exp", ComparesExperience},
    {"heroexp", Of<has_experience>},
    {"haveitem", HasSoMany},
    {"item_num", Compared<number_of>},
    {"havehero", Of<has_hero>},
    {"nohavehero", Of<has_no_hero>},
    {"haverandowhero", OwnsAny},
    {"nohaverandowhero", [](const StepValues& values, bool) { return !OwnsAny(values, false); }},
    {"heronum", HasSoManyCards},
    {"hero_num", HasSoManyCards},
    {"herolevel", OfHero<level_of>},
    {"hero_level", OfHero<level_of>},
    {"heroquality", OfHero<quality_of>},
    {"heroquality_canup", Of<can_better>},
    {"anyherolevel", ComparesBest},
    {"have_randow_petequip",
     [](const StepValues&, bool) { return Store<PetCollection>().pet_equip_map.Count() > 0; }},
    {"friendapply", [](const StepValues&, bool) { return !Store<Friends>().friendApplyList.empty(); }},
    {"openlevel", Of<is_open>},
    {"noopenlevel", Of<is_closed>},
    {"openraid", ComparesRaids},
    {"gvesettlement", HasSettled},
    {"gvenewplayer", [](const StepValues&, bool) { return !User().isGveOldPlayer; }},
    {"prologue_state", IsInSpecialChannel},
    {"pvpscore", ComparesRank},
    {"opentutorial", IsTaughtGve<true>},
    {"finishtutorial", IsTaughtGve<false>},
    {"taught", IsTaughtBattle},
    {"finishgroup", AreGroupsOver},
    {"finishstep", [](const StepValues& values, bool) { return !NumbersOf(values).empty(); }},
};

}  // namespace

std::optional<bool> HallFact(std::string_view word, const StepValues& values, bool otherwise) {
    const WordRow<HallCheck>* fact = FindWord(hall_facts, word);
    return fact ? std::optional(fact->act(values, otherwise)) : std::nullopt;
}

}  // namespace game
