#include "app/tutorials/tutorial_gates.h"

#include "app/tutorials/battle_lesson.h"
#include "battle/combat/heroes/basic_hero.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_user_db_manager.h"

namespace game {

namespace {

// Steps speak of heroes by their skin.
int32_t SkinOf(int32_t hero_smid) {
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
    return hero ? hero->skin_id : -1;
}

}  // namespace

bool TutorialGates::MayPlace(int32_t pad) const {
    const BattleLesson* lesson = BattleLesson::Running();
    return !lesson || (lesson->TutorialArrowMoveFinish(pad) && !lesson->IsShareHero());
}

bool TutorialGates::MayTouch(int32_t hero_smid) {
    BattleLesson* lesson = BattleLesson::Running();
    if (!lesson) return true;
    if (!isCanBackPack_ClickInfo && !lesson->isCanHeroPutDown()) return false;
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
    const bool is_own = hero && hero->player_session_id == BattleUserDBManager::Instance().current_session_id;
    return !is_own || lesson->TutotialIsCanBattleHeroPutDown(hero->skin_id);
}

bool TutorialGates::MayWear(int32_t hero_smid) {
    BattleLesson* lesson = BattleLesson::Running();
    return !lesson || lesson->TutorialEquipMoveFinish(SkinOf(hero_smid));
}

}  // namespace game

INSTANCE(game::TutorialGates)
