#include "ui/raid/raid_room_player_ui.h"

#include <algorithm>
#include <utility>

#include "app/rooms/rooms.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/raid_progress.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/levels/raid_rules.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/raid_room.h"
#include "net/messages/shared_records.h"

namespace game {

namespace {

constexpr size_t nowhere = SIZE_MAX;

size_t PartOf(const RoomView& room, int32_t player) {
    const auto site = std::ranges::find(room.sites, player);
    return site == room.sites.end() ? nowhere
                                    : static_cast<size_t>(site - room.sites.begin()) / RoomSeat::most;
}

std::string NameOfPart(const RaidPhases& phase, size_t part) {
    const RaidPhaseRoom* row =
        RaidConfigManager::Instance().GetPhaseRoom({.phase = phase.phase,
                                                    .difficulty = phase.difficulty,
                                                    .room_id = static_cast<int32_t>(part),
                                                    .level = phase.level});
    return row ? TextOf(ItemAt(row->room_name, 0)) : std::string();
}

// Players also join raids that aren't open for them yet, or whose items they have had today.
std::string WhatIsMissing(const RaidPhases& phase) {
    if (const RaidPhases* missing = RaidProgress::Missing(phase))
        return TextOf("RAID_ROOM_NO_REWARDS", {TextOf(missing->phase_name)});
    return RaidProgress::IsEmptied(phase) ? TextOf("RAID_EMPTIED") : std::string();
}

}  // namespace

void RaidRoomPlayerUI::ListFields(engine::FieldList& list) {
    RoomScreen::ListFields(list);
    list.Add(NAMED_FIELDS(level_name, level_desc, reward_note, part_buttons, btn_open_room_setting,
                          roomSettingUI));
}

void RaidRoomPlayerUI::OnShow() {
    RoomScreen::OnShow();
    own_part_ = nowhere;
    for (size_t part = 0; part < most_parts; ++part)
        Listen(part_buttons[part], [this, part] { ShowPart(part); });
    for (const Widget<RoomSeat>& seat : roomUI->seats) {
        seat->sit = [](int32_t site) { Server::Send(C2S_MESSAGE_TYPE::RAID_TAKE_SEAT, {.int_value = site}); };
    }
    Listen(btn_open_room_setting, [this] { roomSettingUI->Open(roomUI->Room()); });
    roomSettingUI->Close();
}

void RaidRoomPlayerUI::ShowPart(size_t part) {
    part_ = part;
    roomUI->ShowSeatsFrom(part * RoomSeat::most);
    Refresh(roomUI->Room());
}

void RaidRoomPlayerUI::Refresh(const RoomView& room) {
    // When the player changes his seat, the part of the room with that seat is shown.
    const size_t own = PartOf(room, Store<UserCurrentDBVO>().session_id);
    if (std::exchange(own_part_, own) != own && own != nowhere) return ShowPart(own);
    btn_open_room_setting.SetActive(roomUI->player_self_is_leader());
    const RaidPhases* phase = PhaseWith(RaidConfigManager::Instance().GetRaidConfigVO(), room.level);
    if (!phase) return;
    const size_t parts = room.sites.size() / RoomSeat::most;
    level_name->SetValue(engine::Concat(TextOf(phase->phase_name), " · ",
                                        TextOf(engine::Concat("RAID_DIFFICULTY_", phase->difficulty))));
    level_desc->SetValue(engine::Concat(TextOf(phase->phase_desc), '\n', TextOf("RAID_ROOM_NOTE")));
    reward_note->SetValue(WhatIsMissing(*phase));
    for (size_t part = 0; part < most_parts; ++part) {
        const Widget<Button>& button = part_buttons[part];
        button.SetActive(parts > 1 && part < parts);
        if (!button.Active()) continue;
        const auto first = room.sites.begin() + static_cast<std::ptrdiff_t>(part * RoomSeat::most);
        const auto taken =
            std::count_if(first, first + RoomSeat::most, [](int32_t player) { return player != 0; });
        button->SetLabel(engine::Concat(NameOfPart(*phase, part), ' ', taken, '/', RoomSeat::most));
        button->SetStyle(part == part_ ? Button::Style::Chosen : Button::Style::Quiet);
    }
}

}  // namespace game
