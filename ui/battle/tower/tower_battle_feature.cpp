#include "app/feature.h"
#include "engine/templates/fields.h"
#include "ui/battle/bench/bench_battle_ui.h"

namespace game {

// The hud for floors of the tower, and for other battles that are fought in the same way.
class TowerBattleUI final : public BenchBattleUI {};

class TowerBattleHudCanvas final : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<TowerBattleUI> hud;
};
FIELDS(TowerBattleHudCanvas, hud);

namespace {

constexpr CanvasRow canvases[] = {
    SceneCanvas<TowerBattleHudCanvas>("tower", -1),
    SceneCanvas<TowerBattleHudCanvas>("stone", -1),
    SceneCanvas<TowerBattleHudCanvas>("pve", -1),
};

}  // namespace

namespace features {
extern const Feature tower_battle{.canvases = canvases};
}

}  // namespace game
