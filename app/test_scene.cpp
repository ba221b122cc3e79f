/*
 * Shows a sample screen of panels, texts, item cells, bars and walking figures, with three buttons
 * that sink when pressed. A component keeps a draw callback on the display while it is shown. When
 * the screen size differs from the one last drawn for, that callback rebuilds the lists that stay
 * the same from frame to frame; otherwise it paints them again as they are. Layout turns points
 * into pixels, and Pen uses it to fill a paint list. Each step advances one clock, from which all
 * motion is worked out, and redraws the buttons whose pressed state changed.
 */
#include "app/test_scene.h"

#include <array>
#include <cmath>
#include <string>

#include "engine/core/text.h"
#include "engine/render/display.h"
#include "engine/render/paint_list.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"

namespace game {

namespace {

using namespace engine;

constexpr Color text_color = Hex(0xeef4fb);
constexpr Color note_color = Hex(0x9db2cc);
constexpr Color line_color = Hex(0x2b4464);
constexpr Color field_color = Hex(0x0b1320);
constexpr Color gold = Hex(0xf9c65a);
constexpr Color good = Hex(0x4fbf7a);
constexpr Color bad = Hex(0xe0524d);
// The index is the quality, 0 to 3, so the order counts. Cells, walkers and the purse pick from
// here.
constexpr std::array quality_colors = {Hex(0x1bc9ff), Hex(0xff57ff), Hex(0xffcf54), Hex(0xff4b3e)};

// The scene is laid out for 1280 x 720 points, counted from the upper left corner, and fills any screen.
class Layout {
  public:
    // The smaller ratio wins, so that all 1280 x 720 points fit, and what is left over becomes
    // equal margins. Pixels count upwards, which is why the upper edge is half of the sum, not of
    // the difference. A screen of 2560 x 1080 gives a scale of 1.5 and the corner (320, 1080).
    Layout(int width, int height)
        : screen{static_cast<float>(width), static_cast<float>(height)},
          scale(std::min(screen.x / 1280, screen.y / 720)),
          corner_{(screen.x - 1280 * scale) / 2, (screen.y + 720 * scale) / 2} {}

    // The same, moved to the side of a screen that is wider.
    Layout ToLeft() const { return Moved(-corner_.x); }
    // With a margin of 320 pixels the corner goes from 320 to 640, and point 1280 lands on 640 +
    // 1920 = 2560, the right edge of the screen. Without a margin at the sides nothing moves.
    Layout ToRight() const { return Moved(corner_.x); }

    // Takes points counted downwards and gives pixels counted upwards, hence the subtraction. The
    // corners are rounded, not the size, so areas that share an edge in points share it in pixels
    // too. At 1920 x 1080, (140, 104, 1000, 560) reaches from 210 to 1710 across and from 84 to
    // 924 in height.
    Rect Area(float x, float y, float width, float height) const {
        const Vec2 min = {corner_.x + x * scale, corner_.y - (y + height) * scale};
        const Vec2 max = min + Vec2{width, height} * scale;
        return RectBetween({std::round(min.x), std::round(min.y)}, {std::round(max.x), std::round(max.y)});
    }
    // Keeps the fraction; edges that must lie on whole pixels come from Area or Line.
    float Size(float points) const { return points * scale; }
    // Thin lines are never thinner than a pixel.
    float Line(float points) const { return std::max(1.0f, std::round(points * scale)); }
    TextStyle Text(float size, const Color& color = text_color) const {
        return {.size = Size(size), .color = color};
    }

    // The constructor computes scale from screen, and corner_ from both. Members are set in the
    // order of their declaration, so these three must keep it.
    Vec2 screen;
    float scale;

  private:
    Layout Moved(float x) const {
        Layout moved = *this;
        moved.corner_.x += x;
        return moved;
    }

    Vec2 corner_;  // upper left
};

// A list and the layout to fill it by: everything that a screen is made of.
struct Pen {
    // A reference: the list must outlive the pen, and copies of a pen write to the same list.
    PaintList& list;
    Layout layout;

