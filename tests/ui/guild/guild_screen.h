#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <vector>

#include "app/stores/people/guild.h"
#include "tests/ui/hearing_screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/guild/guild_ui.h"

namespace game {

// The guild's window in the hall, of a player with a guild or without one, with what the stores make of the
// server's answers.
class GuildScreenTest : public HearingScreenTest {
  protected:
    static constexpr int32_t self = 812, somebody = 90001;

    GuildScreenTest() {
        LoadScene("main");
        for (const Feature* feature : Features())
            RegisterHandlers(UDPNetManager::Instance(), feature->handlers, owner_);
    }

    // With somebody else, unless he is alone.
    static void Belong(GuildTitle title, bool is_alone = false) {
        const bool is_leader = title == GuildTitle::Leader;
        std::vector<S2C_GuildMember> members = {{.session_id = self, .title = static_cast<int32_t>(title)}};
        if (!is_alone) members.push_back({.session_id = somebody, .title = is_leader ? 3 : 1});
        BelongTo(members);
    }
    static void BelongTo(const std::vector<S2C_GuildMember>& members) {
        const auto leader = std::ranges::find(members, 1, &S2C_GuildMember::title);
        Store<Guild>().SetGuild(
            {.joined = true,
             .guild_info = {.guild_id = 5,
                            .guild_name = "夜灯",
                            .icon = "guild/lion",
                            .level = 1,
                            .join_condition = 1,
                            .leader_id = leader == members.end() ? 0 : leader->session_id}});
        Store<Guild>().guild_info.SetMemberDetail(members);
    }
    void Open(GUILD_PAGE page = GUILD_PAGE::NONE) {
        HallScreens::Open<GuildUI_V3>(
            [page](GuildUI_V3& window) { window.Open(Store<Guild>().HasGuild(), page); });
        ASSERT_TRUE(Wait([] { return HallScreens::Held<GuildUI_V3>().Active(); }));
        Frames();
    }
    void Frames() {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    }
    static GuildUI_V3& Window() { return *HallScreens::Held<GuildUI_V3>(); }
    static GuildMainUI_V3& Main() { return *Window().guild_main_UI3; }
    static MainSceneCanvasUI& Hall() { return *MainSceneCanvasUI::Instance(); }
    // From above, wherever they stand in the tree.
    template <class Row>
    std::vector<Row*> Rows(const engine::SceneObject& list) {
        Frames();
        std::vector<Row*> rows = RowsIn<Row>(list);
        std::ranges::sort(rows, std::greater(),
                          [](const Row* row) { return engine::Area::Of(row->Object())->ScreenRect().y; });
        return rows;
    }
    int64_t Asked(int32_t request) {
        const auto count = std::ranges::count(sent, request);
        sent.clear();
        return count;
    }
    template <class Control>
    void Touch(const Widget<Control>& control) {
        WaitForNextTap();
        ScreenTest::Touch(control);
    }

  private:
    struct Owner : engine::Referable {
    } owner_;
};

}  // namespace game
