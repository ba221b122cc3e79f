#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "app/feature.h"
#include "app/game.h"
#include "app/states/screen_state.h"
#include "app/states/state_events.h"
#include "app/states/way_back.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/people/friends.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
#include "config/constants/game_function.h"
#include "net/messages/honours.h"
#include "net/messages/profile.h"
#include "ui/base/ui_utils.h"
#include "ui/home/home_events.h"
#include "ui/home/home_main_ui.h"
#include "ui/ranks/rank_ui.h"

namespace game {

namespace {

constexpr std::string_view home_state = "GAME_STATE_HOME", ranks = "GAME_STATE_RANK",
                           preparation = "GAME_STATE_BAN_POOL",
                           page_of_player = "GAME_STATE_INDIVIDUAL_MAIN_PAGE";

// The argument is HomeParams. Without it the state opens the player's own home from the hall, and from
// elsewhere the one that he has left for that screen.
class GameStateHome final : public ScreenState<HomeMainUI> {
  public:
    using ScreenState::ScreenState;

  protected:
    void Init() override { home_.reset(); }
    void InitWith(const tolvi::StateData& data) override { home_ = data.Get<HomeParams>(0); }
    void DelayEnter(HomeMainUI& home) override {
        const std::string last = self.LastStateName();
        const bool comes_back = !home_ && last != "GAME_STATE_MAIN" && home.Player() > 0;
        if (!home_)
            home_ =
                HomeParams{.session_id = comes_back ? home.Player() : Store<UserCurrentDBVO>().session_id};
        // Going to somebody's page and back doesn't end a visit, nor does another one that begins and ends
        // there. After one that has ended the way back leads into the hall; so does that of who comes from
        // the preparation, which leads here itself.
        const bool has_ended = std::exchange(has_ended_, false);
        if (comes_back && has_ended && !before_.empty()) {
            home_->session_id = before_.back().player;
            source_ = before_.back().source;
            before_.pop_back();
        } else if (!comes_back || has_ended) {
            if (last != page_of_player) before_.clear();
            if (last == page_of_player && !has_ended) before_.push_back({home.Player(), source_});
            source_ = {.session_id = home_->session_id,
                       .last_name = comes_back || last == preparation ? "GAME_STATE_MAIN" : last,
                       .page = home_->rank_page};
        }
        home.Open(*home_, source_);
        if (last != preparation) home.ShowAnimation();
        TakeTempChats(ChatFromUI::HOME);
        Listen(home.close_button, Bind<&GameStateHome::Close>(this));
        Listen(home.prepare_for_war_button, Bind<&GameStateHome::OpenPrepareForWar>(this));
        Listen(EVENT_DEFINE::HOME_SHOW_VIST_PLAYER, Bind<&GameStateHome::VistOtherPlayer>(this));
        Listen(EVENT_DEFINE::HOME_TO_BACK_OTHER, Bind<&GameStateHome::ToBack>(this));
        LeadToPlayers();
    }

  private:
    void VistOtherPlayer(int32_t player, int32_t jump) {
        HallScreens::LeavePage();  // closes what lies over this home
        HomeMainUI& home = *HallScreens::Held<HomeMainUI>();
        if (player == Store<UserCurrentDBVO>().session_id) {
            home.Open({.session_id = player, .jump_id = jump}, source_);
        } else {
            home.OpenOther({.session_id = player}, source_);
        }
        home.ShowAnimation();
    }
    void OpenPrepareForWar() {
        if (!HallScreens::Held<HomeMainUI>()->IsSelf()) return;
        if (std::string tip; !Store<FunctionOpening>().IsFunctionTipsOpen(GameFunction::preparing, tip))
            return UIUtils::ShowTip(tip);
        self.SetState(preparation);
    }
    void Close() {
        has_ended_ = true;
        self.SetState("GAME_STATE_MAIN");
    }
    void ToBack() {
        has_ended_ = true;
        if (source_.last_name == ranks)
            return self.SetState(ranks, {int32_t{source_.session_id}, int32_t{source_.page}});
        WayBack::To(self, source_.last_name);
    }

