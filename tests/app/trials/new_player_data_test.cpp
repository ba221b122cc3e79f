#include "app/trials/new_player_data.h"

#include "app/stores/belongings/mail_box.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

using NewPlayerData = ScreenTest;

TEST_F(NewPlayerData, FillsTheStoresAsAServerWould) {
    BecomeNewPlayer(SampleContent().Resource("new_player.bytes"));
    EXPECT_EQ(store.current_user_vo.level, 1);
    EXPECT_EQ(store.gve_card_package.Count(), 9u);
    for (const auto& [id, hero] : store.gve_card_package) {
        EXPECT_TRUE(hero.IsOwned()) << id;
        EXPECT_EQ(store.GetHeroCurrentSkin(id), id);
    }
    EXPECT_EQ(store.GetItemNumByConfigyID(100002), 2);
    EXPECT_TRUE(store.HasPet(900001));
    EXPECT_NE(MailBox::Instance().TryGetMailData("greeting-2"), nullptr);
    EXPECT_EQ(sent, std::vector<int32_t>()) << "there is no server to ask";
}

}  // namespace
}  // namespace game
