#include <algorithm>

#include "app/stores/people/guild.h"
#include "app/stores/people/guild_war_db_manager.h"
#include "app/text/text_of.h"
#include "engine/render/world/camera.h"
#include "tests/ui/screen_test.h"
#include "ui/guild/war/field/guild_war_path_manager.h"
#include "ui/guild/war/field/guild_war_scene_canvas_ui.h"
#include "ui/guild/war/field/war_ways.h"

namespace game {
namespace {

using Paths = GuildWarPathManager;

constexpr int32_t our_guild = 101, their_guild = 102, own_city = 17, others_city = 2, free_city = 7;

class GuildWarFieldTest : public ScreenTest {
  protected:
    GuildWarFieldTest() {
        Store<Guild>().guild_info.guild_id = our_guild;
        map = {.guild_id = our_guild,
               .session_id = 812,
               .phase = 2,
               .qualification_flag = true,
               .guild_warfare_status = 3};
        map.guild_warfare_guild_infos = {{.guild_id = our_guild, .icon = "guild/icon/1"},
                                         {.guild_id = their_guild, .icon = "guild/icon/2"}};
        for (const auto& [city, guild] : {std::pair(1, 0), std::pair(own_city, our_guild),
                                          std::pair(others_city, their_guild), std::pair(free_city, 0)})
            map.guild_warfare_group_city_infos.push_back({.city_id = city, .guild_id = guild});
        for (const int32_t team : {0, 1, 2}) {
            map.ready_squad_infos.push_back({.hero_map = {{600100 + 100 * team, 1}},
                                             .location_city_id = own_city,
                                             .route_list = {own_city, free_city, others_city},
                                             .revive_time = now + 10'000,
                                             .team_status = team == 1 ? 6 : 4});
        }
    }
    ~GuildWarFieldTest() override { war.Clear(); }

    GuildWarSceneCanvasUI& Enter() {
        LoadScene(std::string(GuildWarSceneCanvasUI::scene));
        war.UpdateMapData(map);
        for (int frame = 0; frame < 90; ++frame) runtime.Frame();  // the eye comes down
        return *GuildWarSceneCanvasUI::Instance();
    }
    void Leave() {
        const auto gone = runtime.UnloadScene(std::string(GuildWarSceneCanvasUI::scene));
        runtime.Run([&] { return gone->Done(); });
    }
    static engine::Widget<GuildWarSceneCityAttach> LabelOf(int32_t city) {
        const SceneObject& labels = *GuildWarSceneCanvasUI::Instance()->labels_gob;
        for (const SceneObject* label : labels.Children()) {
            auto* attach = label->Get<GuildWarSceneCityAttach>();
            if (attach && label->Active() && attach->CityId() == city) return attach;
        }
        return {};
    }
    static engine::Vec2 PixelOf(int32_t city) {
        return engine::Camera::Main()->ToScreen(ways().Cities().at(city)).XY();
    }
    static const WarWays& ways() {
        static const WarWays all = [] {
            WarWays loaded;
            loaded.Load();
            return loaded;
        }();
        return all;
    }

