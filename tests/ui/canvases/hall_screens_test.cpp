#include "ui/canvases/hall_screens.h"

#include "engine/core/text.h"
#include "tests/ui/screen_test.h"
#include "ui/chat/chat_ui.h"
#include "ui/collection/book/book_note_ui.h"
#include "ui/collection/collection_main_ui.h"
#include "ui/endless/alchemy_hand_book_ui.h"
#include "ui/endless/endless_enemy_ui.h"
#include "ui/gve/room_replay_ui.h"
#include "ui/heroes/growth/hero_growth_result_ui.h"
#include "ui/heroes/skins/hero_show_ui.h"
#include "ui/heroes/skins/skin_buy_ui.h"
#include "ui/heroes/souls/hero_soul_rank_ui.h"
#include "ui/heroes/wearing/hero_wing_ui.h"
#include "ui/mail/mail_ui.h"
#include "ui/main/level_up_tips.h"
#include "ui/payment/confirm_order_ui.h"
#include "ui/players/user_info_ui.h"
#include "ui/pvp/pvp_number_of_people_choose_ui.h"
#include "ui/ranks/gve_rank_ui.h"
#include "ui/ranks/rank_prizes_ui.h"
#include "ui/rooms/room_doors.h"
#include "ui/rooms/room_password_ui.h"
#include "ui/star_map/star_map_ui.h"
#include "ui/tips/help_tip_ui.h"
#include "ui/tips/hero_tips_ui.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {
namespace {

class HallScreensTest : public ScreenTest {
  protected:
    HallScreensTest() { LoadScene("main"); }

    template <class Screen>
    static void Show(Screen& screen) {
        screen.Object().SetActive(true);
    }
    template <class Screen>
    static bool IsShown() {
        return HallScreens::Held<Screen>().Active();
    }
    template <class Screen>
    bool Loads() {
        return Wait([] { return bool(HallScreens::Held<Screen>()); });
    }

    template <class Window>
    void Leave() {
        SCOPED_TRACE(engine::ShortTypeName(typeid(Window)));
        HallScreens::Open<Window>(Show<Window>);
        HallScreens::LeavePage();
        EXPECT_TRUE(Loads<Window>());
        EXPECT_FALSE(IsShown<Window>()) << "it comes late";
        HallScreens::Open<Window>(Show<Window>);
        EXPECT_TRUE(IsShown<Window>());
        HallScreens::LeavePage();
        EXPECT_FALSE(IsShown<Window>()) << "it stays";
    }
    template <class... Windows>
    void LeaveEach() {
        (Leave<Windows>(), ...);
    }
};

// A friend's call leads away from any page, whatever lies over it or is still to come.
TEST_F(HallScreensTest, NoWindowIsSeenOverTheNextPage) {
    LeaveEach<StarMapUI, GveRankUI, RankPrizesUI, RoomReplayUI, JoinRoomUI, RoomPasswordUI, AlchemyHandBookUI,
              EndlessEnemyUI, PvpNumberOfPeopleChooseUI, CollectionMainUI, BookNotePopUI, HeroShowUI,
              HeroWingUI, HeroSoulRankUI, HeroGrowthResultUI, SkinBuyUI, HelpTipUI, ItemInfoTipsUI,
              HeroTipsUI, UserInfoUI, ConfirmOrderUI, ChatUI>();
}

TEST_F(HallScreensTest, OthersStayUntilTheyAreClosed) {
    HallScreens::OpenPage<MailUI>(Show<MailUI>);
    EXPECT_TRUE(Loads<MailUI>());
    HallScreens::Open<LevelUpTipUI>(Show<LevelUpTipUI>);
    HallScreens::LeavePage();
    EXPECT_TRUE(Loads<LevelUpTipUI>());
    EXPECT_TRUE(IsShown<MailUI>()) << "until the next page is there";
    EXPECT_TRUE(IsShown<LevelUpTipUI>()) << "the player has to see it";
    HallScreens::Close<MailUI>();
    HallScreens::Close<LevelUpTipUI>();
    EXPECT_FALSE(IsShown<MailUI>() || IsShown<LevelUpTipUI>());
}

}  // namespace
}  // namespace game
