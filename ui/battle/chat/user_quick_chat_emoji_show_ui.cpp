#include "ui/battle/chat/user_quick_chat_emoji_show_ui.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "battle/commands/chatter_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/sharing_events.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/ui/area.h"
#include "ui/battle/chat/chat_events.h"
#include "ui/battle/field/camera_events.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/notices/notice_events.h"
#include "ui/main/hall_events.h"
#include "ui/players/worn_name.h"

namespace game {

FIELDS(QuickChatDialogItem, In(dialog_gob, dialog_text));
FIELDS(UserQuickChatEmojiShowItemUI, obj_choosed, icon_item, txt_index, name_ground, name_text, title_item,
       obj_is_me, ad_vip_gob, res_vip_gob, offline_gob, voice_gob, btn_choose, btn_reply,
       In(obj_emoji, emoji_animation), quickChatDialogItem);
FIELDS(UserQuickChatEmojiShowUI, user_list);

namespace {

constexpr float show_time = 3;  // seconds

}  // namespace

void QuickChatDialogItem::SetData(const std::string& content) {
    dialog_gob.SetActive(true);
    dialog_text->SetValue(TextOf(content));
    // No wider than it must be: other panels have bars there.
    constexpr float edges = 16, widest = 132;
    engine::Area& area = *engine::Area::Of(*dialog_gob);
    area.SetSize({std::min(dialog_text->PreferredWidth() + edges, widest), area.Size().y});
    Text::Style style = dialog_text->CurrentStyle();
    style.align_y = engine::AlignY::Middle;  // one line, too
    dialog_text->SetStyle(style);
}

// ---- one player

void UserQuickChatEmojiShowItemUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_choose, Bind<&UserQuickChatEmojiShowItemUI::Choose>(this));
    Listen(btn_reply, Bind<&UserQuickChatEmojiShowItemUI::QuickChatEmojiReply>(this));
    Listen(EVENT_DEFINE::CHOOSE_SHOW_ICON, Bind<&UserQuickChatEmojiShowItemUI::Choosed>(this));
    Listen(EVENT_DEFINE::SEND_MESSAGE_QUICK_CHAT, Bind<&UserQuickChatEmojiShowItemUI::Say>(this));
    Listen(EVENT_DEFINE::SEND_MESSAGE_QUICK_CHAT_EX,
           Bind<&UserQuickChatEmojiShowItemUI::ShowQuickChatNeedHero>(this));
    Listen(EVENT_DEFINE::CHAT_MESSAGE_TO_QUICK,
           Bind<&UserQuickChatEmojiShowItemUI::ChatMessageToQuick>(this));
    Listen(EVENT_DEFINE::BUY_VIP_SUCCESS(session_id_), Bind<&UserQuickChatEmojiShowItemUI::UpdateVip>(this));
    Listen(EVENT_DEFINE::HIDE_TITLE_ANIMATION, Bind<&UserQuickChatEmojiShowItemUI::HideTitle>(this));
    HideEmoji();
    quickChatDialogItem->Hide();
    UpdateVip({});
}

void UserQuickChatEmojiShowItemUI::OnStep() {
    const auto passed = static_cast<float>(engine::Runtime::Current().Clock().delta);
    emoji_left_show_time_ -= passed;
    quickchat_left_show_time_ -= passed;
    if (emoji_left_show_time_ < 0) HideEmoji();
    if (quickchat_left_show_time_ < 0) quickChatDialogItem->Hide();
    UpdateOnline();
}

void UserQuickChatEmojiShowItemUI::SetData(int32_t index, const PlayerInGameVO& player) {
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    // Known before it listens. Whoever was hidden for a while may still talk.
    if (std::exchange(session_id_, player.session_id) != player.session_id) SetMicState(0);
    Object().SetActive(true);
    txt_index->SetValue(std::to_string(index + 1));
    icon_item->SetIcon(player.image);
    ShowPlayerName(name_text, player.name, player.ornament_map);
    title_item->SetData(player.ornament_map, true);
    has_title_ = title_item.Active();
    FitGround();
    obj_is_me.SetActive(session_id_ == own);
    Choosed(own);
    UpdateOnline();
}

