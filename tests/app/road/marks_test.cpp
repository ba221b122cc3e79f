// All marks of the hall at once: each is there exactly while its page has something to take or to see.
#include <string>

#include "app/services/player_actions.h"
#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/illustrated_book.h"
#include "app/stores/belongings/mail_box.h"
#include "app/stores/belongings/ornament_entries.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "config/constants/mail_state.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "net/messages/account.h"
#include "net/messages/friends.h"
#include "net/messages/guild.h"
#include "net/messages/heroes.h"
#include "net/messages/honours.h"
#include "net/messages/items.h"
#include "net/messages/mail.h"
#include "net/messages/recharge.h"
#include "tests/app/road/client_test.h"
#include "tests/support/guest.h"
#include "tools/local_server/battle_pass/battle_pass.h"
#include "tools/local_server/battles/battle_counts.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/guilds/sample_guilds.h"
#include "ui/cosmetics/ornament_pages.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;

// A button of the hall, and what the player does behind it, again and again, until nothing is left.
struct MarkedPage {
    const char* button;
    void (*settle)();
};

void ReadLetters() {
    for (const S2C_MailVO& letter : MailBox::Instance().Mails()) {
        if (letter.state == MailState::unread)
            Server::Send(ask::MAIL_STATE_UPDATE, {.mail_id = letter.mail_id, .state = MailState::read});
    }
    Server::Send(ask::MAIL_ONE_KEY_RECEIVE);
}

void LookAtOwnPage() {
    for (const OrnamentPage& page : OrnamentPage::All())
        Server::Send(ask::REM_ITEM_RED_DOT, {.red_dot_id = RedDotOf(page.kind), .rem_item_id = {-1}});
    for (int32_t trophy = 1; trophy <= 7; ++trophy) {
        for (int32_t tier = 1; tier <= 3; ++tier)
            Server::Send(ask::RECEIVE_ACHIEVEMENT_HONOR_REWARDS, {.honor_id = trophy, .level = tier});
    }
}
void EnterInBook() {
    const IllustratedBook& book = Store<IllustratedBook>();
    for (const int32_t hero : Store<HeroCollection>().gve_card_package.Keys()) {
        if (book.CanDrawHero(hero))
            Server::Send(ask::ILLUSTRATED_DRAW, {.int_value = HeroUtils::GetHeroOriginalId(hero)});
    }
    for (const int32_t accessory : PetConfigManager::Instance().GetPetAccessoryList()) {
        if (book.CanDrawAccessory(accessory)) Server::Send(ask::ILLUSTRATED_DRAW, {.int_value = accessory});
    }
    if (book.HasReward()) Server::Send(ask::ILLUSTRATED_DRAW_BOX, {.int_value = book.state.dawn_exp + 1});
}
void AnswerAll() {
    const std::vector<S2C_NewFriendApply> asking = Store<Friends>().friendApplyList;
    for (const S2C_NewFriendApply& one : asking) PlayerActions::Instance().Answer(one.session_id, false);
}
void DoDuties() {
    Server::Send(ask::GUILD_SIGNIN);
    for (const S2C_RedPacketSimpleInfo& packet : Store<Guild>().guild_RedPackList) {
        if (Guild::CanTake(packet)) Server::Send(ask::RED_PACKET_RECEIVE, {.str_value = packet.id});
    }
}
// Bags count as seen once he has looked.
void GoThereOrBack() {
    EVENT_DEFINE::SET_GAME_STATE.Raise(CurrentState::Is("GAME_STATE_MAIN") ? "GAME_STATE_GVE_BACK_PACK"
                                                                           : "GAME_STATE_MAIN");
}

constexpr MarkedPage pages[] = {
    {"mail_button", ReadLetters},  // new players have some
    {"friend_button", AnswerAll},
    {"battle_pass_button", [] { Server::Send(ask::BATTLEPASS_ONE_KEY_RECEIVE); }},
    {"collection_button", EnterInBook},
    {"guild_button", DoDuties},
    {"player_button", LookAtOwnPage},
    {"backpack_button", GoThereOrBack},  // with what the others have brought
};

class MarksRoadTest : public ClientTest {
  protected:
    ~MarksRoadTest() override {
        Servers().GetPlayers().Change([](Changes& all) { all.Of(guilds) = {}; });
    }

    // What he finds, or what comes while he is there.
    static void Earn() {
        Servers().Game().Do([] {
            const int32_t self = Store<UserCurrentDBVO>().session_id;
            GameService& service = Servers().Service();
            Servers().GetPlayers().Change([&](Changes& all) {
                Player& player = all.Of(self);
                player.character.level = 3;  // has the book, but no stars
                player.character.like_count = 5;
                all.Of(self, own_pass).info.exp = 130;
                all.Of(self, own_pass).season = PresentSeason(service.tables);
                Guilds& known = all.Of(guilds);
                known.Join(*known.Open(SampleGuilds().front().info.guild_id), self);
            });
            TellCrowns(service.For(self));
            TellMember(service, self);
        });
    }
    static bool IsMarked(const MarkedPage& page) {
        const Widget<Button> button = MainSceneCanvasUI::Instance()->mainUI->ButtonNamed(page.button);
        const SceneObject* dot = button ? button->Object().Find("_yvk_red_dot") : nullptr;
        return dot && dot->Active();
    }
    void ExpectMarks(bool are_there, const std::string& when) {
        for (const MarkedPage& page : pages)
            EXPECT_TRUE(Await([&] { return IsMarked(page) == are_there; }, 20)) << page.button << ' ' << when;
    }
    void ComeIn() {
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
    }
};

TEST_F(MarksRoadTest, AreThereAsLongAsSomethingWaits) {
    ASSERT_NO_FATAL_FAILURE(ComeIn());
    Earn();
    Server::Send(ask::LOAD_CACHE_MESSAGES);
    Guest ben(Servers(), "ben of the marks");
    ben.Ask(ask::ADD_FRIEND, {.session_id = Store<UserCurrentDBVO>().session_id});
    ExpectMarks(true, "at once");
    const Widget<FriendApplyTipUI> request = MainSceneCanvasUI::Instance()->friendApplyTipUI;
    ASSERT_TRUE(Await([&] {
        if (request.Active()) Touch(request->btn_close);
        return Store<Friends>().friendApplyList.empty();
    }));
    ExpectMarks(true, "though he answers later");
    RedDotManager::Instance().Clear();
    LoseConnection();
    ExpectMarks(true, "after a cut of the connection, which may have swallowed them");
    EXPECT_TRUE(Await(&RedDotManager::HasDot<RedDotType::ACHIEVEMENT>))
        << "his page is marked for ornaments, too";
    ASSERT_NO_FATAL_FAILURE(ComeIn());
    ExpectMarks(true, "after a new start");
    for (const MarkedPage& page : pages) {
        int frame = 0;
        const auto is_done = [&] {
            if (frame++ % 50 == 0) page.settle();
            return !IsMarked(page);
        };
        EXPECT_TRUE(Await(is_done, 20)) << page.button << " leads to nothing";
    }
    ASSERT_NO_FATAL_FAILURE(ComeIn());
    ExpectMarks(false, "after a new start, though all is done");
}

}  // namespace
}  // namespace game
