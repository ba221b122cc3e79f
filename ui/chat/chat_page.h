#pragma once

#include <tuple>
#include <vector>

#include "ui/chat/chat_item.h"
#include "ui/lists/list_adapter.h"

namespace game {

// The lines of a page. However many there are, only those in the window have rows.
class WorldChatBasicGridAdapter final : public ItemListAdapter<ChatRow> {
  public:
    // In the order of the kinds.
    using EntryViews = std::tuple<ChatTextItem*, ChatGifItem*, ChatTalkItem*, ChatRedPackItem*,
                                  ChatDispatchItem*, ChatNormalRoomItem*, ChatHornItem*, ChatSystemItem*>;

    // Others, from the newest on.
    void SetData(const ChatLines& lines);
    // The same ones, of which there are more now: a reader who sees the newest line sees it again, and for
    // all others nothing moves. Answers how many have come.
    int Follow(const ChatLines& lines);
    bool IsAtEnd() const;
    void GoToEnd(float seconds);

  protected:
    void DrawRow(engine::SceneObject& row, const ChatRow& item, int index) override;
    int KindOf(const ChatRow& item) const override;
};

// What is said on one page of the chat.
class ChatPage : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    bool IsReady() const { return worldChatBasicGridAdapter->IsInitialized(); }
    void Show(const ChatLines& lines);
    void Follow(const ChatLines& lines);

    Widget<WorldChatBasicGridAdapter> worldChatBasicGridAdapter;
    Widget<Button> unread_button;  // to the newest line
    Widget<Text> unread_num_txt;

  private:
    void GoNewMessagePostion();
    void RefreshUnreadBtn(int count);

    int channel_unread_count = 0;
};

}  // namespace game
