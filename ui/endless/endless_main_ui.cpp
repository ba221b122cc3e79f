#include "ui/endless/endless_main_ui.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/rooms/room_requests.h"
#include "app/scripts/script_events.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/painted_picture.h"
#include "net/messages/endless.h"
#include "ui/base/tab_pages.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/endless/alchemy_hand_book_ui.h"
#include "ui/endless/endless_enemy_ui.h"
#include "ui/endless/endless_events.h"
#include "ui/endless/endless_levels.h"
#include "ui/star_map/star_map_ui.h"
#include "ui/tips/help_tip_ui.h"

namespace game {

using engine::Area;
using engine::Concat;
using engine::PaintedPicture;

FIELDS(EndlessMainUI,
       In(gob_wujin_source, way, keyRewardUI, landscape_gob, boss_gob, all_level, wave_text, place_text,
          key_day_left_times_text, today_button, reward_button, room_button, Hidden(key_reward_animator),
          In(today_wave_reward_gob, endlessTodayWaveAdapter, sweepUI), In(rewardObj, endlessRewardUI),
          In(roomObj, enlistButton, guildButton, friendButton, roomListUI), creat_button, quick_button,
          alchemybutton, knowledge_button, enemy_button, transaction_button, key_backpack_button,
          ranksmallUI),
       close_button, level_dropdown, info_button, creatRoomUI, rankUI, waveRewardTipUI, levelUnLockInfoUI,
       keyRoomBuffUI, Hidden(load_animator));

namespace {

constexpr int32_t ENDLESS_SECRET = 15;  // a screen of scripts

CampaignProgress& Progress() {
    return Store<CampaignProgress>();
}

void AskForKeys() {
    Server::Send(C2S_MESSAGE_TYPE::ENDLESS_GET_USE_KEY_INFO);
}

}  // namespace

void EndlessMainUI::OnCreate() {
    BasicUIScreen::OnCreate();
    ways_in_ = {quick_button, creat_button};
    for (const Widget<Text>& text : {wave_text, place_text})
        if (text) Area::Of(text->Object())->SetFit(Area::Fit::Width);
    ranksmallUI->told = Bind<&EndlessMainUI::ShowRanks>(this);
}

void EndlessMainUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(creat_button, Bind<&EndlessMainUI::OnClickCreate>(this));
    Listen(quick_button, Bind<&EndlessMainUI::OnClickQuick>(this));
    Listen(enlistButton, [this] { SetRoomType(ROOMLIST_SELECTTYPE::CALL); });
    Listen(guildButton, [this] { SetRoomType(ROOMLIST_SELECTTYPE::GUILD); });
    Listen(friendButton, [this] { SetRoomType(ROOMLIST_SELECTTYPE::FRIEND); });
    Listen(alchemybutton,
           [] { HallScreens::Open<AlchemyHandBookUI>([](AlchemyHandBookUI& book) { book.Open(); }); });
    Listen(knowledge_button, [] { StarMapUI::EndLessBookOnClick(); });
    Listen(info_button, [] { HelpTipUI::ShowHelpTip("SYSTEM_TIPS_900"); });
    Listen(enemy_button, [this] {
        HallScreens::Open<EndlessEnemyUI>(
            [level = currentLevel](EndlessEnemyUI& enemies) { enemies.Open(false, level); });
    });
    Listen(transaction_button, [] { YVKBridgeManager::Instance().OpenEndlessTransactionUI(); });
    Listen(key_backpack_button,
           [this] { YVKBridgeManager::Instance().OpenEndlessKeyBackpackUI(currentLevel); });
    Listen(level_dropdown, Bind<&EndlessMainUI::levelDropDownChange>(this));

