/*
 * Puts many kinds of widget on one screen and keeps some of them moving. BuildTestScene makes an
 * object with a canvas and a TestScreen, whose OnCreate builds the parts and keeps handles to
 * those that change later. OnStep moves bars, wheel, notice and figures through these handles
 * without checking for empty ones, so the parts must be built before the first step. The button
 * handlers work on the same set of handles. The Graphic classes hold no moving state: they paint
 * from their area and the values given when they were made.
 */
#include "app/trials/test_scene.h"

#include <array>
#include <cmath>
#include <string>

#include "engine/core/text.h"
#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/input_field.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/look.h"
#include "engine/ui/picture.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"

namespace game {

namespace look = engine::look;
using engine::AddWidget;
using engine::AlignX;
using engine::Area;
using engine::AreaLayout;
using engine::Bind;
using engine::Button;
using engine::Color;
using engine::Concat;
using engine::Graphic;
using engine::Hex;
using engine::Picture;
using engine::ProgressBar;
using engine::Rect;
using engine::SceneObject;
using engine::Sheet;
using engine::Stack;
using engine::Text;
using engine::Vec2;
using engine::Widget;

namespace {

using engine::look::Panel;

Text& AddText(SceneObject& parent, const AreaLayout& layout, std::string text, const Text::Style& style) {
    return AddWidget<Text>(parent, "text", layout, std::move(text), style);
}

// The name serves both the object and the sprite in one call, so it is copied: the order of
// arguments isn't fixed, and a move could empty it too early.
Picture& AddIcon(SceneObject& parent, const AreaLayout& layout, std::string name, const Color& color) {
    Picture& icon = AddWidget<Picture>(parent, name, layout, engine::Sprite{.name = name});
    icon.SetTint(color);
    // Icons lie on buttons such as the portrait and the cog, so touches have to pass through to
    // the button.
    icon.SetBlocksTouches(false);
    return icon;
}

// ---- what only this scene draws

class Sky final : public Graphic {
  protected:
    // Three bands with y counted from the bottom. The lower colour of one band is the upper colour
    // of the next, so the joins don't show. Neighbours share a rounded edge, which leaves no gap:
    // at a height of 720 the edges are 324 and 130 (from 129.6).
    void Paint(const Sheet& sheet) override {
        const auto [width, height] = sheet.area.Size();
        const float middle = std::round(height * 0.45f);
        const float low = std::round(height * 0.18f);
        sheet.list.Box({0, middle, width, height - middle}, {Hex(0x132238), Hex(0x274a68)});
        sheet.list.Box({0, low, width, middle - low}, {Hex(0x274a68), Hex(0x3b6a63)});
        sheet.list.Box({0, 0, width, low}, {Hex(0x3b6a63), Hex(0x24444a)});
    }
};

class Line final : public Graphic {
  protected:
    void Paint(const Sheet& sheet) override { sheet.list.Box(sheet.area, look::line); }
};

// An item: its quality shows as border, as glow and as stars.
class ItemCell final : public Graphic {
  public:
    // The quality is an index into look::quality and isn't checked, so callers must stay within
    // that table. AddItems passes 0 to 3.
    ItemCell(int quality, std::string icon, std::string count)
        : quality_(quality), icon_(std::move(icon)), count_(std::move(count)) {}

  protected:
    void Paint(const Sheet& sheet) override {
        const Color& color = look::quality[static_cast<size_t>(quality_)];
        const Rect& area = sheet.area;
        const float radius = sheet.Size(8);
        sheet.list.Box(area, {Hex(0x1b2940), Hex(0x131f32), radius});
        // A shadow without offset, in the colour of the quality, makes the glow. It must come
        // after the ground, which would cover it, and before the icon.
        sheet.list.Shadow(area.Grown(-sheet.Size(26)), area.width / 2,
                          {.offset = {}, .blur = sheet.Size(26), .color = color.WithAlpha(0.75f)});
        sheet.list.Box(area, {.top = color.WithAlpha(0),
                              .bottom = color.WithAlpha(0.12f),
                              .radius = radius,
                              .border = color,
                              .border_width = sheet.Line(2)});
        sheet.list.Icon(icon_, area.Grown(-sheet.Size(13)), look::text);
        const float gap = sheet.Size(6);
        sheet.list.Text(
            count_, {0, sheet.Size(1), area.width - gap, sheet.Size(22)},
            {.size = sheet.Size(look::note_size), .color = look::text, .outline = sheet.Size(1.25f)},
            AlignX::Right);
        const float star = sheet.Size(11);
        // Runs up to and including the quality, so quality 0 still has one star. Quality 2 has
        // three, at x 6, 17 and 28 if Size leaves numbers as they are.
        for (int i = 0; i <= quality_; ++i) {
            sheet.list.Icon("round-star",
                            {gap + star * static_cast<float>(i), area.height - gap - star, star, star},
                            color);
        }
    }

