#include "app/feature.h"
#include "engine/templates/fields.h"
#include "ui/battle/jskp/jskp_battle_ui.h"
#include "ui/battle/jskp/perk_draw.h"

namespace game {

class JSKPBattleSceneCanvasUI final : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<JSKPBattleUI> battleUI;
};
FIELDS(JSKPBattleSceneCanvasUI, battleUI);

namespace {

void DrawPerk(JSKPHykesGachaUI& screen) {
    screen.Open(81, {82, 83});
}
void OpenManual(JSKPMonsterManualUI& manual) {
    manual.Open();
}
constexpr TrialRow trials[] = {
    Trial<JSKPHykesGachaUI, DrawPerk>("jskp/perk_draw"),
    Trial<JSKPMonsterManualUI, OpenManual>("jskp/manual"),
};
constexpr CanvasRow canvases[] = {SceneCanvas<JSKPBattleSceneCanvasUI>("jskp", -1)};

}  // namespace

namespace features {
extern const Feature jskp{.canvases = canvases, .trials = trials};
}

}  // namespace game
