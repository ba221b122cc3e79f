/*
 * Tries the list views with made-up heroes: a long ranking, a grid of cells and a row of pages
 * that snap. TestLists builds the three lists when it's created, giving each a template with an
 * entry view and an adapter. Showing it starts a routine that waits for the end of the frame,
 * hands the data to the adapters and then scrolls two of the lists. The adapters pass each item on
 * to the SetData of its entry view.
 */
#include "app/trials/test_lists.h"

#include <array>
#include <string>

#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/look.h"
#include "engine/ui/picture.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "ui/lists/list_adapter.h"

namespace game {

namespace look = engine::look;
using engine::AddWidget;
using engine::AlignX;
using engine::AreaLayout;
using engine::Component;
using engine::Concat;
using engine::ListView;
using engine::Picture;
using engine::SceneObject;
using engine::Text;
using engine::Widget;

namespace {

using engine::look::Panel;

// The quality is an index into look::quality, so it has to stay within that palette. Here it runs
// from 0 to 3.
struct Hero {
    const char* name;
    const char* icon;
    int quality;
};
constexpr std::array<Hero, 8> heroes = {{{"晨星", "viking-head", 2},
                                         {"霜语", "wizard-face", 0},
                                         {"赤焰", "dragon-head", 3},
                                         {"林影", "elf-helmet", 1},
                                         {"铁壁", "dwarf-face", 0},
                                         {"夜鸦", "raven", 1},
                                         {"雷鸣", "orc-head", 2},
                                         {"潮歌", "mermaid", 0}}};

// Wraps round, so lists longer than the eight heroes can use plain counters: 13 gives index 5, the
// hero with the raven.
const Hero& HeroOf(int number) {
    return heroes[static_cast<size_t>(number) % heroes.size()];
}

class EveningSky final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override {
        sheet.list.Box(sheet.area, {engine::Hex(0x132238), engine::Hex(0x274a68)});
    }
};

// Begins with an empty sprite, which ShowHero replaces. The icon lets touches through, so that a
// button or a list under it still gets them.
Picture& AddHeroIcon(SceneObject& parent, const AreaLayout& layout) {
    Picture& icon = AddWidget<Picture>(parent, "icon", layout, engine::Sprite());
    icon.SetBlocksTouches(false);
    return icon;
}

void ShowHero(Picture& icon, const Hero& hero) {
    icon.SetSprite({.name = hero.icon});
    icon.SetTint(look::quality[static_cast<size_t>(hero.quality)]);
}

// ---- the entry views: what stands on a row

class RankItem final : public Component {
  public:
    // Builds the parts once, without data. The name keeps 90 free on the right, where the level is
    // written right-aligned.
    void OnCreate() override {
        Object().Add<Panel>(Panel::Style::Row);
        rank_ = AddWidget<Text>(Object(), "rank", AreaLayout::At(0, 0, 64, 64), "",
                                Text::Style{.size = look::heading_size, .align_x = AlignX::Center});
        icon_ = AddHeroIcon(Object(), AreaLayout::At(68, 14, 36, 36));
        name_ = AddWidget<Text>(Object(), "name", AreaLayout::Fill(118, 0, 90, 0));
        level_ = AddWidget<Text>(Object(), "level", AreaLayout::Fill(118, 0, 16, 0), "",
                                 Text::Style{.color = look::note, .align_x = AlignX::Right});
    }
    // Writes everything that depends on the item, also the plain colour for ranks below the third,
    // so a row that showed a leader before doesn't stay gold.
    void SetData(int hero, int rank) {
        rank_->SetValue(Concat(rank));
        rank_->SetColor(rank <= 3 ? look::gold : look::note);
        ShowHero(*icon_, HeroOf(hero));
        name_->SetValue(HeroOf(hero).name);
        // A whole-number division, so the level drops by one every twelve ranks: 99 for rank 1, 98
        // from rank 12, and 16 for rank 1000.
        level_->SetValue(Concat("Lv. ", 99 - rank / 12));
    }

  private:
    Widget<Text> rank_;
    Widget<Picture> icon_;
    Widget<Text> name_;
    Widget<Text> level_;
};

class HeroCell final : public Component {
  public:
    void OnCreate() override {
        // The button is the cell's own object and has no text; icon and name are laid over it as
        // children.
        Object().Add<engine::Button>("", engine::Button::Style::Quiet);
        icon_ = AddHeroIcon(Object(), AreaLayout::Fill(18, 10, 18, 26));
        name_ = AddWidget<Text>(Object(), "name", AreaLayout::Fill(0, 60, 0, 4), "",
                                Text::Style{.size = look::note_size, .align_x = AlignX::Center});
    }
    void SetData(int hero) {
        ShowHero(*icon_, HeroOf(hero));
        name_->SetValue(HeroOf(hero).name);
    }

