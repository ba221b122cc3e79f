#include "ui/battle/effects/crystal_fall.h"

#include "app/services/sound_play_manager.h"
#include "config/constants/sound_define.h"
#include "ui/battle/effects/battle_effects.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/camera_events.h"

namespace game {

void BreakCrystal(bool is_blue_team, bool bursts) {
    BattleField& field = BattleField::Instance();
    const std::optional<engine::Vec3> crystal = field.TakeCrystal(is_blue_team);
    if (!crystal) return;
    const engine::FixedVec3 place = field.ToBattle(*crystal);
    EVENT_DEFINE::CAMERA_MOVE_TO_CRYSTAL_DESTROY_POS.Raise(place.x.ToFloat(), place.z.ToFloat(), false);
    const std::string_view pieces = is_blue_team ? "FX/crystal/shuijing_blue" : "FX/crystal/shuijing_red";
    if (!bursts) return BattleEffects::Instance().Play({.address = pieces, .place = *crystal, .size = 2});
    // The crystal burns until the camera has arrived there.
    BattleEffects::Instance().Play({.address = "fx/battle/fire.prefab",
                                    .place = *crystal + engine::Vec3(0, 1, 0),
                                    .seconds = 1.3f,
                                    .size = 4,
                                    .lasts = true,
                                    .ends_with = pieces});
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_shuijingbaozha);
}

}  // namespace game
