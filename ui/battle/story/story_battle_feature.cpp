#include "app/feature.h"
#include "engine/templates/fields.h"
#include "ui/battle/story/story_battle_ui.h"

namespace game {

class StoryBattleHudCanvas final : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<StoryBattleUI> hud;
};
FIELDS(StoryBattleHudCanvas, hud);

namespace {

constexpr CanvasRow canvases[] = {SceneCanvas<StoryBattleHudCanvas>("story", -1)};

}  // namespace

namespace features {
extern const Feature story_battle{.canvases = canvases};
}

}  // namespace game
