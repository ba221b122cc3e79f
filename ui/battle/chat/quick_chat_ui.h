#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"

namespace game {

class QuickChatUI;

// A phrase on offer. A touch chooses it; the next one on a place puts it there.
class QuickChatItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const std::string& desc_key);  // of its text
    void SetSelect(const std::string& desc_key);

    Widget<Button> btn_select;

  private:
    void SelectClick() const;

    std::string desc_key_;
};
struct QuickChatInfoListAdapter : GridOf<std::string, QuickChatItem> {};
using QuickChatOwnListAdapter = QuickChatInfoListAdapter;

// One of the places for phrases that the player can say.
class QuickChatEditorItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t index, const std::string& desc_key, bool is_edit_ing);

    Widget<SceneObject> place_gob;  // hidden when it's free, unless it can be filled now
    Widget<Text> message_text;
    Widget<Button> btn_write, btn_close;

  private:
    void WriteClick() const;
    void CloseClick() const;

    int32_t index_ = 0;
    std::string desc_key_;
};

// Where the player chooses what he can say in his battles: a phrase, and then its place.
class QuickChatUI : public BasicUIScreen {
  public:
    static constexpr size_t slots = 6;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close();
    void EditClick() { Edit(true); }
    // Shows a group of phrases; 0: for the fight, 1: among players, 2: anything else.
    void SetPage(int32_t page);
    const std::string& Selected() const { return current_select_desc_key_; }

    Widget<Button> close_button, btn_edit, btn_edit_cancel, btn_edit_ok;
    Widget<Text> hint_text;  // how it's done
    std::array<Widget<Button>, 3> page_buttons;
    std::array<Widget<QuickChatEditorItem>, slots> edit_item_list;  // the phrases that he can say now
    Widget<QuickChatInfoListAdapter> gridAdapter;                   // of the page, without those

  private:
    void Edit(bool is_edit_ing);
    void SetData();
    void SetSelect(const std::string& desc_key) { current_select_desc_key_ = desc_key; }
    void SetAddInfo(int32_t slot);
    void SetRemoveInfo(const std::string& desc_key);
    void EditOkClick();
    void EditCancelClick();

    std::vector<std::string> edit_quick_chat_list_;  // becomes his when he says so; "" is a free place
    std::string current_select_desc_key_;            // "": none
    int32_t current_page_ = 0;
    bool is_edit_ing_ = false;
};

}  // namespace game