    Listen(EVENT_DEFINE::ENDLESS_UPDATA, Bind<&EndlessMainUI::UpdataEndlessInfo>(this));
    Listen(EVENT_DEFINE::ENDLESS_RANK_CLOSE, Bind<&EndlessMainUI::SwapRanks>(this));
    Listen(EVENT_DEFINE::ENDLESS_REWARDTIP_OPEN, Bind<&EndlessMainUI::ShowRewardTip>(this));
    Listen(EVENT_DEFINE::ENDLESS_CREAT_ROOM_OPEN, Bind<&EndlessMainUI::OpenCreateRoom>(this));
    Listen(EVENT_DEFINE::ENDLESS_KEY_ROOM_INFO,
           Callback<void(const S2C_EndlessGVERoomKeyInfo&)>(
               [this](const S2C_EndlessGVERoomKeyInfo& key) { keyRoomBuffUI->Open(key); }));
    Listen(EVENT_DEFINE::ENDLESS_CREATE_ROOM_PLAY_ANIMATION, Bind<&EndlessMainUI::PlayDoorAnimaton>(this));
    Listen(EVENT_DEFINE::ENDLESS_ANIMATION_DOOR_OPEN, Bind<&EndlessMainUI::EndlessCreateRoom>(this));
    Listen(EVENT_DEFINE::HOME_CHANGE_ANIMATION, Bind<&EndlessMainUI::LoadAnimationFinish>(this));
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Bind<&AskForKeys>());
    Listen(S2C_MESSAGE_TYPE::ENDLESS_GET_USE_KEY_INFO, Bind<&EndlessMainUI::TakeKeys>(this));
    Listen(S2C_MESSAGE_TYPE::ENDLESS_GVE_CREATE_ROOM_ERROR, [this] { CreateRoomError(); });
    Listen(S2C_MESSAGE_TYPE::ENDLESS_GVE_GET_ROOM_LIST, Bind<&EndlessMainUI::CountRooms>(this));

    use_key_id = EndlessLevels::no_key;
    is_init_key = false;
    key_reward_animator.SetActive(false);
    shown_level_ = -1;
    HallScreens::Close<EndlessEnemyUI>();
    rankUI->Close();
    creatRoomUI->Close();
    waveRewardTipUI->Close();
    levelUnLockInfoUI->Close();
    keyRoomBuffUI->Close();
    load_animator.SetActive(false);
}

void EndlessMainUI::OnHide() {
    CancelCalls();
    BasicUIScreen::OnHide();
}

void EndlessMainUI::Open(int32_t into_id) {
    currentLevel = into_id;
    Object().SetActive(true);
    Server::Send(C2S_MESSAGE_TYPE::GET_ALCHEMY_INFO);
    AskForKeys();
    all_level->SetValue(Concat(Store<HeroCollection>().GetTotalHeroLevel(), TextOf("SYSTEM_TIPS_318")));
    SetlevelDropDown(into_id);
    SetDiffculty();
    SetLevel(currentLevel);
}

// ---- a level

// Whether the level has a key that the tables know.
bool EndlessMainUI::HasKey() const {
    return EndlessLevelCampaignConfigManager::Instance().TryGetEndlessKeyVO(use_key_id) != nullptr;
}

void EndlessMainUI::SetDiffculty() const {
    gob_wujin_source.SetActive(!IsSecret());
    if (IsSecret()) {
        EVENT_DEFINE::YVK_OPEN_UI.Raise(ENDLESS_SECRET, currentLevel);
    } else {
        EVENT_DEFINE::YVK_CLOSE_UI.Raise(ENDLESS_SECRET);
    }
}

// Lists only the levels whose lobby is this screen; others are opened by scripts.
void EndlessMainUI::SetlevelDropDown(int32_t into_id) {
    endlessLevelList_.clear();
    std::vector<std::string> names;
    for (const EndlessLevelInfo& level : EndlessLevelCampaignConfigManager::Instance().GetLevelInfos()) {
        if (level.level >= endless_new_level && level.level != into_id) continue;
        endlessLevelList_.push_back(level.level);
        names.push_back(TextOf(level.name));
    }
    level_dropdown->SetOptions(std::move(names));
    const auto chosen = std::ranges::find(endlessLevelList_, into_id);
    const bool is_there = chosen != endlessLevelList_.end();
    level_dropdown->SetValueSilently(is_there ? static_cast<int>(chosen - endlessLevelList_.begin()) : 0);
    if (!is_there && !endlessLevelList_.empty()) currentLevel = endlessLevelList_.front();
}

void EndlessMainUI::levelDropDownChange(int value) {
    const auto tabs = TabPages::On(this);
    const bool shows_rooms = tabs->Selected() == rooms;
    currentLevel = ItemAt(endlessLevelList_, value);
    use_key_id = EndlessLevels::no_key;  // until the server tells that of this level
    is_init_key = false;
    SetDiffculty();
    SetLevel(currentLevel);
    if (shows_rooms) tabs->Select(rooms);
    AskForKeys();
}

void EndlessMainUI::SetLevel(int32_t level) {
    if (IsSecret()) return EVENT_DEFINE::ENDLESS_UPDATA_SECRET.Raise();
    const bool is_new = std::exchange(shown_level_, level) != level;
    const EndlessType type = EndlessLevels::TypeOf(level);
    ShowParts(type);
    if (is_new) ShowRightUI(type);
    ShowReached();
    SetTodayReward();
    ShowSweep(type);
    const int32_t key = type == EndlessType::NORMAL ? EndlessLevels::no_key : use_key_id;
    endlessRewardUI->SetUseKeyId(key);
    if (type != EndlessType::NORMAL) endlessRewardUI->OpenWaveReward();
    endlessRewardUI->SetRewardList(level, is_new);
    way->ShowLevel(level, key);
    if (!is_new) return;
    place_text->SetValue("");
    if (type == EndlessType::NORMAL) endlessRewardUI->OpenFirstReward();
    constexpr int32_t first_chapter = 1;
    roomListUI->Open(level, first_chapter);
    if (!rankUI.Active()) ranksmallUI->Open(level, runs_alone);
}

