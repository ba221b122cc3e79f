/*
 * Feeds the packaged data of a new player into the game and checks that the stores for player,
 * heroes, items, pets and mail are filled from it. BecomeNewPlayer has to run first, since the
 * later checks only read the stores.
 */
#include "app/trials/new_player_data.h"

#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/mail_box.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

using NewPlayerData = ScreenTest;

TEST_F(NewPlayerData, FillsTheStoresAsAServerWould) {
    BecomeNewPlayer(SampleContent().Resource("new_player.bytes"));
    EXPECT_EQ(Store<UserCurrentDBVO>().level, 1);
    EXPECT_EQ(Store<HeroCollection>().gve_card_package.Count(), 9u);
    for (const auto& [id, hero] : Store<HeroCollection>().gve_card_package) {
        EXPECT_TRUE(hero.IsOwned()) << id;
        // The skin that a new hero wears has the same id as the hero itself.
        EXPECT_EQ(Store<HeroCollection>().GetHeroCurrentSkin(id), id);
    }
    EXPECT_EQ(Store<Backpack>().GetItemNumByConfigyID(100002), 2);
    EXPECT_TRUE(Store<PetCollection>().HasPet(900001));
    EXPECT_NE(MailBox::Instance().TryGetMailData("greeting-2"), nullptr);
    EXPECT_EQ(sent, std::vector<int32_t>()) << "there is no server to ask";
}

}  // namespace
}  // namespace game
