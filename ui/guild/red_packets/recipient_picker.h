#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "engine/ui/input_field.h"
#include "ui/guild/guild_members.h"
#include "ui/guild/member_heads.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(SELECT_MEMBER_CLOSE)  // the player has chosen who may take a share
}

// A member who can take a share, or is chosen for one.
class RedPackSelectMemberItem : public GuildMemberItem_V2 {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const UserGuildMemberVO& member);

    Widget<Text> score_text;
    Widget<Toggle> select_toggle;

  private:
    void ChangeSelect(bool is_chosen);

    int32_t player_ = 0;
};
struct RedPackSelectMemberListAdapter : ListOf<UserGuildMemberVO, RedPackSelectMemberItem> {};

// The player chooses who may take a share of a red packet; he himself always may. The form that opens this
// screen keeps the list, and takes it back in the end:
//
//     selectMemberUI->Open(selectMemberList_, shares);
//     Listen(EVENT_DEFINE::SELECT_MEMBER_CLOSE, [this] { selectMemberList_ = selectMemberUI->Chosen(); });
class GuildRedPackSelectMemberUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    void Open(const std::vector<int32_t>& chosen, int32_t max);
    void Close() { Object().SetActive(false); }
    // The chosen players in their order, `max` at most.
    const std::vector<int32_t>& Chosen() const { return chosen_; }

    bool IsChosen(int32_t player) const;
    // False when the choice isn't possible, for example because all shares are taken.
    bool Choose(int32_t player, bool is_chosen);

    Widget<Button> btn_close;
    Widget<Text> selectnum_text;
    Widget<engine::InputField> intputFind;
    Widget<Button> btn_find;
    Widget<Toggle> all_select;
    Widget<Button> btn_clear;
    Widget<MemberHeads> heads;
    Widget<RedPackSelectMemberListAdapter> selectMemberListAdapter;

  private:
    void RefreshUpdateMember();
    void ShowAll();
    void OnClickFind();
    void ShowListed(Then then);
    void ChangeAllMember(bool is_chosen);
    void OnClear();
    void ShowChoice();
    void SetListAdapter();
    bool IsFull() const { return std::ssize(chosen_) >= member_max_; }

    std::vector<int32_t> chosen_;
    int32_t member_max_ = 0;
    std::string find_;                   // the name that is searched for; empty for everybody
    std::vector<int32_t> listed_first_;  // those who were chosen when the list was made
};

}  // namespace game
