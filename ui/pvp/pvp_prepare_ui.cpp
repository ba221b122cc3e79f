#include "ui/pvp/pvp_prepare_ui.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "app/rooms/rooms.h"
#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "app/text/time_texts.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/pvp.h"
#include "ui/base/countdown.h"
#include "ui/base/ui_utils.h"

namespace game {

namespace {

// Whether the ranks in the team are too far apart: the lowest one limits the highest.
bool IsTooGood(const RoomView& room) {
    int32_t best = 0, worst = std::numeric_limits<int32_t>::max();
    for (const RoomMemberView& member : room.members) {
        const int32_t rank = member.card.rank ? member.card.rank->rank_level_info.rank_level : 0;
        best = std::max(best, rank);
        worst = std::min(worst, rank);
    }
    const PvpRankV2* rank =
        RowAt(PVPLevelCampaignConfigManager::Instance().GetPVPLevelCampaignConfigVO().pvp2_rank, worst);
    return rank && best > rank->team_restrictions;
}

}  // namespace

void PvpPrepareUI::ListFields(engine::FieldList& list) {
    RoomScreen::ListFields(list);
    list.Add(NAMED_FIELDS(Hidden(In(matching_gob, matching_text, cancel_match_button)),
                          Hidden(cannot_match_button)));
}

void PvpPrepareUI::OnShow() {
    RoomScreen::OnShow();
    was_match_ = false;
    Listen(cancel_match_button, [this] {
        Server::Send(C2S_MESSAGE_TYPE::PVP_CANCEL_MATCHING);
        LockUntilAnswer(cancel_match_button, {S2C_MESSAGE_TYPE::PVP_UPDATE_ROOM_INFO});
    });
    Listen(cannot_match_button, [] { UIUtils::ShowTip("SYSTEM_TIPS_575"); });
}

void PvpPrepareUI::Refresh(const RoomView& room) {
    const RoomRules* rules = Rooms::Current();
    const bool is_friendly = rules && rules->mode == GameMode::pvp_1v1_friend;
    roomUI->start_game_button->SetLabel(TextOf(is_friendly ? "PVP_FIGHT" : "PVP_MATCH"));
    // Only duels of friends use the player's prepared heroes; teams fight with those of their run.
    roomUI->prepare_for_war_button.SetActive(is_friendly);
    if (room.members.size() > 1 || room.is_match) {
        roomUI->invitation_button.SetActive(false);
        roomUI->object_channel.SetActive(false);
    }
    const bool may_start = roomUI->player_self_is_leader() && !room.is_match;
    const bool is_too_good = may_start && !is_friendly && room.IsAllReady() && IsTooGood(room);
    cannot_match_button.SetActive(is_too_good);
    if (is_too_good) roomUI->start_game_button.SetActive(false);
    matching_gob.SetActive(room.is_match);
    roomUI->quit_button->SetCloses(!room.is_match);  // Escape ends the search first
    if (std::exchange(was_match_, room.is_match) == room.is_match) return;
    const auto clock = Countdown::On(matching_text);
    clock->text = &TimeTexts::GetTimeDownSec;
    room.is_match ? clock->Since(Server::Now()) : clock->Stop();
}

}  // namespace game