  private:
    int quality_;
    std::string icon_;
    std::string count_;
};

class Road final : public Graphic {
  protected:
    void Paint(const Sheet& sheet) override {
        const Rect& area = sheet.area;
        const float line = sheet.Line(1);
        sheet.list.Box(area, {Hex(0x3a5c44), Hex(0x263f31), sheet.Size(10), Hex(0x1c3226), line});
        static constexpr Vec2 trees[] = {{14, 90}, {118, 84}, {170, 92}, {314, 86}, {432, 92}, {494, 84},
                                         {38, 0},  {192, 2},  {266, 0},  {388, 1},  {468, 0}};
        // Trees go before the way, which covers what would stand on it. The way spans 26 to 88,
        // and a tree is 32 high: one at y 84 starts below the upper edge, one at y 0 reaches over
        // the lower.
        for (const Vec2 tree : trees) {
            const float side = sheet.Size(32);
            sheet.list.Icon("pine-tree", {sheet.Size(tree.x), sheet.Size(tree.y), side, side}, Hex(0x1f3a2a));
        }
        const float low = std::round(sheet.Size(26));
        const Rect way = {line, low, area.width - 2 * line, std::round(sheet.Size(62))};
        sheet.list.Box(way, Hex(0x22382b));
        sheet.list.Box({way.x, way.y + 4 * line, way.width, way.height - 8 * line},
                       {Hex(0xb09a74), Hex(0x9c8560)});
    }
};

class Figure final : public Graphic {
  public:
    explicit Figure(int number) : number_(number) {}

  protected:
    // Odd numbers get the goblin, even ones the orc. Colours repeat after four, so figure 4 looks
    // like figure 0. A radius of half the width turns the square area into a disc.
    void Paint(const Sheet& sheet) override {
        const Color& color = look::quality[static_cast<size_t>(number_) % 4];
        sheet.list.Box(sheet.area,
                       {Hex(0x24402f), Hex(0x182b22), sheet.area.width / 2, color, sheet.Line(2)});
        sheet.list.Icon(number_ % 2 ? "goblin-head" : "orc-head", sheet.area.Grown(-sheet.Size(7)),
                        look::text);
    }

  private:
    int number_;
};

// ---- the screen

class TestScreen final : public engine::Component {
  public:
    // Object() also holds the canvas, since BuildTestScene adds both components to it. AddTitle
    // fills size_, AddInputs name_ and notice_, AddItems wheel_, bars_ and speed_, AddRoad
    // figures_, and AddButtons claim_.
    void OnCreate() override {
        SceneObject& canvas = Object();
        AddWidget<Sky>(canvas, "sky", AreaLayout::Fill());
        AddPlayer(canvas);
        AddPurse(canvas);
        SceneObject& window =
            AddWidget<Panel>(canvas, "window", {.position = {0, -24}, .size = {1000, 560}}).Object();
        AddTitle(window);
        AddTexts(window);
        AddInputs(window);
        AddItems(window);
        AddRoad(window);
        AddButtons(window);
    }

