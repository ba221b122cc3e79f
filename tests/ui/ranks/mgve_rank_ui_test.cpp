#include "ui/mgve/mgve_rank_ui.h"

#include <gmock/gmock.h>

#include "app/trials/hear.h"
#include "engine/templates/view_template.h"
#include "net/messages/mgve.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"

namespace game {
namespace {

using testing::ElementsAre;

struct MGVERankUITest : ScreenTest {
    void GoOn() {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    }
    // Of each wave: what can be done with its reward.
    std::string Waves() {
        GoOn();
        std::string all;
        for (const MGVEWaveRewardItem* item : RowsIn<MGVEWaveRewardItem>(ranks.waveRewardUI->Object()))
            all += item->received_gob.Active() ? 'x' : item->btn_click.Active() ? 'o' : '-';
        return all;
    }

    MGVERankUI& ranks = engine::MakeView<MGVERankUI>(engine::SceneObject::Make("ranks", root));
};

TEST_F(MGVERankUITest, PaysForWavesThatWereReached) {
    game::Hear(S2C_MESSAGE_TYPE::MGVE_INFO, {.info = {.max_wave = 5, .received_wave_rewards = {2}}});
    EXPECT_EQ(Waves().substr(0, 3), "xo-");
    Press(RowsIn<MGVEWaveRewardItem>(ranks.waveRewardUI->Object())[1]->btn_click);
    EXPECT_EQ(sent.back(), C2S_MESSAGE_TYPE::MGVE_RECEIVE_WAVE_REWARDS.id);
    game::Hear(S2C_MESSAGE_TYPE::MGVE_RECEIVE_WAVE_REWARDS,
               {.info = {.max_wave = 5, .received_wave_rewards = {2, 4}}});
    EXPECT_EQ(Waves().substr(0, 3), "xx-");
}

TEST_F(MGVERankUITest, ALateListOfAllServersIsNotThatOfThisOne) {
    game::Hear(S2C_MESSAGE_TYPE::MGVE_INFO,
               {.rank_list = {.rank_list = {{.session_id = 5, .name = "云归处", .wave_index = 9}}}});
    const auto names = [&] {
        GoOn();
        std::vector<std::string> all;
        for (const RankFace* face : RowsIn<RankFace>(ranks.board->Object()))
            all.push_back(face->name_text->Value());
        return all;
    };
    EXPECT_THAT(names(), ElementsAre("云归处", "晨星"));
    ranks.SetPage(MGVERankUI::full_server);
    ranks.SetPage(MGVERankUI::current_server);
    game::Hear(S2C_MESSAGE_TYPE::MGVE_ALL_SERVER_RANK_LIST,
               {.rank_list = {{.session_id = 6, .name = "阿檀"}}});
    EXPECT_THAT(names(), ElementsAre("云归处", "晨星"));
}

TEST(MGVERankScoreTest, HoldsADamageInFewDigits) {
    EXPECT_EQ(MGVERankUI::GetDamage(9999), engine::BigInt(9999));
    EXPECT_EQ(MGVERankUI::GetDamage(30'025), engine::BigInt(25'000));
    EXPECT_EQ(MGVERankUI::GetDamage(51'234), engine::BigInt(123'400'000));
}

}  // namespace
}  // namespace game
