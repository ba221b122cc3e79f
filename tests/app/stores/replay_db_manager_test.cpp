#include "app/stores/progress/replay_db_manager.h"

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "base/serialization/byte_buf.h"
#include "base/utils.h"
#include "config/constants/define.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

class ReplayTest : public StoreTest {
  protected:
    S2C_GVEBattleResult Battle(int32_t level) {
        const S2C_ReplayData frames{.start_time = 7, .battle_count_frame = 900};
        tolvi::ByteBuf bytes(frames.bit_length());
        frames.write(bytes);
        return {.replay_frame = {.length = bytes.WriterIndex(),
                                 .data = tolvi::Utils::ByteArrayToGZip(bytes.GetRaw())},
                .level = level};
    }
    bool Save(int32_t battle_id, int32_t level) {
        return replays.AddGveReplayData(1, 2, battle_id, true, {812}, {{812, {{600100, 3}}}}, Battle(level));
    }
    std::string Folder() const {
        return DEFINE::GVE_REPLAY_SAVE_FILE_PATH() + std::to_string(Store<UserCurrentDBVO>().session_id);
    }
    std::string Index() const { return Folder() + "/gve_replay_dict"; }

    ReplayDBManager& replays = ReplayDBManager::Instance();
    S2C_GVEBattleResult found;
};

TEST_F(ReplayTest, KeepsTheFirstOfEachBattle) {
    EXPECT_TRUE(Save(5, 3));
    EXPECT_TRUE(Save(5, 4));
    ASSERT_TRUE(replays.TryGetGveReplayFrameData(5, found));
    EXPECT_EQ(found.level, 3);
    const ReplayDataVO replay = replays.GetGVEReplayDict().gve_replay_dict.At("5");
    EXPECT_EQ(replay.battle_count_frame, 900);
    EXPECT_EQ(replay.gve_team_ids.At(812).at(0).star, 3);
    S2C_PVPBattleResult other;
    EXPECT_FALSE(replays.TryGetReplayFrameData(5, other)) << "of another kind";

    replays.DeleteGVEReplayData(5);
    EXPECT_FALSE(replays.TryGetGveReplayFrameData(5, found));
    EXPECT_EQ(engine::ListFiles(Folder()).size(), 1) << "the index";
}

TEST_F(ReplayTest, DamageCostsNoMoreThanWhatItHas) {
    ASSERT_TRUE(Save(5, 3));
    const std::string name = replays.GetGVEReplayDict().gve_replay_dict.At("5").file_name;
    engine::WriteTextFile(Folder() + "/" + name, "no battle");
    EXPECT_FALSE(replays.TryGetGveReplayFrameData(5, found));
    engine::WriteTextFile(Index(), "{\"gve_replay_dict\":{\"6\":{\"file_name\":\"../812/" + name + "\"}}}");
    EXPECT_FALSE(replays.TryGetGveReplayFrameData(6, found)) << "leads out of the folder";
    engine::WriteTextFile(Index(), "{\"gve_replay");
    EXPECT_TRUE(Save(7, 4));
    EXPECT_TRUE(replays.TryGetGveReplayFrameData(7, found));

    // A disk that takes nothing.
    ++Store<UserCurrentDBVO>().session_id;
    engine::WriteTextFile(Folder(), "");
    EXPECT_FALSE(Save(8, 5));
    EXPECT_FALSE(replays.TryGetGveReplayFrameData(8, found));
}

}  // namespace
}  // namespace game