void UserQuickChatEmojiShowItemUI::ShowName(bool is_shown) {
    name_text.SetActive(is_shown);
    title_item.SetActive(is_shown && has_title_);
    FitGround();
}

void UserQuickChatEmojiShowItemUI::HideTitle() {
    has_title_ = false;
    title_item.SetActive(false);
    FitGround();
}

// Names lie on whatever the field has there.
void UserQuickChatEmojiShowItemUI::FitGround() const {
    constexpr float edges = 16, line = 26, both_lines = 44;
    const float title = title_item.Active() ? title_item->Width() : 0;
    const float width = std::max(name_text.Active() ? name_text->PreferredWidth() : 0, title);
    name_ground.SetActive(width > 0);
    if (!name_ground) return;
    engine::Area& area = *engine::Area::Of(name_ground->Object());
    engine::AreaLayout layout = area.Layout();
    const engine::Vec2 size = {width + edges, title > 0 ? both_lines : line}, more = size - layout.size;
    layout.size = size;
    // Its upper left corner stays.
    layout.position += engine::Vec2{more.x * layout.pivot.x, more.y * (layout.pivot.y - 1)};
    area.SetLayout(layout);
}

bool UserQuickChatEmojiShowItemUI::IsOnOwnSide(int32_t session_id) const {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    return session_id == session_id_ && players &&
           players->IsBuleTeam(session_id) == BattleUserDBManager::Instance().userDB.is_blue_team;
}

void UserQuickChatEmojiShowItemUI::ShowAnimation(int32_t session_id, int32_t emoji_id) {
    if (session_id != session_id_) return;
    const ExpressionInfo* emoji = ItemConfigManager::Instance().GetEmojiConfig(emoji_id);
    if (!emoji) return;
    EVENT_DEFINE::QUICK_MESSAGE_TO_CHAT.Queue("", session_id, false, emoji_id);
    quickChatDialogItem->Hide();
    obj_emoji.SetActive(true);
    btn_reply.SetActive(session_id != BattleUserDBManager::Instance().current_session_id);
    emoji_animation->ShowAni(emoji->gif, false);
    emoji_left_show_time_ = show_time;
}

// The button to reply goes with it: alone it would lie over the field, and over what he says next.
void UserQuickChatEmojiShowItemUI::HideEmoji() {
    obj_emoji.SetActive(false);
    btn_reply.SetActive(false);
}

void UserQuickChatEmojiShowItemUI::ShowPhrase(const std::string& text) {
    HideEmoji();
    quickChatDialogItem->SetData(text);
    quickchat_left_show_time_ = show_time;
}

void UserQuickChatEmojiShowItemUI::ShowQuickChat(int32_t session_id, int32_t msg_id) {
    const QuickChatInfo* phrase = ItemConfigManager::Instance().GetQuickChatInfoById(msg_id);
    if (phrase && IsOnOwnSide(session_id)) ShowPhrase(phrase->chat_desc);
}

void UserQuickChatEmojiShowItemUI::Say(const std::string& text, int32_t session_id) {
    constexpr int32_t no_emoji = -1;
    if (!IsOnOwnSide(session_id)) return;
    EVENT_DEFINE::QUICK_MESSAGE_TO_CHAT.Queue(text, session_id, true, no_emoji);
    ShowPhrase(text);
}

void UserQuickChatEmojiShowItemUI::ShowQuickChatNeedHero(int32_t session_id, int32_t skin_id, int32_t cost) {
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(skin_id);
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin_id);
    if (!player || !skin || !hero) return;
    const std::string name =
        QualityColors::GetColorStr(QualityColors::GetHeroColor(hero->colour), TextOf(skin->name));
    const int32_t missing = cost - player->gold().ToInt();
    Say(TextOf("QUICK_07", {name, std::to_string(missing)}), session_id);
}

void UserQuickChatEmojiShowItemUI::ChatMessageToQuick(const std::string& text, int32_t session_id) {
    if (IsOnOwnSide(session_id)) ShowPhrase(text);
}

