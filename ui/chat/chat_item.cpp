#include "ui/chat/chat_item.h"

#include <algorithm>
#include <functional>

#include "app/chat/chat_events.h"
#include "app/chat/private_chats.h"
#include "app/chat/voice/game_voice_manager.h"
#include "app/stores/lookups.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/text/game_utils.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/guild.h"
#include "net/messages/shared_records.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/chat/chat_ui.h"
#include "ui/chat/line_texts.h"
#include "ui/players/guild_mark.h"
#include "ui/players/ornament_art.h"

namespace game {

using engine::Area;
using engine::AreaLayout;
using engine::Vec2;
using engine::look::Panel;

FIELDS(ChatSpeaker, timeText, icon_item, player_name, title_item, achieve_icon, guild_icon, guild_name);
FIELDS(ChatItem, speaker);
void ChatTextItem::ListFields(engine::FieldList& list) {
    ChatItem::ListFields(list);
    list.Add(NAMED_FIELDS(In(bg_icon, messageText)));
}
void ChatGifItem::ListFields(engine::FieldList& list) {
    ChatItem::ListFields(list);
    list.Add(NAMED_FIELDS(In(bg_icon, emoji_animation)));
}
void ChatTalkItem::ListFields(engine::FieldList& list) {
    ChatItem::ListFields(list);
    list.Add(NAMED_FIELDS(In(bg_icon, voice_animation, messageText, talkButton)));
}
void ChatRedPackItem::ListFields(engine::FieldList& list) {
    ChatItem::ListFields(list);
    list.Add(NAMED_FIELDS(In(bg_icon, messageText, get_button, redpack_close)));
}
void ChatDispatchItem::ListFields(engine::FieldList& list) {
    ChatItem::ListFields(list);
    list.Add(NAMED_FIELDS(In(bg_icon, task_name, help_button, btn_close)));
}
void ChatNormalRoomItem::ListFields(engine::FieldList& list) {
    ChatItem::ListFields(list);
    list.Add(NAMED_FIELDS(In(bg_icon, room_item)));
}
FIELDS(ChatHornItem, icon_item, player_name, messageText);
FIELDS(ChatSystemItem, text);

namespace {

bool IsOwn(const ChatVO& sender) {
    return sender.session_id == Store<UserCurrentDBVO>().session_id;
}
void ShowSender(const Widget<Text>& name, const ChatVO& sender) {
    ShowPlayerName(name, sender.name, ValueOf(sender.ornament_map, OrnamentKind::name_color));
}

// The bubble that a player wears as an ornament, over the usual one.
class WornBubble final : public engine::Graphic {
  public:
    static void Show(SceneObject& usual, const ChatVO& sender) {
        const int32_t worn = ValueOf(sender.ornament_map, OrnamentKind::bubble);
        const PlayWithOrnament* ornament =
            worn != 0 ? PlaywithConfigManager::Instance().GetPlayWithOrnament(worn) : nullptr;
        SceneObject* object = usual.Find("worn_bubble");
        if (object) object->SetActive(ornament != nullptr);
        if (!ornament) return;
        if (!object) {
            object = &engine::AddWidget<WornBubble>(usual, "worn_bubble", AreaLayout::Fill()).Object();
            object->MoveToBack();
        }
        auto& bubble = *object->Get<WornBubble>();
        bubble.color_ = OrnamentArt::Of(*ornament).color;
        bubble.is_own_ = IsOwn(sender);
        bubble.Repaint();
    }

    WornBubble() { SetBlocksTouches(false); }

  protected:
    // The corner at the speaker's face is sharper.
    void Paint(const engine::Sheet& sheet) override {
        const float usual = sheet.Size(12), sharp = sheet.Size(3);
        const auto mixed = [this](float light, float part) {
            const auto one = [=](float value) { return value + (light - value) * part; };
            return engine::Color{one(color_.r), one(color_.g), one(color_.b)};
        };
        sheet.list.Box(sheet.area,
                       {.top = color_,
                        .bottom = mixed(0, 0.25f),
                        .border = mixed(1, 0.4f),
                        .border_width = sheet.Line(1.5f)},
                       {.upper_left = is_own_ ? usual : sharp,
                        .upper_right = is_own_ ? sharp : usual,
                        .lower_right = usual,
                        .lower_left = usual});
    }

