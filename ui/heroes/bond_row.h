#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/quality_frame.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/hero_card.h"

namespace game {

struct FettersDataVO;

// Some heroes are stronger together. The caller decides which heroes count as present: those on the field, in
// a team, or the player's own ones.
struct Bond {
    // The bond with this id; `record` is null for an unknown one.
    static Bond Of(std::string_view id);
    template <std::predicate<int32_t> Has>
    static Bond Of(std::string_view id, const Has& has) {
        Bond bond = Of(id);
        for (const int32_t hero : bond.Members()) {
            if (has(hero)) bond.present.push_back(hero);
        }
        return bond;
    }

    const std::vector<int32_t>& Members() const;
    // Whether the player can get all heroes of the bond in this season.
    bool IsOfSeason() const;
    // What each hero of the bond gets, with his name, a line for each; the values follow from the quality of
    // his card. `Others`: only heroes who get something else than the bond's own text says.
    enum class Tell { All, Others };
    std::string EffectsOfMembers(const std::function<int32_t(int32_t hero)>& quality_of,
                                 Tell tell = Tell::All) const;
    // The same for the `Others`, and below them the bond's own text.
    std::string Description(const std::function<int32_t(int32_t hero)>& quality_of) const;
    bool IsComplete() const { return record && present.size() == Members().size(); }
    // Order for lists: complete bonds first, then better ones, then those that miss fewer heroes.
    static bool IsBefore(const Bond& a, const Bond& b);

    const FettersDataVO* record = nullptr;
    std::vector<int32_t> present;
    Callback<void()> tell = {};  // all of it, in place of the usual tip
    int32_t quality = -1;        // of all cards, in place of the player's own
};

// Shows the bond's name in its colour, and how many of its heroes are present.
void ShowBondName(const Bond& bond, const engine::Widget<engine::Text>& name,
                  const engine::Widget<engine::Text>& count);

// Marks on a hero of a bond.
struct MemberMarks {
    bool wished = false;
    bool chosen = false;
};

// A hero of a bond, dark while he isn't present.
class FetterNameItem : public BasicUIScreen {
  public:
    static constexpr engine::Color name_of_missing = engine::Hex(0x8791d7);

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t hero, bool is_there, const MemberMarks& marks = {});

    Callback<void(int32_t hero)> touched;

    Widget<ChosenRing> choose_gob;
    Widget<QualityFrame> color_icon;
    Widget<Picture> obj_is_need;
    Widget<Picture> hero_icon;
    Widget<Text> hero_name;
    Widget<Button> btn_open_hero_info;

  private:
    void Touch() {
        if (touched) touched(hero_);
    }

    int32_t hero_ = -1;
};
using GveFetterHeroIconItem = FetterNameItem;
using GveFetterHeroSmallIconItem = FetterNameItem;
using HeroInfoFetterHeroItem = FetterNameItem;
using HeroFetterIconItem = FetterNameItem;

// A bond: what it does, and which of its heroes are present. A touch opens more.
class FetterItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const Bond& bond);

    Callback<void(int32_t hero)> hero_touched;  // without it they can't be
    Callback<MemberMarks(int32_t hero)> marks_of;

    Widget<Text> fetter_name, ready_count_text, desc_text;
    Widget<Text> members_text;  // what each hero gets with the player's cards; not in battles
    engine::Template<FetterNameItem> name_item_template;
    Widget<Button> btn_open_tips;  // all of it, behind the heroes

  protected:
    // Opens the description of what each hero gets.
    virtual void OpenTips();

    std::string fetter_id_;

  private:
    Callback<void()> tell_;
    void ShowMembersText(const Bond& bond) const;
    void FitMembers() const;

    RowPool<FetterNameItem> members_;
};
using BondRow = FetterItem;
using HeroInfoFetterItem = FetterItem;
using HeroInfoFetterItem_V2 = FetterItem;
using BattleArrayFetterItem = FetterItem;
using HeroFetterItem = FetterItem;

}  // namespace game
