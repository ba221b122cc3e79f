// For --screen: the pieces that screens share, each at work. test/shared shows them all.
#include <array>
#include <cmath>

#include "app/feature.h"
#include "app/stores/server.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/view_template.h"
#include "engine/ui/look.h"
#include "ui/base/countdown.h"
#include "ui/base/drag_item.h"
#include "ui/base/row_pool.h"
#include "ui/base/tab_pages.h"
#include "ui/base/target_follower.h"
#include "ui/base/text_dialog.h"
#include "ui/lists/list_adapter.h"
#include "ui/lists/paged_items.h"

namespace game {

namespace {

using engine::Concat;
using engine::Vec2;
using engine::look::Panel;

struct Skill {
    const char* name;
    int level;
};

class SharedSkillRow final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const Skill& skill) {
        name_text->SetValue(skill.name);
        level_text->SetValue(Concat(skill.level, " 级"));
    }

  private:
    Widget<Text> name_text, level_text;
};
FIELDS(SharedSkillRow, name_text, level_text);

class RowPoolSection final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        BasicUIScreen::OnShow();
        Listen(more_button, Bind<&RowPoolSection::ShowMore>(this));
        Show(3);
    }

  private:
    void ShowMore() { Show(rows_.Count() % 3 + 1); }
    void Show(int count) {
        static constexpr Skill skills[] = {{"寒霜之环", 3}, {"破晓一击", 5}, {"坚守", 1}};
        rows_.Show(row_template, std::span(skills).first(static_cast<size_t>(count)),
                   &SharedSkillRow::SetData);
    }

    Widget<SceneObject> rows_gob;
    engine::Template<SharedSkillRow> row_template;
    Widget<Button> more_button;
    RowPool<SharedSkillRow> rows_;
};
FIELDS(RowPoolSection, In(rows_gob, row_template), more_button);

class TabPagesSection final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        BasicUIScreen::OnShow();
        const auto tabs = TabPages::On(this);
        tabs->SetTabs({{.button = first_button, .page = first_page},
                       {.button = second_button, .page = second_page},
                       {.button = third_button,
                        .lock = [] { return std::string("SYSTEM_TIPS_26"); },
                        .lock_mark = lock_gob}});
        tabs->Select(0);
    }

  private:
    Widget<Button> first_button, second_button, third_button;
    Widget<SceneObject> first_page, second_page, lock_gob;
};
FIELDS(TabPagesSection, first_button, second_button, third_button, first_page, second_page, lock_gob);

class CountdownSection final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        BasicUIScreen::OnShow();
        Listen(again_button, Bind<&CountdownSection::Begin>(this));
        const auto countdown = Countdown::On(left_text);
        countdown->share = left_bar;
        countdown->ended = Bind<&CountdownSection::Begin>(this);
        const auto waiting = Countdown::On(waiting_text);
        waiting->text = [](int64_t seconds) { return Concat("已等待 ", seconds, " 秒"); };
        waiting->Since(Server::Now());
        Begin();
    }

  private:
    void Begin() { Countdown::On(left_text)->Until(Server::Now() + 45'000, 60); }

    Widget<Text> left_text, waiting_text;
    Widget<ProgressBar> left_bar;
    Widget<Button> again_button;
};
FIELDS(CountdownSection, left_text, left_bar, waiting_text, again_button);

void AskForName(TextDialog& dialog, const std::string& name, const TextDialog::Send& send) {
    dialog.Open({.title = "队伍改名", .text = name, .limit = 8, .costs = {{.type = 1, .count = 200}}}, send);
}
void ShowTextDialog(TextDialog& dialog) {
    AskForName(dialog, "晨星小队", {});
}

class TextDialogSection final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        BasicUIScreen::OnShow();
        Listen(rename_button, Bind<&TextDialogSection::OpenDialog>(this));
    }

  private:
    void OpenDialog() {
        if (!dialog_) {
            SceneObject& object = SceneObject::Make("text_dialog", Object().Root());
            object.SetActive(false);
            dialog_ = engine::MakeView<TextDialog>(object);
        }
        AskForName(*dialog_, name_text->Value(), Bind<&TextDialogSection::Rename>(this));
    }
    void Rename(const std::string& name) { name_text->SetValue(name); }

    Widget<Text> name_text;
    Widget<Button> rename_button;
    Widget<TextDialog> dialog_;
};
FIELDS(TextDialogSection, name_text, rename_button);