void EndlessMainUI::ShowParts(EndlessType type) {
    const bool has_key = type == EndlessType::USE_KEY;
    transaction_button.SetActive(has_key);
    key_backpack_button.SetActive(type != EndlessType::NORMAL);
    knowledge_button.SetActive(type == EndlessType::NORMAL);
    if (type == EndlessType::NORMAL || !HasKey()) {
        keyRewardUI->Close();
    } else {
        keyRewardUI->ShowRewards(use_key_id);
    }
    key_day_left_times_text.SetActive(type != EndlessType::USE_STONE);
    key_day_left_times_text->SetValue(
        TextOf("ENDLESS_TODAY", {std::to_string(Progress().EndlessGetMaxWave(currentLevel))}));
    opens_door_ = has_key && HasKey();
    PlaceButtons();
}

// Two or three tabs share the same width.
void EndlessMainUI::ShowRightUI(EndlessType type) {
    constexpr float gap = 8, all_of_them = 448;
    const bool pays_daily = type == EndlessType::NORMAL;
    today_button.SetActive(pays_daily);
    const float width = pays_daily ? (all_of_them - 2 * gap) / 3 : (all_of_them - gap) / 2;
    for (const Widget<Button>& button : {today_button, reward_button, room_button}) {
        if (!button) continue;
        Area& area = *Area::Of(button->Object());
        area.SetSize({width, area.Size().y});
    }
    const auto tabs = TabPages::On(this);
    tabs->chosen = [this](int tab) {
        if (tab == rooms && roomlistType == ROOMLIST_SELECTTYPE::NONE) SetRoomType(ROOMLIST_SELECTTYPE::CALL);
    };
    tabs->SetTabs({{.button = today_button, .page = today_wave_reward_gob},
                   {.button = reward_button, .page = rewardObj},
                   {.button = room_button, .page = roomObj}});
    tabs->Select(pays_daily ? today : all);
}

// The panel that repeats rewards stands below the daily ones, or else below the list of all rewards.
void EndlessMainUI::ShowSweep(EndlessType type) {
    const bool pays_daily = type == EndlessType::NORMAL;
    sweepUI->Object().SetParent(pays_daily ? today_wave_reward_gob.Get() : rewardObj.Get());
    sweepUI->Open(currentLevel);
    endlessRewardUI->LeaveRoom(!pays_daily && sweepUI.Active());
}

// The larger button opens the door if the player has a key; if not, it joins a room, or opens one when none
// can be joined without a password.
void EndlessMainUI::PlaceButtons() {
    ways_in_.PutFirst(opens_door_ || !has_company_ ? creat_button : quick_button,
                      opens_door_ ? "key" : "crossed-swords");
    creat_button->SetLabel(TextOf(opens_door_ ? "ENDLESS_OPEN_DOOR" : "ENDLESS_CREATE"));
}

void EndlessMainUI::ShowReached() {
    wave_text->SetValue(Concat(EndlessLevels::FurthestWave(currentLevel)));
    if (landscape_gob) {
        PaintedPicture& landscape = PaintedPicture::On(*landscape_gob, PaintedPicture::Style::Card);
        landscape.SetRadius(11);
        landscape.SetAddress(
            FieldOf(EndlessLevels::InfoOf(currentLevel), &EndlessLevelInfo::difficulty_bkg_icon));
    }
    const std::vector<std::string> enemies = EndlessLevels::EnemiesOf(currentLevel);
    if (boss_gob)
        PaintedPicture::On(*boss_gob, PaintedPicture::Style::Portrait)
            .SetAddress(enemies.empty() ? "" : enemies.back() + "/portrait");
}

void EndlessMainUI::ShowRanks(const std::vector<S2C_GVERankPlayerInfo>& runs, int32_t own_rank) {
    way->ShowPlayers(runs);
    // The wave beside it is that of all battles, so the place says of which board it is.
    const std::string& board = ranksmallUI->serverName->Value();
    place_text->SetValue(own_rank > 0 ? TextOf("ENDLESS_PLACE", {board, std::to_string(own_rank)})
                                      : TextOf("ENDLESS_NO_PLACE", {board}));
}

void EndlessMainUI::SetTodayReward() {
    std::vector<EndlessTodayWaveModel> bands = EndlessTodayWaveModel::Of(
        currentLevel, Progress().EndlessGetMaxWave(currentLevel), EndlessLevels::no_key);
    FillLater(
        endlessTodayWaveAdapter,
        [this, bands = std::move(bands)] { endlessTodayWaveAdapter->SetData(bands); }, Then::ToStart);
}

// ---- rooms, ranks

