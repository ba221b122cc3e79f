#include "ui/pvp/pvp_match_success_ui.h"

#include <algorithm>

#include "app/services/sound_play_manager.h"
#include "app/states/state_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/pvp.h"
#include "ui/base/countdown.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

FIELDS(PvpMatchPlayerItem, icon_item, player_name, Hidden(is_me), Hidden(ready_gob));
FIELDS(PvpMatchSuccessUI, title_text, playerItems, time_text, time_bar, confirm_button);

void PvpMatchPlayerItem::SetData(const S2C_MatchSuccessPlayer& player, bool is_show_icon) {
    session_id_ = player.session_id;
    icon_item.SetActive(is_show_icon);
    player_name.SetActive(is_show_icon);
    is_me.SetActive(session_id_ == Store<UserCurrentDBVO>().session_id);
    if (is_show_icon) {
        icon_item->SetData(CardOf(player));
        ShowPlayerName(player_name, player.name);
    }
    SetReadyState(false);
}

void PvpMatchSuccessUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(confirm_button, Bind<&PvpMatchSuccessUI::Confirm>(this));
    Listen(S2C_MESSAGE_TYPE::PVP_CONFIRMED_PLAYERS, Bind<&PvpMatchSuccessUI::TakeConfirmed>(this));
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS,
           Callback<void()>(&PvpMatchSuccessUI::End));  // nobody tells how it ended
    for (const auto refusal :
         {S2C_MESSAGE_TYPE::PVP_MATCHING_CONFIRM_ERROR, S2C_MESSAGE_TYPE::WPVP_MATCHING_CONFIRM_ERROR}) {
        Listen(refusal, [this](const S2C_Lobby_Error& reason) {
            UIUtils::ShowRefusal(reason);
            confirm_button->SetInteractable(true);
        });
    }
}

void PvpMatchSuccessUI::Show(const S2C_MatchSuccess& match, bool is_wpvp, bool is_pvp2v2) {
    HallScreens::Open<PvpMatchSuccessUI>(
        [=](PvpMatchSuccessUI& screen) { screen.Open(match, is_wpvp, is_pvp2v2); });
}

void PvpMatchSuccessUI::End() {
    HallScreens::Close<PvpMatchSuccessUI>();
}

void PvpMatchSuccessUI::Fail() {
    constexpr int64_t last_moment = 1000;  // ms
    const Widget<PvpMatchSuccessUI> match = HallScreens::Held<PvpMatchSuccessUI>();
    const bool is_late = match.Active() && !match->ConfirmsItself() &&
                         match->confirm_button->Interactable() &&
                         match->match_end_time_ - Server::Now() < last_moment;
    End();
    constexpr float stays = 4;  // seconds: who misses it has looked elsewhere
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    if (is_late && hall) hall->tipUI->ShowTipLabel(TextOf("PVP_MATCH_MISSED"), stays);
}

void PvpMatchSuccessUI::Open(const S2C_MatchSuccess& match, bool is_wpvp, bool is_pvp2v2) {
    constexpr int32_t found = 288;  // the sound
    CancelCalls();                  // of the match before
    Object().SetActive(true);
    is_wpvp_ = is_wpvp;
    is_pvp2v2_ = is_pvp2v2;
    is_confirm_all_ = false;
    match_end_time_ = match.match_end_time;
    if (ConfirmsItself()) {
        const int32_t seconds = SettingOr(static_cast<SYSTEMCONFIG_ID>(10278), 4);
        match_end_time_ = Server::Now() + int64_t{seconds} * 1000;
    }
    title_text->SetValue(TextOf(match.is_rank
                                    ? "SYSTEM_TIPS_59"
                                    : (match.players.size() == 2 ? "SYSTEM_TIPS_522" : "SYSTEM_TIPS_1005")));
    confirm_button.SetActive(!ConfirmsItself());
    confirm_button->SetInteractable(true);
    SeatPlayers(match);
    robot_session_id_list_.clear();
    if (match.is_rank) AwaitRobots();

    const auto countdown = Countdown::On(time_text);
    countdown->text = Bind<&PvpMatchSuccessUI::TellTime>(this);
    countdown->share = time_bar;
    countdown->ended = [this] {
        if (ConfirmsItself()) Confirm();
    };
    countdown->Until(match_end_time_, PVPLevelCampaignConfigManager::Instance().GetMatchConfirmCD());
    SoundPlayManager::Instance().PlayFunctionSound(found);
}