    // Areas are in pixels, as layout.Area returns them, while sizes and radii are in points and
    // are scaled in here. A size that went through layout.Size before would be scaled twice.
    void Text(std::string_view text, const Rect& area, float size, const Color& color = text_color,
              AlignX align = AlignX::Left) {
        list.Text(text, area, {.size = layout.Size(size), .color = color}, align);
    }
    void Panel(const Rect& area, float radius = 12) {
        // The shadow goes first, so that the box covers its middle. A negative y moves it down.
        list.Shadow(area, layout.Size(radius), {.offset = {0, -layout.Size(8)}, .blur = layout.Size(24)});
        list.Box(area, {Hex(0x1e2f49), Hex(0x152236), layout.Size(radius), Hex(0x3a5880), layout.Line(1)});
    }
    void Field(const Rect& area, float radius = 10, const Color& border = line_color) {
        list.Box(area, {field_color, field_color, layout.Size(radius), border, layout.Line(1)});
    }
    // The amount is the filled share and must not exceed 1, or the filling leaves its frame. The
    // filling is at least as wide as it is high, which keeps its ends round and leaves a dot even
    // at 0. At scale 1 a bar of 440 x 12 has 438 x 10 inside, so 0.5 fills 219.
    void Bar(const Rect& area, float amount, const Color& top, const Color& bottom) {
        list.Box(area, {field_color, field_color, area.height / 2, line_color, layout.Line(1)});
        const Rect inside = area.Grown(-layout.Line(1));
        const float width = std::max(inside.height, inside.width * amount);
        list.Box({inside.x, inside.y, width, inside.height}, {top, bottom, inside.height / 2});
    }
    // An item: its quality shows as border, as glow and as stars.
    void Cell(const Rect& area, int quality, std::string_view icon, std::string_view count) {
        // The quality must be 0 to 3, the places of quality_colors.
        const Color& color = quality_colors[static_cast<size_t>(quality)];
        const float radius = layout.Size(8);
        list.Box(area, {Hex(0x1b2940), Hex(0x131f32), radius});
        // The glow lies over the dark ground and under the tinted box with the border. What casts
        // it is much smaller than the cell, 20 points of 72, so that the blur spreads the colour
        // from the middle.
        list.Shadow(area.Grown(-layout.Size(26)), area.width / 2,
                    {.offset = {}, .blur = layout.Size(26), .color = color.WithAlpha(0.75f)});
        list.Box(area, {.top = color.WithAlpha(0),
                        .bottom = color.WithAlpha(0.12f),
                        .radius = radius,
                        .border = color,
                        .border_width = layout.Line(2)});
        list.Icon(icon, area.Grown(-layout.Size(13)), text_color);
        TextStyle style = {.size = layout.Size(14), .color = text_color, .outline = layout.Size(1.25f)};
        const float gap = layout.Size(6);
        list.Text(count, {area.x, area.y + layout.Size(1), area.width - gap, layout.Size(22)}, style,
                  AlignX::Right);
        const float star = layout.Size(11);
        // Counts up to the quality itself, so the lowest one still gets a star. Quality 2 puts
        // three of them 6, 17 and 28 points from the left edge.
        for (int i = 0; i <= quality; ++i) {
            list.Icon("round-star",
                      {area.x + gap + star * static_cast<float>(i), area.Max().y - gap - star, star, star},
                      color);
        }
    }
};

// Each button has a paint list of its own, so a press redraws nothing else. Draw must run again
// whenever pressed or the layout changes.
struct Button {
    enum class Look { Main, Plain, Disabled };

    std::string text;
    Look look;
    float x;
    float width;
    bool pressed = false;
    PaintList list = {};

    // Serves for drawing and for hits. It ignores pressed, so a button that sinks does not slip
    // away from a pointer at its upper edge and start to flicker.
    Rect Area(const Layout& layout) const { return layout.Area(x, 592, width, 48); }

