// A climb of the tower from the hall to its end, by hand, against the server.
#include <algorithm>
#include <functional>
#include <set>
#include <string>
#include <vector>

#include "app/states/state_events.h"
#include "app/stores/tower/tower_db_manager.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "engine/render/world/camera.h"
#include "engine/ui/control.h"
#include "engine/ui/pointer.h"
#include "tests/app/road/client_test.h"
#include "ui/battle/battle_stage.h"
#include "ui/battle/field/battle_field.h"
#include "ui/tower/tower_main_ui.h"

namespace game {
namespace {

using engine::SceneObject;

struct TowerRoadTest : ClientTest {
    // Where a control can be touched whose path ends like this; the first one that can.
    static bool Find(std::string_view path, engine::Vec2& place) {
        bool is_found = false;
        const std::function<void(SceneObject&)> look = [&](SceneObject& object) {
            if (is_found || !object.Active()) return;
            const auto* control = object.Get<engine::Control>();
            if (control && control->Visible() && control->Interactable() && object.Path().ends_with(path)) {
                place = engine::Area::Of(object)->ScreenRect().Center();
                is_found = IsReached(object);
            }
            for (SceneObject* child : object.Children()) look(*child);
        };
        for (engine::Canvas* canvas : engine::Canvas::All()) look(canvas->Object());
        return is_found;
    }

    // What somebody touches who wants to get up, the first that can be touched. Answers what it was.
    std::string Move() {
        static constexpr std::string_view wishes[] = {
            "error_ui/card/close_button",
            "continueUI/card/btn_confirm",  // asked when "new" was touched before "continue" had its answer
            "collectRewardUI/card/close_button",
            "chapterChangeUI/close_button",
            "btn_close",
            "resources_tip/reward_gob/confirm_button",  // what it has brought lies over the result
            "btn_continue",
            waiting_hero,
            "btn_start_battle",
            "battleFinishUI/card/close_button",
            "get_button",
            "battleResultUI/card/back_button",
            "recruit_button",
            "give_up_button",
            "continue_button",
            "chooseUI/choose_button",
            "eventUI/item_parent/item_template(Clone)/choose_button",
            "shopUI/card/leave_button",
            "btn_choose",
            "start_battle_button",
            "difficulty_template(Clone)/choose_button",
            "single_continue_challenge_button",
            "single_new_challenge_button",
            "warHeroUI/start_button",
            "into_button",
        };
        for (const std::string_view wish : wishes) {
            engine::Vec2 place;
            if (!Find(wish, place)) continue;
            wish == waiting_hero ? Place(place) : Tap(place);
            return std::string(wish);
        }
        return TouchNode() ? "a node" : "";
    }
    static constexpr std::string_view waiting_hero = "cards/content/card(Clone)/face/hero_item_button";
    // Pulls a hero onto a free pad, if there is one.
    void Place(engine::Vec2 card) {
        if (!engine::Camera::Main()) return;
        for (const BattleField::Pad& pad : BattleField::Instance().Pads()) {
            if (!PlayerInGameManager::Instance()->ThisDitaiCanPut(pad.index)) continue;
            const engine::Vec2 to = engine::Camera::Main()->ToScreen(pad.place).XY();
            Hold(card);
            for (const float share : {0.5f, 1.0f}) Hold(card + (to - card) * share);
            return Hover(to);
        }
    }
    // One that glows.
    bool TouchNode() {
        engine::Vec2 place;
        const auto* hall = MainSceneCanvasUI::Instance();
        bool is_touched = false;
        const std::function<void(SceneObject&)> look = [&](SceneObject& object) {
            if (is_touched || !object.Active()) return;
            if (object.Name() == "next_step_gob") {
                place = engine::Area::Of(*object.Parent()->Find("choose_button"))->ScreenRect().Center();
                Tap(place);
                is_touched = true;
                return;
            }
            for (SceneObject* child : object.Children()) look(*child);
        };
        if (hall) look(const_cast<SceneObject&>(hall->Object()));
        return is_touched;
    }

    // Up to the end of a climb. Between two moves the test may do something.
    bool Climb(const std::function<void(const std::string& last)>& between = {}) {
        EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_TOWER_MAIN");  // the hall has no way there yet
        int frame = 0;
        bool is_over = false;
        return Await(
            [&] {
                if (CurrentState::Is("GAME_STATE_PLAYING")) {
                    LocalServerManager::Instance().SetFrameDelay(30);
                    const BaseGameDataInBattleManager* battle =
                        BaseGameDataInBattleManager::Of(GameMode::tower);
                    // Nobody looks any more, so frames need no time.
                    if (battle && battle->IsFirstWaveKnown()) BattleStage::Instance().Clear();
                }
                if (++frame % 3 != 0) return is_over;
                const std::string last = Move();
                if (last == "battleFinishUI/card/close_button") is_over = true;
                if (!last.empty()) moves.push_back(last);
                if (between) between(last);
                return is_over;
            },
            200);
    }
    std::string Moves() const {
        std::string all;
        for (const std::string& move : moves) all += move + '\n';
        return all;
    }

    std::vector<std::string> moves;
};

TEST_F(TowerRoadTest, IsClimbedByHand) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    ASSERT_TRUE(Climb()) << Moves();
    const TowerDBManager& tower = TowerDBManager::Instance();
    EXPECT_GT(tower.challengeResultInfo.challengeResult.score_addition, 0);
    EXPECT_FALSE(tower.challengeResultInfo.is_result);
    ASSERT_TRUE(Await([&] { return !tower.has_single_progress && tower.score > 0; }));
    EXPECT_EQ(tower.score, tower.challengeResultInfo.challengeResult.score_addition);

    // Who follows an invitation from the last battle's result sees the end when he comes again.
    Game::Instance()->SetState("GAME_STATE_MAIN");
    ASSERT_TRUE(Settle());
    TowerDBManager::Instance().challengeResultInfo.is_result = true;
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_TOWER_MAIN");
    EXPECT_TRUE(Await([] { return HallScreens::Held<TowerMainUI>()->battleFinishUI.Active(); }));
}

// Whatever was on its way is lost, once for each kind of step. The way goes on, and nothing is gone.
TEST_F(TowerRoadTest, SurvivesACutAtEveryStep) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    std::set<std::string> cut;
    ASSERT_TRUE(Climb([&](const std::string& last) {
        if (!last.empty() && cut.insert(last).second) LoseConnection();
    })) << Moves();
    EXPECT_GT(cut.size(), 14u);
    const TowerDBManager& tower = TowerDBManager::Instance();
    ASSERT_TRUE(Await([&] { return !tower.has_single_progress && tower.score > 0; }));
    EXPECT_EQ(tower.score, tower.challengeResultInfo.challengeResult.score_addition);
}

}  // namespace
}  // namespace game
