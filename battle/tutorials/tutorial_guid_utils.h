#pragma once

#include <cstdint>

namespace game {

// Ids of the items that steps of tutorials make. They leave the battle's own ids alone, by which clients and
// recordings compare battles, and are none of them.
class TutorialGuidUtils {
  public:
    static int32_t GetGUID();
    static int32_t CurrentGuid();  // the last one
    static void Clear();
};

}  // namespace game