    void Draw(const Layout& layout) {
        list.Clear();
        const float depth = layout.Line(3);
        const float radius = layout.Size(9);
        Rect area = Area(layout);
        // A pressed face sinks by the height of the edge it stood on, so edge and shadow are left
        // out. A disabled button has neither and lies flat.
        if (pressed) {
            area.y -= depth;
        } else if (look != Look::Disabled) {
            list.Shadow(area, radius,
                        {.offset = {0, -layout.Size(5)}, .blur = layout.Size(8), .color = {0, 0, 0, 0.4f}});
            const Color edge = look == Look::Main ? Hex(0xa5651a) : Hex(0x1a3350);
            list.Box(area.Moved({0, -depth}), edge, radius);
        }
        // The rows follow the order of Look, whose value is the index.
        static constexpr Color colors[][4] = {
            // upper, lower, border, text
            {gold, Hex(0xd98e2c), Hex(0xffdf9a), Hex(0x3a2203)},
            {Hex(0x35608f), Hex(0x244569), Hex(0x3d6ea8), text_color},
            {Hex(0x273449), Hex(0x212c3f), Hex(0x35455c), note_color},
        };
        const auto& [top, bottom, border, on_it] = colors[static_cast<size_t>(look)];
        list.Box(area, {top, bottom, radius, border, layout.Line(1)});
        list.Text(text, area, {.size = layout.Size(18), .color = on_it}, AlignX::Center);
    }
};

class TestScreen : public Component {
  public:
    void OnShow() override {
        Component::OnShow();
        Display::Current().AddOverlay(0, Bind<&TestScreen::Draw>(this));
    }
    void OnHide() override {
        // At the end of the program the display may be gone before this component. The binding
        // must equal the one of OnShow, as it tells which overlay to remove.
        if (Display::Exists()) Display::Current().RemoveOverlay(Bind<&TestScreen::Draw>(this));
        Component::OnHide();
    }

    void OnStep() override {
        Component::OnStep();
        time_ += static_cast<float>(Runtime::Current().Clock().delta);
        const Input& input = Display::Current().CurrentInput();
        const Layout layout = CurrentLayout();
        for (Button& button : buttons_) {
            // Follows the pointer while it is held: sliding off a button raises it, and sliding
            // onto one presses it.
            const bool pressed = button.look != Button::Look::Disabled && input.held &&
                                 button.Area(layout).Contains(input.pointer);
            // The exchange stores the new state and returns the old one, so a list is rebuilt only
            // when the two differ.
            if (std::exchange(button.pressed, pressed) != pressed) button.Draw(layout);
        }
    }

  private:
    static Layout CurrentLayout() {
        const Host& screen = Display::Current().Screen();
        return {screen.Width(), screen.Height()};
    }

    void Draw(Painter& painter) {
        const Layout layout = CurrentLayout();
        // Must come before any painting: DrawStill also fills the lists of the buttons and the
        // moving parts, which are used further down.
        if (layout.screen != drawn_for_) {
            drawn_for_ = layout.screen;
            DrawStill(layout);
        }
        // What is painted later covers what came before, so the moving things go last.
        painter.Draw(still_);
        for (const Button& button : buttons_) painter.Draw(button.list);
        DrawMoving(painter, layout);
    }

    // ---- what only changes with the size of the screen
    void DrawStill(const Layout& layout) {
        // Lists only grow until they are cleared; without this, each new size would add a second
        // picture to the first.
        still_.Clear();
        Pen pen = {still_, layout};
        DrawBackground(layout);
        // The player keeps to the left edge and the purse to the right one, while the panel stays
        // in the middle of a wide screen.
        DrawPlayer({still_, layout.ToLeft()});
        DrawPurse({still_, layout.ToRight()});
        pen.Panel(layout.Area(140, 104, 1000, 560));
        DrawTitle(pen);
        DrawTexts(pen);
        DrawItems(pen);
        DrawRoad(pen);
        for (Button& button : buttons_) button.Draw(layout);
        DrawMovingParts(layout);
    }

    // Works in pixels of the whole screen, not in points, so the margins around the layout are
    // filled too. Neighbouring bands share a rounded edge and the colour at it, which hides the
    // seams. At a height of 720 the edges are at 324 and 130.
    void DrawBackground(const Layout& layout) {
        const auto [width, height] = layout.screen;
        const float middle = std::round(height * 0.45f);
        const float low = std::round(height * 0.18f);
        still_.Box({0, middle, width, height - middle}, {Hex(0x132238), Hex(0x274a68)});
        still_.Box({0, low, width, middle - low}, {Hex(0x274a68), Hex(0x3b6a63)});
        still_.Box({0, 0, width, low}, {Hex(0x3b6a63), Hex(0x24444a)});
    }

