#include "ui/base/row_pool.h"

#include <gmock/gmock.h>
#include <string>

#include "tests/engine/ui/ui_test.h"

namespace game {
namespace {

using engine::SceneObject;
using testing::ElementsAre;

struct NameRow : engine::Component {
    void SetData(const std::string& name) {
        if (name == "broken") throw std::runtime_error("no such hero");
        shown = name;
    }
    std::string shown;
};
using Names = std::vector<std::string>;

class RowPoolTest : public engine::UiTest {
  protected:
    RowPoolTest() { SceneObject::Make("more", parent); }

    Names Seen() const {
        Names seen;
        for (const SceneObject* child : parent.Children()) {
            const auto* row = child->Get<NameRow>();
            if (child->Visible()) seen.push_back(row ? row->shown : child->Name());
        }
        return seen;
    }

    SceneObject& parent = SceneObject::Make("parent", root);
    engine::Widget<NameRow> row_template = SceneObject::Make("row", parent).Add<NameRow>();
    RowPool<NameRow> rows;
};

TEST_F(RowPoolTest, ShowsTheItemsInTheirOrderOnTheSameRows) {
    const Names cases[] = {{"a", "b", "c"}, {"d"}, {}, {"e", "f"}, {"g", "h", "i", "j"}};
    for (Names names : cases) {
        rows.Show(row_template, names, &NameRow::SetData);
        EXPECT_EQ(rows.Count(), static_cast<int>(names.size()));
        EXPECT_FALSE(rows[rows.Count()]);
        names.emplace_back("more");
        EXPECT_EQ(Seen(), names);
    }
    EXPECT_EQ(parent.ChildCount(), 6) << "the template, four rows and what follows them";
    rows.Clear();
    EXPECT_THAT(Seen(), ElementsAre("more"));
}

TEST_F(RowPoolTest, MakesARowAnewWhereSomebodyHasDestroyedOne) {
    rows.Show(row_template, Names{"a", "b", "c"}, &NameRow::SetData);
    rows[1]->Object().DestroyNow();
    EXPECT_FALSE(rows[1]);
    rows.Show(row_template, Names{"d", "e", "f"}, &NameRow::SetData);
    EXPECT_THAT(Seen(), ElementsAre("d", "e", "f", "more"));
}

TEST_F(RowPoolTest, OneBrokenItemCostsOnlyItsRow) {
    rows.Show(row_template, Names{"a", "broken", "c"}, &NameRow::SetData);
    EXPECT_THAT(Seen(), ElementsAre("a", "", "c", "more"));
}

TEST_F(RowPoolTest, TellsTheNumberOfARow) {
    const auto draw = [](NameRow& row, char name, int index) {
        row.shown = std::string(1, name) + std::to_string(index);
    };
    rows.Show(row_template, std::string("xy"), draw);
    EXPECT_THAT(Seen(), ElementsAre("x0", "y1", "more"));
}

TEST_F(RowPoolTest, ForgivesAMissingTemplate) {
    RowPool<NameRow> none;
    none.Show({}, Names{"a"}, &NameRow::SetData);
    EXPECT_EQ(none.Count(), 0);
    row_template->Object().DestroyNow();
    rows.Show(row_template, Names{"a"}, &NameRow::SetData);
    EXPECT_THAT(Seen(), ElementsAre("more"));
}

}  // namespace
}  // namespace game
