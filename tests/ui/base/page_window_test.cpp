#include "ui/base/page_window.h"

#include <functional>

#include "app/states/current_state.h"
#include "app/states/state_events.h"
#include "engine/templates/view_template.h"
#include "tests/ui/screen_test.h"
#include "ui/base/text_dialog.h"
#include "ui/canvases/hall_screens.h"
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

class PageWindowTest : public ScreenTest {
  protected:
    SceneObject& page = SceneObject::Make("page", root);
    TextDialog& window = engine::MakeView<TextDialog>(SceneObject::Make("window", page));
};

TEST_F(PageWindowTest, ClosesWithItsPage) {
    const auto open = [&] {
        window.Open({.title = "name"}, {});
        EXPECT_TRUE(window.Visible());
    };
    open();
    page.SetActive(false);
    page.SetActive(true);
    EXPECT_FALSE(window.Visible()) << "the screen around it was left";

    CurrentState::Set("GAME_STATE_MAIL");
    open();
    EVENT_DEFINE::GAME_STATE_CHANAGED_EXIT("GAME_STATE_MAIL").Raise();
    EXPECT_FALSE(window.Visible()) << "and here the state of the game";
    CurrentState::Set("");

    SceneObject& opener = SceneObject::Make("opener", root);
    open();
    PageWindow::On(&window)->BelongTo(opener.Add<engine::Area>());
    runtime.Frame();
    EXPECT_TRUE(window.Visible());
    opener.SetActive(false);
    runtime.Frame();
    EXPECT_FALSE(window.Visible());
}

template <class Window>
void Leave(const char* name, const std::function<bool(const std::function<bool()>&)>& wait) {
    SCOPED_TRACE(name);
    CurrentState::Set("GAME_STATE_GVE_LOBBY");
    HallScreens::Open<Window>([](Window& window) { window.Object().SetActive(true); });
    EXPECT_TRUE(wait([] { return HallScreens::Held<Window>().Active(); }));
    EVENT_DEFINE::GAME_STATE_CHANAGED_EXIT("GAME_STATE_GVE_LOBBY").Raise();
    EXPECT_FALSE(HallScreens::Held<Window>().Active());
    CurrentState::Set("");
}

// A friend's call leads away from any page, whatever lies over it.
TEST_F(PageWindowTest, NoneStaysBehindTheNextPage) {
    LoadScene("main");
    const auto wait = [this](const std::function<bool()>& done) { return Wait(done); };
    Leave<StarMapUI>("the map of stars", wait);
    Leave<GveRankUI>("ranks of a level", wait);
    Leave<RankPrizesUI>("their prizes", wait);
    Leave<RoomReplayUI>("replays", wait);
    Leave<JoinRoomUI>("a door", wait);
    Leave<RoomPasswordUI>("its password", wait);
    Leave<AlchemyHandBookUI>("the handbook", wait);
    Leave<EndlessEnemyUI>("enemies", wait);
    Leave<PvpNumberOfPeopleChooseUI>("kinds of duels", wait);
    Leave<CollectionMainUI>("the collection", wait);
    Leave<BookNotePopUI>("a note of it", wait);
    Leave<HeroShowUI>("a hero, as large as he is", wait);
    Leave<HeroWingUI>("his wings", wait);
    Leave<HeroSoulRankUI>("ranks of his souls", wait);
    Leave<HeroGrowthResultUI>("what he has become", wait);
    Leave<SkinBuyUI>("a skin to buy", wait);
    Leave<HelpTipUI>("help", wait);
    Leave<ItemInfoTipsUI>("an item", wait);
    Leave<HeroTipsUI>("a hero", wait);
    Leave<UserInfoUI>("a player", wait);
    Leave<ChatUI>("the chat", wait);
}

}  // namespace
}  // namespace game
