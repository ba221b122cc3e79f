#include "ui/mgve/mgve_match_success_ui.h"

#include <algorithm>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/mgve.h"
#include "net/messages/pvp.h"
#include "ui/base/countdown.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"

namespace game {

FIELDS(MGVEMatchSuccessUI, playerItems, cd_text, btn_confirm);

void MGVEMatchSuccessUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_confirm, [] {
        Server::Send(C2S_MESSAGE_TYPE::MGVE_MATCHING_CONFIRM, C2S_MatchingConfirm{.confirm = true});
    });
    Listen(S2C_MESSAGE_TYPE::PVP_CONFIRMED_PLAYERS, Bind<&MGVEMatchSuccessUI::UpdateConfirmedPlayers>(this));
    Listen(S2C_MESSAGE_TYPE::MGVE_MATCHING_CONFIRM_ERROR, &UIUtils::ShowRefusal);
    Listen(S2C_MESSAGE_TYPE::MGVE_ROOM_INFO, Bind<&MGVEMatchSuccessUI::TakeRoom>(this));
}

void MGVEMatchSuccessUI::Offer(const S2C_MatchSuccess& match) {
    HallScreens::Open<MGVEMatchSuccessUI>([match](MGVEMatchSuccessUI& screen) { screen.Open(match); });
}

void MGVEMatchSuccessUI::Open(const S2C_MatchSuccess& match) {
    Object().SetActive(true);
    btn_confirm->SetInteractable(true);
    for (size_t i = 0; i < playerItems.size(); ++i) {
        playerItems[i].SetActive(i < match.players.size());
        if (i < match.players.size()) playerItems[i]->SetData(match.players[i], true);
    }
    const auto countdown = Countdown::On(cd_text);
    countdown->text = [](int64_t seconds) { return engine::Concat(std::max<int64_t>(seconds - 1, 0), 's'); };
    countdown->ended = Bind<&MGVEMatchSuccessUI::Close>(this);
    countdown->Until(match.match_end_time);
}

// They have met. Other news are of the room in which he has waited.
void MGVEMatchSuccessUI::TakeRoom(const S2C_MGVERoomInfo& room) {
    const bool has_all = std::ranges::all_of(playerItems, [&](const Widget<MGVEMatchPlayerItem>& item) {
        return !item.Active() || std::ranges::count(room.player_state_list, item->SessionId(),
                                                    &S2C_RoomPlayerInfo::session_id) > 0;
    });
    if (has_all) Close();
}

void MGVEMatchSuccessUI::UpdateConfirmedPlayers(const S2C_ConfirmedPlayers& confirmed) {
    const auto has_agreed = [&](int32_t player) {
        return std::ranges::count(confirmed.session_ids, player) > 0;
    };
    for (const Widget<MGVEMatchPlayerItem>& item : playerItems)
        item->SetReadyState(has_agreed(item->SessionId()));
    btn_confirm->SetInteractable(!has_agreed(Store<UserCurrentDBVO>().session_id));
}

}  // namespace game