    void OnStep() override {
        const auto seconds = static_cast<float>(engine::Runtime::Current().Clock().delta);
        time_ += seconds;
        // Adds up the distance step by step. Were it time multiplied by speed, pulling the slider
        // would rescale the way already walked and the figures would jump.
        way_ += seconds * speed_->Value();
        const engine::Host& screen = engine::Display::Current().Screen();
        size_->SetValue(Concat(screen.Width(), " × ", screen.Height()));
        for (size_t i = 0; i < bars_.size(); ++i) {
            // Swings between 0.05 and 0.95, so the label runs from 5% to 95%. The bars are 2
            // radians apart and don't move together.
            const float amount = 0.5f + 0.45f * std::sin(time_ * 0.7f + static_cast<float>(i) * 2);
            bars_[i].bar->SetValue(amount);
            bars_[i].text->SetValue(Concat(std::lround(amount * 100), "%"));
        }
        // Set from the whole time, not added to the last rotation: 60 degrees a second, one turn
        // in 6 seconds.
        wheel_->Object().SetLocalRotation(engine::Quaternion::AngleAxis(-60 * time_, {0, 0, 1}));
        // Starts at 304, the width of the clipping room from AddInputs, so just past its right
        // edge. After 15 seconds it has moved 900 to the left, to -596, with nearly all of its 600
        // wide area outside, and starts over.
        notice_->SetPosition({304 - std::fmod(time_ * 60, 900.0f), 0});
        for (size_t i = 0; i < figures_.size(); ++i) {
            // The figures go round a loop of 600, 110 apart. On a road 544 wide, x runs from -28
            // to 572, and the clipping set in AddRoad hides the jump back. With way_ at 300,
            // figure 3 is at 630, which wraps to 30 and gives x = 2.
            const float x = std::fmod(way_ + static_cast<float>(i) * 110, 600.0f) - 28;
            // Depends on way_ and not on time_, so at speed 0 the figures stop hopping as well as
            // walking.
            const float hop = std::abs(std::sin(way_ / 8 + static_cast<float>(i))) * 6;
            figures_[i]->SetPosition({x, 58 + hop});
        }
    }

  private:
    // One row from AddItems: OnStep sets the bar and the percentage beside it from the same
    // amount.
    struct Bar {
        Widget<ProgressBar> bar;
        Widget<Text> text;
    };

    static void AddPlayer(SceneObject& canvas) {
        SceneObject& panel = AddWidget<Panel>(canvas, "player", AreaLayout::At(16, 12, 260, 74)).Object();
        SceneObject& portrait =
            AddWidget<Button>(panel, "portrait", AreaLayout::At(9, 9, 56, 56), "", Button::Style::Quiet)
                .Object();
        AddIcon(portrait, AreaLayout::Fill(8, 8, 8, 8), "viking-head", look::gold);
        AddText(panel, AreaLayout::At(77, 10, 172, 34), "晨星 Dawnstar", {.size = look::heading_size});
        AddText(panel, AreaLayout::At(77, 41, 60, 20), "Lv. 27",
                {.size = look::note_size, .color = look::note});
        AddWidget<ProgressBar>(panel, "experience", AreaLayout::At(124, 46, 120, 12), 0.62f);
    }

    void AddPurse(SceneObject& canvas) {
        static constexpr struct {
            float width;
            const char* icon;
            Color color;
            const char* text;
        } purse[] = {
            {111, "two-coins", look::gold, "128,450"},
            {93, "gem-pendant", look::quality[0], "2,310"},
            {104, "wheat", look::good, "86/120"},
        };
        // Anchor and pivot are both the upper right corner and the width starts at 0, so fitting
        // the width lets the stack grow to the left. It comes to 111 + 93 + 104 + 44 and three
        // gaps of 10, which is 382.
        const AreaLayout corner = {.anchor_min = {1, 1},
                                   .anchor_max = {1, 1},
                                   .pivot = {1, 1},
                                   .position = {-16, -14},
                                   .size = {0, 44}};
        Stack& stack = AddWidget<Stack>(canvas, "purse", corner, Stack::Direction::Right);
        stack.spacing = 10;
        Area::Of(stack.Object())->SetFit(Area::Fit::Width);
        for (const auto& [width, icon, color, text] : purse) {
            SceneObject& field =
                AddWidget<Panel>(stack.Object(), icon, AreaLayout::At(0, 0, width, 44), Panel::Style::Sunken)
                    .Object();
            AddIcon(field, AreaLayout::At(9, 11, 22, 22), icon, color);
            AddText(field, AreaLayout::Fill(39, 0, 0, 0), text, {});
        }
        SceneObject& settings = AddWidget<Button>(stack.Object(), "settings", AreaLayout::At(0, 0, 44, 44),
                                                  "", Button::Style::Quiet)
                                    .Object();
        AddIcon(settings, AreaLayout::Fill(11, 11, 11, 11), "cog", look::text);
    }