class DragItemSection final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        BasicUIScreen::OnShow();
        const auto drag = DragItem::On(hero_button);
        drag->OnTap = Bind<&DragItemSection::Tell>(this);
        drag->OnOver = Bind<&DragItemSection::LightPad>(this);
        drag->OnDrop = Bind<&DragItemSection::Place>(this);
        drag->OnEnd = Bind<&DragItemSection::LightNone>(this);
    }

  private:
    Widget<SceneObject> PadAt(Vec2 point) const {
        for (const auto& pad : {left_pad, right_pad}) {
            if (pad && engine::Area::Of(*pad)->ContainsScreenPoint(point)) return pad;
        }
        return {};
    }
    void LightPad(Vec2 point) {
        const Widget<SceneObject> lit = PadAt(point);
        for (const auto& pad : {left_pad, right_pad}) {
            if (pad) pad->Get<Panel>()->SetStyle(pad == lit ? Panel::Style::Chosen : Panel::Style::Sunken);
        }
    }
    void LightNone() { LightPad({-1, -1}); }
    void Place(Vec2 point) { state_text->SetValue(PadAt(point) ? "上阵了" : "放到圆台上"); }
    void Tell() { state_text->SetValue("点了一下"); }

    Widget<Button> hero_button;
    Widget<SceneObject> left_pad, right_pad;
    Widget<Text> state_text;
};
FIELDS(DragItemSection, left_pad, right_pad, state_text, hero_button);

class TargetFollowerSection final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        BasicUIScreen::OnShow();
        TargetFollower::On(name_text)->Follow(hero_image, {0, 44});
    }
    void OnStep() override {
        if (!hero_image) return;
        const double seconds = engine::Runtime::Current().Clock().total;
        const auto way = static_cast<float>(std::sin(seconds));
        engine::Area::Of(hero_image->Object())->SetPosition({way * 100, -40});
    }

  private:
    Widget<Picture> hero_image;
    Widget<Text> name_text;
};
FIELDS(TargetFollowerSection, hero_image, name_text);

struct SharedRankAdapter : ListOf<Skill, SharedSkillRow> {};

class PagedItemsSection final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        BasicUIScreen::OnShow();
        players_.ask = Bind<&PagedItemsSection::Ask>(this);
        player_list->drawn = Bind<&PagedItems<Skill>::OnDrawn>(&players_);
        players_.Start();
    }

  private:
    // Answers after a moment, as a server would.
    void Ask(int64_t) { CallLater(0.3f, Bind<&PagedItemsSection::TakePage>(this)); }
    void TakePage() {
        static constexpr std::array names = {"晨星", "霜语", "赤焰", "林影", "铁壁"};
        const auto page = static_cast<int>(players_.Page());
        std::vector<Skill> players;
        for (int rank = page * 10 - 9; rank <= page * 10; ++rank) {
            players.push_back({names[static_cast<size_t>(rank) % names.size()], 100 - rank});
        }
        if (players_.Take(std::move(players), page < 6 ? page + 1 : 0)) {
            FillLater(player_list, Bind<&PagedItemsSection::Fill>(this));
        }
    }
    void Fill() {
        player_list->SetData(players_.Items());
        count_text->SetValue(Concat(players_.Items().size(), " / 60"));
    }

    Widget<SharedRankAdapter> player_list;
    Widget<Text> count_text;
    PagedItems<Skill> players_;
};
FIELDS(PagedItemsSection, player_list, count_text);

constexpr TrialRow trials[] = {
    Trial<TextDialog, ShowTextDialog>("test/text_dialog"),
    Trial<RowPoolSection>("test/shared/row_pool"),
    Trial<TabPagesSection>("test/shared/tab_pages"),
    Trial<CountdownSection>("test/shared/countdown"),
    Trial<TextDialogSection>("test/shared/text_dialog"),
    Trial<DragItemSection>("test/shared/drag_item"),
    Trial<TargetFollowerSection>("test/shared/target_follower"),
    Trial<PagedItemsSection>("test/shared/paged_items"),
};

}  // namespace

namespace features {
extern const Feature base_trials{.trials = trials};
}

}  // namespace game