    void DrawPlayer(Pen pen) {
        const Layout& layout = pen.layout;
        pen.Panel(layout.Area(16, 12, 260, 74));
        const Rect portrait = layout.Area(25, 21, 56, 56);
        still_.Box(portrait, {Hex(0x4a4538), Hex(0x23252c), layout.Size(8), gold, layout.Line(2)});
        still_.Icon("viking-head", portrait.Grown(-layout.Size(8)), text_color);
        pen.Text("晨星 Dawnstar", layout.Area(93, 22, 172, 34), 20);
        pen.Text("Lv. 27", layout.Area(93, 53, 60, 20), 14, note_color);
        pen.Bar(layout.Area(138, 58, 120, 12), 0.62f, Hex(0x6bd694), Hex(0x3f9f65));
    }

    void DrawPurse(Pen pen) {
        // Positions are set by hand with gaps of 10 points: 888 + 111 + 10 = 1009, and so on up to
        // the cog at 1226, which ends 16 points before the edge. A wider field means moving its
        // neighbours.
        static constexpr struct {
            float x;
            float width;
            std::string_view icon;
            Color color;
            std::string_view text;
        } purse[] = {
            {888, 111, "two-coins", gold, "128,450"},
            {1009, 93, "gem-pendant", quality_colors[0], "2,310"},
            {1112, 104, "wheat", good, "86/120"},
        };
        const Layout& layout = pen.layout;
        for (const auto& [x, width, icon, color, text] : purse) {
            pen.Field(layout.Area(x, 18, width, 36), 18);
            still_.Icon(icon, layout.Area(x + 9, 25, 22, 22), color);
            pen.Text(text, layout.Area(x + 39, 18, width - 39, 36), 16);
        }
        pen.Field(layout.Area(1226, 18, 38, 36), 18);
        still_.Icon("cog", layout.Area(1234, 25, 22, 22), text_color);
    }

    void DrawTitle(Pen& pen) {
        const Layout& layout = pen.layout;
        pen.Text("引擎测试", layout.Area(164, 104, 300, 64), 28);
        pen.Text(Concat(layout.screen.x, " × ", layout.screen.y), layout.Area(900, 104, 155, 64), 14,
                 note_color, AlignX::Right);
        const Rect close = layout.Area(1075, 114, 44, 44);
        still_.Box(close, {Hex(0x24385a), Hex(0x1a2a44), layout.Size(10), Hex(0x3a5880), layout.Line(1)});
        pen.Text("×", close, 28, text_color, AlignX::Center);
        Rect line = layout.Area(141, 168, 998, 1);
        // Area may round one point to no pixel at all on a small screen, so the thickness comes
        // from Line instead.
        line.height = layout.Line(1);
        still_.Box(line, line_color);
        line = layout.Area(548, 184, 1, 464);
        line.width = layout.Line(1);
        still_.Box(line, line_color);
    }

    void DrawTexts(Pen& pen) {
        static constexpr struct {
            float top;
            float size;
            std::string_view text;
        } samples[] = {
            {182, 28, "标题 Title"},     {222, 20, "小标题 Heading"}, {254, 18, "按钮 Button"},
            {284, 16, "正文 Body text"}, {312, 14, "注释 Note"},
        };
        const Layout& layout = pen.layout;
        // Each sample stands at the left and its size at the right of one area, whose height grows
        // with the size.
        for (const auto& [top, size, text] : samples) {
            const Rect area = layout.Area(164, top, 360, size * 1.5f);
            pen.Text(text, area, size);
            pen.Text(Concat(size), area, 14, note_color, AlignX::Right);
        }
        const TextStyle body = {.size = layout.Size(16), .color = text_color};
        // Style and width come from the same layout, so the text breaks at the same words at
        // nearly any scale. The colour tags repeat two of quality_colors by hand.
        const Rect story = layout.Area(164, 350, 360, 102);
        still_.Text(
            TextBlock("守护者，你在本赛季到达了<color=#ffcf54>钻石段位</color>。请收下这份谢礼，新的赛季"
                      "从明天开始。Colours, <color=#1bc9ff>line breaks</color> and words that "
                      "find no room any more end like this one does.",
                      body, {story.width, 4}),
            story, AlignX::Left, AlignY::Top);
        pen.Field(layout.Area(164, 468, 360, 48), 10, gold);
        // Leaves 16 points free at both sides of the field: 164 + 16 = 180, and 180 + 328 = 508 of
        // 524.
        pen.Text("一个比输入框还要长得多的名字,所以它以省略号结尾", layout.Area(180, 468, 328, 48), 16);
        pen.Field(layout.Area(164, 592, 360, 48), 10);
        still_.Icon("megaphone", layout.Area(176, 604, 24, 24), gold);
        still_.Box(layout.Area(164, 542, 20, 20), {good, good, layout.Size(5)});
        still_.Icon("check-mark", layout.Area(167, 545, 14, 14), Hex(0x0b1320));
        pen.Text("我已阅读并同意用户协议", layout.Area(194, 536, 320, 32), 14, note_color);
    }

