#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "app/stores/question.h"
#include "base/event.h"
#include "ui/heroes/hero_face.h"
#include "ui/home/home_show_item.h"

namespace game {

class HomeShowSetUI;

namespace EVENT_DEFINE {
EVENT(HOME_SHOW_CHOOSE_ITEM)  // something else is to stand on a shelf, or nothing
}

// A thing that the player could put on a shelf.
struct HomeCandidate {
    HOME_SHOW_TYPE type = HOME_SHOW_TYPE::NONE;
    HomeShowVO thing;
};
class HomeShowSetItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const HomeCandidate& candidate);

    Widget<HomeShowSetUI> setUI;  // around it
    Widget<ChosenRing> choose_gob;
    Widget<HeroFace> hero_item;
    Widget<SceneObject> thing_gob;  // of what is no hero
    Widget<HomeThingUI> thing;
    Widget<Text> name_text, note_text;
    Widget<Button> choose_button;

  private:
    void SetChoose();

    HomeCandidate candidate_;
};
struct HomeShowSetGridAdapter : HoldingEnd<GridOf<HomeCandidate, HomeShowSetItem>> {};

// The owner of a home chooses a thing for a place on his shelves. Things that stand in another place aren't
// listed.
class HomeShowSetUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    static constexpr int32_t nothing = -1;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const ShelfKind& kind, int32_t pos, int32_t id, const std::vector<int32_t>& show_list);
    void Close() { Object().SetActive(false); }
    // Chooses a thing; the same one again leaves the place empty.
    void Choose(int32_t id, int32_t level);
    int32_t Chosen() const { return choose_id_; }
    void ChangeClick();

    Widget<Text> title_text;
    Widget<Button> close_button;
    Widget<SceneObject> pages_gob;
    std::array<Widget<Button>, 4> page_buttons;
    Widget<HomeShowSetGridAdapter> setGridAdapter;
    Widget<Text> gives_text;  // what the chosen thing brings
    Widget<Text> hint_text;   // how the place becomes empty
    Widget<Button> change_button;

  private:
    void GetedHonorData(const S2C_HonorInfos& honours);
    void ShowPages();
    void UpdateList();
    void ShowButton();

    const ShelfKind* kind_ = &ShelfKind::Of(HOME_SHOW_TYPE::HERO);
    int32_t pos_ = 0;
    int32_t current_show_id_ = nothing, choose_id_ = nothing;
    int32_t level_ = 0;  // of the chosen trophy
    Question change_{Question::IfLost::Forget};
    std::vector<int32_t> show_list_;
    S2C_HonorInfos honor_infos_;
    Question trophies_;
};
// Other names of the class, one for each kind of things.
using HomeShowHeroSetUI = HomeShowSetUI;
using HomeShowAchievementSetUI = HomeShowSetUI;
using HomeShowTitleSetUI = HomeShowSetUI;
using HomeShowBadgeSetUI = HomeShowSetUI;
using HomeShowWingSetUI = HomeShowSetUI;
using HomeShowHeroSetGridAdapter = HomeShowSetGridAdapter;
using HomeShowAchievementSetGridAdapter = HomeShowSetGridAdapter;
using HomeShowTitleSetGridAdapter = HomeShowSetGridAdapter;
using HomeShowBadgeSetGridAdapter = HomeShowSetGridAdapter;
using HomeShowWingSetGridAdapter = HomeShowSetGridAdapter;

}  // namespace game