    void AddTitle(SceneObject& window) {
        AddText(window, AreaLayout::At(24, 0, 300, 64), "引擎测试", {.size = look::title_size});
        size_ = AddText(window, AreaLayout::At(700, 0, 215, 64), "",
                        {.size = look::note_size, .color = look::note, .align_x = AlignX::Right});
        Button& close =
            AddWidget<Button>(window, "close", AreaLayout::At(935, 10, 44, 44), "", Button::Style::Quiet);
        close.clicked.Add(Bind<&TestScreen::Close>(this));
        AddText(close.Object(), AreaLayout::Fill(), "×",
                {.size = look::title_size, .align_x = AlignX::Center});
        AddWidget<Line>(window, "line", AreaLayout::At(1, 64, 998, 1));
        AddWidget<Line>(window, "line", AreaLayout::At(408, 80, 1, 464));
    }

    // More than there is room for: pull it.
    static void AddTexts(SceneObject& window) {
        SceneObject& view =
            AddWidget<engine::ScrollView>(window, "texts", AreaLayout::At(24, 76, 360, 266)).Object();
        // Heights start at 0 and come from the content: a row fits its wrapped text, and the stack
        // fits its rows. That is how the stack gets taller than the view's 266 and can be pulled.
        Stack& stack = AddWidget<Stack>(view, "rows", AreaLayout::At(0, 0, 360, 0));
        stack.stretch = true;
        stack.spacing = 4;
        Area::Of(stack.Object())->SetFit(Area::Fit::Height);
        const auto add = [&](std::string text, float size, const Color& color = look::text) {
            Text& row = AddText(stack.Object(), AreaLayout::At(0, 0, 360, 0), std::move(text),
                                {.size = size, .color = color, .lines = Text::any_number});
            Area::Of(row.Object())->SetFit(Area::Fit::Height);
        };
        add("标题 Title", look::title_size);
        add("小标题 Heading", look::heading_size);
        add("按钮 Button", look::button_size);
        add("守护者，你在本赛季到达了<color=#ffcf54>钻石段位</color>。请收下这份谢礼，新的赛季从明天开始。"
            "Colours, <color=#1bc9ff>line breaks</color> and lists that can be pulled.",
            look::body_size);
        add("注释 Note", look::note_size, look::note);
        for (int i = 1; i <= 6; ++i) add(Concat("第 ", i, " 行 Row"), look::body_size, look::note);
    }

    void AddInputs(SceneObject& window) {
        name_ = AddWidget<engine::InputField>(window, "name", AreaLayout::At(24, 356, 360, 48), "请输入昵称");
        name_->SetLimit(14);
        AddWidget<engine::DropDown>(window, "season", AreaLayout::At(24, 416, 170, 48),
                                    std::vector<std::string>{"本赛季", "上赛季", "全部赛季"});
        AddWidget<engine::Toggle>(window, "agree", AreaLayout::At(214, 418, 170, 44), true);
        AddText(window, AreaLayout::At(248, 418, 136, 44), "接受组队邀请",
                {.size = look::note_size, .color = look::note});

        SceneObject& board =
            AddWidget<Panel>(window, "notice", AreaLayout::At(24, 488, 360, 48), Panel::Style::Sunken)
                .Object();
        AddIcon(board, AreaLayout::At(12, 12, 24, 24), "megaphone", look::gold);
        // The notice moves in a room of its own, from 46 to 350 on the board, so it is cut off
        // before it reaches the icon or the board's edge.
        SceneObject& room = SceneObject::Make("room", board);
        room.Add<Area>(AreaLayout::At(46, 0, 304, 48)).SetClips(true);
        // Anchored at the middle of the left edge, so OnStep can move x and leave y at 0.
        const AreaLayout start = {
            .anchor_min = {0, 0.5f}, .anchor_max = {0, 0.5f}, .pivot = {0, 0.5f}, .size = {600, 48}};
        notice_ = Area::Of(
            AddText(room, start, "公告：新的赛季从明天开始，所有守护者都会收到一份礼物。", {}).Object());
    }

