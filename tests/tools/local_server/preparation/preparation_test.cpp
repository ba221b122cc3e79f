/*
 * Tests what players prepare before a battle: presets with pet, map skin, accessories and team,
 * and the skill they bring. Guests send their choices as messages, then meet and begin a battle,
 * and the state that the battle starts with is compared with the choices. Presets for duels are a
 * list apart from the others. The order matters: a preset counts only once it's the one in use,
 * and all of it has to be chosen before the battle begins.
 */
#include "tools/local_server/preparation/preparation.h"

#include <gmock/gmock.h>

#include "net/messages/battle.h"
#include "net/messages/gve_records.h"
#include "net/messages/heroes.h"
#include "net/messages/items.h"
#include "net/messages/line_ups.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/preparation/refusals.h"

namespace game {
namespace {

using testing::ElementsAre;

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t wolf = 900021, snow = 1200002;
constexpr int32_t recruits = 1, gold = 3, souls = 7, recruits_card = 100601;  // skills, and the card of one

struct PreparationTest : Together {
    // What is refused; 0 when it's done.
    int32_t Set(Guest& player, int32_t preset, SET_TYPE type, PRESET_TYPE setting = {}, int32_t value = 0,
                const std::string& name = {}) {
        // Clears away earlier messages, so that a refusal or a list found below belongs to this
        // request.
        player.Listen();
        player.Ask(ask::GVE_SET_PREPARE_PRESETS, {.current_presets_index = preset,
                                                  .name = name,
                                                  .set_map = {{static_cast<int32_t>(setting), value}},
                                                  .set_type = static_cast<int32_t>(type)});
        const std::vector<int32_t> told = player.Listen();
        // Only asks whether there is an error among the messages; a refusal is a result here and
        // doesn't fail the test.
        if (testing::Value(told, testing::Contains(answer::GVE_SET_PREPARE_PRESETS_ERROR.id)))
            return player.Told(answer::GVE_SET_PREPARE_PRESETS_ERROR).error_code;
        EXPECT_THAT(told, testing::Contains(answer::GVE_GET_PREPARE_PRESETS.id)) << "screens want the list";
        return 0;
    }
    // Finds the player in the packed data that starts the battle, as that player himself was told
    // it. If he's missing, the test fails but goes on with an empty state.
    S2C_RoomPlayerState InBattle(const Guest& player) const {
        for (const auto& one : player.ToldPacked<S2C_ReadyFinishData>(answer::READY_FINISH).players) {
            if (one.player.session_id == player.id) return one.player;
        }
        ADD_FAILURE() << "he isn't there";
        return {};
    }
};

TEST_F(PreparationTest, TheNextBattleHasWhatThePresetInUseSays) {
    EXPECT_EQ(Set(anna, 1, SET_TYPE::PRESET, PRESET_TYPE::PET_SKIN, wolf), 0);
    EXPECT_EQ(Set(anna, 1, SET_TYPE::PRESET, PRESET_TYPE::MAP_SKIN, snow), 0);
    EXPECT_EQ(Set(anna, 1, SET_TYPE::PRESET, PRESET_TYPE::PET_EQUIP, 2), 0);
    // The three settings above went to preset 1 while another one was in use. From here on it's
    // the one that counts.
    EXPECT_EQ(Set(anna, 1, SET_TYPE::SET_PAGE), 0);
    EXPECT_EQ(anna.Told(answer::PACKAGE_GVE_PET_SYNC).now_pet_id, wolf) << "he comes along everywhere";
    EXPECT_EQ(PresetInUse(service.For(anna.id), GameMode::pvp_1v1, PRESET_TYPE::PET_SKIN), wolf)
        << "until another one is chosen for duels";
    anna.Ask(ask::CHANGE_PLAYER_SKILL, {.skill_id = gold});

    Meet();
    Begin();
    const S2C_RoomPlayerState self = InBattle(anna);
    EXPECT_EQ(self.pet.pet_id, wolf);
    EXPECT_EQ(self.map_skin.id, snow);
    EXPECT_EQ(self.skill_info.id, gold);
    EXPECT_FALSE(self.skill_info.is_skill_card);
    const auto buffs = [](const S2C_RoomPlayerState& player) {
        std::vector<int32_t> all;
        // Only the first buff of each piece is looked at; a piece without any makes at() throw.
        for (const S2C_GveEquipBattle& piece : player.equips) all.push_back(piece.buffs.at(0).buf);
        return all;
    };
    // The sets count from 0, so the 2 chosen above is the third one. Ben has chosen nothing and
    // has set 0.
    EXPECT_THAT(buffs(self), ElementsAre(2103, 2104)) << "the third set of his accessories";
    EXPECT_THAT(buffs(InBattle(ben)), ElementsAre(2103, 2102)) << "the first one";
    // The value is in millionths: 25,000 of 1,000,000 are 0.025.
    EXPECT_EQ(self.equips[0].buffs[0].val, 25'000) << "2.5%";
    EXPECT_EQ(InBattle(ben).skill_info.id, souls) << "what everybody begins with";
}

TEST_F(PreparationTest, BothSeeAtOnceWhichPetHeBringsToADuel) {
    MeetToDuel();
    anna.Ask(ask::PVP_SET_PREPARE_PRESETS, {.set_map = {{static_cast<int32_t>(PRESET_TYPE::PET_SKIN), wolf}},
                                            .set_type = static_cast<int32_t>(SET_TYPE::PRESET)});
    // Both guests are told the same list, with anna in the first place, and only her pet has
    // changed.
    for (const Guest* player : {&anna, &ben}) {
        const auto there = player->Told(answer::PVP_UPDATE_ROOM_INFO).player_state_list;
        ASSERT_EQ(there.size(), 2);
        EXPECT_EQ(there[0].pet.pet_id, wolf);
        EXPECT_NE(there[1].pet.pet_id, wolf);
    }
}

TEST_F(PreparationTest, NobodyTakesAlongWhatHeHasNot) {
    constexpr auto not_his_own = static_cast<int32_t>(refused::NotHisOwn);
    constexpr auto no_preset = static_cast<int32_t>(refused::NoSuchPreset);
    // The pet of the last two cases was accepted in another test, so there it's the number of the
    // preset that is refused. -1 is a valid choice for the team but not for every setting.
    const struct {
        int32_t preset;
        PRESET_TYPE setting;
        int32_t value, refused;
    } cases[] = {
        {0, PRESET_TYPE::PET_SKIN, 900026, not_his_own}, {0, PRESET_TYPE::MAP_SKIN, 1200099, not_his_own},
        {0, PRESET_TYPE::MY_TEAM, 3, not_his_own},       {0, PRESET_TYPE::MY_TEAM, -1, 0},
        {0, PRESET_TYPE::ENDDLESS, -1, not_his_own},     {3, PRESET_TYPE::PET_SKIN, wolf, no_preset},
        {-1, PRESET_TYPE::PET_SKIN, wolf, no_preset},
    };
    for (const auto& one : cases)
        EXPECT_EQ(Set(anna, one.preset, SET_TYPE::PRESET, one.setting, one.value), one.refused) << one.value;
    EXPECT_EQ(Set(anna, 3, SET_TYPE::SET_PAGE), no_preset);
    EXPECT_EQ(Set(anna, 0, SET_TYPE::RENAME, {}, 0, "守岭五人"), 0);
    // A name left out is refused, and the one given before stays, as the next line shows.
    EXPECT_EQ(Set(anna, 0, SET_TYPE::RENAME), static_cast<int32_t>(refused::BadName));
    EXPECT_EQ(anna.Told(answer::GVE_GET_PREPARE_PRESETS).presets_info_array[0].name, "守岭五人");
    anna.Ask(ask::PVP_GET_PREPARE_PRESETS);
    EXPECT_EQ(anna.Told(answer::PVP_GET_PREPARE_PRESETS).presets_info_array[0].name, "empty")
        << "duels have their own";
}

TEST_F(PreparationTest, ASkillOfCardsCostsOneForEachBattle) {
    anna.Ask(ask::CHANGE_PLAYER_SKILL, {.skill_id = recruits});
    // The refused choice leaves the skill he had.
    EXPECT_EQ(anna.Told(answer::BATTLE_SKILL_ALL_MAP).now_skill_id, souls) << "he has no card";
    players.Change(anna.id, [](Player& player) {
        player.items.item_package = {{.id = "card", .pid = recruits_card, .num = 1}};
    });
    anna.Ask(ask::CHANGE_PLAYER_SKILL, {.skill_id = recruits});
    // A duel doesn't use up the card. If it did, the battle below would start without the skill.
    SpendSkillCard(service.For(anna.id), GameMode::pvp_1v1);  // where nobody brings one
    Meet();
    Begin();
    EXPECT_EQ(InBattle(anna).skill_info.id, recruits);
    EXPECT_TRUE(InBattle(anna).skill_info.is_skill_card);
    // The only card was spent when the battle began, and its entry is removed instead of staying
    // with 0.
    EXPECT_TRUE(anna.Told(answer::PACKAGE_BASE_SYNC).item_package.empty());
    EXPECT_EQ(SkillInUse(service.For(anna.id), GameMode::gve).id, -1) << "the next battle is without it";
}

}  // namespace
}  // namespace game
