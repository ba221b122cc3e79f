#pragma once

#include "app/stores/belongings/play_with_adorn_vo.h"
#include "ui/chat/chat_item.h"
#include "ui/tips/item_showcase.h"
#include "ui/tips/jump_info_ui.h"

namespace game {

// Shows an ornament on the player before he wears it: how it looks, also in the chat, what it brings and for
// how long. For one that he hasn't got it says where to get it.
class UserUseUI final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void UpdateInfo(const PlayWithAdornVO& entry, bool can_take_off);
    void Use() { Send(false); }
    void CancelUse() { Send(true); }

    Callback<void()> lapsed;  // called when the ornament's time runs out

    Widget<ItemShowcase> showcase;
    Widget<Text> name_text, time_text, attribe_text, desc_text, unlock_text;
    Widget<SceneObject> chat_gob;
    Widget<ChatTextItem> chat_item;  // a line of the chat as others will see it
    Widget<JumpInfoUI> iumpInfoUI;
    Widget<Button> btn_use, btn_cancel_use;

  private:
    void Send(bool is_cancel);
    void ShowTime();
    void ShowInChat();

    PlayWithAdornVO info_;
};
using UserAchieveUseUI = UserUseUI;

}  // namespace game
