#pragma once

#include <cstdint>
#include <vector>

#include "ui/base/basic_ui_screen.h"

namespace game {

// A hero's quality: five blue stars, then five purple and five orange ones. Heroes of the best colour have
// red ones, which count all.
class HeroQualityItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetQuality(int32_t quality, int32_t colour);
    // The last star that SetQuality would light, without lighting any.
    Widget<Picture> GetLastLitStar(int32_t quality, int32_t colour);

    using Stars = std::vector<Widget<Picture>>;
    Widget<SceneObject> blue_gob, purple_gob, orange_gob, red_gob;
    Stars blue_stars{5}, purple_stars{5}, orange_stars{5}, red_stars{5};

  private:
    struct Lit {
        Stars* stars = nullptr;
        int32_t count = 0;
    };
    Lit ShowTier(int32_t quality, int32_t colour);
};

}  // namespace game
