#pragma once

#include <string_view>

#include "base/game_event_manager.h"
#include "base/singleton.h"
#include "config/constants/event_define.h"
#include "net/messages/story.h"

namespace game {

// There is no story yet. What the server tells of it is kept.
class StoryDBManager : public tolvi::Singleton<StoryDBManager> {
  public:
    void UpdateStoryInfo(const S2C_StoryInfos& story) {
        infos = story;
        tolvi::GameEventManager::Instance().DispatchEvent(EVENT_DEFINE::STORY_REFRESH_DATA);
    }
    void Clear() { infos = {}; }

    S2C_StoryInfos infos;
};

}  // namespace game
