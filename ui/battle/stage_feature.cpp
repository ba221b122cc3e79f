#include "app/feature.h"
#include "ui/battle/effects/battle_effects.h"
#include "ui/battle/effects/crystals.h"
#include "ui/battle/effects/damage_tips_system.h"
#include "ui/battle/effects/drops.h"
#include "ui/battle/effects/fallen_cities.h"
#include "ui/battle/effects/flights.h"
#include "ui/battle/effects/hp_bar_layer.h"
#include "ui/battle/effects/pad_countdowns.h"
#include "ui/battle/effects/portals.h"
#include "ui/battle/effects/unit_marks.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/field_colors.h"
#include "ui/battle/field/opening_clouds.h"
#include "ui/battle/field/path_effect.h"
#include "ui/battle/field/placing_view.h"
#include "ui/battle/field/range_markers.h"
#include "ui/battle/notices/battle_tips_manager.h"
#include "ui/battle/units/battle_units.h"
#include "ui/battle/units/dialog_manager.h"
#include "ui/battle/units/hero_mode_manager.h"
#include "ui/battle/units/pet_model_manager.h"
#include "ui/battle/units/pet_souls.h"
#include "ui/battle/units/unit_figures.h"

namespace game {

namespace {

// What is seen of the battles of all modes.
constexpr StageRow parts[] = {
    OnStage<BattleField>(StageLayer::Field),
    OnStage<RangeMarkers>(StageLayer::Ground),
    OnStage<PathEffect>(StageLayer::Ground),
    OnStage<PlacingView>(StageLayer::Ground),  // while a hero is dragged
    OnStage<BattleUnits>(StageLayer::Units),   // enemies and summons
    OnStage<PetSouls>(StageLayer::Units),
    OnStage<HeroModeManager>(StageLayer::Units),
    OnStage<PetModelManager>(StageLayer::Units),  // stand beside the heroes
    OnStage<Flights>(StageLayer::Flights),
    OnStage<BattleEffects>(StageLayer::Effects),
    OnStage<FallenCities>(StageLayer::Effects),
    OnStage<Portals>(StageLayer::Effects),
    OnStage<Crystals>(StageLayer::Effects),
    OnStage<UnitFigures>(StageLayer::Figures),
    OnStage<UnitMarks>(StageLayer::Marks),
    OnStage<PadCountdowns>(StageLayer::Marks),
    OnStage<HpBarLayer>(StageLayer::Bars),
    OnStage<Drops>(StageLayer::Above),  // fly up to the screens
    OnStage<DamageTipsSystem>(StageLayer::Above),
    OnStage<DialogManager>(StageLayer::Above),
    OnStage<BattleTipsManager>(StageLayer::Above),  // only tells others
    OnStage<OpeningClouds>(StageLayer::Above),
};

constexpr SceneRow scenes[] = {{"field/", BuildFieldColors}};

}  // namespace

namespace features {
extern const Feature stage{.scenes = scenes, .stage = parts};
}

}  // namespace game
