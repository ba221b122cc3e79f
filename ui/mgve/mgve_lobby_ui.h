#pragma once

#include <cstdint>
#include <vector>

#include "ui/base/basic_ui_screen.h"
#include "ui/base/button_pair.h"
#include "ui/chat/chat_calls_ui.h"
#include "ui/gve/room_list_ui.h"
#include "ui/mgve/mgve_rank_ui.h"
#include "ui/rooms/room_doors.h"

namespace game {

struct S2C_MGVEEntrance;

// The abilities of a boss, as icons. A touch on one explains it.
class MGVEBossDetailUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t level);
    void Close() { Object().SetActive(false); }

    Widget<Text> boss_name;
    std::vector<Widget<Button>> btn_skill{3};
    std::vector<Widget<Picture>> skill_icon{3};
    Widget<SceneObject> skill_tip_gob;
    Widget<Text> skill_tip_text;
    Widget<Button> btn_close_tip;  // covers the whole screen

  private:
    void SetLookAtSkillTip(size_t index);
    void CloseBtnTip();

    int32_t level_ = 0;
};

// The lobby for the boss of the week: its abilities, the rooms that wait for players, and invitations.
class MGVECreateRoomUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    void UpdateMGveInfo(const S2C_MGVEEntrance& entrance);
    enum Page : int { call_up, room_list, boss_detail };
    void SetPage(int page);

    Widget<Button> btn_close;  // the state's
    Widget<Button> btn_tips, btn_chat;
    Widget<MGVERankUI> mgveRankUI;
    Widget<SceneObject> boss_portrait;
    Widget<Text> level_name, best_text, seats_text;
    Widget<Button> btn_call_up, btn_room_list, btn_boss_detail;
    Widget<ChatMGVEBGUI> chatMGVEBGUI;
    Widget<MGVERoomListUI> roomListUI;
    Widget<MGVEBossDetailUI> bossDetailUI;
    Widget<Button> btn_create_room, btn_join_room;
    Widget<MGVECreateRoomPopUI> createRoomPopUI;

  private:
    void AskForBoss();
    void ShowLevel(int32_t best_wave);
    void OpenPage(int page);
    void PlaceButtons(bool has_open_room);

    ButtonPair ways_in_;
    int32_t mgve_level_ = 0;
};

}  // namespace game
