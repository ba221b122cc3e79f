#include "ui/ylqy/ylqy_room_player_ui.h"

#include "app/rooms/rooms.h"
#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "net/messages/win_or_die.h"

namespace game {

namespace {

bool IsSeparate() {
    return Rooms::Of<S2C_YingLingRoomInfo>().geziweizhan;
}

}  // namespace

void YLQYRoomPlayerUI::ListFields(engine::FieldList& list) {
    RoomScreen::ListFields(list);
    list.Add(NAMED_FIELDS(level_name, level_desc,
                          In(battle_type_gob, change_battle_button, cooperation_gob, separately_gob),
                          btn_open_room_setting, roomSettingUI));
}

void YLQYRoomPlayerUI::OnShow() {
    RoomScreen::OnShow();
    Listen(change_battle_button, [] {
        Server::Send(C2S_MESSAGE_TYPE::YING_LING_CHANGE_GEZIWEIZHAN, {.bool_value = !IsSeparate()});
    });
    Listen(btn_open_room_setting, [this] { roomSettingUI->Open(roomUI->Room()); });
    roomSettingUI->Close();
}

void YLQYRoomPlayerUI::Refresh(const RoomView& room) {
    const bool is_leader = roomUI->player_self_is_leader();
    level_name->SetValue(TextOf(Rooms::RulesOf(GameMode::ylqy)->level(room.level).name));
    level_desc->SetValue(TextOf(IsSeparate() ? "YLQY_SEPARATELY" : "YLQY_TOGETHER"));
    battle_type_gob.SetActive(is_leader);
    cooperation_gob.SetActive(!IsSeparate());
    separately_gob.SetActive(IsSeparate());
    btn_open_room_setting.SetActive(is_leader);
}

}  // namespace game