    struct Visit {
        int32_t player;  // whose home he has left
        SourceParams source;
    };

    std::optional<HomeParams> home_;
    SourceParams source_;
    std::vector<Visit> before_;  // those that go on when this one has ended
    bool has_ended_ = true;      // the visit
};

void OnIntoHome(int32_t player, int32_t jump) {
    Game* const game = Game::Instance();
    if (!game || game->IsState(ranks)) return;  // the ranks raise another event, with their page
    if (game->IsState(home_state)) return EVENT_DEFINE::HOME_SHOW_VIST_PLAYER.Raise(player, jump);
    game->SetState(home_state, {HomeParams{.session_id = player, .jump_id = jump}});
}
void GoHomeFromRanks(int32_t player, int32_t page) {
    if (Game* const game = Game::Instance())
        game->SetState(home_state, {HomeParams{.session_id = player, .rank_page = page}});
}

constexpr HallScreenRow screens[] = {HallScreen<HomeMainUI>("mainui/sweet_home", "homeMainUIRoot")};
constexpr StateRow states[] = {GameState<GameStateHome>(home_state)};
constexpr EventRow events[] = {
    When<EVENT_DEFINE::INDIVIDUA_GOTO_HOME, OnIntoHome>(),
    When<EVENT_DEFINE::RANK_TO_HOME, GoHomeFromRanks>(),
};
// The automatic player goes through his own page.
constexpr Way ways[] = {
    {.widget = "player_button", .towards = home_state},
    {.widget = "btn_open_home_ui", .towards = home_state, .in = page_of_player},
};

// ---- to look at

S2C_OthersHomeHeroInfo ShownHero(int32_t id, int32_t quality) {
    return {.hero_info = {.hero_id = id, .level = 35, .quality = quality, .wear_skin_id = id}};
}
S2C_FriendVO Neighbour(int32_t id, const char* name, const char* face, int32_t state) {
    return {.pannel = {.session_id = id,
                       .name = name,
                       .image = {.image_type = 1, .imageurl = face},
                       .level = 40,
                       .guild_name = "名字也很长的公会",
                       .guild_icon = "guild/flag"},
            .state = state};
}
// For --screen: the home of a player with many things on his shelves.
void ShowHome(HomeMainUI& home, int32_t player) {
    Store<Friends>().SetFriends({.friend_list = {Neighbour(90001, "孤城不夜", "avatar/djinn", 1),
                                                 Neighbour(90002, "一壶浊酒", "avatar/barbarian", 1),
                                                 Neighbour(90003, "小满未满", "avatar/deer", 2),
                                                 Neighbour(90005, "铁匠老周", "avatar/goblin", 0),
                                                 Neighbour(90007, "北境守夜人", "avatar/archer", 0)}});
    HeroCollection& heroes = Store<HeroCollection>();
    if (heroes.all_hero_list.empty()) heroes.all_hero_list = heroes.GetGve_Card_PackageList();
    const S2C_AccompanyOrnament title{.id = 401102, .type = 11, .expire_time = -1};
    Store<Backpack>().ornaments.push_back(title);
    Store<Backpack>().use_ornament_dict[title.type] = title;
    Store<FunctionOpening>().function_off.emplace();  // gods are there, and have places of their own
    home.Open({.session_id = player}, {.session_id = player});
    S2C_SimplePannel owner{.session_id = player,
                           .name = "晨星",
                           .image = {.image_type = 1, .imageurl = "avatar/fairy"},
                           .level = 27,
                           .guild_name = "名字也很长的公会",
                           .guild_icon = "guild/flag",
                           .like_count = 3582,
                           .achievement = 1940};
    owner.ornament_map[5] = {.id = 400502, .type = 5, .expire_time = -1};
    owner.rank_level_info.rank_level_info = {.rank_level = 5, .rank_star = 3};
    S2C_GetOthersHomeShowInfo shelves{
        .title_map = {{0, 401101}, {1, 401102}},
        .badge_map = {{0, 400401}, {1, 400402}},
        .unlock_info = {.soul_unlock_flag = true,
                        .accessory_unlock_flag = {{.value = true}},
                        .rune_unlock_flag = {{.value = true}}},
        .wing_map = {{0, {.wing_id = 2400001, .quality = 1}}, {1, {.wing_id = 2400003, .quality = 1}}}};
    int32_t slot = 0;
    for (const int32_t hero : {600100, 600200, 600300, 600400, 601700, 602800, 603600})
        shelves.hero_info_map[slot++] = ShownHero(hero, hero == 600100 ? 15 : 3);
    for (int32_t trophy = 1; trophy <= 5; ++trophy)
        shelves.honor_map[trophy - 1] = {.honor_id = trophy, .level = trophy % 3 + 1};
    home.CallLater(0.2f, [owner, shelves] {
        Hear(S2C_MESSAGE_TYPE::USER_SIMPLE_PANNEL, owner);
        Hear(S2C_MESSAGE_TYPE::HOME_GET_SHOW_INFO, shelves);
    });
}
template <HOME_SHOW_TYPE type>
void ShowOwnHome(HomeMainUI& home) {
    ShowHome(home, Store<UserCurrentDBVO>().session_id);
    home.showUI->Open(home.Player());
    home.CallLater(0.3f, [&home] { home.showUI->SetShowType(type); });
}
template <int32_t player>
void ShowOtherHome(HomeMainUI& home) {
    ShowHome(home, player);
}
// For --screen: the list of things that could stand in a place.
template <HOME_SHOW_TYPE type>
void ShowChooser(HomeMainUI& home) {
    ShowOwnHome<type>(home);
    home.CallLater(0.4f, [&home] {
        home.showUI->ShowSet(0);
        S2C_HonorInfos honours;
        for (int32_t trophy = 1; trophy <= 7; ++trophy)
            honours.honors.push_back({.honor_id = trophy, .level = 2, .get_honor_time = {{1, 1}, {2, 1}}});
        if (type == HOME_SHOW_TYPE::ACHIEVEMENT) Hear(S2C_MESSAGE_TYPE::BATTLE_HONOR, honours);
    });
}
void ShowNeighbours(HomeMainUI& home) {
    ShowOwnHome<HOME_SHOW_TYPE::HERO>(home);
    home.vistUI->Open();
}

using enum HOME_SHOW_TYPE;
constexpr TrialRow trials[] = {
    Trial<HomeMainUI, ShowOwnHome<HERO>>("test/home"),
    Trial<HomeMainUI, ShowOwnHome<ACHIEVEMENT>>("test/home_trophies"),
    Trial<HomeMainUI, ShowOwnHome<TITLE>>("test/home_titles"),
    Trial<HomeMainUI, ShowOwnHome<BADGE>>("test/home_badges"),
    Trial<HomeMainUI, ShowOwnHome<WING>>("test/home_wings"),
    Trial<HomeMainUI, ShowOtherHome<90004>>("test/other_home"),
    Trial<HomeMainUI, ShowOtherHome<90001>>("test/home_of_friend"),
    Trial<HomeMainUI, ShowChooser<HERO>>("test/home_heroes"),
    Trial<HomeMainUI, ShowChooser<ACHIEVEMENT>>("test/home_choose_trophy"),
    Trial<HomeMainUI, ShowChooser<TITLE>>("test/home_choose_title"),
    Trial<HomeMainUI, ShowNeighbours>("test/home_visits"),
};

}  // namespace

namespace features {
extern const Feature home{
    .screens = screens, .states = states, .trials = trials, .ways = ways, .events = events};
}

}  // namespace game
