#include "app/tutorials/tutorial_gates.h"

INSTANCE(game::TutorialGates)
