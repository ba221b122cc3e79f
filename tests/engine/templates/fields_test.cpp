#include "engine/templates/fields.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/error.h"
#include "engine/scene/runtime.h"
#include "engine/ui/control.h"
#include "engine/ui/text.h"

namespace engine {

namespace {

class Row : public View {
  public:
    void ListFields(FieldList& list) override;
    Widget<Text> name_text;
};
FIELDS(Row, name_text);

class Screen : public View {
  public:
    void ListFields(FieldList& list) override;
    void Open(int) {}

    Widget<Button> close_button;
    Widget<SceneObject> detail_gob;
    Widget<Text> title_text;
    Template<Row> row;
    std::array<Widget<Text>, 2> lines;
    int tips_type = 0;
};
FIELDS(Screen, close_button, In(detail_gob, title_text, lines), row, tips_type);

std::vector<std::string> NamesOf(const std::vector<Field>& fields) {
    std::vector<std::string> names;
    for (const Field& field : fields) names.push_back(field.Name());
    return names;
}

TEST(Fields, KnowTheirNamesGroupsAndClasses) {
    Screen screen;
    FieldList list;
    screen.ListFields(list);
    EXPECT_THAT(NamesOf(list.All()), testing::ElementsAre("close_button", "detail_gob", "row", "tips_type"));
    EXPECT_THAT(NamesOf(list.All()[1].Inside()), testing::ElementsAre("title_text", "lines"));
    EXPECT_EQ(list.All()[0].Class().name, "Button");
    EXPECT_EQ(list.All()[2].GetKind(), Field::Kind::Template);
    EXPECT_TRUE(list.All()[3].Read("12"));
    EXPECT_FALSE(list.All()[3].Read("12x"));
    EXPECT_EQ(screen.tips_type, 12);
}

TEST(Fields, WhatCanBeOpenedStartsHidden) {
    EXPECT_TRUE(WidgetClass::Of<Screen>().starts_hidden);
    EXPECT_FALSE(WidgetClass::Of<Row>().starts_hidden);
}

TEST(Fields, OfACopyPointIntoTheCopy) {
    Runtime runtime;
    SceneObject& original = SceneObject::Make("screen");
    Screen& screen = original.Add<Screen>();
    screen.lines[1] = AddWidget<Text>(original, "line", AreaLayout(), "one");
    screen.title_text = AddWidget<Text>(original, "title", AreaLayout(), "two");
    SceneObject& copy = SceneObject::Copy(original);
    original.DestroyNow();
    EXPECT_EQ(copy.Get<Screen>()->lines[1]->Value(), "one");
    EXPECT_EQ(copy.Get<Screen>()->title_text->Value(), "two");
}

TEST(Fields, ATemplateThatTheLayoutLeavesOutThrows) {
    EXPECT_THROW(Template<Row>().Copy(), Error);
}

TEST(Fields, ATemplateIsNotCopiedIntoItself) {
    Runtime runtime;
    SceneObject& original = SceneObject::Make("row");
    const Template<Row> row = original.Add<Row>();
    EXPECT_THROW(row.Copy(&SceneObject::Make("list", original)), Error);
    EXPECT_EQ(original.Children()[0]->Children().size(), 0u);
}

}  // namespace

}  // namespace engine
