#pragma once

#include <cstdint>
#include <string>

#include "base/ordered_map.h"
#include "net/messages/endless_records.h"
#include "ui/star_map/constellations.h"

namespace game {

// The star map as the server has stored it. A player has several pages, and can spend all his points on each.
// Screens show and change the page in use, unless the player looks at another one.
class StarPages {
  public:
    using Levels = tolvi::OrderedMap<int32_t, int32_t>;

    static const S2C_UserKnowledgeInfo& All();
    static void LookAt(int32_t page) { looked_at_ = page; }  // -1: the one in use
    static int32_t ShownIndex();
    // The page that the player looks at. Before the server has sent any it has default values.
    static const S2C_EndlessEsotericaInfo& Shown();
    // Levels of the stars in a part: 0 is ready to be lit; stars that are still locked are missing.
    static const Levels& LevelsOf(StarMapType type);

    // The name that the player has given the page, or else its number.
    static std::string NameOf(int32_t page);
    // Whether the player's noble rank is too low for the page. Pages count from 0.
    static bool IsLocked(int32_t page);
    // Tells why a page is locked. Returns false if it isn't.
    static bool TellLocked(int32_t page);

    // Stores an answer of the server. An answer about a page that doesn't exist changes nothing.
    static void Take(const S2C_UserKnowledgeInfo& told);
    // Stores a page after a star was lit or all were reset, and tells that the preparation for battles has
    // changed.
    static void TakeChange(const S2C_UserKnowledgeInfo& told);

  private:
    static inline int32_t looked_at_ = -1;
};

}  // namespace game
