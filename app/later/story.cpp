#include "app/later/story.h"

INSTANCE(game::StoryDBManager)