    void AddItems(SceneObject& window) {
        static constexpr struct {
            const char* icon;
            const char* count;
        } items[] = {
            {"crystal-shine", "200"}, {"orb-wand", "10"}, {"two-coins", "5,000"}, {"dragon-head", "1"}};
        AddText(window, AreaLayout::At(432, 74, 200, 32), "奖励", {.size = look::heading_size});
        SceneObject& grid =
            AddWidget<engine::Grid>(window, "items", AreaLayout::At(432, 110, 400, 72), Vec2{72, 72})
                .Object();
        grid.Get<engine::Grid>()->spacing = 12;
        // The index is also the quality, so the order of the items decides their colours and
        // stars: one star for the first, four for the last.
        for (int i = 0; i < 4; ++i) {
            AddWidget<ItemCell>(grid, items[i].icon, {}, i, items[i].icon, items[i].count);
        }
        wheel_ = AddIcon(window, AreaLayout::At(900, 114, 64, 64), "cog", look::note);

        static constexpr struct {
            const char* name;
            Color top;
            Color bottom;
        } rows[] = {
            {"生命", Hex(0x6bd694), Hex(0x3f9f65)},
            {"经验", look::gold, look::dark_gold},
            {"怒气", Hex(0xf0807a), look::bad},
        };
        // Reads rows with the index of bars_, so both need the same count. A bar is 12 high and
        // its label 20, hence the offset of 4 to centre it. OnStep replaces the empty values.
        for (size_t i = 0; i < bars_.size(); ++i) {
            const float top = 198 + 26 * static_cast<float>(i);
            const Text::Style note = {.size = look::note_size, .color = look::note};
            AddText(window, AreaLayout::At(432, top, 50, 20), rows[i].name, note);
            bars_[i].bar = AddWidget<ProgressBar>(window, rows[i].name, AreaLayout::At(486, top + 4, 436, 12),
                                                  0.0f, rows[i].top, rows[i].bottom);
            bars_[i].text = AddText(window, AreaLayout::At(926, top, 50, 20), "",
                                    {.size = look::note_size, .align_x = AlignX::Right});
        }
        AddText(window, AreaLayout::At(432, 280, 50, 44), "速度",
                {.size = look::note_size, .color = look::note});
        speed_ = AddWidget<engine::Slider>(window, "speed", AreaLayout::At(486, 280, 490, 44), usual_speed,
                                           0.0f, 160.0f);
    }

    void AddRoad(SceneObject& window) {
        SceneObject& road = AddWidget<Road>(window, "road", AreaLayout::At(432, 336, 544, 122)).Object();
        Area::Of(road)->SetClips(true);
        for (size_t i = 0; i < figures_.size(); ++i) {
            // Anchored to the lower left corner, so the positions from OnStep count upwards from
            // there, like the coordinates in Road's Paint.
            const AreaLayout start = {.anchor_min = {0, 0}, .anchor_max = {0, 0}, .size = {44, 44}};
            figures_[i] = Area::Of(AddWidget<Figure>(road, "figure", start, static_cast<int>(i)).Object());
        }
    }

    void AddButtons(SceneObject& window) {
        AddWidget<Button>(window, "disabled", AreaLayout::At(592, 488, 120, 48), "停用")
            .SetInteractable(false);
        AddWidget<Button>(window, "again", AreaLayout::At(724, 488, 120, 48), "重置")
            .clicked.Add(Bind<&TestScreen::StartAgain>(this));
        claim_ = AddWidget<Button>(window, "claim", AreaLayout::At(856, 488, 120, 48), "领取",
                                   Button::Style::Main);
        claim_->clicked.Add(Bind<&TestScreen::Claim>(this));
    }

    // Turns the button off along with the new label, so it can't be pressed again until StartAgain
    // runs.
    void Claim() {
        claim_->SetLabel("已领取");
        claim_->SetInteractable(false);
    }
    // Undoes Claim and resets name and speed. time_ and way_ keep their values, so the figures
    // walk on from where they are.
    void StartAgain() {
        claim_->SetLabel("领取");
        claim_->SetInteractable(true);
        name_->SetValue("");
        speed_->SetValue(usual_speed);
    }
    void Close() { engine::Runtime::Current().Quit(); }

    // Both the slider's start and the value StartAgain restores. It must lie within the slider's
    // range, 0 to 160.
    static constexpr float usual_speed = 40;

    float time_ = 0;
    // Distance walked, not time: the slider sets how fast it grows.
    float way_ = 0;
    std::array<Bar, 3> bars_;
    std::array<Widget<Area>, 5> figures_;
    Widget<Picture> wheel_;
    Widget<Area> notice_;
    Widget<engine::Slider> speed_;
    Widget<Text> size_;
    Widget<engine::InputField> name_;
    Widget<Button> claim_;
};

}  // namespace

// The canvas goes on first, so it is there when TestScreen builds its widgets on the same object.
void BuildTestScene(engine::Scene&) {
    SceneObject& canvas = SceneObject::Make("Test screen");
    canvas.Add<engine::Canvas>();
    canvas.Add<TestScreen>();
}

}  // namespace game