void UserQuickChatEmojiShowItemUI::SetMicState(int32_t state) {
    voice_gob.SetActive(state == 1);
}

void UserQuickChatEmojiShowItemUI::SpeakBehind(float width) {
    for (SceneObject* said : {&*obj_emoji, &btn_reply->Object(), &quickChatDialogItem->Object()}) {
        engine::Area& area = *engine::Area::Of(*said);
        area.SetPosition(area.Position() + engine::Vec2{width - speaks_behind_, 0});
    }
    speaks_behind_ = width;
}

void UserQuickChatEmojiShowItemUI::Choose() {
    EVENT_DEFINE::CHOOSE_SHOW_ICON.Raise(session_id_);
}

void UserQuickChatEmojiShowItemUI::QuickChatEmojiReply() {
    constexpr int32_t no_item = -1;
    const SystemVO* setting =
        SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::REPLY_DEFAULT_EMOJI);
    if (!setting) return;
    SendCommand(command::pet_emoji, setting->intvalue, no_item);
    btn_reply.SetActive(false);
}

// In duels nobody is told that a player has left.
void UserQuickChatEmojiShowItemUI::UpdateOnline() {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const bool is_versus =
        IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::versus);
    const bool has_left = !is_versus && players && !players->player_session_ids.Contains(session_id_);
    offline_gob.SetActive(has_left);
    btn_choose->SetInteractable(!has_left);
    if (has_left) SetMicState(0);
}

void UserQuickChatEmojiShowItemUI::UpdateVip(const std::vector<int32_t>&) {
    constexpr int32_t resources = 1, adverts = 2;
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id_);
    ad_vip_gob.SetActive(player && player->vip_type_list.Contains(adverts));
    res_vip_gob.SetActive(player && player->vip_type_list.Contains(resources));
}

// ---- all

void UserQuickChatEmojiShowUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::BATTLE_SHOW_EMOJI_ID, Bind<&UserQuickChatEmojiShowUI::ShowQuickChatEmoji>(this));
    SetData();
}

void UserQuickChatEmojiShowUI::SetData() {
    for (const auto& item : user_list) item.SetActive(false);
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const std::vector<int32_t>& seats = battle.sites;
    // Where no robots fight for those who are missing, rooms are for four: the server leaves out their empty
    // seats. Elsewhere one or two players have the places in the middle.
    constexpr uint32_t without_robots = ModeFamily::endless | ModeFamily::mgve | ModeFamily::bsyz;
    const size_t count = seats.size();
    if (!players || count > user_list.size()) return;
    const bool has_four = count > 2 || IsMode(battle.current_game_mode, without_robots);
    const size_t first = has_four ? 0 : 1;
    for (size_t seat = 0; seat < count; ++seat) {
        const PlayerInGameVO* player = players->GetPlayerInGameVO(seats[seat]);
        const size_t place = has_four ? seat % 2 : 0;
        if (player) user_list[first + seat]->SetData(static_cast<int32_t>(place), *player);
    }
}

void UserQuickChatEmojiShowUI::ShowNames(bool are_shown) {
    for (const auto& item : user_list) item->ShowName(are_shown);
}

void UserQuickChatEmojiShowUI::SpeakBehind(float width) {
    for (const auto& item : user_list) item->SpeakBehind(width);
}

Widget<UserQuickChatEmojiShowItemUI> UserQuickChatEmojiShowUI::GetItemBySessionid(int32_t session_id) const {
    for (const auto& item : user_list) {
        if (item.Active() && item->SessionId() == session_id) return item;
    }
    return {};
}

void UserQuickChatEmojiShowUI::ShowQuickChatEmoji(int32_t session_id, int32_t id, int32_t kind) {
    constexpr int32_t is_phrase = 1;
    const Widget<UserQuickChatEmojiShowItemUI> item = GetItemBySessionid(session_id);
    if (kind == is_phrase) {
        item->ShowQuickChat(session_id, id);
    } else {
        item->ShowAnimation(session_id, id);
        if (session_id == BattleUserDBManager::Instance().current_session_id)
            EVENT_DEFINE::BATTLE_EMOJI_REFRESH.Raise(id);
    }
}

}  // namespace game
