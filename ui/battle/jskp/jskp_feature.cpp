#include "app/feature.h"
#include "engine/templates/fields.h"
#include "ui/battle/jskp/jskp_battle_ui.h"

namespace game {

class JSKPBattleSceneCanvasUI final : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<JSKPBattleUI> battleUI;
};
FIELDS(JSKPBattleSceneCanvasUI, battleUI);

namespace {

constexpr CanvasRow canvases[] = {SceneCanvas<JSKPBattleSceneCanvasUI>("jskp", -1)};

}  // namespace

namespace features {
extern const Feature jskp{.canvases = canvases};
}

}  // namespace game
