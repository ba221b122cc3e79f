/*
 * Plays scripted messages of two players in two modes and checks who counts as gone and how many
 * tips are shown.
 */
#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "battle/players/lost_players.h"
#include "config/constants/shared_events.h"
#include "tests/battle/test_battle.h"

namespace game {
namespace {

// Players have neither phrases there nor a command to leave with.
TEST(Chatter, TowersAndLastStandsTellWhichMateIsGone) {
    for (const GameMode mode : {GameMode::tower, GameMode::bsyz}) {
        std::vector<std::string> told;
        const engine::Callback<void(std::string)> hear = [&](const std::string& text) {
            told.push_back(text);
        };
        TestBattle battle({.mode = mode, .players = 2});
        battle.Do([&] { EVENT_DEFINE::TIPS.Listen(hear); });
        battle.Script("1 2 102 17\n3 2 102 18\n5 2 25\n7 1 102 18\n7 2 102 3");
        // Each step plays two frames. Player 2 is gone after 17, back after 18 and gone again
        // after command 25. In frame 7 player 1 sends 18 and player 2 sends 3; neither changes the
        // answer or adds a tip, so three tips remain.
        std::vector<bool> is_gone;
        for (int step = 0; step < 4; ++step) {
            battle.Play(2);
            battle.Do([&] { is_gone.push_back(LostPlayers::Instance().Has(2)); });
        }
        EXPECT_EQ(is_gone, std::vector<bool>({true, false, true, true}));
        EXPECT_EQ(told.size(), 3u) << "nothing of the player himself, and no phrases";
    }
}

}  // namespace
}  // namespace game
