#pragma once

#include <cstdint>

namespace game {

// Tutorials and guides. Each has a word of its own in the saved progress, at this position.
enum class TutorialType : int32_t {
    NONE = -1,
    MAIN = 0,  // of the hall
    BASE = 1,  // of a first battle
    GVE = 2,
    PVP = 3,
    GUIDE_MAIN = 4,
    GUIDE_LEVEL1 = 5,  // steps 0 to 31 of the guides in battles
    GUIDE_LEVEL2 = 6,  // later steps
    HALL_TIPS = 7,
    ENDLESS = 8,
    MAIN_VER = 9,    // not progress: the version of the hall's tutorial that was last seen
    GUIDE_VER = 10,  // the same of the guides
    HERO_TUTORIAL = 11,
    RAID = 12,
    GUIDE_RAID = 13,
};

// Where a guide is shown.
enum class GuideGameMode : int32_t {
    Null = -1,
    main = 0,  // the hall
    pvp = 2,
    gve = 101,
    single_prologue = 1000,
    prologue = 1001,
};

}  // namespace game
