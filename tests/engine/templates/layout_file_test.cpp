#include "engine/templates/layout_file.h"

#include <gmock/gmock.h>

#include "engine/animation/tween.h"
#include "engine/assets/assets.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/templates/picture_loader.h"
#include "engine/templates/view_template.h"
#include "engine/ui/control.h"
#include "engine/ui/input_field.h"
#include "engine/ui/look.h"
#include "engine/ui/text.h"
#include "tests/engine/ui/ui_test.h"
#include "tests/support/temporary_folder.h"

namespace engine {

namespace {

struct SeatItem : View {
    void ListFields(FieldList& list) override;
    Widget<Text> name_text;
    Widget<Picture> head_image;
};
FIELDS(SeatItem, name_text, head_image);

struct LobbyUI : View {
    void ListFields(FieldList& list) override;
    Widget<InputField> room_input;
    Widget<Button> join_button, create_button;
    Widget<SceneObject> detail_gob;
    Widget<Text> detail_text;
    Widget<SeatItem> seat;
    int tips_type = 0;
    bool is_single = false;
    std::string voice = "soft";
};
FIELDS(LobbyUI, room_input, join_button, create_button, In(detail_gob, detail_text), seat, tips_type,
       is_single, voice);

class LayoutFileTest : public UiTest {
  protected:
    LayoutFileTest() {
        SetPackagedFolder(folder.Path());
        SetPersistentFolder(folder / "own");
    }

    LobbyUI& Make(const std::string& layout) {
        EXPECT_TRUE(WriteTextFile(folder / "assets/lobby/LobbyUI.layout", layout));
        Catalogue& files = Assets::Current().Files();
        if (!files.Find("LobbyUI.layout")) {
            const auto read = files.Initialise();
            runtime.Run([&] { return read->Done(); });
        }
        SceneObject& object = SceneObject::Make("lobby", root);
        auto& lobby = MakeView<LobbyUI>(object);
        StopAllTweens();  // it's there at once
        object.SetLocalScale({1, 1, 1});
        runtime.Frame();
        return lobby;
    }
    // From the upper left corner of the screen, as in the design.
    static Rect PlaceOf(const Component& widget) {
        const Rect area = Area::Of(widget.Object())->ScreenRect();
        return {area.x, 720 - area.Max().y, area.width, area.height};
    }