  private:
    engine::Color color_;
    bool is_own_ = false;
};

// The height that the text needs at this width.
float HeightOf(const Widget<Text>& text, float width) {
    return text ? text->NaturalSize(width).y : 0;
}

constexpr float face = 46, beside_face = 64;  // points
// Lines of the player himself are mirrored.
void Place(SceneObject& object, bool is_own, float row_width, engine::Rect place) {
    const float x = is_own ? row_width - place.x - place.width : place.x;
    Area::Of(object)->SetLayout(AreaLayout::At(x, place.y, place.width, place.height));
}

// Whether faces open the pages of players there.
bool HasPages(ChatFromUI from) {
    using enum ChatFromUI;
    constexpr ChatFromUI without[] = {Null,        BATTLE,          SETTLEMENT,  GUILD_WAR, RAID_ROOM_READY,
                                      RAID_BATTLE, RAID_SETTLEMENT, YLQY_COMMON, YLQY_ROOM};
    return std::ranges::count(without, from) == 0;
}
void ShowFace(const Widget<PlayerIconItem>& face, const PlayerCard& player) {
    const auto* window = face->Object().GetAbove<ChatUI>();
    face->SetData(player);
    face->click_btn.SetActive(window && HasPages(window->curChatFromUI));
}

// The picture of the title that a player wears; most have none.
std::string BadgeOf(const Ornaments& ornaments) {
    const int32_t title = Worn(ornaments, OrnamentKind::title);
    const PlayWithOrnament* row =
        title != 0 ? PlaywithConfigManager::Instance().GetPlayWithOrnament(title) : nullptr;
    return row && row->rank_icon != "-1" && row->rank_icon != "empty" ? row->rank_icon : "";
}

}  // namespace

float ChatSpeaker::SetData(const ChatRow& row, float width) {
    constexpr float side = 4, gap = 10, line_height = 22, longest_name = 220, title = 160, emblem = 20;
    const ChatVO& sender = *row.line->chat_vo;
    const PlayerCard player = CardOf(CreateFriendVOByChatVO(sender));
    const bool is_own = IsOwn(sender);
    const auto page = static_cast<ChatChannelType>(sender.chat_channel_type);

    const bool tells_time = page == ChatChannelType::Chat_Channel_Friend ||
                            page == ChatChannelType::Chat_Channel_Guild ||
                            page == ChatChannelType::Chat_Channel_Temp;
    const std::string time =
        tells_time ? GameUtils::GetChatTimeDesc(row.line->server_time, row.last_time) : std::string();
    timeText.SetActive(!time.empty());
    timeText->SetValue(time);
    const float top = time.empty() ? 0 : line_height + gap;

    ShowFace(icon_item, player);
    Place(icon_item->Object(), is_own, width, {side, top, face, face});

    const bool is_among_guilds = page == ChatChannelType::Chat_Channel_GuildWar;
    title_item.SetActive(false);
    achieve_icon.SetActive(false);
    guild_icon.SetActive(is_among_guilds);
    guild_name.SetActive(is_among_guilds);
    ShowSender(player_name, sender);
    const float name = std::min(player_name->PreferredWidth() + 1, longest_name);
    Place(player_name->Object(), is_own, width, {beside_face, top, name, line_height});
    float next = beside_face + name + gap;
    if (is_among_guilds) {
        ShowGuild(guild_icon, guild_name, player);
        Place(guild_icon->Object(), is_own, width, {next, top, emblem, emblem});
        const float guild = std::min(guild_name->PreferredWidth() + 1, title);
        Place(guild_name->Object(), is_own, width, {next + emblem + 4, top, guild, emblem});
        next += emblem + 4 + guild + gap;
    }
    if (const std::string badge = BadgeOf(player.ornaments); !badge.empty()) {
        achieve_icon.SetActive(true);
        SetAddressableRawImage(achieve_icon, badge);
        Place(achieve_icon->Object(), is_own, width, {next, top, emblem, emblem});
    } else {
        title_item->SetData(player.ornaments, false);
        Place(title_item->Object(), is_own, width,
              {next, top, std::min(title_item->Width() + 1, title), emblem});
    }
    return top + line_height + 2;
}

void ChatItem::SetData(const ChatRow& row) {
    Area& area = *Area::Of(Object());
    const float width = area.Size().x;
    const float top = speaker->SetData(row, width);
    const Vec2 bubble = Fill(*row.line, width - beside_face - face);
    const bool is_own = IsOwn(*row.line->chat_vo);
    bg_icon->SetStyle(is_own ? Panel::Style::Said : Panel::Style::Heard);
    if (bg_icon) WornBubble::Show(bg_icon->Object(), *row.line->chat_vo);
    Place(bg_icon->Object(), is_own, width, {beside_face, top, bubble.x, bubble.y});
    area.SetSize({width, top + std::max(bubble.y, face)});
}

Vec2 ChatTextItem::Fill(const ChatMessageVO& line, float room) {
    constexpr Vec2 around = {28, 18};
    messageText->SetValue(LineTexts::Message(line));
    const float width = std::min(messageText->PreferredWidth() + 1, room - around.x);
    return Vec2{width, HeightOf(messageText, width)} + around;
}

Vec2 ChatGifItem::Fill(const ChatMessageVO& line, float) {
    emoji_animation->ShowAni(line.chat_vo->parameter, false);
    return {96, 96};
}

void ChatTalkItem::OnShow() {
    ChatItem::OnShow();
    Listen(talkButton, Bind<&ChatTalkItem::ClickTalk>(this));
}
// Only plays files whose name begins with the speaker's number, so that nobody can replace somebody else's
// voice.
Vec2 ChatTalkItem::Fill(const ChatMessageVO& line, float) {
    const std::string& voice = line.chat_vo->parameter;
    const size_t end = std::min(voice.find('|'), voice.size());
    record_file_name_ = voice.substr(0, end);
    record_file_url_ = voice.substr(std::min(end + 1, voice.size()));
    messageText->SetValue(LineTexts::Message(line));
    talkButton->SetInteractable(record_file_name_.starts_with(engine::Concat(line.session_id, '_')));
    OnStep();
    return {176, 44};
}
void ChatTalkItem::OnStep() {
    ChatItem::OnStep();
    GameVoiceManager& voices = GameVoiceManager::Instance();
    const bool is_speaking = voices.IsPlaying() && voices.Speaking() == record_file_name_;
    voice_animation->ShowAny(std::hash<std::string>()(record_file_name_),
                             is_speaking ? voices.Engine().GetPlayed() : 0);
}
void ChatTalkItem::ClickTalk() {
    GameVoiceManager& voices = GameVoiceManager::Instance();
    if (voices.Speaking() == record_file_name_) return voices.StopVoice();
    if (const auto why_not = voices.WhyNotHear(); !why_not.empty()) return UIUtils::ShowTip(why_not);
    voices.PlayVoice(record_file_name_, record_file_url_);
}

// ---- with something that may be over

void ChatRedPackItem::OnShow() {
    ChatItem::OnShow();
    // Also works for an empty packet: the player sees who has taken from it.
    for (const Widget<Button>& button : {get_button, redpack_close})
        Listen(button, [this] {
            Server::Send(C2S_MESSAGE_TYPE::RED_PACKET_SINGLE_INFO, {.str_value = redpack_id_});
        });
    Listen(EVENT_DEFINE::REFRESH_REDPACK_STATE, Bind<&ChatRedPackItem::RefreshRedPackState>(this));
    state_.SetSeen(true);
}
void ChatRedPackItem::OnHide() {
    state_.SetSeen(false);
    ChatItem::OnHide();
}
Vec2 ChatRedPackItem::Fill(const ChatMessageVO& line, float) {
    redpack_id_ = line.chat_vo->redpack_info->redpack_id;
    state_.SetThing(redpack_id_);
    messageText->SetValue(LineTexts::Message(line));
    RefreshRedPackState();
    return {360, 72};
}
// Both buttons stay hidden until the server has told how the packet is.
void ChatRedPackItem::RefreshRedPackState() {
    const S2C_RedPacketStateInfo* state = state_.State();
    get_button.SetActive(state && RedpackStates::IsOpen(*state));
    redpack_close.SetActive(state && !RedpackStates::IsOpen(*state));
}

void ChatDispatchItem::OnShow() {
    ChatItem::OnShow();
    Listen(help_button,
           [this] { EVENT_DEFINE::HERO_DISPATCH_HELP.Raise(task_.level_id, task_.task_id, session_id_); });
    Listen(EVENT_DEFINE::REFRESH_DISPATCH_STATE, Bind<&ChatDispatchItem::RefreshState>(this));
    state_.SetSeen(true);
}
void ChatDispatchItem::OnHide() {
    state_.SetSeen(false);
    ChatItem::OnHide();
}
Vec2 ChatDispatchItem::Fill(const ChatMessageVO& line, float) {
    session_id_ = line.session_id;
    task_ = *line.chat_vo->dispatch_info;
    state_.SetThing(task_.uid);
    RefreshState();
    return {420, 72};
}
void ChatDispatchItem::RefreshState() {
    const S2C_PlayerDispatchTaskStateInfo* state = state_.State();
    task_name->SetValue(LineTexts::Task(task_));
    help_button.SetActive(state && DispatchStates::IsOpen(*state) &&
                          EVENT_DEFINE::HERO_DISPATCH_HELP.IsHeard());
    btn_close.SetActive(state && !DispatchStates::IsOpen(*state));
}

Vec2 ChatNormalRoomItem::Fill(const ChatMessageVO& line, float room) {
    constexpr float with_landscape = 574;
    room_item->SetData(line);
    room_item->landscape_gob.SetActive(room >= with_landscape);
    return {std::min(with_landscape, room), 112};
}

// ---- without a bubble

void ChatHornItem::SetData(const ChatRow& row) {
    constexpr float face_and_horn = 98, gap = 10, side = 16, around = 24, least = 48;
    const ChatVO& sender = *row.line->chat_vo;
    ShowFace(icon_item, CardOf(CreateFriendVOByChatVO(sender)));
    ShowSender(player_name, sender);
    messageText->SetValue(LineTexts::Message(*row.line));
    Area& area = *Area::Of(Object());
    const float name = std::min(player_name->PreferredWidth() + 1, 200.0f);
    const float text = face_and_horn + name + gap;
    const float room = area.Size().x - text - side;
    const float lines = HeightOf(messageText, room);
    const float height = std::max(least, lines + around);
    Area::Of(player_name->Object())->SetLayout(AreaLayout::At(face_and_horn, 0, name, least));
    Area::Of(messageText->Object())->SetLayout(AreaLayout::At(text, (height - lines) / 2, room, lines));
    area.SetSize({area.Size().x, height});
}

void ChatSystemItem::SetData(const ChatRow& row) {
    constexpr float around = 8;
    text->SetValue(Is(row.line, CHAT_MESSAGE_TYPE::QUICK)
                       ? LineTexts::Whole(*row.line, ChatChannelType::Chat_Channel_Team)
                       : LineTexts::Message(*row.line));
    Area& area = *Area::Of(Object());
    area.SetSize({area.Size().x, HeightOf(text, area.Size().x) + around});
}

}  // namespace game
