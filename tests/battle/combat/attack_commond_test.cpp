#include "battle/combat/attack/attack_commond.h"

#include <gtest/gtest.h>

#include "battle/combat/soldiers/cache_bucket.h"

namespace game {
namespace {

TEST(AttackCommond, ThePoolGrowsAndReusesTheOldestFirst) {
    AttackCommondCacheBucket pool;
    AttackCommond& first = pool.Spawn();
    first.count = 3;
    for (int32_t id = 1; id < 4096; ++id) ASSERT_EQ(pool.Spawn().bucket_id, id);
    EXPECT_EQ(pool.Spawn().bucket_id, 4096);
    EXPECT_EQ(&pool.GetCommondByID(0), &first);  // growing moved nothing
    for (int32_t id = 4097; id < 8192; ++id) pool.Spawn();
    for (const int32_t id : {7, 0, 9}) pool.UnSpawn(id);
    EXPECT_EQ(pool.Spawn().bucket_id, 7);
    EXPECT_EQ(pool.Spawn().count, 3);  // as its last user left it
    pool.Clear();
    EXPECT_EQ(pool.Spawn().bucket_id, 0);
    EXPECT_THROW(pool.GetCommondByID(4096), std::out_of_range);
}

TEST(CacheBucket, GivesEachUnitCleanMemoryOfItsOwn) {
    CacheBucket<int32_t> memory(2, 3);
    EXPECT_EQ(memory.DequeueId(), 0);
    EXPECT_EQ(memory.DequeueId(), 1);
    const std::span<int32_t> first = memory.GetBucket(0);
    first[2] = 5;
    EXPECT_EQ(memory.DequeueId(), 2);  // more units than were expected
    EXPECT_EQ(memory.GetBucket(0).data(), first.data());
    memory.RecycleId(0);
    EXPECT_EQ(memory.DequeueId(), 3);
    EXPECT_EQ(memory.DequeueId(), 0);
    EXPECT_EQ(memory.GetBucket(0)[2], 0);
    EXPECT_THROW(memory.GetBucket(4), std::out_of_range);
}

TEST(AttackCommond, KindsShareFlags) {
    using Kind = AttackCommondUtils;
    constexpr int32_t hit = Kind::TYPE::PHYSIC | Kind::ACTION_TYPE::NORMAL | Kind::ACTION_MODE::NEAR;
    EXPECT_TRUE(Kind::CheckAttackType(hit | Kind::RANGE_TYPE::AOE, hit | Kind::RANGE_TYPE::SINGLE));
    EXPECT_FALSE(Kind::CheckAttackType(hit | Kind::CRITICAL_TYPE::YES, hit));
    EXPECT_TRUE(Kind::BUFF_TRY_ACTIVE(hit, Kind::TYPE::ALL | Kind::ACTION_TYPE::ALL));
    EXPECT_FALSE(Kind::BUFF_TRY_ACTIVE(hit, Kind::TYPE::ALL | Kind::ACTION_TYPE::SKILL));
    EXPECT_FALSE(Kind::HAS_TYPE(Kind::TYPE::PHYSIC, Kind::TYPE::MAGIC));
    int32_t changed = hit;
    Kind::SetCritical(changed, true);
    EXPECT_TRUE(Kind::IsCritical(changed));
    Kind::SetCritical(changed, false);
    EXPECT_EQ(changed, hit);
}

}  // namespace
}  // namespace game
