#include "engine/scene/scene_object.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "engine/scene/runtime.h"

namespace engine {
namespace {

std::vector<std::string> Names(std::span<SceneObject* const> objects) {
    std::vector<std::string> names;
    for (const SceneObject* object : objects) names.push_back(object->Name());
    return names;
}

using testing::ElementsAre;

TEST(Hierarchy, ChildrenKeepTheirOrderWhateverComesAndGoes) {
    Runtime runtime;
    SceneObject& list = SceneObject::Make("list");
    for (const char* name : {"a", "b", "c", "d", "e"}) SceneObject::Make(name, list);
    SceneObject& d = list.Child(3);
    list.Child(0).DestroyNow();
    EXPECT_EQ(d.SiblingIndex(), 2);
    d.MoveToBack();
    EXPECT_THAT(Names(list.Children()), ElementsAre("d", "b", "c", "e"));
    list.Child(1).MoveToFront();
    EXPECT_THAT(Names(list.Children()), ElementsAre("d", "c", "e", "b"));
    list.Child(1).SetParent(nullptr);
    d.SetSiblingIndex(1);
    EXPECT_THAT(Names(list.Children()), ElementsAre("e", "d", "b"));
    d.SetSiblingIndex(100);
    EXPECT_EQ(d.SiblingIndex(), 2);
    EXPECT_THAT(Names(runtime.ActiveScene().Roots()), ElementsAre("list", "c"));
    EXPECT_THROW(list.Child(3), Error);
    EXPECT_THROW(list.SetParent(&d), Error);

    // Until the end of the frame they count.
    list.DestroyChildren();
    SceneObject::Make("new", list);
    EXPECT_EQ(list.ChildCount(), 4);
    runtime.Frame();
    EXPECT_THAT(Names(list.Children()), ElementsAre("new"));
}

TEST(Hierarchy, PathsNameOneObjectForEachLevel) {
    Runtime runtime;
    SceneObject& canvas = SceneObject::Make("canvas");
    SceneObject& strip = SceneObject::Make("strip", canvas);
    SceneObject& item = SceneObject::Make("1", strip);
    SceneObject& type = SceneObject::Make("item_type", item);
    strip.SetActive(false);
    EXPECT_EQ(type.Path(), "canvas/strip/1/item_type");
    EXPECT_EQ(canvas.Find("strip/1/item_type"), &type);
    for (const char* path :
         {"item_type", "strip/item_type", "strip/", "", "canvas/strip", "strip/1/item_type/x"}) {
        EXPECT_EQ(canvas.Find(path), nullptr) << path;
    }
    EXPECT_EQ(canvas.FindBelow("item_type"), nullptr) << "hidden";
    EXPECT_EQ(canvas.FindBelow("item_type", true), &type);
    SceneObject& other = SceneObject::Make("item_type", canvas);
    EXPECT_EQ(canvas.FindBelow("item_type", true, [&](SceneObject& found) { return &found != &type; }),
              &other);
    EXPECT_LT(type.Id(), 0);
    EXPECT_NE(type.Id(), item.Id());
}

TEST(Hierarchy, ANewParentKeepsEitherPlacement) {
    Runtime runtime;
    const auto near = [](Vec3 a, Vec3 b) { return Distance(a, b) < 1e-4f; };
    SceneObject& field = SceneObject::Make("field");
    SceneObject& tower = SceneObject::Make("tower", field);
    SceneObject& soul = SceneObject::Make("soul");
    field.SetLocalPosition({10, 0, 0});
    tower.SetLocalRotation(Quaternion::AngleAxis(90, {0, 1, 0}));
    tower.SetLocalScale({2, 2, 2});
    soul.SetLocalPosition({0, 0, 3});
    soul.SetForward({1, 0, 0});

    soul.SetParent(&tower);
    EXPECT_EQ(soul.LocalPosition(), Vec3(0, 0, 3));
    // Yaw 90 turns forward into +x.
    EXPECT_TRUE(near(soul.Position(), {16, 0, 0}));
    EXPECT_TRUE(near(soul.ToWorld({0, 0, 0}), {16, 0, 0}));
    field.SetLocalPosition({0, 1, 0});
    EXPECT_TRUE(near(soul.ToWorld({0, 0, 0}), {6, 1, 0})) << "moves with what is above";

    soul.SetParent(nullptr, Keep::WorldPlacement);
    EXPECT_TRUE(near(soul.LocalPosition(), {6, 1, 0}));
    EXPECT_TRUE(near(soul.LocalScale(), {2, 2, 2}));
    EXPECT_TRUE(near(soul.Forward(), {0, 0, -1}));
    soul.SetParent(&tower, Keep::WorldPlacement);
    EXPECT_TRUE(near(soul.LocalPosition(), {0, 0, 3}));
    EXPECT_TRUE(near(soul.LocalScale(), {1, 1, 1}));
    EXPECT_TRUE(near(soul.Position(), {6, 1, 0}));
    EXPECT_TRUE(near(soul.ToLocal({6, 1, 0}), {0, 0, 0}));
}

struct Label : Component {
    std::string text = "label";
};

struct Cell : Component {
    Ref<Label> label;
    Ref<SceneObject> root;
    Ref<SceneObject> outside;
    std::vector<std::string> seen;
    Signal<> click;

