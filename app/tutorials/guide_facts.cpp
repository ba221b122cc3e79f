/*
 * Answers the yes-or-no questions that the conditions of guide steps ask. GuideFact looks the word
 * up in one table and hands the check beside it a Question made of the values, the news and isrun.
 * Checks about the player's own battle mostly go through OfMe, which fetches the player and
 * answers false without one. The code keeps no state of its own, but asking about lucky boxes
 * writes a shortened list back to the Offers store. The search for bonds serves both the
 * "shopfetter" condition and GetShopFetterIndex, so a change to it moves both.
 */
#include "app/tutorials/guide_facts.h"

#include <algorithm>

#include "app/stores/belongings/offers.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/pvp_ranks.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/tutorials/battle_facts.h"
#include "app/tutorials/hall_facts.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "battle/combat/heroes/basic_hero.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/commands/challenges.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/battle_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"

namespace game {

namespace {

// Holds references to the caller's values and news, so it may not outlive the call of GuideFact
// that builds it.
struct Question {
    const StepValues& values;
    const GuideNews& news;
    bool isrun;  // about a step that runs, not about one that may begin
};

template <class Test>
bool HasOnField(const PlayerInGameVO& me, const Test& test) {
    // Numbers without a hero, and heroes without config data, are passed over, so a test may
    // follow heroConfigData without looking. The first hero that fits ends the search.
    for (const int32_t smid : me.heroInBattleSMID.GetReadOnlyArray()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (hero && hero->heroConfigData && test(*hero)) return true;
    }
    return false;
}

// Somebody new, who makes a bond whole that others have begun.
bool CompletesBond(const PlayerInGameVO& me, int32_t skin) {
    constexpr int32_t merges_until = 3;  // stars
    // Somebody isn't new if the same hero stands there, or if one there of up to 3 stars could be
    // levelled up with this skin. From 4 stars on only the first of these counts.
    const bool is_there = HasOnField(me, [&](const BasicHero& hero) {
        return HeroUtils::HasSameHeroInBattle(hero.hero_original_id, skin) ||
               (hero.star <= merges_until && HeroUtils::HeroCanLevelUp(hero.heroConfigData->index, skin));
    });
    if (is_there) return false;
    const auto begun = me.has_compose_fetter_list.Get(), ready = me.all_ready_fetter_list.Get();
    return std::ranges::any_of(
        FieldOf(HeroConfigManager::Instance().GetHeroData(skin), &HeroDataVO::fetters_id),
        [&](const std::string& bond) {
            // A bond counts if it is begun and not yet whole; ComposeFetter has the last word and
            // is asked only when the two sets agree.
            return begun->contains(bond) && !ready->contains(bond) && GameUtils::ComposeFetter(bond);
        });
}

// The heroes on offer stand before the first free place.
std::vector<int32_t> PlacesWithBond(const PlayerInGameVO& me) {
    std::vector<int32_t> places;
    // Places count from 0 and end at the first empty offer. With offers A, B, empty, C, and a bond
    // for B alone, the answer is {1}, and C isn't looked at.
    int32_t place = 0;
    for (const HeroShopVO& offer : me.hero_shop.GetReadOnlyArray()) {
        if (offer.IsEmpty()) break;
        if (CompletesBond(me, offer.hero_skin_id)) places.push_back(place);
        ++place;
    }
    return places;
}

// ---- the player

// Below the number, or at least as much.
bool IsBelowOrReaches(int64_t value, const StepValues& values) {
    // With {">", "5"} level 5 is enough; with {"<", "5"} level 4 is the last that fits. Another
    // sign than these two lets any value through, but a second value that isn't a number makes it
    // false.
    const std::optional<int32_t> with = NumberAt(values, 1);
    const std::string_view how = TextAt(values, 0);
    return with && (how == "<" ? value < *with : how != ">" || value >= *with);
}
bool ComparesLevel(const Question& asked) {
    return IsBelowOrReaches(Store<UserCurrentDBVO>().level, asked.values);
}
bool ComparesPvpLevel(const Question& asked) {
    return IsBelowOrReaches(Store<PvpRanks>().MaxRankLevel(), asked.values);
}

bool AreGroupsTaught(const Question& asked) {
    // Without a number in the values there is nothing left to be taught, and the answer is true.
    return std::ranges::all_of(NumbersOf(asked.values), [](int32_t group) {
        return TutorialDBManager::Instance().IsFinishGroup(TutorialType::MAIN, group);
    });
}
bool IsStoryOpen(const Question& asked) {
    const std::optional<int32_t> flag = NumberAt(asked.values, 0);
    // A flag of 0 asks for a story that is still closed, any other number for an open one.
    return flag && Store<FunctionOpening>().IsOpenStoryFunction() == (*flag != 0);
}

// Boxes whose time is over go.
bool HasBoxes(const Question& asked) {
    Offers& offers = Store<Offers>();
    const std::optional<int32_t> wanted = NumberAt(asked.values, 0);
    // Reads the store anew at each call, so the second call below counts what is left after the
    // old boxes are gone.
    const auto has_enough = [&] {
        return wanted && static_cast<int64_t>(offers.GetLuckyBoxList().size()) >= *wanted;
    };
    // Dropping boxes can't raise the count, so with too few of them the store is left as it is.
    if (!has_enough()) return false;
    std::vector<SingleLuckyBox> boxes = offers.GetLuckyBoxList();
    const int64_t now = GameUtils::GetServerCurrentMillSecond();
    // A box that ends in this very millisecond still counts.
    std::erase_if(boxes, [&](const SingleLuckyBox& box) { return box.expire_time < now; });
    offers.UpdateLuckyBox(std::move(boxes));
    return has_enough();
}

// As tutorials ask.
bool HasPassed(const Question& asked) {
    // No answer from HallFact counts as not passed, while the prologue's check below takes no
    // answer as a yes.
    return HallFact("passlevel", asked.values, true).value_or(false);
}
bool HasPrologueState(const Question& asked) {
    return HallFact("prologue_state", asked.values, true).value_or(true);
}

// ---- his battle

template <auto holds>
bool OfMe(const Question& asked) {
    // Gives checks that need the player the signature the table wants. They take him by reference,
    // so the null is caught here.
    const PlayerInGameVO* me = LessonPlayer();
    return me && holds(*me, asked.values);
}

bool ComparesResources(const PlayerInGameVO& me, const StepValues& values) {
    const std::optional<int32_t> kind = NumberAt(values, 0), with = NumberAt(values, 2);
    if (!kind || !with) return false;
    const int32_t value = ResourceOf(me, *kind);
    const std::string_view how = TextAt(values, 1);
    // Here ">" is strict, unlike in IsBelowOrReaches: with {"1", ">", "50"} a value of 50 isn't
    // enough, 51 is.
    return how == "<" ? value < *with : how != ">" || value > *with;
}
// `population` is what is left of it.
bool HasNoPopulationLeft(const PlayerInGameVO& me, const StepValues&) {
    return me.population <= 0;
}
bool IsSkillReady(const PlayerInGameVO& me, const StepValues&) {
    // The frame named by the index is itself the first one in which the skill counts as ready.
    return TimeUtils::GetCurrentTimeIndex() >= me.player_skill.next_can_use_time_index;
}
bool IsChallengeReady(const PlayerInGameVO& me, const StepValues& values) {
    const std::optional<int32_t> type = NumberAt(values, 0);
    // The range is tested first, because the type comes from config text and the lookups after it
    // take it as it is.
    return type && *type >= 0 && *type < me.challengeLevels.Count() &&
           BattleConfigManager::Instance().GetChanllengeConfigVO(*type) &&
           TimeUtils::GetCurrentTimeIndex() >= InGameShopManager::NextChallenge(me, *type);
}
// On the field: with so many stars at least, or, with a third value of 0, not at all.
bool StandsThere(const PlayerInGameVO& me, const StepValues& values) {
    const std::optional<int32_t> skin = NumberAt(values, 0), star = NumberAt(values, 1),
                                 flag = NumberAt(values, 2);
    if (!skin || !star || !flag) return false;
    // With a flag of 0 the stars don't matter, though they must still be a number. {skin, "2",
    // "1"} wants one of 2 stars or more; {skin, "2", "0"} fails as soon as one of that skin stands
    // there, even with 1 star.
    const bool is_wanted = *flag != 0;
    return is_wanted == HasOnField(me, [&](const BasicHero& hero) {
               return hero.skin_id == *skin && (!is_wanted || hero.star >= *star);
           });
}
bool IsBondOnOffer(const PlayerInGameVO& me, const StepValues&) {
    return !PlacesWithBond(me).empty();
}

// ---- what happens there

bool HasEquipment(const Question&) {
    const PlayerInGameVO* me = LessonPlayer();
    return me && me->equipment_backpack.Count() > 0;
}

bool BeginsAtWave(const Question& asked) {
    const std::optional<int32_t> with = NumberAt(asked.values, 1);
    const BaseGameDataInBattleManager* battle =
        BaseGameDataInBattleManager::Of(BattleUserDBManager::Instance().userDB.current_game_mode);
    // A step that runs needs no more than a readable number, so it goes on when the wave has moved
    // past the one it began in, and the battle isn't asked.
    if (!with || asked.isrun) return with.has_value();
    if (!battle) return false;
    const std::string_view how = TextAt(asked.values, 0);
    const int32_t wave = battle->current_wave();
    return how == "=" ? wave == *with : how == "<" ? wave < *with : how != ">" || wave > *with;
}
bool BeginsLateInWave(const Question& asked) {
    const std::optional<int32_t> wave = NumberAt(asked.values, 0);
    float seconds = 0;
    if (!wave || !engine::ParseNumber(TextAt(asked.values, 1), seconds)) return false;
    if (asked.isrun) return true;
    // A wave that is already over makes it true whatever the seconds say, and one still to come
    // makes it false. For {"3", "10"}, wave 4 begins the step at once, wave 2 doesn't.
    if (*wave != asked.news.current_wave) return *wave < asked.news.current_wave;
    // Within the wave itself seconds become whole frames, a fraction cut off, counted from the
    // frame in which the wave started.
    return TimeUtils::GetCurrentTimeIndex() - asked.news.current_wave_time >=
           static_cast<int32_t>(seconds * BATTLE_DEFINE::FRAME_RATE);
}
bool HasEnemyCome(const Question& asked) {
    const std::optional<int32_t> type = NumberAt(asked.values, 0);
    return type && (asked.isrun || type == asked.news.enemyShow_type);
}
bool AreSoManyAlive(const Question& asked) {
    const std::optional<int32_t> count = NumberAt(asked.values, 0);
    const bool is_blue = BattleUserDBManager::Instance().userDB.is_blue_team;
    // Without the players' manager it is false even for a step that runs, and the soldiers aren't
    // counted.
    return count && PlayerInGameManager::Instance() &&
           (asked.isrun || GVESoldierSystem::Instance().AliveEnemyCount(is_blue) >= *count);
}
bool HasRarelyDone(const Question& asked) {
    const std::optional<int32_t> action = NumberAt(asked.values, 0), times = NumberAt(asked.values, 1);
    if (!action || !times) return false;
    const auto done = asked.news.playerActionList.find(*action);
    // An action not in the list was done 0 times. With a limit of 2 it holds after none and after
    // one, and fails from the second on. isrun isn't looked at, so in a battle a running step is
    // returned once the limit is reached.
    return (done == asked.news.playerActionList.end() ? 0 : done->second) < *times;
}

using GuideCheck = bool(const Question& asked);
// The words "uishow", "uihide" and "stepfinish" aren't here, as GuideManager answers them itself
// before it asks GuideFact.
constexpr WordRow<GuideCheck> guide_facts[] = {
    {"playerlevel", ComparesLevel},
    {"pvplevel", ComparesPvpLevel},
    {"gvepasslevel", HasPassed},
    {"tutorialfinish", AreGroupsTaught},
    {"openstory", IsStoryOpen},
    {"prologue_state", HasPrologueState},
    {"luckybox", HasBoxes},
    {"into_state", [](const Question& asked) { return TextAt(asked.values, 0) == asked.news.curState; }},
    {"resources", OfMe<ComparesResources>},
    {"populationfull", OfMe<HasNoPopulationLeft>},
    {"backpack_hasequip", HasEquipment},
    {"playerskill_coolfinish", OfMe<IsSkillReady>},
    {"challenge_coolfinish", OfMe<IsChallengeReady>},
    {"onbattlehero", OfMe<StandsThere>},
    {"shopfetter", OfMe<IsBondOnOffer>},
    {"playeraction", HasRarelyDone},
    // Some facts only say when a step begins: one that runs goes on.
    {"wave", BeginsAtWave},
    {"wavetime", BeginsLateInWave},
    {"enemyshow", HasEnemyCome},
    {"enemycount", AreSoManyAlive},
};

}  // namespace

std::optional<bool> GuideFact(std::string_view word, const StepValues& values, const GuideNews& news,
                              bool isrun) {
    const WordRow<GuideCheck>* fact = FindWord(guide_facts, word);
    // Nothing and false are different answers: GuideManager takes a word without a row as met,
    // while a row that says false holds the step back.
    return fact ? std::optional(fact->act({values, news, isrun})) : std::nullopt;
}

std::vector<int32_t> GetShopFetterIndex() {
    constexpr int32_t of_the_card = 3;  // the place that only some players have
    const PlayerInGameVO* me = LessonPlayer();
    if (!me) return {};
    std::vector<int32_t> places = PlacesWithBond(*me);
    // Counted from 0, so this is the fourth offer: without the privilege {1, 3} becomes {1}.
    // StartStep then can't choose a place the player doesn't have.
    if (!me->GetVipPrivilegeValue(VIP_PRIVILEGE_TYPE::HERO_SHOP_NUM)) std::erase(places, of_the_card);
    return places;
}

}  // namespace game