void EndlessMainUI::SetRoomType(ROOMLIST_SELECTTYPE type) {
    roomlistType = type;
    const auto mark = [&](const Widget<Button>& button, ROOMLIST_SELECTTYPE its) {
        button->SetStyle(type == its ? Button::Style::Chosen : Button::Style::Row);
    };
    mark(enlistButton, ROOMLIST_SELECTTYPE::CALL);
    mark(guildButton, ROOMLIST_SELECTTYPE::GUILD);
    mark(friendButton, ROOMLIST_SELECTTYPE::FRIEND);
    roomListUI->SetSelectType(type);
}

void EndlessMainUI::CountRooms(const S2C_GetEGveRoomList& list) {
    const size_t count = list.room_list.size();
    const std::string name = TextOf("ENDLESS_ROOMS");
    room_button->SetLabel(count > 0 ? Concat(name, "  ", count) : name);
    const auto type = static_cast<ROOMLIST_SELECTTYPE>(list.list_type);
    const bool is_part = type == ROOMLIST_SELECTTYPE::GUILD || type == ROOMLIST_SELECTTYPE::FRIEND;
    const bool has_open = FirstOpenOf(list.room_list) != 0;
    if (!has_open && is_part) return;  // others may wait
    has_company_ = has_open;
    PlaceButtons();
}

// Only one of the two boards is open: the whole one or the small one.
void EndlessMainUI::SwapRanks(bool was_whole, int32_t page) {
    if (was_whole) {
        ranksmallUI->Open(currentLevel, page);
    } else {
        rankUI->Open(currentLevel, page);
    }
}

// ---- ways in

bool EndlessMainUI::IsOpenOrTell() {
    const bool is_open = Progress().EndlessIsOpenLevel(currentLevel);
    if (!is_open) levelUnLockInfoUI->OpenEndless(currentLevel);
    return is_open;
}

void EndlessMainUI::OnClickCreate() {
    if (!IsOpenOrTell()) return;
    const bool opens_door = EndlessLevels::TypeOf(currentLevel) == EndlessType::USE_KEY && HasKey();
    creatRoomUI->Open(currentLevel, opens_door, false);
}

void EndlessMainUI::OnClickQuick() {
    if (!IsOpenOrTell()) return;
    roomListUI->QucikJoinGame();
    LockUntilAnswer(quick_button, {S2C_MESSAGE_TYPE::ENDLESS_GVE_ROOM_INFO,
                                   S2C_MESSAGE_TYPE::ENDLESS_GVE_QUICK_JOIN_ROOM_ERROR});
}

// Called by scripts.
void EndlessMainUI::OpenCreateRoom(int32_t level) {
    if (Progress().EndlessIsOpenLevel(level)) return creatRoomUI->Open(currentLevel, false, true);
    levelUnLockInfoUI->OpenEndless(currentLevel);
}

void EndlessMainUI::TakeKeys(const S2C_MapHolder& keys) {
    constexpr float glows_for = 1.2f;  // seconds
    const int32_t* key = keys.map.Find(currentLevel);
    const int32_t before = std::exchange(use_key_id, key ? *key : 0);
    const bool is_first = !std::exchange(is_init_key, true);
    const EndlessType type = EndlessLevels::TypeOf(currentLevel);
    if (type == EndlessType::NORMAL) return;
    SetLevel(currentLevel);
    // The rewards flash when another key is chosen.
    const bool is_changed = !is_first && use_key_id != before && HasKey();
    key_reward_animator.SetActive(is_changed);
    if (is_changed) CallLater(glows_for, [this] { key_reward_animator.SetActive(false); });
    if (type == EndlessType::USE_STONE) EVENT_DEFINE::ENDLESS_GET_USE_KEY_INFO.Raise(use_key_id);
}

// ---- through the door

void EndlessMainUI::PlayDoorAnimaton() {
    constexpr float opening = 0.3f;  // seconds
    way->endlessKeyEffectUI->OpenDoor();
    CallLater(opening, Bind<&EndlessMainUI::EndlessCreateRoom>(this));
}

// The door closes behind the player, and then the room is made. If no answer comes within some seconds, he is
// let out again.
void EndlessMainUI::EndlessCreateRoom() {
    constexpr float closing = 0.4f, patience = 6;  // seconds
    load_animator.SetActive(true);
    CallLater(closing, [] { EVENT_DEFINE::HOME_CHANGE_ANIMATION.Raise(); });
    CallLater(patience, [this, door = ++doors_] {
        if (door == doors_) CreateRoomError();
    });
}

void EndlessMainUI::CreateRoomError() {
    load_animator.SetActive(false);
    if (EndlessLevels::TypeOf(currentLevel) == EndlessType::USE_KEY)
        way->endlessKeyEffectUI->SetUseData(use_key_id);
}

}  // namespace game
