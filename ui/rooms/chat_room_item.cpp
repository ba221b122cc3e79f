#include "ui/rooms/chat_room_item.h"

#include "app/rooms/joining.h"
#include "app/rooms/room_events.h"
#include "app/rooms/rooms.h"
#include "app/stores/lookups.h"
#include "app/stores/people/player_card.h"
#include "app/text/text_of.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "engine/ui/look.h"
#include "ui/base/player_name.h"
#include "ui/chat/chat_main_small_ui.h"
#include "ui/rooms/room_password_ui.h"

namespace game {

FIELDS(ChatRoomItem, landscape_gob, player_name, room_name, count, ranks_text, assistbg, seats,
       enter_room_button, In(room_close, open_chat_button));

namespace {

const RoomRules* RulesOf(const RoomInfoVO& room) {
    return Rooms::CalledAs(static_cast<RecordChatGameMode>(room.game_mode));
}

}  // namespace

bool ChatRoomItem::CanShow(const ChatVO& sender) {
    return sender.room_info && RulesOf(*sender.room_info);
}

void ChatRoomItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(enter_room_button, Bind<&ChatRoomItem::JoinRoom>(this));
    Listen(open_chat_button, [this] {
        if (auto* bar = Object().GetAbove<ChatMainSmallUI>()) bar->OpenChatUI();
    });
    Listen(EVENT_DEFINE::REFRESH_ROOM_STATE, Bind<&ChatRoomItem::RefreshRoomState>(this));
    state_.SetSeen(true);
}
void ChatRoomItem::OnHide() {
    state_.SetSeen(false);
    BasicUIScreen::OnHide();
}

void ChatRoomItem::SetData(const ChatMessageVO& line) {
    const ChatVO& sender = *line.chat_vo;
    room_ = *sender.room_info;
    state_.SetThing(room_.room_id);
    ShowPlayerName(player_name, sender.name, ValueOf(sender.ornament_map, OrnamentKind::name_color));

    const RoomRules* rules = RulesOf(room_);
    const RoomLevel level = rules ? rules->level(room_.level) : RoomLevel();
    if (landscape_gob) {
        engine::PaintedPicture::On(*landscape_gob, engine::PaintedPicture::Style::Landscape)
            .SetAddress(level.landscape);
    }
    std::string name = TextOf(level.name.empty() ? room_.room_name : level.name);
    if (rules && rules->more_in_call) name += rules->more_in_call(room_);
    if (!level.chapter.empty()) name = engine::Concat(TextOf(level.chapter), " · ", name);
    ShowPlayerName(room_name, name);
    RefreshRoomState();
}

// Until the server has told the state of the room, it counts as open.
void ChatRoomItem::RefreshRoomState() {
    const S2C_RoomStateInfo* state = state_.State();
    const bool is_closed = state && state->state != 0;
    if (state) room_.is_new_room = state->is_new_room;  // for this player
    room_close.SetActive(is_closed);
    enter_room_button.SetActive(!is_closed);
    assistbg.SetActive(!is_closed && room_.is_new_room);

    const int32_t all = state ? state->max_player_count : 0;
    const int32_t taken = state ? state->current_player_count : 0;
    count->SetValue(all > 0 ? engine::Concat('(', taken, '/', all, ')') : "");
    const bool has_ranks = state && room_.game_mode == static_cast<int32_t>(RecordChatGameMode::pvp) &&
                           state->rank_level_lower_limit >= 0;
    const auto& ranks = PVPLevelCampaignConfigManager::Instance();
    ranks_text->SetValue(has_ranks
                             ? engine::Concat(TextOf(ranks.GetRankName(state->rank_level_lower_limit)), " - ",
                                              TextOf(ranks.GetRankName(state->rank_level_upper_limit)))
                             : "");
    int32_t seat = 0;
    for (const Widget<Picture>& sign : seats) {
        const bool is_taken = seat < taken;
        sign.SetActive(seat++ < all);
        sign->SetTint(is_taken ? engine::look::gold : engine::look::line);
    }
}

// The answer leads the player into the room, or tells him why he can't join.
void ChatRoomItem::JoinRoom() {
    const RoomRules* rules = RulesOf(room_);
    const GameMode mode = rules ? rules->mode : GameMode::no_in_game;
    if (IsRefused(mode, room_.level)) return;
    LastAsked() = {.mode = mode, .room = room_.room_id};
    AskToJoin({.mode = mode,
               .room_id = room_.room_id,
               .level = room_.level,
               .has_password = room_.has_password,
               .is_new_room = room_.is_new_room,
               .asks_leader = room_.select_apply_flag});
}

}  // namespace game