    const test::TemporaryFolder folder;
    LogCapture log;
};

TEST_F(LayoutFileTest, RowsAndColumnsCanStandAtTheirEnd) {
    LobbyUI& lobby = Make(R"(screen frame=none
+group row         at=900,10,300,48 pin=top-right gap=8 align=end
    create_button  at=0,0,100,48
    join_button    at=0,0,48,48
+column below      at=20,400,70,300 pin=bottom-left gap=6 align=end
    detail_text    at=0,0,70,50
    room_input     at=0,0,70,40
)");
    EXPECT_EQ(log.Count(LogLevel::Warning), 0) << log.Lines().back().message;
    runtime.Frame();
    EXPECT_EQ(PlaceOf(*lobby.create_button), (Rect{1200 - 48 - 8 - 100, 10, 100, 48}));
    EXPECT_EQ(PlaceOf(*lobby.join_button), (Rect{1200 - 48, 10, 48, 48}));
    EXPECT_EQ(PlaceOf(*lobby.detail_text), (Rect{20, 700 - 40 - 6 - 50, 70, 50}));
    EXPECT_EQ(PlaceOf(*lobby.room_input), (Rect{20, 700 - 40, 70, 40}));
    lobby.join_button.SetActive(false);
    lobby.detail_text.SetActive(false);
    runtime.Frame();
    EXPECT_EQ(PlaceOf(*lobby.create_button), (Rect{1200 - 100, 10, 100, 48}));
    EXPECT_EQ(PlaceOf(*lobby.room_input), (Rect{20, 700 - 40, 70, 40})) << "those behind a hidden one stay";
}

TEST_F(LayoutFileTest, ALongRowIsPulledAndAShortOneStandsWhereItIs) {
    LobbyUI& lobby = Make(R"(screen frame=none
+group row         at=100,10,200,48 gap=10 scrolls=yes
    create_button  at=0,0,150,48
    join_button    at=0,0,150,48
+group short       at=100,110,200,48 gap=10 align=center scrolls=yes
    detail_text    at=0,0,40,48
    room_input     at=0,0,50,48
)");
    EXPECT_EQ(log.Count(LogLevel::Warning), 0) << log.Lines().back().message;
    runtime.Frame();
    EXPECT_EQ(PlaceOf(*lobby.create_button), (Rect{100, 10, 150, 48}));
    EXPECT_EQ(PlaceOf(*lobby.detail_text), (Rect{150, 110, 40, 48}));
    EXPECT_EQ(PlaceOf(*lobby.room_input), (Rect{200, 110, 50, 48}));
    Hold({200, 690});
    for (const float x : {180, 120, 20}) Hold({x, 690});
    Hover({20, 690});
    EXPECT_EQ(PlaceOf(*lobby.join_button), (Rect{150, 10, 150, 48})) << "its end is seen";
}

TEST_F(LayoutFileTest, ALongColumnIsPulled) {
    LobbyUI& lobby = Make(R"(screen frame=none
+column rows       at=100,10,200,100 gap=10 scrolls=yes
    create_button  at=0,0,150,70
    join_button    at=0,0,150,70
)");
    EXPECT_EQ(log.Count(LogLevel::Warning), 0) << log.Lines().back().message;
    runtime.Frame();
    EXPECT_EQ(PlaceOf(*lobby.create_button), (Rect{100, 10, 150, 70}));
    // Beside its buttons: a column of texts has none.
    Hold({280, 620});
    for (const float y : {640, 680, 700}) Hold({280, y});
    Hover({280, 700});
    EXPECT_EQ(PlaceOf(*lobby.join_button), (Rect{100, 40, 150, 70})) << "its end is seen";
}

TEST_F(LayoutFileTest, PutsWidgetsWhereTheDesignHasThem) {
    LobbyUI& lobby = Make(R"(# a comment
screen frame=none backdrop=sky tips_type=3 is_single=yes voice="loud and clear"

+panel card    at=700,100,400,500 style=window
    +text heading  at=20,10,200,40  text="大厅 Lobby" font=28 color=#ff8000 align=right
    room_input     at=20,60,360,48  text="Room number"
    join_button    at=20,120,360,56 style=main text=加入 icon=""
create_button  at=1100,650,160,48 pin=bottom-right hidden=yes
detail_text    at=4,4,200,60 lines=2
seat           at=40,100,300,80 style=sunken
    name_text  at=100,10,180,30 text=晨星
    head_image at=10,10,60,60 picture=hero/600100
)");
    EXPECT_EQ(log.Count(LogLevel::Warning), 0) << log.Lines().back().message;
    EXPECT_EQ(lobby.tips_type, 3);
    EXPECT_TRUE(lobby.is_single);
    EXPECT_EQ(lobby.voice, "loud and clear");

    EXPECT_EQ(PlaceOf(*lobby.room_input), (Rect{720, 160, 360, 48}));
    EXPECT_EQ(PlaceOf(*lobby.join_button), (Rect{720, 220, 360, 56}));
    EXPECT_EQ(lobby.join_button->Object().Path(), "canvas/lobby/card/join_button");
    EXPECT_EQ(lobby.join_button->Label(), "加入");
    EXPECT_EQ(lobby.join_button->CurrentStyle(), Button::Style::Main);
    EXPECT_FALSE(lobby.create_button.Active());
    EXPECT_EQ(lobby.detail_text->Object().Parent(), lobby.detail_gob.Get())
        << "what is in a group stays there";
    EXPECT_EQ(lobby.detail_text->CurrentStyle().lines, 2);

    EXPECT_EQ(PlaceOf(*lobby.seat->name_text), (Rect{140, 110, 180, 30}));
    EXPECT_EQ(lobby.seat->name_text->Value(), "晨星");
    EXPECT_EQ(PictureLoader::Of(*lobby.seat->head_image).Address(), "hero/600100");

    const Text& heading = *lobby.Object().Find("card/heading")->Get<Text>();
    EXPECT_EQ(heading.Value(), "大厅 Lobby");
    EXPECT_EQ(heading.CurrentStyle(),
              (Text::Style{.size = 28, .color = Hex(0xff8000), .align_x = AlignX::Right}));
    EXPECT_EQ(lobby.Object().Find("window"), nullptr);
}

TEST_F(LayoutFileTest, PinsHoldOnToTheEdgesOfLargerScreens) {
    LobbyUI& lobby = Make(R"(screen frame=none
create_button at=1100,650,160,48 pin=bottom-right
join_button   at=20,20,160,48    pin=top-left
room_input    at=100,300,1080,48 pin=wide
seat          at=540,100,200,200
+panel strip  at=20,400,600,48    pin=0,0.75
+panel half   at=1100,20,160,300  pin=1,1,0.5,1
)");
    Area& area = *Area::Of(lobby.Object());
    area.SetLayout({.size = {1600, 900}});
    area.Settle();
    runtime.Frame();
    // The screen lies 160 to the left and 90 above the one it was made for.
    EXPECT_EQ(PlaceOf(*lobby.create_button), (Rect{1260, 740, 160, 48}));
    EXPECT_EQ(PlaceOf(*lobby.join_button), (Rect{-140, -70, 160, 48}));
    EXPECT_EQ(PlaceOf(*lobby.room_input), (Rect{-60, 300, 1400, 48}));
    EXPECT_EQ(PlaceOf(*lobby.seat), (Rect{540, 100, 200, 200}));
    EXPECT_EQ(PlaceOf(*lobby.Object().Find("strip")->Get<Graphic>()), (Rect{-140, 400, 840, 48}));
    EXPECT_EQ(PlaceOf(*lobby.Object().Find("half")->Get<Graphic>()), (Rect{1260, -70, 160, 390}));
}

TEST_F(LayoutFileTest, ANoticeIsAsHighAsTheViewThatFillsItNeeds) {
    LobbyUI& lobby = Make(R"(screen frame=none
+notice card            at=100,100,300,400
    seat                at=0,0,300,400 pin=fill
        +column rows    at=20,50,260,330 pin=fill gap=10
            name_text   at=0,0,260,30
            join_button at=0,0,260,40
)");
    EXPECT_EQ(Area::Of(*lobby.Object().Find("card"))->Size(), (Vec2{300, 50 + 30 + 10 + 40 + 20}));
}

TEST_F(LayoutFileTest, WhatIsNotInTheFileIsLaidOutAsUsual) {
    LobbyUI& lobby = Make("join_button text=Go\n");
    EXPECT_EQ(lobby.join_button->Label(), "Go");
    EXPECT_TRUE(lobby.Object().Find("window"));
    const Rect window = PlaceOf(*lobby.Object().Find("window")->Get<Graphic>());
    EXPECT_TRUE(window.Contains(PlaceOf(*lobby.room_input).Center()));
}

TEST_F(LayoutFileTest, CountsWhereverItsViewIsUsed) {
    ASSERT_TRUE(WriteTextFile(folder / "assets/lobby/SeatItem.layout", R"(screen size=200,90
head_image at=10,10,70,70
name_text  at=90,10,100,70 font=20
)"));
    LobbyUI& lobby = Make("seat\n    name_text text=晨星 color=note\n");
    EXPECT_EQ(Area::Of(lobby.seat->Object())->Size(), (Vec2{200, 90}));
    EXPECT_EQ(Area::Of(lobby.seat->head_image->Object())->Size(), (Vec2{70, 70}));
    EXPECT_EQ(lobby.seat->name_text->Value(), "晨星");
    EXPECT_EQ(lobby.seat->name_text->CurrentStyle().size, 20);
    EXPECT_EQ(lobby.seat->name_text->TextColor(), look::note);
}

TEST_F(LayoutFileTest, WordsOfTheOwnFolderNameItsWidgetsFirst) {
    ASSERT_TRUE(
        WriteTextFile(folder / "assets/base/words.txt", "join 加入 entry-door\ncreate 创建\nroom 房间\n"));
    ASSERT_TRUE(WriteTextFile(folder / "assets/templates/words.txt", "# of this test's folder\njoin 入座\n"));
    ASSERT_TRUE(WriteTextFile(folder / "assets/tower/words.txt", "create 筑塔\n"));
    LobbyUI& lobby = Make("");
    EXPECT_EQ(lobby.join_button->Label(), "入座");
    EXPECT_EQ(lobby.create_button->Label(), "创建");
}

TEST_F(LayoutFileTest, MistakesAreNamedAndTheRestCounts) {
    const char* const mistakes[][2] = {
        {"jion_button text=a", "LobbyUI.layout:2: the view has no widget named jion_button"},
        {"+pannel card at=1,2,3,4", "LobbyUI.layout:2: nothing is called +pannel"},
        {"join_button at=1,2,x,4", "LobbyUI.layout:2: join_button can't have at=1,2,x,4"},
        {"join_button at=1,2,3", "can't have at=1,2,3"},
        {"join_button at=1,2,3e9,4", "can't have at=1,2,3e9,4"},
        {"join_button at=1,2,nan,4", "can't have at=1,2,nan,4"},
        {"join_button at=1,2,3,4 pin=middle", "can't have pin=middle"},
        {"join_button at=1,2,3,4 pin=0.6,0.2", "can't have pin=0.6,0.2"},
        {"join_button at=1,2,3,4 pin=0,1,0.5", "can't have pin=0,1,0.5"},
        {"join_button style=golden", "can't have style=golden"},
        {"join_button lines=2", "can't have lines=2"},
        {"join_button colour=#ffffff", "can't have colour=#ffffff"},
        {"detail_text color=#ffff", "can't have color=#ffff"},
        {"join_button text=\"a", "LobbyUI.layout:2: a quotation mark is missing"},
        {"join_button text", "LobbyUI.layout:2: a name must be followed by = and a value"},
        {"screen tips_type=many", "screen can't have tips_type=many"},
        {"screen frame=thick", "screen can't have frame=thick"},
        {"screen backdrop=sea", "screen can't have backdrop=sea"},
        {"screen no_such_field=1", "screen can't have no_such_field=1"},
    };
    for (const auto& [line, message] : mistakes) {
        const LogCapture told;
        LobbyUI& lobby = Make(Concat("\n", line, "\n    +text below text=x\ncreate_button text=Fine\n"));
        EXPECT_EQ(told.Count(LogLevel::Warning), 1) << line;
        EXPECT_EQ(told.Count(LogLevel::Warning, message), 1) << line << ": " << told.Lines().back().message;
        EXPECT_EQ(lobby.create_button->Label(), "Fine") << line;
        EXPECT_TRUE(lobby.Object().Find("window")) << line;
        lobby.Object().DestroyNow();
    }
}

// Somebody may have replaced the file on the device.
TEST_F(LayoutFileTest, AnyBytesAtAllLeaveAScreen) {
    uint32_t state = 7;
    const std::string_view pieces[] = {
        "join_button ", "+text ",      "at=",       "1,2,3,4 ",   "\n",      "    ",     "\"", "=",
        "pin=fill ",    "screen ",     "size=",     "1e39,",      "\t",      "seat ",    "-",  "\xff\x80",
        "detail_gob ",  "style=none ", "figure=a ", "hidden=no ", "font=0 ", "+group a "};
    for (int round = 0; round < 60; ++round) {
        std::string text;
        for (int i = 0; i < 40; ++i) {
            state = state * 1664525 + 1013904223;
            text += pieces[(state >> 16) % std::size(pieces)];
        }
        LobbyUI& lobby = Make(text);
        EXPECT_TRUE(lobby.join_button) << text;
        EXPECT_EQ(log.Count(LogLevel::Error), 0) << text << log.Lines().back().message;
        lobby.Object().DestroyNow();
    }
}

}  // namespace

}  // namespace engine
