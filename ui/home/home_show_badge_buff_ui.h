#pragma once

#include <cstdint>
#include <string>

#include "app/stores/people/home_db_manager.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"

namespace game {

class HomeShowBadgeBuffItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const std::string& desc);

    Widget<Text> desc_text;
};
struct HomeShowBadgeBuffAdapter : ListOf<std::string, HomeShowBadgeBuffItem> {};

// The effects of the player's ornaments: badges count while they are on show, titles while he wears them,
// others as long as he has them.
class HomeShowBadgeBuffUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // `badges` by their slots. With `open` the list opens, unless it's empty.
    void UpdateList(const tolvi::OrderedMap<int32_t, HomeShowVO>& badges, bool open);
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button;
    Widget<HomeShowBadgeBuffAdapter> item_list;
};

}  // namespace game
