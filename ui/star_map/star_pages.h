#pragma once

#include <cstdint>
#include <string>

#include "base/ordered_map.h"
#include "net/messages/endless.h"
#include "ui/star_map/constellations.h"

namespace game {

// What the server holds of the star map. A player has several pages, with all his points on each. The one
// that is in use is seen and changed, unless he looks at another one.
class StarPages {
  public:
    using Levels = tolvi::OrderedMap<int32_t, int32_t>;

    static const S2C_UserKnowledgeInfo& All();
    static void LookAt(int32_t page) { looked_at_ = page; }  // -1: the one in use
    static int32_t ShownIndex();
    // One of default values before the server has told of any.
    static const S2C_EndlessEsotericaInfo& Shown();
    // Of the stars there: 0 could be lit, those that aren't in it can't be yet.
    static const Levels& LevelsOf(StarMapType type);

    // Or its number, if the player has given it no name.
    static std::string NameOf(int32_t page);
    // Nobles have more of them; from 0.
    static bool IsLocked(int32_t page);
    // Why it is, unless it isn't.
    static bool TellLocked(int32_t page);

    // Answers of the server, whoever has asked. One that names a page that isn't there changes nothing.
    static void Take(const S2C_UserKnowledgeInfo& told);
    // The same after a star was lit or a page was emptied: battles are prepared otherwise now.
    static void TakeChange(const S2C_UserKnowledgeInfo& told);

  private:
    static inline int32_t looked_at_ = -1;
};

}  // namespace game
