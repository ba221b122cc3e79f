#include "ui/battle/hud/energy_bar_ui.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/constants/battle_notice.h"
#include "engine/animation/tween.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/battle/units/pet_model_manager.h"

namespace game {

FIELDS(EnergyBarUI, Hidden(In(energy_gob, energy_bar, Hidden(own_shandian), Hidden(other_shandian))));

namespace {

constexpr float equal = 0.5f;

// The energy of all pets of a side.
double EnergyOf(bool is_blue) {
    double energy = 0;
    for (const int32_t session_id : BattleUserDBManager::Instance().userDB.sites) {
        const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
        if (player && player->is_blue_team == is_blue)
            energy += PetModelManager::Instance().EnergyOf(session_id);
    }
    return energy;
}

}  // namespace

void SharesBar::SetValue(float own) {
    if (std::exchange(own_, own) != own) Repaint();
}

void SharesBar::Paint(const engine::Sheet& sheet) {
    const float radius = sheet.area.height / 2;
    sheet.list.Box(sheet.area,
                   {engine::Hex(0xf0837c), engine::look::bad, radius, engine::look::line, sheet.Line(1)});
    const engine::Rect inside = sheet.area.Grown(-sheet.Line(1));
    const float width = std::round(inside.width * std::clamp(own_, 0.0f, 1.0f));
    if (width < inside.height) return;
    sheet.list.Box({inside.x, inside.y, width, inside.height},
                   {engine::Hex(0x8fe0ab), engine::look::good, inside.height / 2});
}

void EnergyBarUI::OnShow() {
    BasicUIScreen::OnShow();
    energy_gob.SetActive(false);
    Listen(EVENT_DEFINE::SHOW_CHARGING_BAR, Bind<&EnergyBarUI::ShowEnergyBar>(this));
    Listen(EVENT_DEFINE::PET_UI_SHOW_SHANDIAN, Bind<&EnergyBarUI::ShowShanDian>(this));
}

void EnergyBarUI::OnStep() {
    if (!energy_gob.Active()) return;
    const bool is_blue = BattleUserDBManager::Instance().userDB.is_blue_team;
    const double own = EnergyOf(is_blue), all = own + EnergyOf(!is_blue);
    const auto delta = static_cast<float>(engine::Runtime::Current().Clock().delta);
    const float now = energy_bar->Value();
    const float goal = all > 0 ? static_cast<float>(own / all) : equal;
    energy_bar->SetValue(all > 0 ? std::lerp(now, goal, std::min(delta, 1.0f)) : goal);
}

void EnergyBarUI::ShowEnergyBar(bool is_shown) {
    energy_gob.SetActive(is_shown);
    if (is_shown && IsShownLive())
        EVENT_DEFINE::COMMON_ANI_TIPS(BattleUserDBManager::Instance().current_session_id)
            .Queue(BattleNotice::pets_charge);
}

void EnergyBarUI::ShowShanDian(bool is_blue) {
    constexpr float seconds = 1.5f;
    const bool is_own = is_blue == BattleUserDBManager::Instance().userDB.is_blue_team;
    const Widget<Picture>& flash = is_own ? own_shandian : other_shandian;
    if (!flash) return;
    flash.SetActive(true);
    engine::Area& area = *engine::Area::Of(flash->Object());
    engine::StopTweensOf(area);
    area.SetOpacity(1);
    engine::PlayTween(engine::FadeTo(area, 0, seconds));
}

}  // namespace game
