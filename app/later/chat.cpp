#include "app/later/chat.h"

INSTANCE(game::ChatDataManager)
