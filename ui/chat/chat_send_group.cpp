#include "ui/chat/chat_send_group.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>
#include <string_view>

#include "app/chat/chat_cd_time.h"
#include "app/chat/voice/game_voice_manager.h"
#include "app/stores/people/guild.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/keyboard_focus.h"
#include "engine/ui/look.h"
#include "engine/ui/pointer.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(ChatSendGroup, inputField, In(emoji_button, smile), talk_button, talk_to_text_button,
       world_laba_button, send_button, left_cdtime_txt, emojiUI, talk_obj);

using enum ChatChannelType;
namespace look = engine::look;

namespace {

// The text as others read it: blanks are as wide as characters, and none stand around it.
std::string Tidied(const std::string& typed) {
    constexpr std::string_view blank = " ", wide_blank = "\u3000";
    std::string text;
    for (const char sign : typed) sign == blank[0] ? text += wide_blank : text += sign;
    while (text.starts_with(wide_blank)) text.erase(0, wide_blank.size());
    while (text.ends_with(wide_blank)) text.resize(text.size() - wide_blank.size());
    return tolvi::StringData::Instance().FilterDirty(text);
}

}  // namespace

void SmileFace::Paint(const engine::Sheet& sheet) {
    constexpr int parts = 8;
    const float size = sheet.area.width, eye = size / 8;
    sheet.list.Box(sheet.area, {.top = look::gold, .bottom = look::dark_gold, .radius = size / 2});
    for (const float x : {0.32f, 0.68f}) {
        sheet.list.Box({size * x - eye / 2, size * 0.58f, eye, eye * 1.4f},
                       {.top = look::text_on_gold, .bottom = look::text_on_gold, .radius = eye / 2});
    }
    const auto lips = [size](int part) -> engine::Vec2 {
        const float turn = std::numbers::pi_v<float> * (1.15f + 0.7f * static_cast<float>(part) / parts);
        return {size * (0.5f + 0.3f * std::cos(turn)), size * (0.5f + 0.3f * std::sin(turn))};
    };
    for (int part = 0; part < parts; ++part)
        sheet.list.Line(lips(part), lips(part + 1), sheet.Line(2), look::text_on_gold);
}

void ChatSendGroup::OnShow() {
    constexpr int longest = 60;
    constexpr float beside_pause = 130, its_button = 52;  // points
    BasicUIScreen::OnShow();
    inputField->SetLimit(longest);
    const bool has_recogniser = GameVoiceManager::Instance().Engine().HasRecogniser();
    talk_to_text_button.SetActive(has_recogniser);
    inputField->SetEnd(beside_pause + (has_recogniser ? its_button : 0));
    Listen(send_button, Bind<&ChatSendGroup::SendMessage>(this));
    inputField->Object().GetOrAdd<engine::EnterPresses>().button = send_button;
    Listen(emoji_button, [this] { emojiUI.Active() ? emojiUI->Close() : emojiUI->Open(); });
    emojiUI->chosen = Bind<&ChatSendGroup::SendEmoji>(this);
    // Whoever types while his words are still to come has given up on them.
    Listen(inputField, Callback<void(const std::string&)>([this](const std::string& typed) {
               if (!typed.empty()) talk_obj->awaited_text.clear();
           }));
    ListenToTalkButtons();
}

void ChatSendGroup::ListenToTalkButtons() {
    using engine::PointerStep;
    const auto listen = [&](const Widget<Button>& button, PointerStep step, const Callback<void()>& then) {
        if (!button) return;
        auto& signal = button->Object().GetOrAdd<engine::PointerListener>().On(step);
        const Callback<void(const engine::PointerEvent&)> handler = [then](const auto&) { then(); };
        signal.Add(handler);
        WhenItEnds([&signal, handler] { signal.Remove(handler); });
    };
    const auto press = [&](const Widget<Button>& button, void (ChatTalkUI::*begin)(const ChatAddress&)) {
        listen(button, PointerStep::Press, [this, &button, begin] {
            emojiUI->Close();
            if (button->Interactable()) ((*talk_obj).*begin)(address_);
        });
    };
    press(talk_button, &ChatTalkUI::TalkDown);
    listen(talk_button, PointerStep::Leave, [this] { talk_obj->TalkExit(); });
    listen(talk_button, PointerStep::Release, [this] { talk_obj->TalkUp(); });
    press(talk_to_text_button, &ChatTalkUI::TalkToTextDown);
    listen(talk_to_text_button, PointerStep::Release, [this] { talk_obj->TalkToTextUp(); });
}

