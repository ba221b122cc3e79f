#include "ui/mgve/mgve_lobby_ui.h"

#include <algorithm>
#include <string>

#include "app/rooms/room_requests.h"
#include "app/states/state_events.h"
#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "engine/templates/picture_loader.h"
#include "net/messages/mgve.h"
#include "ui/base/tab_pages.h"
#include "ui/chat/chat_ui.h"
#include "ui/tips/help_tip_ui.h"

namespace game {

using engine::PaintedPicture;
using MGveLevels = MGveLevelCampaignConfigManager;

FIELDS(MGVEBossDetailUI, boss_name, btn_skill, skill_icon,
       Hidden(In(skill_tip_gob, skill_tip_text, btn_close_tip)));
FIELDS(MGVECreateRoomUI, boss_portrait, btn_close, btn_tips, btn_chat, mgveRankUI, level_name, best_text,
       seats_text, btn_call_up, btn_room_list, btn_boss_detail, chatMGVEBGUI, roomListUI, bossDetailUI,
       btn_create_room, btn_join_room, createRoomPopUI);

// ---- the boss

void MGVEBossDetailUI::OnShow() {
    BasicUIScreen::OnShow();
    for (size_t i = 0; i < btn_skill.size(); ++i) Listen(btn_skill[i], [this, i] { SetLookAtSkillTip(i); });
    Listen(btn_close_tip, Bind<&MGVEBossDetailUI::CloseBtnTip>(this));
    CloseBtnTip();
}

void MGVEBossDetailUI::Open(int32_t level) {
    level_ = level;
    const BossDetailsVo* boss = MGveLevels::Instance().GetBossInfoVo(level);
    const std::vector<std::string>& icons = FieldOf(boss, &BossDetailsVo::skills);
    boss_name->SetValue(TextOf(FieldOf(boss, &BossDetailsVo::boss_id)));
    for (size_t i = 0; i < btn_skill.size(); ++i) {
        btn_skill[i].SetActive(i < icons.size());
        skill_icon[i].SetActive(i < icons.size());
        if (i < icons.size()) ShowAsset(skill_icon[i], icons[i]);
    }
    Object().SetActive(true);
}

void MGVEBossDetailUI::SetLookAtSkillTip(size_t index) {
    const BossDetailsVo* boss = MGveLevels::Instance().GetBossInfoVo(level_);
    skill_tip_text->SetValue(
        TextOf(ItemAt(FieldOf(boss, &BossDetailsVo::skills_desc), static_cast<int32_t>(index))));
    skill_tip_gob.SetActive(true);
}

void MGVEBossDetailUI::CloseBtnTip() {
    skill_tip_gob.SetActive(false);
}

// ---- all of it

void MGVECreateRoomUI::OnCreate() {
    BasicUIScreen::OnCreate();
    ways_in_ = {btn_join_room, btn_create_room};
    PlaceButtons(false);
}

void MGVECreateRoomUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_tips, [] { HelpTipUI::ShowHelpTip("SYSTEM_TIPS_530"); });
    Listen(btn_chat, [] {
        ChatUI::OpenChatUIToPage(ChatFromUI::MGVE_COMMON, ChatChannelType::Chat_Channel_Mgve_Common, -1);
    });
    Listen(btn_create_room, [this] { createRoomPopUI->Open(GameMode::mgve, mgve_level_); });
    Listen(btn_join_room, [this] { JoinRoomUI::QuickJoin(GameMode::mgve, mgve_level_, btn_join_room); });
    Listen(S2C_MESSAGE_TYPE::MGVE_INFO, Bind<&MGVECreateRoomUI::UpdateMGveInfo>(this));
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Bind<&MGVECreateRoomUI::AskForBoss>(this));
    Listen(S2C_MESSAGE_TYPE::MGVE_GET_ROOM_LIST, [this](const S2C_GetRoomList& rooms) {
        const bool has_open = FirstOpenOf(rooms.room_list) != 0;
        if (has_open || !roomListUI->AsksForSome()) PlaceButtons(has_open);
    });
    createRoomPopUI->Close();
    const auto tabs = TabPages::On(this);
    tabs->chosen = Bind<&MGVECreateRoomUI::OpenPage>(this);
    tabs->SetTabs({{.button = btn_call_up}, {.button = btn_room_list}, {.button = btn_boss_detail}});
}

void MGVECreateRoomUI::Open() {
    const tolvi::Rows<MGveLevelInfo>& levels = MGveLevels::Instance().GetLevelInfos();
    if (!levels.Empty() && mgve_level_ == 0) mgve_level_ = levels[0].level;
    Object().SetActive(true);
    ShowLevel(0);
    SetPage(call_up);
    AskForBoss();
}

void MGVECreateRoomUI::AskForBoss() {
    Server::Send(C2S_MESSAGE_TYPE::MGVE_INFO);
    // Locked until the server has named the boss of this week: the stored one may be last week's.
    for (const Widget<Button>& button : {btn_create_room, btn_join_room})
        LockUntilAnswer(button, {S2C_MESSAGE_TYPE::MGVE_INFO});
}

void MGVECreateRoomUI::UpdateMGveInfo(const S2C_MGVEEntrance& entrance) {
    mgve_level_ = entrance.info.current_boss;
    ShowLevel(entrance.info.max_wave);
    const int page = TabPages::On(this)->Selected();
    OpenPage(page);
    // The room list asks for all of them, and would show a shorter answer, too.
    if (page != room_list) Server::Send(C2S_MESSAGE_TYPE::MGVE_GET_ROOM_LIST, {.count = 1, .level = 1});
}

// The larger button joins a room, or opens one when none can be joined without a password.
void MGVECreateRoomUI::PlaceButtons(bool has_open_room) {
    ways_in_.PutFirst(has_open_room ? btn_join_room : btn_create_room, "crossed-swords");
}

void MGVECreateRoomUI::ShowLevel(int32_t best_wave) {
    const MGveLevelInfo* level = MGveLevels::Instance().GetLevelInfo(mgve_level_);
    const BossDetailsVo* boss = MGveLevels::Instance().GetBossInfoVo(mgve_level_);
    level_name->SetValue(TextOf(FieldOf(level, &MGveLevelInfo::name)));
    best_text->SetValue(best_wave > 0 ? TextOf("MGVE_BEST", {std::to_string(best_wave)})
                                      : TextOf("MGVE_NO_BEST"));
    seats_text->SetValue(
        TextOf("MGVE_SEATS", {std::to_string(FieldOf(level, &MGveLevelInfo::room_player_num))}));
    if (boss_portrait && boss) {
        PaintedPicture::On(*boss_portrait, PaintedPicture::Style::Portrait)
            .SetAddress(boss->boss_path + "/portrait");
    }
}

void MGVECreateRoomUI::SetPage(int page) {
    TabPages::On(this)->Select(page);
}

void MGVECreateRoomUI::OpenPage(int page) {
    chatMGVEBGUI->Close();
    roomListUI.SetActive(page == room_list);
    bossDetailUI->Close();
    if (page == call_up) chatMGVEBGUI->Open(ChatChannelType::Chat_Channel_Mgve_Call);
    if (page == room_list) roomListUI->MGveInitData(mgve_level_);
    if (page == boss_detail) bossDetailUI->Open(mgve_level_);
}

}  // namespace game
