#include "ui/chat/chat_send_group.h"

#include <string_view>

#include "app/chat/chat_cd_time.h"
#include "app/chat/chat_sender.h"
#include "app/stores/people/guild.h"
#include "app/stores/player/function_opening.h"
#include "base/string_data.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(ChatSendGroup, inputField, send_button, left_cdtime_txt);

using enum ChatChannelType;

namespace {

// As others read it: blanks are as wide as characters, and none stand around it.
std::string Tidied(const std::string& typed) {
    constexpr std::string_view blank = " ", wide_blank = "\u3000";
    std::string text;
    for (const char sign : typed) sign == blank[0] ? text += wide_blank : text += sign;
    while (text.starts_with(wide_blank)) text.erase(0, wide_blank.size());
    while (text.ends_with(wide_blank)) text.resize(text.size() - wide_blank.size());
    return tolvi::StringData::Instance().FilterDirty(text);
}

}  // namespace

void ChatSendGroup::OnShow() {
    constexpr int longest = 60;
    BasicUIScreen::OnShow();
    inputField->SetLimit(longest);
    Listen(send_button, Bind<&ChatSendGroup::SendMessage>(this));
}

void ChatSendGroup::SetAddress(ChatChannelType page, int32_t session_id) {
    const Address address = {page, session_id};
    if (address == address_) return ShowInput();
    drafts_[address_] = inputField->Value();
    address_ = address;
    inputField->SetValue(drafts_[address]);
    ShowInput();
}

bool ChatSendGroup::IsPrivate() const {
    return address_.first == Chat_Channel_Friend || address_.first == Chat_Channel_Temp;
}
bool ChatSendGroup::HasReader() const {
    const bool is_of_guild = address_.first == Chat_Channel_Guild || address_.first == Chat_Channel_GuildWar;
    return IsPrivate() ? address_.second > 0 : !is_of_guild || Store<Guild>().HasGuild();
}

void ChatSendGroup::OnStep() {
    BasicUIScreen::OnStep();
    ShowInput();
}
void ChatSendGroup::ShowInput() {
    constexpr int64_t second = 1000;
    const int64_t left = ChatCDTime::Instance().Left(address_.first);
    send_button->SetInteractable(left == 0 && HasReader());
    left_cdtime_txt->SetValue(left == 0 ? "" : engine::Concat((left + second - 1) / second, 's'));
}

// The text stays when it was only too early.
void ChatSendGroup::SendMessage() {
    constexpr int32_t chat = 100;  // a function
    const auto [page, session_id] = address_;
    const bool is_for_strangers =
        page == Chat_Channel_World || page == Chat_Channel_Temp || page == Chat_Channel_Raid_Common;
    if (std::string tip; is_for_strangers && !Store<FunctionOpening>().IsFunctionTipsOpen(chat, tip))
        return UIUtils::ShowTip(tip);
    const std::string typed = inputField->Value();
    if (ChatSender::IsEmojiUnicode(typed)) return inputField->SetValue("");
    const ChatSaying saying{.text = Tidied(typed)};
    if (saying.text.empty()) return UIUtils::ShowTip("CHAT_EMPTY_MESSAGE");
    const std::string_view why_not =
        IsPrivate() ? ChatSender::SendPrivate(session_id, saying) : ChatSender::Send(page, saying);
    if (!why_not.empty()) UIUtils::ShowTip(why_not);
    if (why_not == "SYSTEM_TIPS_241" || why_not == "CHAT_PROHIBIT_TIPS") return;
    inputField->SetValue("");
    if (why_not.empty()) ChatCDTime::Instance().Begin(page);
    ShowInput();
}

}  // namespace game
