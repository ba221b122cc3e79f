#include "app/feature.h"
#include "app/tutorials/guide_manager.h"
#include "app/tutorials/tutorial_battle_manager.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_main_manager.h"
#include "app/tutorials/tutorial_manager.h"
#include "battle/loop/battle_user_db_manager.h"

namespace game {

namespace {

constexpr StoreRow stores[] = {
    StoreOf<TutorialDBManager>(),
    StoreOf<TutorialMainManager>(),
    // The battle that taught the last one is over. Otherwise the hall would wait for its end.
    {.other_player = [] { BattleUserDBManager::Instance().curTutorial_type = TutorialType::NONE; },
     .each_login = [] { Store<TutorialMainManager>().Init(); }},
    StoreOf<TutorialBattleManager>(),
    StoreOf<TutorialManager>(),
    StoreOf<GuideManager>(),
};

}  // namespace

namespace features {
extern const Feature tutorials{.stores = stores};
}

}  // namespace game