void ChatSendGroup::TakeText(int32_t code, const std::string& path, const std::string&,
                             const std::string& text) {
    if (path != talk_obj->awaited_text) return;
    talk_obj->awaited_text.clear();
    if (code != 0) return UIUtils::ShowTip("CHAT_NO_SPEECH_TO_TEXT");
    if (text.empty()) return UIUtils::ShowTip("CHAT_NOTHING_HEARD");
    inputField->TypeAnew(text);
}

void ChatSendGroup::SetAddress(const ChatAddress& address) {
    if (address == address_) return ShowInput();
    emojiUI->Close();
    address_ = address;
    ShowInput();
    if (address.page != Chat_Channel_Null && HasReader()) inputField->Focus();
}

bool ChatSendGroup::HasReader() const {
    const bool is_of_guild = address_.page == Chat_Channel_Guild || address_.page == Chat_Channel_GuildWar;
    return address_.IsPrivate() ? address_.session_id > 0 : !is_of_guild || Store<Guild>().HasGuild();
}

void ChatSendGroup::OnStep() {
    BasicUIScreen::OnStep();
    ShowInput();
}
void ChatSendGroup::ShowInput() {
    constexpr int64_t second = 1000;
    const int64_t left = ChatCDTime::Instance().Left(address_.page);
    for (const auto& button : {send_button, emoji_button, talk_button})
        button->SetInteractable(left == 0 && HasReader());
    // On these pages he may get his next line ready meanwhile.
    const bool may_prepare =
        address_.page == Chat_Channel_Raid_Common || address_.page == Chat_Channel_Ylqy_Common;
    talk_to_text_button->SetInteractable((left == 0 || may_prepare) && HasReader());
    world_laba_button->SetInteractable(address_.page == Chat_Channel_World);
    const int64_t seconds = (left + second / 2) / second;
    const std::string pause = TextOf("SYSTEM_TIPS_447");
    left_cdtime_txt->SetValue(seconds > 0 ? engine::Concat(pause, seconds) : pause);
}

void ChatSendGroup::SendMessage() {
    const std::string typed = inputField->Value();
    if (ChatSender::IsEmojiUnicode(typed)) return inputField->SetValue("");
    const std::string text = Tidied(typed);
    if (text.empty()) return UIUtils::ShowTip("CHAT_EMPTY_MESSAGE");
    if (Say({.text = text})) inputField->SetValue("");
}

// The panel may be open since before his last line, and the pause after that isn't over. It stays as long as
// he may not speak.
void ChatSendGroup::SendEmoji(const EmojiGifVO& emoji) {
    if (!emoji_button->Interactable()) return;
    const bool may_speak = ChatSender::WhyNot(address_).empty();
    if (Say({.text = emoji.name, .kind = CHAT_MESSAGE_TYPE::EMOJI, .parameter = emoji.gif}) || may_speak)
        emojiUI->Close();
}

bool ChatSendGroup::Say(const ChatSaying& saying) {
    std::string why_not = ChatSender::WhyNot(address_);
    if (why_not.empty()) why_not = ChatSender::Say(address_, saying);
    if (why_not.empty()) {
        ChatCDTime::Instance().SetCDTime(address_.page);
        ShowInput();
        return true;
    }
    UIUtils::ShowTip(why_not);
    return why_not.starts_with("CHAT_BLACKLIST_");
}

}  // namespace game
