#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "engine/ui/drop_down.h"
#include "ui/battle/chat/user_emoji_animation_ui.h"
#include "ui/heroes/hero_card.h"
#include "ui/lists/list_adapter.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(INDIVIDUA_EMOJI_ITEM_CHOOSE)  // the player looks at another one
}

class UserEmojiUI;

struct ShownEmoji {
    int32_t id = 0;
    bool is_owned = false, is_chosen = false;
};
class UserEmojiItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const ShownEmoji& emoji);

    Widget<UserEmojiUI> emoji_ui;  // around it
    Widget<ChosenRing> choose_gob;
    Widget<Picture> icon;
    Widget<Text> text_num;  // of those that are used up
    Widget<Button> choose_button;

  private:
    int32_t emoji_id_ = 0;
};
struct UserEmojiListAdapter : GridOf<ShownEmoji, UserEmojiItem> {};

// A place for an emoji in battles. The chosen one can be put there, or taken out.
class UserEmojiConfigItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t index, int32_t emoji_id, bool is_manual);

    Widget<UserEmojiUI> user_emoji_ui;  // around it
    Widget<Picture> emoji_icon;
    Widget<Text> show_text;
    Widget<Button> btn_add, btn_change, btn_cross;

  private:
    int32_t index_ = 0;
};

// The player chooses emojis for battles: six that he sends himself, and six that are sent at certain moments.
// Duels have sets of their own. Changes are sent when he leaves, and when he turns to the other set.
class UserEmojiUI final : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    static constexpr size_t places = 6;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open(bool is_gve);
    void Close() { Object().SetActive(false); }

    bool IsOwn(int32_t emoji_id) const;
    void UpdateSelectEmoji(int32_t emoji_id);
    // Puts an emoji there, or 0 for none. False for one that the player hasn't got or has there already; he
    // is told so.
    bool Change(size_t index, int32_t emoji_id);
    void OnClickSet(bool is_manual);

    int32_t Choozen_Emoji_Id = 0;  // the one that he looks at

    Widget<engine::DropDown> dropdown_select;  // all, his own, those that he lacks
    Widget<Text> title_text, have_num, show_icon_name;
    Widget<UserEmojiListAdapter> emoji_list;
    Widget<UserEmojiAnimationUI> emoji_animation;
    Widget<Button> btn_manual_send, btn_auto_send, btn_close;
    std::array<Widget<UserEmojiConfigItem>, places> config;

  private:
    struct EmojiSet {
        std::array<int32_t, places> emojis = {};
        bool had_changed = false;
    };
    enum Filter { all = 0, own = 1, not_own = 2 };

    EmojiSet& Active() { return config_manual_send_ ? manual_ : automatic_; }
    void UpdateConfigEmoji();
    void DropdownChanged(int value);
    void RefreshList();
    void LookAt(int32_t emoji_id);
    void ShowEmojis();
    void SetConfigList();
    void SendConfig();

    bool is_gve_ = true;
    bool is_filled_ = false;  // the server has told of his sets, and so may be told of changes
    bool config_manual_send_ = true;
    bool has_chosen_ = false;  // the emoji that he looks at, himself
    EmojiSet manual_, automatic_;
    std::vector<int32_t> emoji_ids_all_, listed_;
};

}  // namespace game
