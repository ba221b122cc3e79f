#pragma once

#include <string_view>

#include "app/stores/progress/progress_events.h"
#include "base/singleton.h"
#include "net/messages/story.h"

namespace game {

// There is no story yet. What the server tells of it is kept.
class StoryDBManager : public tolvi::Singleton<StoryDBManager> {
  public:
    void UpdateStoryInfo(const S2C_StoryInfos& story) {
        infos = story;
        EVENT_DEFINE::STORY_REFRESH_DATA.Raise();
    }
    void Clear() {
        infos = {};
        isSweep = false;
    }

    S2C_StoryInfos infos;
    bool isSweep = false;  // the next rewards are for levels that were swept through
};

}  // namespace game