  private:
    Widget<Picture> icon_;
    Widget<Text> name_;
};

class HeroPage final : public Component {
  public:
    void OnCreate() override {
        Object().Add<Panel>(Panel::Style::Sunken);
        icon_ = AddHeroIcon(Object(), {.size = {120, 120}});
        name_ = AddWidget<Text>(Object(), "name", AreaLayout::At(20, 12, 300, 32), "",
                                Text::Style{.size = look::heading_size});
    }
    void SetData(int hero) {
        ShowHero(*icon_, HeroOf(hero));
        // The name wraps round through HeroOf but the count doesn't, so this expects 0 to 7: hero
        // 2 reads "3 / 8".
        name_->SetValue(Concat(HeroOf(hero).name, " ", hero + 1, " / ", heroes.size()));
    }

  private:
    Widget<Picture> icon_;
    Widget<Text> name_;
};

// ---- the adapters

struct Ranked {
    int hero;
    int rank;
};
// The members are handed to RankItem::SetData in the order named here. Both are int, so a swap
// would compile and show ranks as heroes.
struct RankListAdapter : ListOf<Ranked, RankItem, &Ranked::hero, &Ranked::rank> {};
// Without members named, the item itself is the argument, here the number of the hero.
struct HeroGridAdapter : GridOf<int, HeroCell> {};
struct HeroPageAdapter : ListOf<int, HeroPage> {};

// ---- the screen

class TestLists final : public Component {
  public:
    void OnCreate() override {
        AddWidget<EveningSky>(Object(), "sky", AreaLayout::Fill());
        SceneObject& window = AddWidget<Panel>(Object(), "window", AreaLayout::Fill(40, 40, 40, 40)).Object();

        // Each list goes through the same steps: the view, then its template with the entry
        // component, then the adapter on the same object. The adapters are kept because Fill talks
        // to them.
        ListView& ranks = AddWidget<ListView>(window, "ranks", Left());
        ranks.AddTemplate("rank", 64).Add<RankItem>();
        ranks_ = ranks.Object().Add<RankListAdapter>();

        // Pages and grid share the right side, one above the other. In a window 640 high the pages
        // end at 276 and the grid begins at 292.
        ListView& pages =
            AddWidget<ListView>(window, "pages", Right(16, 364), engine::ScrollView::Axes::Horizontal);
        pages.snaps = true;
        pages.spacing = 12;
        // Narrow enough for a glimpse of its neighbours.
        pages.AddTemplate("page", {.anchor_min = {0.1f, 0}, .anchor_max = {0.9f, 1}, .size = {}})
            .Add<HeroPage>();
        pages_ = pages.Object().Add<HeroPageAdapter>();

        ListView& grid = AddWidget<ListView>(window, "heroes", Right(292, 16));
        grid.AddTemplate("hero", AreaLayout::At(0, 0, 88, 88)).Add<HeroCell>();
        grid_ = grid.Object().Add<HeroGridAdapter>();
    }
    void OnShow() override { StartRoutine(Fill()); }

  private:
    // The left two fifths of the window, and the rest of it.
    static AreaLayout Left() {
        AreaLayout layout = AreaLayout::Fill(16, 16, 8, 16);
        layout.anchor_max.x = 0.4f;
        return layout;
    }
    static AreaLayout Right(float top, float bottom) {
        AreaLayout layout = AreaLayout::Fill(8, top, 16, bottom);
        layout.anchor_min.x = 0.4f;
        return layout;
    }

    engine::Routine Fill() {
        co_await engine::EndOfFrame();  // the adapters have started by then
        std::vector<Ranked> ranks;
        std::vector<int> numbers;
        for (int i = 0; i < 1000; ++i) {
            // Five and eight have no common factor, so steps of five pass through all eight heroes
            // before one comes again, and neighbours in the ranking differ.
            ranks.push_back({i * 5, i + 1});
            numbers.push_back(i);
        }
        ranks_->SetData(std::move(ranks));
        grid_->SetData(std::move(numbers));
        // As many pages as there are heroes, which keeps the count on HeroPage right.
        pages_->SetData({0, 1, 2, 3, 4, 5, 6, 7});
        // Scrolling comes after the data, since the targets have to exist. Indices begin at 0, so
        // 20 is the row with rank 21 and 2 is the third page.
        ranks_->SmoothScrollTo(20, 1);
        pages_->SmoothScrollTo(2, 0.5f, engine::centred);
    }

    Widget<RankListAdapter> ranks_;
    Widget<HeroGridAdapter> grid_;
    Widget<HeroPageAdapter> pages_;
};

}  // namespace

void BuildTestLists(engine::Scene&) {
    SceneObject& canvas = SceneObject::Make("Test lists");
    canvas.Add<engine::Canvas>();
    canvas.Add<TestLists>();
}

}  // namespace game
