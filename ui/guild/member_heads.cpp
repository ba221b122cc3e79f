#include "ui/guild/member_heads.h"

#include <algorithm>
#include <iterator>

#include "app/stores/people/guild.h"
#include "app/text/list_orders.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"

namespace game {

FIELDS(SortHead, name, icon_down, icon_up, button);
FIELDS(MemberHeads, btn_sort_by_job, btn_sort_by_level, btn_sort_by_contribute, btn_sort_by_score,
       btn_sort_by_state);

namespace {

struct MemberOrder {
    Widget<SortHead> MemberHeads::*head;
    bool (*down)(const UserGuildMemberVO& a, const UserGuildMemberVO& b);
    bool (*up)(const UserGuildMemberVO& a, const UserGuildMemberVO& b);
};
constexpr MemberOrder orders[] = {
    {&MemberHeads::btn_sort_by_job, ListOrders::SortJob_Down, ListOrders::SortJob_Up},
    {&MemberHeads::btn_sort_by_level, ListOrders::SortLevel_Down, ListOrders::SortLevel_Up},
    {&MemberHeads::btn_sort_by_contribute, ListOrders::SortContribute_Down, ListOrders::SortContribute_Up},
    {&MemberHeads::btn_sort_by_score, ListOrders::SortScore_Down, ListOrders::SortScore_Up},
    {&MemberHeads::btn_sort_by_state, ListOrders::SortState_Down, ListOrders::SortState_Up},
};

}  // namespace

void SortHead::Show(Order order) {
    const engine::Color color = order == Order::Other ? engine::look::note : engine::look::gold;
    name->SetColor(color);
    icon_down->SetTint(order == Order::Other ? color.WithAlpha(0.5f) : color);
    icon_down.SetActive(order != Order::Up);
    icon_up.SetActive(order == Order::Up);
}

void MemberHeads::OnShow() {
    BasicUIScreen::OnShow();
    for (size_t i = 0; i < std::size(orders); ++i) {
        Listen((this->*orders[i].head)->button, [this, i] {
            SetSortDown(i);
            if (sorted) sorted();
        });
    }
    SetSortShowState();
}

void MemberHeads::Reset() {
    order_ = 0;
    is_down_ = true;
    SetSortShowState();
}

void MemberHeads::SetSortDown(size_t order) {
    is_down_ = order != order_ || !is_down_;
    order_ = order;
    SetSortShowState();
}

void MemberHeads::SetSortShowState() {
    const SortHead::Order shown = is_down_ ? SortHead::Order::Down : SortHead::Order::Up;
    for (size_t i = 0; i < std::size(orders); ++i)
        (this->*orders[i].head)->Show(i == order_ ? shown : SortHead::Order::Other);
}

void MemberHeads::ListSort(std::vector<UserGuildMemberVO>& members) const {
    std::ranges::stable_sort(members, is_down_ ? orders[order_].down : orders[order_].up);
}

}  // namespace game
