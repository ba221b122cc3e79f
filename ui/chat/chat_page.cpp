#include "ui/chat/chat_page.h"

#include <algorithm>
#include <optional>
#include <type_traits>
#include <utility>

#include "app/chat/chat_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/define.h"
#include "engine/templates/fields.h"
#include "ui/chat/line_texts.h"

namespace game {

FIELDS(ChatPage, worldChatBasicGridAdapter, Hidden(In(unread_button, unread_num_txt)));

// ---- the list

namespace {

// Rows in the order of WorldChatBasicGridAdapter::EntryViews.
enum class Row { Text, Emoji, Voice, RedPacket, Task, Call, Horn, System };

// The row that shows a line; nothing when none can.
std::optional<Row> RowOf(const ChatLine& line) {
    const ChatVO& sender = *line->chat_vo;
    if (sender.parameter == DEFINE::SYSTEM) return Row::System;
    const auto if_there = [](bool is_there, Row row) { return is_there ? std::optional(row) : std::nullopt; };
    switch (static_cast<CHAT_MESSAGE_TYPE>(sender.chat_message_type)) {
        case CHAT_MESSAGE_TYPE::NORMAL:
            return sender.is_trumpet ? Row::Horn : Row::Text;
        case CHAT_MESSAGE_TYPE::GAME_INVATE:
            return if_there(ChatRoomItem::CanShow(sender), Row::Call);
        case CHAT_MESSAGE_TYPE::EMOJI:
            return Row::Emoji;
        case CHAT_MESSAGE_TYPE::RECORD_CHAT:
            return Row::Voice;
        case CHAT_MESSAGE_TYPE::REDPACK:
            return if_there(bool(sender.redpack_info), Row::RedPacket);
        case CHAT_MESSAGE_TYPE::DISPATCH:
            return if_there(bool(sender.dispatch_info), Row::Task);
        case CHAT_MESSAGE_TYPE::WING:
            return if_there(bool(sender.wing_chat_info), Row::System);
        case CHAT_MESSAGE_TYPE::SYSTEM:
        case CHAT_MESSAGE_TYPE::QUICK:
            return Row::System;
        default:
            return {};
    }
}

std::vector<ChatRow> RowsOf(const ChatLines& lines) {
    std::vector<ChatRow> rows;
    rows.reserve(lines.size());
    int32_t last_time = 0;
    for (const ChatLine& line : lines) {
        if (RowOf(line)) rows.push_back({line, last_time});
        last_time = line->server_time;
    }
    return rows;
}

}  // namespace

int WorldChatBasicGridAdapter::KindOf(const ChatRow& item) const {
    return static_cast<int>(RowOf(item.line).value_or(Row::System));
}

void WorldChatBasicGridAdapter::DrawRow(engine::SceneObject& row, const ChatRow& item, int) {
    if (auto* line = row.Get<ChatItem>()) return line->SetData(item);
    if (auto* horn = row.Get<ChatHornItem>()) return horn->SetData(item);
    if (auto* system = row.Get<ChatSystemItem>()) system->SetData(item);
}

void WorldChatBasicGridAdapter::SetData(const ChatLines& lines) {
    ItemListAdapter::SetData(RowsOf(lines));
    GoToEnd(0);
}

int WorldChatBasicGridAdapter::Follow(const ChatLines& lines) {
    if (!Data) return 0;
    std::vector<ChatRow> rows = RowsOf(lines);
    const auto is_same = [](const ChatRow& a, const ChatRow& b) { return a.line.Get() == b.line.Get(); };
    // The new list may lack some of the oldest rows, and have more at the end.
    const auto first = rows.empty() ? Data->end() : std::ranges::find_if(*Data, [&](const ChatRow& row) {
        return is_same(row, rows.front());
    });
    const auto gone = static_cast<size_t>(first - Data->begin());
    const size_t left = Data->size() - gone;
    if (left == 0 || left > rows.size() || !is_same(rows[left - 1], Data->back())) {
        const bool is_new = !rows.empty() || !Data->empty();
        if (is_new) SetData(lines);
        return static_cast<int>(rows.size());
    }
    if (gone > 0) RemoveItemsFrom(0, static_cast<int>(gone), Edge::End);
    rows.erase(rows.begin(), rows.begin() + static_cast<std::ptrdiff_t>(left));
    const auto come = static_cast<int>(rows.size());
    if (come > 0) AddItemsAt(static_cast<int>(left), std::move(rows), IsAtEnd() ? Edge::End : Edge::Start);
    return come;
}

bool WorldChatBasicGridAdapter::IsAtEnd() const {
    return !List() || List()->Count() == 0 || List()->RowOf(List()->Count() - 1);
}

void WorldChatBasicGridAdapter::GoToEnd(float seconds) {
    constexpr engine::ItemSpot end = {1, 1};
    const int last = GetItemsCount() - 1;
    if (last >= 0) SmoothScrollTo(last, seconds, end);
}

// ---- the page

void ChatPage::OnShow() {
    BasicUIScreen::OnShow();
    Listen(unread_button, Bind<&ChatPage::GoNewMessagePostion>(this));
}

void ChatPage::Show(const ChatLines& lines) {
    worldChatBasicGridAdapter->SetData(lines);
    RefreshUnreadBtn(0);
}

// A line of the player himself scrolls to the end, wherever he was.
void ChatPage::Follow(const ChatLines& lines) {
    const bool was_at_end = worldChatBasicGridAdapter->IsAtEnd();
    const int come = worldChatBasicGridAdapter->Follow(lines);
    if (come == 0 || was_at_end) return;
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    if (lines.back()->session_id == self) return GoNewMessagePostion();
    RefreshUnreadBtn(channel_unread_count + come);
}

void ChatPage::SetEmptyText(std::string_view key) {
    if (auto* list = worldChatBasicGridAdapter->Object().Get<engine::ListView>())
        list->SetEmptyText(TextOf(key));
}

void ChatPage::OnStep() {
    BasicUIScreen::OnStep();
    if (channel_unread_count > 0 && worldChatBasicGridAdapter->IsAtEnd()) RefreshUnreadBtn(0);
}

void ChatPage::GoNewMessagePostion() {
    constexpr float way = 0.2f;  // seconds
    worldChatBasicGridAdapter->GoToEnd(way);
    RefreshUnreadBtn(0);
}

void ChatPage::RefreshUnreadBtn(int count) {
    constexpr int most = 50;
    const bool is_shown = count > 0;
    if (is_shown != unread_button.Active()) EVENT_DEFINE::SET_MESSAGE_UNREAD_INFO.Raise(is_shown);
    channel_unread_count = std::min(count, most);
    unread_button.SetActive(is_shown);
    unread_num_txt->SetValue(TextOf("SYSTEM_TIPS_545", {std::to_string(channel_unread_count)}));
}

}  // namespace game
