/*
 * Groups the chapters and talks of the stone story by hero, follows talks that need no choice, and
 * turns experience into a battle level.
 */
#include "config/managers/levels/stone_story_config_manager.h"

namespace game {

void StoneStoryIndex::InitData(const StoneStoryConfigVO& table) {
    hero_chapter_dict = GroupBy(table.chapter, &StoneStoryChapter::hero_id);
    hero_talk_dict = GroupBy(table.talk, &StoneStoryTalk::hero_id);
}

// Starting at 1, a first option {4, 3} in talk 1 leads to 3; if that of talk 3 begins with another
// number, 3 is the result. An id that no talk has comes back unchanged.
int32_t StoneStoryConfigManager::GetLastTalkId(int32_t hero_id, int32_t start_talk_id) const {
    constexpr int32_t goes_on = 4;
    int32_t id = start_talk_id;
    // One pass: a talk only leads to later ones.
    for (const StoneStoryTalk* talk : FindAll(Lookup().hero_talk_dict, hero_id)) {
        if (talk->id != id || talk->option.empty()) continue;
        const std::vector<int32_t>& first = talk->option[0];
        // Checks the size before reading both numbers: the kind of option and the id it leads to.
        if (first.size() < 2 || first[0] != goes_on) break;
        id = first[1];
    }
    return id;
}

int32_t StoneStoryConfigManager::GetBattleLevel(int32_t exp) const {
    // With thresholds 100 for level 2 and 250 for level 3, 180 gives 2 and 250 gives 3. The rows
    // must rise by experience.
    return FieldOr(LastWhere(Data().battle_exp,
                             [&](const StoneStoryBattleExp& level) { return level.battle_exp <= exp; }),
                   &StoneStoryBattleExp::battle_level, 1);
}

}  // namespace game

INSTANCE(game::StoneStoryConfigManager)
