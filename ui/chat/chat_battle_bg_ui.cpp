#include "ui/chat/chat_battle_bg_ui.h"

#include <algorithm>
#include <string>
#include <string_view>

#include "app/chat/chat_events.h"
#include "app/services/setting_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/wave_events.h"
#include "config/constants/define.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/ui/look.h"
#include "ui/base/player_name.h"
#include "ui/chat/line_texts.h"

namespace game {

FIELDS(ChatBattleItem, room_mark_name, player_message);
FIELDS(ChatBattleBGUI, In(lines_gob, item_template));

namespace look = engine::look;

namespace {

bool IsOfTheSystem(const ChatLine& line) {
    return line->chat_vo->parameter == DEFINE::SYSTEM;
}

}  // namespace

// Lets touches through to the field behind the line.
void ChatBattleItem::OnShow() {
    BasicUIScreen::OnShow();
    for (engine::Graphic* part : {static_cast<engine::Graphic*>(Object().Get<look::Panel>()),
                                  static_cast<engine::Graphic*>(room_mark_name.Get()),
                                  static_cast<engine::Graphic*>(player_message.Get())}) {
        if (part) part->SetBlocksTouches(false);
    }
}

void ChatBattleItem::SetData(const ChatLine& line) {
    using enum ChatChannelType;
    const auto page = static_cast<ChatChannelType>(line->chat_vo->chat_channel_type);
    const bool is_raid = IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::raid);
    const bool is_own = line->session_id == Store<UserCurrentDBVO>().session_id;
    const std::string_view mark = is_own                               ? "CHAT_OWN_LINE"
                                  : page == Chat_Channel_Friend        ? "CHAT_PAGE_1"
                                  : page == Chat_Channel_Raid_Big_Team ? "CHAT_PAGE_17"
                                  : is_raid                            ? "SYSTEM_TIPS_1122"
                                                                       : "SYSTEM_TIPS_1123";
    // Bright lines are those that matter most to the player: in a raid, where many talk, those of his own
    // team; elsewhere those of friends who are in another place.
    const bool is_bright = page == (is_raid ? Chat_Channel_Team : Chat_Channel_Friend);
    const bool is_system = IsOfTheSystem(line);
    room_mark_name.SetActive(!is_system);
    room_mark_name->SetValue(TextOf(mark));
    player_message->SetValue(is_system ? line->message : LineTexts::Whole(*line, page));
    player_message->SetColor(is_bright ? look::gold : look::text);
    constexpr float longest = 620, sides = 28, mark_width = 56;  // points
    const float before = is_system ? 0 : mark_width;
    engine::Area::Of(player_message->Object())->SetShift({before - mark_width, 0});
    engine::Area& area = *engine::Area::Of(Object());
    area.SetSize({std::min(player_message->PreferredWidth() + sides + before, longest), area.Size().y});
}

void ChatBattleBGUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::SEND_BATTLE_CHAT_TIPS, Bind<&ChatBattleBGUI::AddMessage>(this));
    Listen(EVENT_DEFINE::GOLD_BOSS_COMMING, Bind<&ChatBattleBGUI::Close>(this));
    Listen(EVENT_DEFINE::GOLD_BOSS_DEAD, Bind<&ChatBattleBGUI::Open>(this));
    ShowLines();
}

void ChatBattleBGUI::Close() {
    lines_gob.SetActive(!SettingManager::Instance().Is(Option::is_show_gold_boss_damage_tpye));
}

void ChatBattleBGUI::AddMessage(const ChatLine& line) {
    constexpr size_t most = 3;
    constexpr double seconds = 10;
    if (line->chat_vo->name.empty() && !IsOfTheSystem(line)) return;
    show_queue_.push_back({line, engine::Runtime::Current().Clock().real_total + seconds});
    if (show_queue_.size() > most) show_queue_.pop_front();
    ShowLines();
}

void ChatBattleBGUI::OnStep() {
    BasicUIScreen::OnStep();
    if (show_queue_.empty() || show_queue_.front().end > engine::Runtime::Current().Clock().real_total)
        return;
    show_queue_.pop_front();
    ShowLines();
}

void ChatBattleBGUI::ShowLines() {
    rows_.Show(item_template, show_queue_,
               [](ChatBattleItem& row, const Shown& shown) { row.SetData(shown.line); });
}

}  // namespace game
