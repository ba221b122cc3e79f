#include "ui/friends/radar_ui.h"

#include <cmath>
#include <numbers>

#include "app/platform/gps_manager.h"
#include "app/states/state_events.h"
#include "app/stores/server.h"
#include "app/text/player_texts.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "net/messages/friends.h"
#include "ui/base/page_window.h"
#include "ui/base/player_name.h"
#include "ui/players/follow_toggle.h"

namespace game {

FIELDS(RadarPlayerItem, iconItem, name_text, distance, follow_button);
FIELDS(RadarUI, effect_gob, self_icon_item, item_list, close_button);

void RadarSweep::OnStep() {
    angle_ = std::fmod(angle_ + 359, 360.0f);  // a degree in each frame, clockwise
    Repaint();
}

void RadarSweep::Paint(const engine::Sheet& sheet) {
    constexpr int rings = 4, rays = 60;  // a degree between them
    const engine::Vec2 middle = sheet.area.Center();
    const float radius = std::min(sheet.area.width, sheet.area.height) / 2;
    for (int ring = 1; ring <= rings; ++ring) {
        const float reach = radius * static_cast<float>(ring) / rings;
        sheet.list.Ellipse({middle.x - reach, middle.y - reach, 2 * reach, 2 * reach},
                           {.top = engine::look::good.WithAlpha(0.04f),
                            .bottom = engine::look::good.WithAlpha(0.04f),
                            .border = engine::look::good.WithAlpha(0.35f),
                            .border_width = sheet.Line(1)});
    }
    // The ray is followed by weaker ones, which make its trail.
    for (int ray = 0; ray < rays; ++ray) {
        const float turned = (angle_ + static_cast<float>(ray)) * std::numbers::pi_v<float> / 180;
        const engine::Vec2 end = middle + engine::Vec2{std::cos(turned), std::sin(turned)} * radius;
        const float light = 1 - static_cast<float>(ray) / rays;
        sheet.list.Line(middle, end, sheet.Size(ray == 0 ? 2 : 5),
                        engine::look::good.WithAlpha(ray == 0 ? 0.9f : 0.06f * light));
    }
}

void RadarPlayerItem::SetData(const S2C_Radar& player) {
    session_id = player.session_id;
    iconItem->SetRadarInfo(player);
    ShowPlayerName(name_text, player.name);
    distance->SetValue(PlayerTexts::Distance(player.distance));
    FollowToggle::On(follow_button)->SetData(player.session_id, player.followed);
}

void RadarUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(close_button, Bind<&RadarUI::Close>(this));
    Listen(EVENT_DEFINE::GET_GPS_INFO_FINISH, Bind<&RadarUI::RadarFindFriend>(this));
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Callback<void()>([] {
               if (GpsManager::Instance().isLocation) GpsManager::Instance().GetGpsInfo();
           }));
    Listen(S2C_MESSAGE_TYPE::RADAR_FIND_FRIEND, Bind<&RadarUI::UpdateRadarPlayerList>(this));
    Listen(S2C_MESSAGE_TYPE::RADAR_CANCEL, Bind<&RadarUI::RadarCancel>(this));
    self_icon_item->SetSelfPlayWithInfo();
    UpdateRadarPlayerList({});
    GpsManager::Instance().GetGpsInfo();
}

// However the screen closes, the server has to hear that others can't find the player any more.
void RadarUI::OnHide() {
    BasicUIScreen::OnHide();
    Server::Send(C2S_MESSAGE_TYPE::RADAR_CANCEL);
}

void RadarUI::RadarFindFriend() {
    Server::Send(C2S_MESSAGE_TYPE::RADAR_FIND_FRIEND, GpsManager::Instance().ForServer());
}

void RadarUI::UpdateRadarPlayerList(const S2C_Radars& found) {
    for (size_t place = 0; place < item_list.size(); ++place) {
        const bool is_there = place < found.radars.size();
        item_list[place].SetActive(is_there);
        if (is_there) item_list[place]->SetData(found.radars[place]);
    }
}

void RadarUI::RadarCancel(const D2D_SessionIdHolder& gone) {
    for (const Widget<RadarPlayerItem>& item : item_list) {
        if (item->session_id == gone.session_id) item.SetActive(false);
    }
}

}  // namespace game
