#include "ui/bsyz/bsyz_lobby_ui.h"

#include <cmath>
#include <numbers>
#include <string>

#include "app/text/game_clock.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "engine/ui/look.h"
#include "ui/bsyz/bsyz_levels.h"
#include "ui/chat/chat_ui.h"
#include "ui/tips/help_tip_ui.h"

namespace game {

using engine::PaintedPicture;

FIELDS(BSYZDifficultUI, btn_normal, btn_hero, btn_tianshi, choose_normal, choose_hero, choose_tianshi,
       img_oblique, img_cross, txt_normal, txt_hero, txt_tianshi);
FIELDS(BSYZCreateRoomUI, land, btn_close, btn_tips, btn_chat, difficultUI, landscape_gob, boss_gob,
       level_name, level_seats, level_desc, reward_icons, roomListUI, btn_create_room, btn_join_room,
       createRoomPopUI);

namespace {

// A castle in the middle, and places for besiegers on the sides from which they come, the boss in the south.
FieldPlan Siege(const BSYZLevels::Look& look) {
    constexpr int eighths = 8;
    constexpr float distance = 7.5f;
    FieldPlan plan;
    plan.castles.push_back({{}, {0, 0, 1}});
    for (int place = 0; place <= look.to_west + look.to_east; ++place) {
        const int eighth = place <= look.to_east ? place : look.to_east - place;
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(eighth) / eighths;
        plan.pads.push_back(
            {.index = place, .place = {std::sin(angle) * distance, 0, -std::cos(angle) * distance}});
    }
    return plan;
}

}  // namespace

// ---- how hard

void BSYZDifficultUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_normal, Bind<&BSYZDifficultUI::OnClickNoraml>(this));
    Listen(btn_hero, Bind<&BSYZDifficultUI::OnClickHero>(this));
    Listen(btn_tianshi, Bind<&BSYZDifficultUI::OnClickTianshi>(this));
}

void BSYZDifficultUI::Open(int32_t level) {
    Object().SetActive(true);
    txt_normal->SetValue(TextOf("SYSTEM_TIPS_1023"));
    txt_hero->SetValue(TextOf("SYSTEM_TIPS_1024"));
    txt_tianshi->SetValue(TextOf("SYSTEM_TIPS_1025"));
    is_cross_img_ =
        GameClock::GetWeekIndexByYear(GameClock::GetDateTime(GameClock::GetCurrentSecond())) % 2 == 0;
    battle_level_ = 0;
    SetPage(level);
}

void BSYZDifficultUI::SetPage(int32_t level) {
    if (battle_level_ == level) return;
    battle_level_ = level;
    const std::array buttons = {btn_normal, btn_hero, btn_tianshi};
    const std::array marks = {choose_normal, choose_hero, choose_tianshi};
    for (size_t place = 0; place < difficulties; ++place) {
        const bool is_chosen = static_cast<int32_t>(place) + 1 == level;
        buttons[place]->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Quiet);
        marks[place].SetActive(is_chosen);
        img_cross[place].SetActive(is_chosen && is_cross_img_);
        img_oblique[place].SetActive(is_chosen && !is_cross_img_);
    }
    if (chosen) chosen(level);
}

// ---- all of it

void BSYZCreateRoomUI::OnCreate() {
    BasicUIScreen::OnCreate();
    ways_in_ = {btn_join_room, btn_create_room};
    roomListUI->listed = Bind<&BSYZCreateRoomUI::PlaceButtons>(this);
    PlaceButtons(false);
}

void BSYZCreateRoomUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_tips, [] { HelpTipUI::ShowHelpTip("BSYZ_HELP"); });
    Listen(btn_chat, [] {
        ChatUI::OpenChatUIToPage(ChatFromUI::BSYZ_COMMON, ChatChannelType::Chat_Channel_Bsyz_Common, -1);
    });
    Listen(btn_create_room, Bind<&BSYZCreateRoomUI::CreateRoom>(this));
    Listen(btn_join_room, Bind<&BSYZCreateRoomUI::JoinRoom>(this));
    difficultUI->chosen = Bind<&BSYZCreateRoomUI::ChooseLevel>(this);
    createRoomPopUI->Close();
}

// It begins with the first difficulty, whatever level is asked for.
void BSYZCreateRoomUI::Open(int32_t /*level*/) {
    Object().SetActive(true);
    difficultUI->Open(BSYZLevels::first);
}

void BSYZCreateRoomUI::ChooseLevel(int32_t level) {
    battle_level_ = level;
    const BSYZLevels::Look& look = BSYZLevels::LookOf(level);
    level_name->SetValue(BSYZLevels::NameOf(level));
    level_seats->SetValue(TextOf("BSYZ_SEATS", {std::to_string(BSYZLevels::RoomOf(level).seats)}));
    level_desc->SetValue(BSYZLevels::DescriptionOf(level));
    PaintedPicture::On(*landscape_gob, PaintedPicture::Style::Landscape)
        .SetAddress(std::string(look.landscape));
    PaintedPicture::On(*boss_gob, PaintedPicture::Style::Portrait)
        .SetAddress(engine::Concat(look.boss, "/portrait"));
    reward_icons->SetShowName(false, false);
    reward_icons->SetData(BSYZLevels::RewardsOf(level));
    roomListUI->Open(level);
    ShowLand();
}

// The larger button joins a room, or opens one when none can be joined without a password.
void BSYZCreateRoomUI::PlaceButtons(bool has_open_room) {
    ways_in_.PutFirst(has_open_room ? btn_join_room : btn_create_room, "crossed-swords");
}

void BSYZCreateRoomUI::ShowLand() {
    const BSYZLevels::Look& look = BSYZLevels::LookOf(battle_level_);
    land->Show(Siege(look), {.left = 24, .top = 84, .right = 528, .bottom = 120, .colors = look.colors});
    for (size_t place = 0; place < land->PadCount(); ++place)
        land->Put(place, {.figure = std::string(place == 0 ? look.boss : look.besieger),
                          .ring = place == 0 ? engine::look::gold : engine::look::bad});
}

}  // namespace game
