#include "config/records/cards.h"
#include "net/messages/endless.h"
#include "net/messages/gve.h"
#include "net/messages/heroes_records.h"
#include "net/messages/items.h"
#include "net/messages/story.h"
#include "tests/tools/local_server/server_test.h"

namespace game {
namespace {

constexpr int32_t blue_hero = 603600;  // whom everybody has
constexpr int32_t whetstone = 100003, spirit_stone = 100004;

class HeroGrowth : public ServerTest {
  protected:
    // Whether it was done. What has changed is told before that.
    bool Ask(int32_t request, const Payload& data) {
        const std::vector<S2C_MessageVO> told = AskAll(request, data);
        const bool is_done = told.back().type == request;
        EXPECT_EQ(told.size(), is_done ? 5 : 1);
        if (is_done) {
            EXPECT_EQ(told[3].type, S2C_MESSAGE_TYPE::PACKAGE_GVE_HERO_SYNC);
        }
        return is_done;
    }
    bool RaiseLevel(int32_t item = 0, int32_t hero = blue_hero) {
        return Ask(C2S_MESSAGE_TYPE::GVE_HERO_LEVEL_UP,
                   C2S_HeroLevelUp{.hero_id = hero, .use_which_item = item});
    }
    bool RaiseQuality() {
        return Ask(C2S_MESSAGE_TYPE::GVE_HERO_QUALITY_UP, C2S_GVEHeroLevelup{.hero_id = blue_hero});
    }
    S2C_GveHeroInfo Hero() const { return Anna().heroes.gve_card_package.At(blue_hero); }
    int64_t Silver() const { return Anna().character.resources.at(0); }
    void Give(int64_t experience, std::vector<S2C_ItemReward> items = {}) {
        players.Change(anna, [&](Player& player) {
            player.heroes.exp_pool = experience;
            player.character.resources[0] = 5000;
            player.items.item_package.clear();
            Players::Give(player, {}, items);
        });
    }
};

TEST_F(HeroGrowth, LevelsCostExperienceAndABreakOneOfTwoThings) {
    Give(60 + 90 + 120 + 150 + 10);
    for (int32_t level = 1; level <= 4; ++level) EXPECT_TRUE(RaiseLevel());
    EXPECT_EQ(Hero().level, 4);
    EXPECT_EQ(Anna().heroes.exp_pool, 10);
    EXPECT_FALSE(RaiseLevel()) << "a break, without its things";
    EXPECT_EQ(Silver(), 5000) << "nothing is taken by halves";

    Give(0, {{.id = spirit_stone, .count = 7}});
    EXPECT_FALSE(RaiseLevel(0)) << "he has only the others";
    EXPECT_TRUE(RaiseLevel(1));
    EXPECT_EQ(Hero().level, 5);
    EXPECT_EQ(Silver(), 3500);
    ASSERT_EQ(Anna().items.item_package.size(), 1);
    EXPECT_EQ(Anna().items.item_package[0].num, 1);
    EXPECT_FALSE(RaiseLevel()) << "no experience";
    EXPECT_FALSE(RaiseLevel(0, 600300)) << "somebody else's";
}

TEST_F(HeroGrowth, AQualityCostsCardsAndOpensLevels) {
    Give(1'000'000, {{.id = whetstone, .count = 4}, {.id = blue_hero, .count = 21}});
    while (RaiseLevel()) {
    }
    EXPECT_EQ(Hero().level, 10) << "the highest one of his quality";
    EXPECT_TRUE(RaiseQuality());
    EXPECT_EQ(Hero().hero_card_num, 1);
    EXPECT_EQ(Silver(), 5000 - 1500 - 2500);
    EXPECT_TRUE(RaiseLevel());
    EXPECT_FALSE(RaiseQuality()) << "one card";
}

TEST_F(HeroGrowth, TheNextBattleHasHimAsHeIs) {
    Give(1000);
    ASSERT_TRUE(RaiseLevel());
    const auto start = ServerTest::Ask<S2C_StoryStartMqCheck>(C2S_MESSAGE_TYPE::STORY_START_MQ_CHECK);
    EXPECT_EQ(start.hero_infos.At(blue_hero).level, 1);
    const auto prologue = ServerTest::Ask<S2C_PrologueStartMqCheck>(
        C2S_MESSAGE_TYPE::SINGLE_PROLOGUE_START_MQ_CHECK, C2S_IntHolder{.int_value = 1});
    EXPECT_EQ(prologue.hero_infos.At(blue_hero).level, 1);
}

TEST_F(HeroGrowth, QualityMakesAllHeroesStronger) {
    const auto bonus = [this](int32_t quality) {
        players.Change(anna, [&](Player& player) {
            for (auto&& [id, hero] : player.heroes.gve_card_package)
                hero.quality = id == blue_hero ? quality : 0;
        });
        return ServerTest::Ask<S2C_EndlessCarryDataInfo>(C2S_MESSAGE_TYPE::ENDLESS_START_MQ_CHECK,
                                                         C2S_IntHolder())
            .total_quality;
    };
    EXPECT_EQ(bonus(4), 4);
    EXPECT_EQ(bonus(15), 15);
}

TEST_F(HeroGrowth, ARareHeroRisesForASingleThing) {
    constexpr int32_t orange = 601900, grail = 100423;
    const auto raise = [&](int32_t hero) {
        return Ask(C2S_MESSAGE_TYPE::HERO_QUALITY_UP, C2S_GVEHeroLevelup{.hero_id = hero});
    };
    Give(0, {{.id = grail, .count = 1}});
    const int32_t before = Anna().heroes.gve_card_package.At(orange).quality;
    EXPECT_FALSE(raise(blue_hero)) << "not rare enough";
    EXPECT_TRUE(raise(orange));
    EXPECT_EQ(Anna().heroes.gve_card_package.At(orange).quality, before + 1);
    EXPECT_FALSE(raise(orange)) << "he had one";
}

}  // namespace
}  // namespace game