    void OnCreate() override { seen.push_back(label->text); }
    void OnCopied(const CopyMap& map) override {
        map.Follow(label);
        map.Follow(root);
        map.Follow(outside);
    }
};

// As a screen is made that somebody may open.
SceneObject& MakeLate(SceneObject& parent, int& fills) {
    SceneObject& window = SceneObject::Make("window", parent);
    window.SetActive(false);
    window.FillLater(window.Add<Cell>(), [&fills](SceneObject& object) {
        ++fills;
        object.Get<Cell>()->label = SceneObject::Make("title", object).Add<Label>();
    });
    return window;
}

TEST(FilledLater, WhenItsSeenOrSomebodyLooksIntoIt) {
    const std::pair<const char*, void (*)(SceneObject&)> looks[] = {
        {"shown", [](SceneObject& window) { window.SetActive(true); }},
        {"searched", [](SceneObject& window) { EXPECT_NE(window.Find("title"), nullptr); }},
        {"asked for its owner", [](SceneObject& window) { EXPECT_TRUE(window.Get<Cell>()->label); }},
        {"added to",
         [](SceneObject& window) { EXPECT_GE(SceneObject::Make("new", window).SiblingIndex(), 1); }},
        {"copied and shown", [](SceneObject& window) {
             SceneObject& copy = SceneObject::Copy(window, window.Parent());
             copy.SetActive(true);
             EXPECT_THAT(copy.Get<Cell>()->seen, ElementsAre("label")) << "there before OnCreate";
             EXPECT_EQ(copy.ChildCount(), 1);
             EXPECT_FALSE(window.Filled());
         }}};
    for (const auto& [name, look] : looks) {
        SCOPED_TRACE(name);
        Runtime runtime;
        int fills = 0;
        SceneObject& canvas = SceneObject::Make("canvas");
        SceneObject& window = MakeLate(canvas, fills);
        int changes = 0;
        window.OnceFilled([&](SceneObject& object) { changes += object.ChildCount(); });
        window.SetLocalPosition({1, 2, 3});
        canvas.SetActive(false);
        canvas.SetActive(true);
        runtime.Frame();
        EXPECT_EQ(fills, 0);
        look(window);
        look(window);
        EXPECT_GE(fills, 1);
        EXPECT_EQ(fills, changes);
    }
}

struct Unique : Component {
    Unique() = default;
    Unique(const Unique&) = delete;
};

TEST(Hierarchy, CountsChangesForAllAbove) {
    Runtime runtime;
    SceneObject& screen = SceneObject::Make("screen");
    SceneObject& other = SceneObject::Make("other");
    SceneObject& panel = SceneObject::Make("panel", screen);
    SceneObject* cell = &SceneObject::Make("cell", panel);
    SceneObject::Make("second", panel);
    Component& component = cell->Add<Component>();
    const std::pair<std::string_view, std::function<void()>> actions[] = {
        {"move",
         [&] {
             cell->SetPosition({1, 2, 3});
         }},
        {"turn",
         [&] {
             cell->SetLocalRotation(Quaternion::AngleAxis(5, {0, 0, 1}));
         }},
        {"scale",
         [&] {
             cell->SetLocalScale({2, 2, 2});
         }},
        {"order", [&] { cell->MoveToFront(); }},
        {"component off", [&] { component.SetEnabled(false); }},
        {"hide", [&] { cell->SetActive(false); }},
        {"show", [&] { cell->SetActive(true); }},
        {"leave", [&] { cell->SetParent(&other); }},
        {"come", [&] { cell->SetParent(&panel); }},
        {"go", [&] { cell->DestroyNow(); }},
    };
    for (const auto& [name, act] : actions) {
        const uint64_t before = screen.Changes();
        act();
        EXPECT_GT(screen.Changes(), before) << name;
    }
    const uint64_t before = screen.Changes();
    other.SetActive(false);
    panel.SetActive(true);
    runtime.Frame();
    EXPECT_EQ(screen.Changes(), before);
}

TEST(Copy, IsCompleteBeforeItsFirstHookAndRefersToItself) {
    LogCapture log;
    Runtime runtime;
    SceneObject& panel = SceneObject::Make("panel");
    SceneObject& cell = SceneObject::Make("cell");
    cell.SetActive(false);
    cell.SetLocalPosition({1, 2, 3});
    cell.SetTag("HeroInfoUI");
    cell.Add<Unique>();
    Cell& original = cell.Add<Cell>();
    original.label = SceneObject::Make("label", cell).Add<Label>();
    original.root = cell;
    original.outside = panel;
    original.click.Add([] { FAIL() << "a copy has no listeners"; });
    cell.SetLayerRecursively("City");

    SceneObject& hidden = SceneObject::Copy(cell, &panel);
    EXPECT_EQ(hidden.Path(), "panel/cell(Clone)");
    EXPECT_EQ(hidden.LocalPosition(), Vec3(1, 2, 3));
    EXPECT_EQ(hidden.Tag(), "HeroInfoUI");
    EXPECT_EQ(hidden.Child(0).Layer(), "City");
    EXPECT_EQ(hidden.Get<Unique>(), nullptr);
    Cell& copy = *hidden.Get<Cell>();
    EXPECT_TRUE(copy.seen.empty());
    EXPECT_EQ(copy.label, hidden.Child(0).Get<Label>());
    EXPECT_EQ(copy.root, &hidden);
    EXPECT_EQ(copy.outside, &panel);
    copy.label->text = "own text";
    hidden.SetActive(true);
    EXPECT_THAT(copy.seen, ElementsAre("own text"));
    copy.click.Raise();

    // A visible one, also below its own original.
    SceneObject& shown = SceneObject::Copy(hidden, &hidden);
    EXPECT_THAT(shown.Get<Cell>()->seen, ElementsAre("own text", "own text"));
    EXPECT_EQ(hidden.ChildCount(), 2);
    EXPECT_EQ(shown.ChildCount(), 1);
    SceneObject::Copy(cell);
    EXPECT_EQ(log.Count(LogLevel::Warning, "Unique"), 1);
}

}  // namespace
}  // namespace engine
