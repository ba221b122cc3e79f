// For --screen: fields on screens, with levels on a way, and with heroes who can be pulled onto pads.
#include <array>
#include <string>
#include <vector>

#include "app/feature.h"
#include "engine/core/text.h"
#include "engine/ui/look.h"
#include "engine/ui/text.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/drag_item.h"
#include "ui/battle/field/field_view.h"

namespace game {

namespace {

using engine::Concat;
using engine::Vec2;
namespace look = engine::look;

// Writes a name below the figure that stands on a pad.
void NamePad(const FieldView& field, size_t pad, const std::string& name, const engine::Color& color) {
    auto& pill = engine::AddWidget<look::Panel>(field.Pad(pad)->Object(), "pill",
                                                FieldView::SignAt(FieldView::Side::Under, {104, 26}, -4),
                                                look::Panel::Style::Sunken);
    engine::AddWidget<Text>(
        pill.Object(), "name", engine::AreaLayout::Fill(), name,
        Text::Style{.size = look::note_size, .color = color, .align_x = engine::AlignX::Center});
}

// ---- levels on a way: pressing one chooses it

class FieldWayTrial final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void ShowField(const std::string& colors) {
        field->Show(FieldPlan::Winding(7), {.top = 132, .right = 520, .bottom = 60, .colors = colors});
        from_above->Show(FieldPlan::Winding(7),
                         {.colors = colors, .pitch = 84, .radius = 12, .is_still = true});
        for (size_t pad = 0; pad < field->PadCount(); ++pad) {
            NamePad(*field, pad, Concat("第 ", pad + 8, " 关"), look::text);
            field->Pad(pad)->clicked.Add([this, pad] { Choose(pad); });
        }
        Choose(4);
    }

  private:
    void Choose(size_t chosen) {
        static constexpr std::array enemies = {"enemy/goblin",  "enemy/wolf_rider", "enemy/spider",
                                               "enemy/orc",     "enemy/troll",      "enemy/ghost",
                                               "enemy/colossus"};
        for (size_t pad = 0; pad < field->PadCount(); ++pad) {
            const bool is_closed = pad > 4;
            const engine::Color ring = pad == chosen ? look::gold
                                       : is_closed   ? engine::Hex(0x6a7890)
                                                     : look::good;
            field->Put(pad, {.figure = enemies[pad % enemies.size()],
                             .ring = ring,
                             .tint = is_closed ? engine::Hex(0x9aa6b8) : engine::Color()});
        }
    }

    Widget<FieldView> field, from_above;
};
FIELDS(FieldWayTrial, field, from_above);

constexpr std::array seasons = {"meadow", "snow", "autumn", "ember", "abyss", "dusk"};
template <size_t season>
void ShowLevels(FieldWayTrial& trial) {
    trial.ShowField(seasons[season]);
}

// ---- heroes who are pulled onto pads, and from one to the other

class FieldHeroesTrial final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        BasicUIScreen::OnShow();
        FieldPlan plan;
        plan.ways = {{.corners = {{-11, 0, 4}, {-4, 0, 4}, {-4, 0, 0}, {5, 0, 0}, {5, 0, 4}, {11, 0, 4}}}};
        plan.RoundCorners();
        plan.gates = {{{-11, 0, 4}, {1, 0, 0}}};
        plan.castles = {{{13, 0, 4}, {1, 0, 0}}};
        for (const Vec2 place :
             {Vec2{-8, 0}, Vec2{-1.5f, 4}, Vec2{2, 4}, Vec2{-5, -4}, Vec2{0, -4}, Vec2{5, -4}}) {
            plan.pads.push_back(
                {.index = static_cast<int32_t>(plan.pads.size()), .place = {place.x, 0, place.y}});
        }
        field->Show(std::move(plan), {.top = 72, .right = 40, .bottom = 180});
        heroes_.assign(field->PadCount(), {});
        heroes_[1] = "hero/600400";
        for (size_t pad = 0; pad < heroes_.size(); ++pad) {
            Show(pad);
            Pull(field->Pad(pad), [this, pad] { return heroes_[pad]; });
        }
        Pull(knight_button, [] { return std::string("hero/600100"); });
        Pull(mage_button, [] { return std::string("hero/600200"); });
    }

  private:
    void Pull(const Widget<Button>& from, const std::function<std::string()>& hero) {
        const auto drag = DragItem::On(from);
        drag->OnOver = [this, hero](Vec2 point) {
            if (held_.empty()) Take(hero());
            if (!held_.empty()) field->Hold(held_, point);
        };
        drag->OnDrop = [this](Vec2 point) {
            const int pad = field->PadAt(point);
            if (pad >= 0 && !held_.empty()) heroes_[static_cast<size_t>(pad)] = held_;
        };
        drag->OnEnd = [this] {
            held_.clear();
            field->LetGo();
            for (size_t pad = 0; pad < heroes_.size(); ++pad) Show(pad);
        };
    }
    void Take(const std::string& hero) {
        held_ = hero;
        for (size_t pad = 0; pad < heroes_.size(); ++pad) {
            if (heroes_[pad] == hero) heroes_[pad].clear();
            Show(pad);
        }
    }
    void Show(size_t pad) {
        const bool is_empty = heroes_[pad].empty();
        field->Put(pad, {.figure = heroes_[pad], .ring = is_empty ? engine::Hex(0, 0) : look::quality[2]});
    }

    Widget<FieldView> field;
    Widget<Button> knight_button, mage_button;
    std::vector<std::string> heroes_;  // by pad
    std::string held_;
};
FIELDS(FieldHeroesTrial, field, knight_button, mage_button);

class FieldViewSection final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        BasicUIScreen::OnShow();
        field->Show(FieldPlan::Winding(3, FieldPlan::End::Gate), {.colors = "autumn", .radius = 10});
        field->Put(1, {.figure = "enemy/colossus", .ring = look::gold});
    }

  private:
    Widget<FieldView> field;
};
FIELDS(FieldViewSection, field);

constexpr TrialRow trials[] = {
    Trial<FieldViewSection>("test/shared/field_view"),
    Trial<FieldWayTrial, ShowLevels<0>>("test/field"),
    Trial<FieldWayTrial, ShowLevels<1>>("test/field_snow"),
    Trial<FieldWayTrial, ShowLevels<2>>("test/field_autumn"),
    Trial<FieldWayTrial, ShowLevels<3>>("test/field_ember"),
    Trial<FieldWayTrial, ShowLevels<4>>("test/field_abyss"),
    Trial<FieldWayTrial, ShowLevels<5>>("test/field_dusk"),
    Trial<FieldHeroesTrial>("test/field_heroes"),
};

}  // namespace

namespace features {
extern const Feature field_view_trials{.trials = trials};
}

}  // namespace game