    void DrawItems(Pen& pen) {
        static constexpr struct {
            std::string_view icon;
            std::string_view count;
        } items[] = {
            {"crystal-shine", "200"}, {"orb-wand", "10"}, {"two-coins", "5,000"}, {"dragon-head", "1"}};
        const Layout& layout = pen.layout;
        pen.Text("奖励", layout.Area(572, 180, 200, 32), 20);
        // The index is the quality as well, so the four cells show every one. Steps of 84 leave 12
        // points between cells of 72.
        for (int i = 0; i < 4; ++i) {
            const Rect area = layout.Area(572 + 84 * static_cast<float>(i), 218, 72, 72);
            pen.Cell(area, i, items[i].icon, items[i].count);
        }
        // Only the names are still; DrawMoving adds the bars and the numbers beside them.
        for (int i = 0; i < 3; ++i) {
            pen.Text(bars[i].name, layout.Area(572, bars[i].top, 80, 20), 14, note_color);
        }
    }

    void DrawRoad(Pen& pen) {
        const Layout& layout = pen.layout;
        still_.Box(layout.Area(572, 402, 544, 170),
                   {Hex(0x3a5c44), Hex(0x263f31), layout.Size(10), Hex(0x1c3226), layout.Line(1)});
        // Both rows keep clear of the road, which takes 449 to 521: the upper trees end at 448 at
        // the latest, and the lower ones begin at 526.
        static constexpr Vec2 trees[] = {{586, 408},  {690, 414},  {742, 406}, {886, 412},
                                         {1004, 406}, {1066, 414}, {610, 530}, {764, 526},
                                         {838, 532},  {960, 528},  {1040, 532}};
        for (const Vec2 tree : trees) {
            still_.Icon("pine-tree", layout.Area(tree.x, tree.y, 34, 34), Hex(0x1f3a2a));
        }
        // The darker strip is 4 points higher on both sides than the one drawn over it, and what
        // remains visible is the kerb.
        still_.Box(layout.Area(573, 449, 542, 72), Hex(0x22382b));
        still_.Box(layout.Area(573, 453, 542, 64), {Hex(0xb09a74), Hex(0x9c8560)});
        for (int i = 0; i < 18; ++i) {
            Rect line = layout.Area(588 + 30 * static_cast<float>(i), 465, 1, 40);
            line.width = layout.Line(1);
            still_.Box(line, Hex(0xc9b692, 0.6f));
        }
    }

    // ---- what moves
    static constexpr struct {
        // DrawItems places the names by top and DrawMoving the bars, so both stay in line when a
        // row is moved.
        std::string_view name;
        float top;
        Color upper;
        Color lower;
    } bars[] = {
        {"生命", 310, Hex(0x6bd694), Hex(0x3f9f65)},
        {"经验", 338, gold, Hex(0xd98e2c)},
        {"怒气", 366, Hex(0xf0807a), bad},
    };

