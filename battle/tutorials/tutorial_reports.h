#pragma once

#include <cstdint>
#include <vector>

#include "base/event.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/tutorials/battle_tutorial_manager.h"

// What the steps of a tutorial or a guide wait for, told of the own player only, in the next frame of the
// main thread.
namespace game {

namespace EVENT_DEFINE {

EVENT(TUTORIAL_ENEMY_TYPE, int32_t, int32_t)         // type, enemy
EVENT(TUTORIAL_BACKPACK_HERO, std::vector<int32_t>)  // who sits on the bench
EVENT(TUTORIAL_GOBATTLE_HERO, int32_t, int32_t)      // skin, pad
EVENT(TUTORIAL_HERO_STAR, int32_t, int32_t)          // skin, stars
EVENT(TUTORIAL_SHARE_HERO, int32_t)
EVENT(TUTORIAL_NEED_HERO, std::vector<int32_t>)     // all wishes
EVENT(TUTORIAL_POPULATION_LEVEL, int32_t, int32_t)  // level, experience
EVENT(TUTORIAL_CHANGE_POPULATION)
inline constexpr auto& TUTORIAL_CONDITION_POPULATION = TUTORIAL_CHANGE_POPULATION;
EVENT(TUTORIAL_CHANGE_RESOURCES)

EVENT(STORYDIALOGUE_ENEMY_TYPE, int32_t, int32_t)  // the same for the dialogue of a story

EVENT(GUIDE_ENEMY_TYPE, int32_t, int32_t)
inline constexpr tolvi::Event<int32_t, int32_t> GUIDE_GOBATTLE_HERO{" GUIDE_GOBATTLE_HERO"};
EVENT(GUIDE_CHANGE_POPULATION)
EVENT(GUIDE_CHANGE_RESOURCES)
EVENT(GUIDE_PLAYERACTION, int32_t)  // GuideAction

}  // namespace EVENT_DEFINE

enum class GuideAction : int32_t { population_level_up = 1, soul_shop_level_up = 3 };

template <class Event, class... Arguments>
void TellTutorial(int32_t session_id, const Event& event, const Arguments&... arguments) {
    const bool is_local = BattleUserDBManager::Instance().current_session_id == session_id;
    if (is_local && BattleTutorialManager::Instance().isRuning) event.Queue(arguments...);
}
template <class Event, class... Arguments>
void TellStory(int32_t session_id, const Event& event, const Arguments&... arguments) {
    const bool is_local = BattleUserDBManager::Instance().current_session_id == session_id;
    if (is_local && BattleTutorialManager::Instance().isStoryRuning) event.Queue(arguments...);
}
template <class Event, class... Arguments>
void TellGuide(int32_t session_id, const Event& event, const Arguments&... arguments) {
    const bool is_local = BattleUserDBManager::Instance().current_session_id == session_id;
    if (is_local && BattleTutorialManager::Instance().isGuideRuning) event.Queue(arguments...);
}

}  // namespace game