// On the button, as long as there is one.
std::string PvpMatchSuccessUI::TellTime(int64_t seconds) const {
    const std::string left = engine::Concat(seconds, 's');
    if (ConfirmsItself()) return left;
    confirm_button->SetLabel(
        TextOf(confirm_button->Interactable() ? "PVP_MATCH_AGREE" : "PVP_MATCH_AGREED", {left}));
    return "";
}

void PvpMatchSuccessUI::SetRoomInfo() {
    if (Server::Now() >= match_end_time_) End();
}

// Two duellists sit in the middle; teams have half of the places each. The player's side is blue and comes
// first.
void PvpMatchSuccessUI::SeatPlayers(const S2C_MatchSuccess& match) {
    const bool is_duel = match.players.size() == 2;
    player_item_list_.assign(playerItems.begin() + (is_duel ? 1 : 0), playerItems.end() - (is_duel ? 1 : 0));
    for (const Widget<PvpMatchPlayerItem>& place : playerItems) place.SetActive(false);
    size_t own = 0, other = player_item_list_.size() / 2;
    for (const S2C_MatchSuccessPlayer& player : match.players) {
        const size_t place = player.is_blue_team ? own++ : other++;
        if (place >= player_item_list_.size()) continue;
        player_item_list_[place].SetActive(true);
        player_item_list_[place]->SetData(player, false);  // nobody is known until the battle
        player_item_list_[place]->SetReadyState(ConfirmsItself());
    }
}

// The server says nothing about robots, so they seem to agree here, each after a while.
void PvpMatchSuccessUI::AwaitRobots() {
    for (const Widget<PvpMatchPlayerItem>& place : player_item_list_) {
        const int32_t robot = place->SessionId();
        if (robot >= PvpMatchPlayerItem::nobody) continue;
        robot_session_id_list_.push_back(robot);
        CallLater(static_cast<float>(random_.Range(1000, 5000)) / 1000, [this, robot] {
            PlaceOf(robot)->SetReadyState(true);
            std::erase(robot_session_id_list_, robot);
        });
    }
}

Widget<PvpMatchPlayerItem> PvpMatchSuccessUI::PlaceOf(int32_t session_id) const {
    for (const Widget<PvpMatchPlayerItem>& place : player_item_list_) {
        if (place->SessionId() == session_id) return place;
    }
    return {};
}

// Ticks once a second, until all have agreed.
void PvpMatchSuccessUI::OnStep() {
    constexpr int32_t tick = 289;
    const int64_t left = match_end_time_ - Server::Now();
    if (left < 1 || is_confirm_all_ || left / 1000 == match_cd_) return;
    match_cd_ = left / 1000;
    SoundPlayManager::Instance().PlayFunctionSound(tick);
}

void PvpMatchSuccessUI::Confirm() {
    constexpr int64_t last_moment = 3000;  // ms
    confirm_button->SetInteractable(false);
    const bool is_late = match_end_time_ - Server::Now() < last_moment;
    if (robot_session_id_list_.empty() || is_late) return SendConfirm();
    // Waits a moment before the answer is sent: the match could begin before the robots have agreed, which
    // would show that they are robots.
    PlaceOf(Store<UserCurrentDBVO>().session_id)->SetReadyState(true);
    CallLater(static_cast<float>(random_.Range(1000, 2000)) / 1000, [this] { SendConfirm(); });
}

// Duels between servers need no answer.
void PvpMatchSuccessUI::SendConfirm() {
    if (!is_wpvp_) Server::Send(C2S_MESSAGE_TYPE::PVP_MATCHING_CONFIRM, C2S_MatchingConfirm{.confirm = true});
}

void PvpMatchSuccessUI::TakeConfirmed(const S2C_ConfirmedPlayers& confirmed) {
    // The server doesn't name robots: their lights stay as they are.
    const auto has_agreed = [&](int32_t player) {
        return player < PvpMatchPlayerItem::nobody ? std::ranges::count(robot_session_id_list_, player) == 0
                                                   : std::ranges::count(confirmed.session_ids, player) > 0;
    };
    is_confirm_all_ = true;
    for (const Widget<PvpMatchPlayerItem>& place : player_item_list_) {
        const bool is_ready = has_agreed(place->SessionId());
        place->SetReadyState(is_wpvp_ || is_ready);
        is_confirm_all_ &= is_ready;
    }
    if (has_agreed(Store<UserCurrentDBVO>().session_id)) confirm_button->SetInteractable(false);
}

}  // namespace game
