#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"

namespace game {

class QuickChatUI;

// A phrase that is touched: to say it, to choose it, or to give it up.
class QuickChatItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // By the key of its text; an empty one is a free place.
    void SetData(const std::string& desc_key);

    Widget<Button> btn_select;
    Callback<void(const std::string& desc_key)> selected;

  private:
    void SelectClick() const { selected(desc_key_); }

    std::string desc_key_;
};
using QuickChatEditorItem = QuickChatItem;
using QuickChatBattleItem = QuickChatItem;

// Where the player chooses what he can say in his battles: a touched phrase takes the first free place, and
// one of his is given up.
class QuickChatUI : public BasicUIScreen {
  public:
    static constexpr size_t slots = 6;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }
    // 0: for the fight, 1: among players, 2: anything else.
    void SetPage(int32_t page);

    Widget<Button> close_button, btn_edit_ok;
    std::array<Widget<Button>, 3> page_buttons;
    std::array<Widget<QuickChatItem>, slots> edit_item_list;  // what he says now
    engine::Template<QuickChatItem> phrase_template;          // of the page, without those

  private:
    void Draw();
    void Add(const std::string& desc_key);
    void Remove(const std::string& desc_key);
    void EditOkClick();

    std::vector<std::string> edit_quick_chat_list_;  // becomes his when he says so; with free places
    int32_t current_page_ = 0;
    RowPool<QuickChatItem> phrases_;
};

}  // namespace game
