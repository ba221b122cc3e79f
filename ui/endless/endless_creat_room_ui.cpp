#include "ui/endless/endless_creat_room_ui.h"

#include <utility>

#include "app/scripts/script_call.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/endless.h"
#include "net/messages/rooms_records.h"
#include "ui/endless/endless_events.h"
#include "ui/endless/endless_levels.h"

namespace game {

FIELDS(EndlessCreatRoomUI, room_chapter, secret_obj, room_password, In(join_gob, quick_toggle, apply_toggle),
       creat_room_button, close_button);

void EndlessCreatRoomUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(creat_room_button, Bind<&EndlessCreatRoomUI::CreatRoom>(this));
    Listen(close_button, Bind<&EndlessCreatRoomUI::Close>(this));
    Listen(quick_toggle, Bind<&EndlessCreatRoomUI::CheckQuick>(this));
    Listen(apply_toggle, Bind<&EndlessCreatRoomUI::CheckApply>(this));
    // Only the scripts have a screen on which a leader lets others in.
    join_gob.SetActive(Serves("OpenEndlessPlayerApplyUI"));
    quick_toggle->SetOn(true);
    CheckQuick(true);
}

void EndlessCreatRoomUI::Open(int32_t level, bool is_play_animton, bool secret_flag) {
    Object().SetActive(true);
    is_play_animton_ = is_play_animton;
    secret_obj.SetActive(secret_flag);
    room_password->SetValue("");
    ChooseLevel(level);
}

void EndlessCreatRoomUI::ChooseLevel(int32_t level) {
    level_ = level;
    room_chapter->SetValue(EndlessLevels::NameOf(level));
}

// One of the two toggles is always on.
void EndlessCreatRoomUI::CheckQuick(bool on) {
    is_select_apply_flag_ = !on;
    apply_toggle->SetOnSilently(!on);
}
void EndlessCreatRoomUI::CheckApply(bool on) {
    is_select_apply_flag_ = on;
    quick_toggle->SetOnSilently(!on);
}

void EndlessCreatRoomUI::CreatRoom() {
    wanted_ = {level_, room_password->Value(), is_select_apply_flag_};
    if (!is_play_animton_) return EndlessCreateRoom();
    EVENT_DEFINE::ENDLESS_CREATE_ROOM_PLAY_ANIMATION.Raise();
    Close();
}

void EndlessCreatRoomUI::EndlessCreateRoom() {
    if (!wanted_) return;
    const Wanted room = *std::exchange(wanted_, std::nullopt);
    Server::Send(C2S_MESSAGE_TYPE::ENDLESS_GVE_CREATE_ROOM,
                 {.pass_word = room.password,
                  .level = room.level,
                  .select_apply_flag = room.is_by_application,
                  .player_skill_id = Store<PetCollection>().endless_player_skill_id,
                  .ban_card_pool_index = UserDBManager::Instance().ban_card_pool_index});
    if (Visible())
        LockUntilAnswer(creat_room_button, {S2C_MESSAGE_TYPE::ENDLESS_GVE_ROOM_INFO,
                                            S2C_MESSAGE_TYPE::ENDLESS_GVE_CREATE_ROOM_ERROR});
}

}  // namespace game
