#include "app/later/tutorials.h"

INSTANCE(game::GuideManager)
INSTANCE(game::TutorialBattleManager)
INSTANCE(game::TutorialDBManager)
INSTANCE(game::TutorialMainManager)
