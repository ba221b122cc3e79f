#include <gtest/gtest.h>

#include "base/make.h"
#include "battle/combat/heroes/pet_manager.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/time_utils.h"
#include "tests/battle/test_battle.h"

namespace game {
namespace {

using engine::Fixed;
using engine::FixedVec2;

TEST(Pet, WalksWhereItIsSent) {
    TestBattle battle;
    const engine::Shared<BasicPet> pet = battle.Do([] {
        PetManager::Instance().RegisterSM(tolvi::Make<BasicPet>(1, 900001, true));
        PetManager::Instance().RegisterSM(tolvi::Make<BasicPet>(1, 900001, false));
        return PetManager::Instance().GetPet(1);
    });
    EXPECT_TRUE(pet->is_blue_team);
    tolvi::navmesh::TSPath path;
    path.pathNodes = {{{0, 0, 0}}, {{1, 0, 0}}};
    const auto send = [&] {
        battle.Do([&] { EVENT_DEFINE::SEND_PET_MOVE(1).Raise(path); });
        battle.Play(1);
    };
    send();  // no way was found
    EXPECT_TRUE(pet->IsState(BasicPet::PET_STATE_INIT));
    path.pathType = tolvi::navmesh::PathResultType::Valid;
    path.owner_smid = 1;
    send();
    EXPECT_EQ(pet->pet_pos2d, (FixedVec2{TimeUtils::dt * 3, 0}));
    battle.Play(9);
    EXPECT_EQ(pet->pet_pos2d, (FixedVec2{1, 0}));
    battle.Play(1);
    EXPECT_TRUE(pet->IsState(BasicPet::PET_STATE_IDLE));
}

}  // namespace
}  // namespace game