    S2C_GuildWarfarePrepareInfo map;
    GuildWarDBManager& war = GuildWarDBManager::Instance();
};

// How many there are of each look, on the way between two cities.
ptrdiff_t Count(Paths& paths, Paths::Look look) {
    return std::ranges::count(paths.ArrowsAt(1'000'000), look, &Paths::GuildWarPathArrow::look);
}

TEST_F(GuildWarFieldTest, TeamsOfOneLookShareTheArrowsOfALeg) {
    constexpr int64_t long_ago = 0, now = 1'000'000;
    Paths paths(ways());
    const std::vector<int32_t> one = {own_city, free_city}, on = {own_city, free_city, others_city},
                               elsewhere = {own_city, 8};
    paths.Clear();
    paths.ShowPathEffect(Paths::Look::Mate, one, long_ago);
    const ptrdiff_t on_a_leg = Count(paths, Paths::Look::Mate);
    EXPECT_GT(on_a_leg, 2);
    paths.ShowPathEffect(Paths::Look::Mate, one, now - 100);
    EXPECT_EQ(Count(paths, Paths::Look::Mate), on_a_leg);
    EXPECT_EQ(Count(paths, Paths::Look::Other), 0);
    paths.ShowPathEffect(Paths::Look::Other, one, long_ago);
    EXPECT_EQ(Count(paths, Paths::Look::Mate), on_a_leg);
    EXPECT_GT(Count(paths, Paths::Look::Other), 2);
    paths.ShowPathEffect(Paths::Look::Mate, on, long_ago);
    EXPECT_GT(Count(paths, Paths::Look::Mate), on_a_leg);

    // The next leg begins when the first arrows have come there.
    paths.Clear();
    const float length = ways().Legs()[static_cast<size_t>(ways().Find(own_city, free_city))].Length();
    const auto there = static_cast<int64_t>(length * 100);
    paths.ShowPathEffect(Paths::Look::Own, on, now - there);
    const auto first_leg = Count(paths, Paths::Look::Own);
    paths.Clear();
    paths.ShowPathEffect(Paths::Look::Own, on, now - there - 700);
    EXPECT_GT(Count(paths, Paths::Look::Own), first_leg);

    // Who has changed his mind leaves none behind.
    paths.Clear();
    paths.ShowPathEffect(Paths::Look::Own, elsewhere, long_ago);
    for (const auto& arrow : paths.ArrowsAt(now)) EXPECT_LT(arrow.spot.place.x, 1) << "8 lies in the west";
}

TEST_F(GuildWarFieldTest, LabelsTellWhoseACityIs) {
    Enter();
    ASSERT_TRUE(LabelOf(own_city) && LabelOf(others_city) && LabelOf(free_city));
    EXPECT_NE(LabelOf(own_city)->zone_image->Tint(), LabelOf(others_city)->zone_image->Tint());
    EXPECT_TRUE(LabelOf(others_city)->emblem_gob.Active());
    EXPECT_FALSE(LabelOf(free_city)->emblem_gob.Active());
    EXPECT_EQ(LabelOf(free_city)->zone_image->Tint(), engine::Color());

    war.UpdateCityGuildData({.city_id = free_city, .guild_id = our_guild});
    EXPECT_TRUE(LabelOf(free_city)->emblem_gob.Active());
    EXPECT_EQ(LabelOf(free_city)->zone_image->Tint(), LabelOf(own_city)->zone_image->Tint());
}

TEST_F(GuildWarFieldTest, EachStatusOfAPhaseHasATitle) {
    struct Case {
        int32_t phase, status;
        const char* text;  // null: none
    };
    for (const auto& [phase, status, text] :
         {Case{1, 1, "SYSTEM_TIPS_947"}, Case{2, 3, "SYSTEM_TIPS_952"}, Case{4, 3, "SYSTEM_TIPS_958"},
          Case{5, 0, "SYSTEM_TIPS_946"}, Case{4, 0, nullptr}, Case{6, 1, nullptr}, Case{0, 2, nullptr}}) {
        EXPECT_EQ(GuildWarSceneCanvasUI::RefreshGuildWarState(phase, status), text ? TextOf(text) : "")
            << phase << ", " << status;
    }
}

TEST_F(GuildWarFieldTest, ProtectionEndsByTheClock) {
    Enter();
    war.UpdateCityGuildData({.city_id = free_city, .guild_id = our_guild, .protection_time = now + 5'000});
    runtime.Frame();
    EXPECT_TRUE(LabelOf(free_city)->repair.Active());
    now += 5'001;
    runtime.Frame();
    EXPECT_FALSE(LabelOf(free_city)->repair.Active());
}

TEST_F(GuildWarFieldTest, AnOwnTeamIsSeenOnItsWayUntilItArrives) {
    const GuildWarSceneCanvasUI& canvas = Enter();
    const auto seen = [&] {
        std::vector<std::string> numbers;
        for (const SceneObject* label : canvas.labels_gob->Children()) {
            const auto* icon = label->Get<GuildWarScenePathAttachIcon>();
            if (icon && label->Active() && label->Position().x > 0)
                numbers.push_back(icon->order_text->Value());
        }
        return numbers;
    };
    EXPECT_EQ(seen(), std::vector<std::string>{"2"}) << "the others rest";
    now += 10'001;
    runtime.Frame();
    EXPECT_TRUE(seen().empty());
}

TEST_F(GuildWarFieldTest, ATouchFindsTheCityOrItsName) {
    GuildWarSceneCanvasUI& canvas = Enter();
    const engine::Vec2 seen = PixelOf(own_city);
    EXPECT_EQ(canvas.CityAt(seen), own_city);
    const SceneObject& name = *LabelOf(free_city)->bottom_gob;
    EXPECT_EQ(canvas.CityAt(engine::Area::Of(name)->ScreenRect().Center()), free_city);
    EXPECT_EQ(canvas.CityAt((PixelOf(own_city) + PixelOf(others_city)) / 2), 0);
    canvas.CloseScene();
    EXPECT_FALSE(canvas.IsOpendSence());
    EXPECT_EQ(canvas.CityAt(seen), 0);
    canvas.OpenScene();
    EXPECT_TRUE(canvas.IsOpendSence());
}

TEST_F(GuildWarFieldTest, TheMapIsPulledAlsoByItsLabels) {
    Enter();
    const engine::Vec2 city = PixelOf(own_city);
    const engine::Vec2 finger = engine::Area::Of(*LabelOf(own_city)->bottom_gob)->ScreenRect().Center();
    Hold(finger);
    for (int step = 1; step <= 10; ++step) Hold(finger + engine::Vec2{-9, 6} * static_cast<float>(step));
    EXPECT_LT(Distance(PixelOf(own_city) - city, engine::Vec2{-90, 60}), 10);
    Hover(finger);
}

TEST_F(GuildWarFieldTest, ANewPhaseBeginsWithoutAMap) {
    Enter();
    war.UpdatePhaseData({.phase = 3});
    runtime.Frame();
    EXPECT_FALSE(LabelOf(own_city));
    war.UpdateMapData(map);
    runtime.Frame();
    EXPECT_TRUE(LabelOf(own_city));
}

TEST_F(GuildWarFieldTest, TheEyeComesBackToWhereItWas) {
    GuildWarSceneCanvasUI& canvas = Enter();
    const engine::Vec2 at_first = PixelOf(own_city);
    canvas.MoveTo(1);
    for (int frame = 0; frame < 60; ++frame) runtime.Frame();
    const engine::Vec2 moved = PixelOf(own_city);
    EXPECT_GT(Distance(moved, at_first), 50);
    Leave();
    Enter();
    EXPECT_LT(Distance(PixelOf(own_city), moved), 2);
}

}  // namespace
}  // namespace game
