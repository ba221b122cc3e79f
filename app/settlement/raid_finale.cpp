#include "app/settlement/raid_finale.h"

#include <algorithm>
#include <iterator>

#include "app/battles/battle_end.h"
#include "base/invoke_delegate_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/raid/raid_events.h"
#include "ui/battle/effects/crystal_fall.h"
#include "ui/battle/field/camera_events.h"
#include "ui/battle/raid/raid_battle_canvas.h"
#include "ui/battle/raid/raid_dragons.h"

namespace game {

namespace {

void After(float seconds, engine::Callback<void()> action) {
    tolvi::InvokeDelegateManager::Instance().InvokeDelegate(std::move(action), seconds);
}
const BattleUserDB& Raid() {
    return BattleUserDBManager::Instance().userDB;
}

template <int32_t tip>
bool Tell() {
    EVENT_DEFINE::RAID_BATTLE_SHOW_TIPS.Raise(tip);
    After(5, [] { EVENT_DEFINE::RAID_BATTLE_HIDE_TIPS.Raise(); });
    return true;
}
// Two rooms fight for one thing: the text tells who has lost it.
bool TellOfMap() {
    constexpr int32_t first_room = 0;
    const bool is_first = Raid().room_index == first_room;
    return is_first == Raid().is_other_room_lose ? Tell<3>() : Tell<2>();
}
bool TellOfBoth() {
    return Raid().is_other_room_lose && Tell<8>();
}
template <DragonState state>
bool ShowDragon() {
    EVENT_DEFINE::RAID_DRAGON_CHAGNE_STATE.Raise(state);
    RaidDragons::Instance().SetState(state);  // the field no longer hears anything
    return true;
}
bool LoseToDragon() {
    After(5, [] {
        if (const auto* canvas = RaidBattleSceneCanvasUI::Instance())
            canvas->lose_effect_gob.SetActive(false);
    });
    return ShowDragon<DragonState::ROAR>();
}
bool LoseCrystal() {
    BreakCrystal(true);
    After(3, [is_other_there = !Raid().is_other_room_lose] {
        EVENT_DEFINE::RAID_CRYSTAL_CLOSE.Raise(is_other_there);
    });
    return true;
}
bool LightTorches() {
    constexpr int32_t all = 3;
    EVENT_DEFINE::RAID_CAMERA_MOVE_TO_CRYSTAL_DESTROY_POS.Raise(RaidDragons::Instance().OwnField());
    After(2.5f, [] { EVENT_DEFINE::RAID_SHOW_TORCH_EFFECT.Raise(all); });
    return true;
}
// What the battle itself shows is enough.
bool Watch() {
    return true;
}

constexpr struct {
    int32_t phase, level;
    bool is_won;
    bool (*play)();
} finales[] = {
    {0, 1, false, LoseCrystal},
    {0, 2, true, Tell<1>},
    {0, 2, false, TellOfMap},
    {0, 3, false, TellOfBoth},
    {0, 4, true, Watch},
    {1, 1, true, Watch},
    {1, 2, true, LightTorches},
    {1, 2, false, Tell<4>},
    {1, 3, true, Tell<10>},
    {1, 4, true, Tell<11>},
    {2, 1, true, ShowDragon<DragonState::LEAVE>},
    {2, 1, false, LoseToDragon},
    {2, 2, true, Tell<5>},
    {2, 2, false, Tell<6>},
    {2, 3, true, Tell<9>},
    {2, 4, true, Tell<12>},
    {2, 4, false, Tell<13>},
};

}  // namespace

bool PlayRaidFinale(const BattleEnd& end) {
    const auto finale = std::ranges::find_if(finales, [&](const auto& row) {
        return row.phase == Raid().phase && row.level == Raid().level && row.is_won == end.IsWon();
    });
    return finale != std::end(finales) && finale->play();
}

}  // namespace game
