#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"

namespace game {

// One bonus of a book's talents, all of them together.
struct EndlessBuffVO {
    std::string id;  // text key of its name
    float all_value = 0;
    int32_t is_number = 0;  // 0: a share, 1: a number, others: only the name

    std::string Text() const;
};
// Of the talents with their levels, in the order in which they first appear.
std::vector<EndlessBuffVO> TalentSummary(const tolvi::OrderedMap<int32_t, int32_t>& talents);

class EndlessBookItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const EndlessBuffVO& bonus) { name_text->SetValue(bonus.Text()); }

    Widget<Text> name_text;
};
struct EndlessBookListAdapter : ListOf<EndlessBuffVO, EndlessBookItem> {};

class PrepareForEndlessBuffInfoUI final : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const tolvi::OrderedMap<int32_t, int32_t>& talents);
    void Close() { Object().SetActive(false); }

    Widget<EndlessBookListAdapter> listAdapter;
    Widget<Button> close_button;
};

}  // namespace game