    // Drawn once, and then only moved and turned.
    void DrawMovingParts(const Layout& layout) {
        // These lists are drawn around or from the point (0, 0), and DrawMoving gives the offset
        // that puts them in place.
        notice_.Clear();
        notice_.Text("公告：新的赛季从明天开始，所有守护者都会收到一份礼物。",
                     {0, 0, layout.Size(900), layout.Size(48)}, layout.Text(16));
        wheel_.Clear();
        // The middle of the wheel is at the origin, so that it turns in place instead of swinging
        // around a corner.
        const float half = layout.Size(32);
        wheel_.Icon("cog", {-half, -half, 2 * half, 2 * half}, note_color);
        for (size_t i = 0; i < walkers_.size(); ++i) {
            PaintList& walker = walkers_[i];
            // There are more walkers than colours, so the fifth takes the first colour again.
            const Color& color = quality_colors[i % 4];
            const float radius = layout.Size(22);
            const Rect body = {-radius, -radius, 2 * radius, 2 * radius};
            walker.Clear();
            walker.Box(body, {Hex(0x24402f), Hex(0x182b22), radius, color, layout.Line(2)});
            walker.Icon(i % 2 ? "goblin-head" : "orc-head", body.Grown(-layout.Size(7)), text_color);
            // Hangs below the body, since y counts upwards here. The walkers' bars are filled to
            // 1, 0.85, 0.7, 0.55 and 0.4.
            Pen{walker, layout}.Bar({-radius, -radius - layout.Size(10), 2 * radius, layout.Size(6)},
                                    1 - 0.15f * static_cast<float>(i), good, good);
        }
    }

    void DrawMoving(Painter& painter, const Layout& layout) {
        // Filled anew for each frame, as widths and numbers change and cannot be had by moving a
        // finished list.
        moving_.Clear();
        Pen pen = {moving_, layout};
        for (int i = 0; i < 3; ++i) {
            // Swings between 0.05 and 0.95, so a bar is never quite empty or full. The shift of 2
            // keeps the three apart: at time 0 they show 50%, 91% and 16%.
            const float amount = 0.5f + 0.45f * std::sin(time_ * 0.7f + static_cast<float>(i) * 2);
            pen.Bar(layout.Area(624, bars[i].top + 4, 440, 12), amount, bars[i].upper, bars[i].lower);
            pen.Text(Concat(std::lround(amount * 100), "%"), layout.Area(1066, bars[i].top, 50, 20), 14,
                     text_color, AlignX::Right);
        }
        painter.Draw(moving_);

        const Rect wheel = layout.Area(1040, 222, 64, 64);
        // A full turn takes 6 units of time_.
        painter.Draw(wheel_, {.offset = wheel.Center(), .degrees = -60 * time_});

        const Rect notice = layout.Area(210, 592, 304, 48);
        // The text enters at the right edge, point 514, and starts again after 900 points. By then
        // its start is at -386, so a text of up to 596 points has left the window, which begins at
        // 210, and the jump is not seen.
        const float way = std::fmod(time_ * 60, 900.0f);
        painter.Draw(notice_, {.offset = {notice.Max().x - layout.Size(way), notice.y}, .clip = notice});

        const Rect lane = layout.Area(572, 402, 544, 170);
        for (size_t i = 0; i < walkers_.size(); ++i) {
            // Runs from -28 to 572 on a lane 544 wide. A body reaches 22 points to each side, so
            // it is wholly outside at both ends when it jumps back. Walkers start 110 points
            // apart.
            const float x = std::fmod(time_ * 40 + static_cast<float>(i) * 110, 600.0f) - 28;
            // The absolute value turns the wave into hops of up to 6 points that never go below
            // the ground. It is subtracted below, because points count downwards.
            const float hop = std::abs(std::sin(time_ * 5 + static_cast<float>(i))) * 6;
            // An area without size, used just to turn a point into pixels.
            const Rect place = layout.Area(572 + x, 482 - hop, 0, 0);
            // The clip is one line smaller than the lane, so walkers vanish behind its border and
            // do not paint over it.
            painter.Draw(walkers_[i], {.offset = place.Min(), .clip = lane.Grown(-layout.Line(1))});
        }
    }

    // The only state of the motion: positions are computed from it, not stored. It stands still
    // while no steps come.
    float time_ = 0;
    // The size in pixels that the lists were last built for.
    Vec2 drawn_for_;
    PaintList still_;
    PaintList moving_;
    PaintList notice_;
    PaintList wheel_;
    std::array<PaintList, 5> walkers_;
    // The last one ends at 1116, in line with the right edge of the road.
    std::array<Button, 3> buttons_ = {{
        {"停用", Button::Look::Disabled, 732, 120},
        {"删除", Button::Look::Plain, 864, 120},
        {"领取", Button::Look::Main, 996, 120},
    }};
};

}  // namespace

void BuildTestScene(engine::Scene&) {
    // The component does the rest: it adds itself to the display once it is shown.
    SceneObject::Make("Test screen").Add<TestScreen>();
}

}  // namespace game
