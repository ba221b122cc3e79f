#pragma once

#include <cstdint>
#include <string>

#include "net/messages/profile_records.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/player_row.h"

namespace game {

// A player who likes a message on somebody's board.
class MessageLikeUserItemUI : public PlayerRow {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const S2C_UserBaseInfo& player, int32_t number);

    Widget<Button> enterMainPage_Btn;
    Widget<Text> index_Text, serverName_Text;
};
struct MessageLikeUserListAdapter : ListAdapter<S2C_UserBaseInfo, MessageLikeUserItemUI> {
    void Draw(MessageLikeUserItemUI& row, const S2C_UserBaseInfo& player, int index) override {
        row.SetData(player, index + 1);
    }
};

class MessageLikeUserUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_bg_close, close_Btn;
    Widget<MessageLikeUserListAdapter> messageLikeUserListAdapter;

  private:
    void Rec_GetMessageLeaveLikeList(const S2C_GetMessageLeavelLikeList& players);
};

// A player who may not write on this player's board.
class MessageBoardBlackItem : public PlayerRow {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const S2C_MessageLeaveBlackInfo& player);

    Widget<Button> remove_button;
};
struct MessageBoardBlackListAdapter : ListOf<S2C_MessageLeaveBlackInfo, MessageBoardBlackItem> {};

class MessageBoardBlackUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_bg_close, close_button;
    Widget<MessageBoardBlackListAdapter> boardBlackListAdapter;
    Widget<SceneObject> null_gob;

  private:
    void UpdateList(const S2C_MessageLeaveBlackInfos& players);
};

}  // namespace game
