#pragma once

#include <vector>

#include "ui/base/basic_ui_screen.h"

namespace game {

struct UserGuildMemberVO;

// The head of a column, with an arrow if the list is in its order.
class SortHead : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    enum class Order { Other, Down, Up };
    void Show(Order order);

    Widget<Text> name;
    Widget<Picture> icon_down, icon_up;
    Widget<Button> button;
};

// The heads of a list of members. A second touch on the same head turns the order round. The layout of each
// page decides which columns there are.
//
//     heads->sorted = Bind<&GuildMember_V2::FillFromStart>(this);
//     heads->ListSort(members);
class MemberHeads : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Goes back to the first order, which begins with the leader.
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
