#include "ui/gve/level_panel.h"

#include <algorithm>
#include <vector>

#include "app/feature.h"
#include "app/rooms/joining.h"
#include "app/rooms/room_requests.h"
#include "app/rooms/rooms.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/text_of.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/painted_picture.h"
#include "engine/templates/picture_loader.h"
#include "net/messages/rooms.h"
#include "net/messages/story.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/endless/endless_enemy_ui.h"
#include "ui/gve/chapter_download.h"
#include "ui/gve/gve_lobby_events.h"
#include "ui/gve/level_choice.h"
#include "ui/gve/room_replay_ui.h"

namespace game {

using engine::Concat;
using engine::PaintedPicture;

FIELDS(LevelEnemyItem, enemy_icon);
FIELDS(GveLevelPanel, landscape_gob, boss_gob, level_title, level_desc, replay_button, rewardbutton,
       roombutton, In(reward_gob, difficultyRewardUI, In(enemy_button, enemy_template)), roomListUI,
       seats_text, In(cost_gob, cost_text), multipleReward, In(week_gob, week_text),
       In(startbutton_gob, creatRoomButton, quickButton), prologue_start_button);

namespace {

void Remember(int32_t level) {
    CampaignProgress& progress = Store<CampaignProgress>();
    progress.currentSelectLevel() = level;
    progress.currentSelectChapter = LevelCampaignConfigManager::Instance().getChapterByLevel(level);
}

}  // namespace

void LevelEnemyItem::SetData(const EndlessEnemyModel& enemy) {
    const EnemyPrefabVO* look = EnemyConfigManager::Instance().GetEnemyPrefabVO(enemy.prefab);
    ShowAsset(enemy_icon, FieldOf(look, &EnemyPrefabVO::enemy_icon));
}

void GveLevelPanel::OnCreate() {
    BasicUIScreen::OnCreate();
    ways_in_ = {quickButton, creatRoomButton};
}

void GveLevelPanel::OnShow() {
    BasicUIScreen::OnShow();
    Listen(rewardbutton, [this] { RightState(GVE_RIGHT_STATE::REWARD); });
    Listen(roombutton, Bind<&GveLevelPanel::OnOpenRoomList>(this));
    Listen(enemy_button, [this] {
        HallScreens::Open<EndlessEnemyUI>([level = level_](EndlessEnemyUI& enemies) { enemies.Open(level); });
    });
    Listen(replay_button, [this] {
        HallScreens::Open<RoomReplayUI>([level = level_](RoomReplayUI& replays) { replays.Open(level); });
    });
    Listen(creatRoomButton, Bind<&GveLevelPanel::OnClickCreatRoom>(this));
    Listen(quickButton, Bind<&GveLevelPanel::OnClickQucikJoinGame>(this));
    Listen(prologue_start_button, Bind<&GveLevelPanel::OnClickSinglePrologueStartBattle>(this));
    Listen(S2C_MESSAGE_TYPE::GET_ROOM_LIST, Bind<&GveLevelPanel::CountRooms>(this));
    Listen(EVENT_DEFINE::GVE_MULTIPLE_NUM, Callback<void(int32_t)>([this](int32_t) { ShowCost(); }));
    Listen(EVENT_DEFINE::GVE_INFO_UPDATA, Bind<&GveLevelPanel::ShowCost>(this));
    RightState(GVE_RIGHT_STATE::REWARD);
}

void GveLevelPanel::SetLevel(int32_t level) {
    const LevelInfo* info = LevelChoice::InfoOf(level);
    const bool is_alone = Is(info, GVELevelType::SINGLE_PROLOGUE);
    level_ = level;
    ShowLevel(info);

    replay_button.SetActive(!is_alone);
    startbutton_gob.SetActive(!is_alone);
    PlaceButtons();
    prologue_start_button.SetActive(is_alone);
    multipleReward->SetLevel(level);
    ShowCost();

    roombutton->SetLabel(TextOf("GVE_ROOMS"));
    roomListUI->InitData(level, Chapter(), true);
    RightState(is_alone || ChapterDownload::MissingSize(Chapter()) > 0 ? GVE_RIGHT_STATE::REWARD
                                                                       : right_state_);
}

void GveLevelPanel::ShowLevel(const LevelInfo* info) {
    level_title->SetValue(Concat(TextOf(FieldOf(info, &LevelInfo::chapters_name)), "  ",
                                 TextOf(FieldOf(info, &LevelInfo::name))));
    // Hard levels have a list of conditions, others a description.
    const std::string_view between = Is(info, GVELevelType::HALL) ? "\n" : "";
    std::string desc;
    for (const std::string& line : FieldOf(info, &LevelInfo::battle_condition_desc))
        desc += Concat(desc.empty() ? "" : between, TextOf(line));
    level_desc->SetValue(desc);
    const int32_t seats = FieldOf(info, &LevelInfo::room_player_num);
    seats_text->SetValue(TextOf(seats > 1 ? "GVE_SEATS" : "GVE_ALONE", {std::to_string(seats)}));

    const RoomRules* rooms = Rooms::RulesOf(GameMode::gve);
    if (landscape_gob && rooms) {
        PaintedPicture& landscape = PaintedPicture::On(*landscape_gob, PaintedPicture::Style::Card);
        landscape.SetRadius(11);
        landscape.SetAddress(rooms->level(level_).landscape);
    }
    difficultyRewardUI->SetLevel(level_);
    constexpr size_t most = 3;
    std::vector<EndlessEnemyModel> enemies = EndlessEnemyUI::EnemiesOf(level_);
    if (boss_gob) {
        PaintedPicture& boss = PaintedPicture::On(*boss_gob, PaintedPicture::Style::Portrait);
        boss.SetAddress(enemies.empty() ? "" : enemies.back().prefab + "/portrait");
    }
    if (enemies.size() > most) enemies.erase(enemies.begin(), enemies.end() - most);
    enemies_.Show(enemy_template, enemies, &LevelEnemyItem::SetData);
}

void GveLevelPanel::ShowCost() {
    const LevelInfo* info = LevelChoice::InfoOf(level_);
    week_gob.SetActive(Is(info, GVELevelType::WEEKCHALLENGE));
    week_text->SetValue(Concat(LevelChoice::WeekAttemptsLeft(), '/',
                               LevelCampaignConfigManager::Instance().GetWeekChallengeCount()));
    cost_gob.SetActive(MultipleReward::TellCost(cost_text, level_));
}

int32_t GveLevelPanel::Chapter() const {
    return LevelCampaignConfigManager::Instance().getChapterByLevel(level_);
}

void GveLevelPanel::RightState(GVE_RIGHT_STATE state) {
    right_state_ = state;
    const bool shows_rooms = state == GVE_RIGHT_STATE::ROOM;
    rewardbutton->SetStyle(shows_rooms ? Button::Style::Row : Button::Style::Chosen);
    roombutton->SetStyle(shows_rooms ? Button::Style::Chosen : Button::Style::Row);
    roombutton.SetActive(!Is(LevelChoice::InfoOf(level_), GVELevelType::SINGLE_PROLOGUE));
    reward_gob.SetActive(!shows_rooms);
    roomListUI.SetActive(shows_rooms);
}

// The larger button joins a room, or opens one when none can be joined without a password.
void GveLevelPanel::CountRooms(const S2C_GetGveRoomList& rooms) {
    const auto count =
        std::ranges::count_if(rooms.room_list, [](const auto& room) { return room.call_time > 0; });
    roombutton->SetLabel(count > 0 ? Concat(TextOf("GVE_ROOMS"), "  ", count) : TextOf("GVE_ROOMS"));
    const bool has_open = FirstOpenOf(rooms.room_list) != 0;
    const bool are_some = rooms.list_type != 0 || roomListUI->AsksForSome();
    if (!has_open && are_some) return;  // others may wait
    has_company_ = has_open;
    PlaceButtons();
}

void GveLevelPanel::PlaceButtons() {
    ways_in_.PutFirst(has_company_ ? quickButton : creatRoomButton, "crossed-swords");
}

// ---- ways into the level

void GveLevelPanel::OnOpenRoomList() {
    if (!ChapterDownload::IsThereOrAsk(Chapter())) return;
    if (roomListUI->SelectType() == ROOMLIST_SELECTTYPE::NONE)
        roomListUI->SetSelectType(ROOMLIST_SELECTTYPE::CALL);
    RightState(GVE_RIGHT_STATE::ROOM);
}

void GveLevelPanel::OnClickCreatRoom() {
    if (!ChapterDownload::IsThereOrAsk(Chapter())) return;
    if (IsRefused(GameMode::gve, level_, RoomWay::Create)) return;
    if (create_room) create_room(level_);
}

void GveLevelPanel::OnClickQucikJoinGame() {
    if (!ChapterDownload::IsThereOrAsk(Chapter())) return;
    if (IsRefused(GameMode::gve, level_, RoomWay::Quick)) return;
    constexpr int32_t any = -1;
    const int32_t level = level_ == 0 ? any : level_;
    Remember(level);
    Server::Send(C2S_MESSAGE_TYPE::QUICK_JOIN_ROOM,
                 {.player_skill_id = Store<PetCollection>().gve_player_skill_id,
                  .ban_card_pool_index = UserDBManager::Instance().ban_card_pool_index,
                  .level = level});
    LockUntilAnswer(quickButton, {S2C_MESSAGE_TYPE::ROOM_INFO, S2C_MESSAGE_TYPE::ROOM_INFO_ERROR});
}

void GveLevelPanel::OnClickSinglePrologueStartBattle() {
    if (!ChapterDownload::IsThereOrAsk(Chapter())) return;
    if (!Store<CampaignProgress>().GveIsOpenLevel(level_))
        return UIUtils::ShowError(TextOf("SYSTEM_TIPS_509"));
    const BattleRow* prologue = FindBattle("single_prologue");
    if (!prologue) return;
    prologue->start(level_);
    LockUntilAnswer(prologue_start_button, {S2C_MESSAGE_TYPE::SINGLE_PROLOGUE_START_MQ_CHECK});
    Remember(level_);
    Store<CampaignProgress>().SaveGveData();
}

}  // namespace game
