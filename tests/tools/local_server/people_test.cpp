/*
 * Looks up the players with the ids 90001 to 90024, which nobody has registered here, and holds
 * them against the game's tables: each has a name of his own, a face from the avatar table and six
 * known heroes, none above his owner's level.
 */
#include "tools/local_server/people.h"

#include <set>

#include "config/records/heroes.h"
#include "config/records/player.h"
#include "tests/support/table_file.h"
#include "tests/tools/local_server/server_test.h"

namespace game {
namespace {

TEST(People, HaveNamesFacesAndHeroesOfTheTables) {
    const auto heroes = TableOf<HeroConfigVO>(SampleContent().Resource("hero_config.bytes"));
    const auto player_config = TableOf<PlayerConfigVO>(SampleContent().Resource("player_config.bytes"));
    std::set<std::string> names, faces;
    for (const UserAvatarConfigVO& avatar : player_config.user_avatar) faces.insert(avatar.icon);
    const Players players("");
    for (int32_t id = 90001; id <= 90024; ++id) {
        const FoundPlayer player = players.Find(id);
        ASSERT_TRUE(player) << id;
        EXPECT_TRUE(names.insert(player->character.name).second) << player->character.name;
        EXPECT_TRUE(faces.contains(player->character.image.imageurl)) << player->character.image.imageurl;
        EXPECT_EQ(player->heroes.gve_card_package.Count(), 6) << id;
        for (const auto& [hero, info] : player->heroes.gve_card_package) {
            EXPECT_TRUE(heroes.hero.Has(hero)) << hero;
            EXPECT_LE(info.level, player->character.level);
        }
    }
    // The id after the last one finds nobody, so the loop above has covered the range up to its
    // end.
    EXPECT_FALSE(players.Find(90025));
    // A pass can be made for such an id, but it has no owner.
    EXPECT_FALSE(players.Owner(players.PassFor(90001))) << "nobody signs in as one of them";
}

}  // namespace
}  // namespace game
