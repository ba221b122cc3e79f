#include "app/feature.h"
#include "app/tutorials/guide_manager.h"
#include "app/tutorials/tutorial_battle_manager.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_main_manager.h"

namespace game {

namespace {

constexpr StoreRow stores[] = {
    StoreOf<TutorialDBManager>(),   {.each_login = [] { Store<TutorialDBManager>().Clear(); }},
    StoreOf<TutorialMainManager>(), StoreOf<TutorialBattleManager>(),
    StoreOf<GuideManager>(),
};

}  // namespace

namespace features {
extern const Feature tutorials{.stores = stores};
}

}  // namespace game
