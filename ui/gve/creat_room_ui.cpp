#include "ui/gve/creat_room_ui.h"

#include "app/stores/belongings/pet_collection.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/text_of.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/rooms.h"
#include "ui/gve/level_choice.h"

namespace game {

FIELDS(CreatRoomUI, room_chapter, room_name, room_password, In(week_challenge_gob, week_challenge_count_text),
       creat_room_button, close_button);

void CreatRoomUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(creat_room_button, [this] {
        CreatRoom(level_, room_password->Value());
        SetCreatState();
    });
    Listen(close_button, Bind<&CreatRoomUI::Close>(this));
}

void CreatRoomUI::Open(int32_t level) {
    const LevelInfo* info = LevelCampaignConfigManager::Instance().GetLevelInfo(level);
    level_ = level;
    Object().SetActive(true);
    room_chapter->SetValue(TextOf(FieldOf(info, &LevelInfo::chapters_name)));
    room_name->SetValue(TextOf(FieldOf(info, &LevelInfo::name)));
    room_password->SetValue("");
    week_challenge_gob.SetActive(Is(info, GVELevelType::WEEKCHALLENGE));
    week_challenge_count_text->SetValue(
        engine::Concat(LevelChoice::WeekAttemptsLeft(), '/',
                       LevelCampaignConfigManager::Instance().GetWeekChallengeCount()));
}

void CreatRoomUI::SetCreatState() {
    using namespace S2C_MESSAGE_TYPE;
    LockUntilAnswer(creat_room_button, {ROOM_INFO, CREATOR_ROOM_ERROR, ROOM_INFO_ERROR, GVE_JOIN_ROOM_ERROR});
}

// The server names the room after its level. The player enters it when the first record of the room comes.
void CreatRoomUI::CreatRoom(int32_t level, const std::string& password) {
    Server::Send(C2S_MESSAGE_TYPE::CREATOR_ROOM,
                 {.pass_word = password,
                  .level = level,
                  .player_skill_id = Store<PetCollection>().gve_player_skill_id,
                  .ban_card_pool_index = UserDBManager::Instance().ban_card_pool_index});
}

}  // namespace game
