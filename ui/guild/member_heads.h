#pragma once

#include <vector>

#include "ui/base/basic_ui_screen.h"

namespace game {

struct UserGuildMemberVO;

// What a column of a list is called, with an arrow if that is the order of the list.
class SortHead : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    enum class Order { Other, Down, Up };
    void Show(Order order);

    Widget<Text> name;
    Widget<Picture> icon_down, icon_up;
    Widget<Button> button;
};

// The heads of a list of members. One that is touched again turns its order round. The layout of each page
// says which of them there are.
//
//     heads->sorted = Bind<&GuildMember_V2::FillFromStart>(this);
//     heads->ListSort(members);
class MemberHeads : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // The leader first.
    void Reset();
    void ListSort(std::vector<UserGuildMemberVO>& members) const;

    Callback<void()> sorted;  // another order was chosen

    Widget<SortHead> btn_sort_by_job, btn_sort_by_level, btn_sort_by_contribute, btn_sort_by_score,
        btn_sort_by_state;

  private:
    void SetSortDown(size_t order);
    void SetSortShowState();

    size_t order_ = 0;
    bool is_down_ = true;  // the most first
};

}  // namespace game
