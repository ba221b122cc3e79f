#include "app/feature.h"
#include "app/tutorials/guide_manager.h"
#include "app/tutorials/tutorial_battle_manager.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_main_manager.h"
#include "app/tutorials/tutorial_manager.h"

namespace game {

namespace {

constexpr StoreRow stores[] = {
    StoreOf<TutorialDBManager>(),
    StoreOf<TutorialMainManager>(),
    {.each_login = [] { Store<TutorialMainManager>().Init(); }},
    StoreOf<TutorialBattleManager>(),
    StoreOf<TutorialManager>(),
    StoreOf<GuideManager>(),
};

}  // namespace

namespace features {
extern const Feature tutorials{.stores = stores};
}

}  // namespace game
