#include "app/feature.h"
#include "battle/loop/mode_family.h"
#include "ui/battle/chat/automatic_emojis.h"
#include "ui/battle/versus/duel_sides_ui.h"
#include "ui/battle/versus/soul_boss_dialogs.h"
#include "ui/battle/versus/soul_boss_ui.h"

// Parts of the hud for battles against other players.
namespace game {

namespace {

constexpr HudPartRow hud_parts[] = {HudPart<DuelSidesUI>(ModeFamily::versus),
                                    HudPart<SoulBossUI>(ModeFamily::versus)};
constexpr StageRow parts[] = {
    OnStage<SoulBossDialogs>(StageLayer::Above),
    OnStage<AutomaticEmojis>(StageLayer::Above),  // only tells others
};

}  // namespace

namespace features {
extern const Feature versus{.hud_parts = hud_parts, .stage = parts};
}

}  // namespace game
