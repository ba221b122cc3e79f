#include "app/tutorials/battle_facts.h"

#include <algorithm>

#include "battle/combat/heroes/basic_hero.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"

namespace game {

const PlayerInGameVO* LessonPlayer() {
    return PlayerInGameManager::GetPlayer(BattleUserDBManager::Instance().current_session_id);
}

int32_t ResourceOf(const PlayerInGameVO& me, int32_t kind) {
    switch (kind) {
        case 0:
            return me.gold().ToInt();
        case 1:
            return me.soul().ToInt();
        case 2:
            return me.population_level();
        default:
            return 0;
    }
}

namespace {

using BattleCheck = bool(const PlayerInGameVO& me, const StepValues& values, const WaveClock& clock);

// Any of the numbers, or all of them. Asked in every frame, so without a list of them.
template <class Test>
bool HasNumbers(const StepValues& values, bool needs_all, const Test& test) {
    bool is_met = false;
    for (size_t place = 0; place < values.size(); ++place) {
        const std::optional<int32_t> number = NumberAt(values, place);
        if (!number) continue;
        is_met = test(*number);
        if (is_met != needs_all) break;
    }
    return is_met;
}

template <class Test>
bool HasSkinOnField(const PlayerInGameVO& me, int32_t skin, const Test& test) {
    for (const int32_t smid : me.heroInBattleSMID.GetReadOnlyArray()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (hero && hero->skin_id == skin && test(*hero)) return true;
    }
    return false;
}

bool IsOnBench(const PlayerInGameVO& me, int32_t skin) {
    return me.hero_backpack.GetReadOnlyArray().FindIndex([&](int32_t one) { return one == skin; }) != -1;
}

bool HasAllOnBench(const PlayerInGameVO& me, const StepValues& values, const WaveClock&) {
    return std::ranges::all_of(NumbersOf(values), [&](int32_t skin) { return IsOnBench(me, skin); });
}

// A value that is no number asks for nothing.
bool HasStars(const PlayerInGameVO& me, const StepValues& values, const WaveClock&) {
    const std::optional<int32_t> skin = NumberAt(values, 0), stars = NumberAt(values, 1);
    return !skin || !stars ||
           HasSkinOnField(me, *skin, [&](const BasicHero& hero) { return hero.star >= *stars; });
}
bool StandsOn(const PlayerInGameVO& me, const StepValues& values, const WaveClock&) {
    const std::optional<int32_t> skin = NumberAt(values, 0), pad = NumberAt(values, 1);
    return !skin || !pad ||
           HasSkinOnField(me, *skin, [&](const BasicHero& hero) { return hero.ditai_index == *pad; });
}

bool WearsSomething(const PlayerInGameVO& me, const StepValues& values, const WaveClock&) {
    const std::optional<int32_t> skin = NumberAt(values, 0);
    return skin && HasSkinOnField(me, *skin,
                                  [](const BasicHero& hero) { return hero.equipment_backpack.Count() > 0; });
}
bool OwnsItems(const PlayerInGameVO& me, const StepValues&, const WaveClock&) {
    return me.equipment_backpack.Count() > 0;
}

bool ComparesResource(const PlayerInGameVO& me, const StepValues& values, const WaveClock&) {
    const std::optional<int32_t> kind = NumberAt(values, 0), with = NumberAt(values, 2);
    return kind && with && Compare(ResourceOf(me, *kind), TextAt(values, 1), *with).value_or(true);
}
bool HasPopulation(const PlayerInGameVO& me, const StepValues& values, const WaveClock&) {
    const std::optional<int32_t> level = NumberAt(values, 0);
    return level && me.population_level() >= *level && me.current_pop_exp >= NumberAt(values, 1).value_or(0);
}

bool ComparesWave(const PlayerInGameVO&, const StepValues& values, const WaveClock& clock) {
    const std::optional<int32_t> with = NumberAt(values, 1);
    return with && Compare(clock.wave, TextAt(values, 0), *with).value_or(true);
}
bool IsWaveSoOld(const PlayerInGameVO&, const StepValues& values, const WaveClock& clock) {
    const std::optional<int32_t> wave = NumberAt(values, 0), frames = NumberAt(values, 1);
    return wave && frames && clock.wave >= *wave && TimeUtils::GetCurrentTimeIndex() >= clock.began + *frames;
}

constexpr WordRow<BattleCheck> battle_facts[] = {
    {"backpack_hero", HasAllOnBench},    {"hero_star", HasStars},          {"hero_put_down", StandsOn},
    {"hero_hasequip", WearsSomething},   {"backpack_hasequip", OwnsItems}, {"resources", ComparesResource},
    {"population_level", HasPopulation}, {"wave", ComparesWave},           {"wavetime", IsWaveSoOld},
};

}  // namespace

std::optional<bool> BattleFact(std::string_view word, const StepValues& values, const WaveClock& clock) {
    const WordRow<BattleCheck>* fact = FindWord(battle_facts, word);
    if (!fact) return {};
    const PlayerInGameVO* me = LessonPlayer();
    return me && fact->act(*me, values, clock);
}

bool HasOnBench(const StepValues& heroes, bool needs_all) {
    const PlayerInGameVO* me = LessonPlayer();
    return me && HasNumbers(heroes, needs_all, [&](int32_t skin) { return IsOnBench(*me, skin); });
}

bool WishesFor(const StepValues& heroes, bool needs_all) {
    const PlayerInGameVO* me = LessonPlayer();
    return me &&
           HasNumbers(heroes, needs_all, [&](int32_t id) { return me->need_heros.Get()->contains(id); });
}

}  // namespace game
