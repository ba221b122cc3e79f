#pragma once

#include <string_view>
#include <tuple>
#include <vector>

#include "ui/chat/chat_item.h"
#include "ui/lists/list_adapter.h"

namespace game {

// The lines of a page. However many there are, only those in the window have objects.
class WorldChatBasicGridAdapter final : public ItemListAdapter<ChatRow> {
  public:
    // One class for each kind of lines, in the order of the source file's enum Row.
    using EntryViews = std::tuple<ChatTextItem*, ChatGifItem*, ChatTalkItem*, ChatRedPackItem*,
                                  ChatDispatchItem*, ChatNormalRoomItem*, ChatHornItem*, ChatSystemItem*>;

    // Shows another list of lines, from its newest one.
    void SetData(const ChatLines& lines);
    // Shows the same list with new lines. A reader who was at its end sees the newest line again, for all
    // others nothing moves. Returns how many lines are new.
    int Follow(const ChatLines& lines);
    bool IsAtEnd() const;
    void GoToEnd(float seconds);

  protected:
    void DrawRow(engine::SceneObject& row, const ChatRow& item, int index) override;
    int KindOf(const ChatRow& item) const override;
};

// The lines of one page of the chat.
class ChatPage : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    bool IsReady() const { return worldChatBasicGridAdapter->IsInitialized(); }
    void Show(const ChatLines& lines);
    void Follow(const ChatLines& lines);
    // What it says while there are no lines.
    void SetEmptyText(std::string_view key);

    Widget<WorldChatBasicGridAdapter> worldChatBasicGridAdapter;
    Widget<Button> unread_button;  // to the newest line
    Widget<Text> unread_num_txt;

  private:
    void GoNewMessagePostion();
    void RefreshUnreadBtn(int count);

    int channel_unread_count = 0;
};

}  // namespace game
