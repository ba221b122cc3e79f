#include "ui/home/home_main_ui.h"

#include <algorithm>
#include <iterator>
#include <vector>

#include "app/scripts/script_call.h"
#include "app/scripts/script_events.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/game_function.h"
#include "engine/core/text.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/collection/collection_main_ui.h"
#include "ui/home/home_events.h"
#include "ui/profile/game_user_achieve_ui.h"
#include "ui/star_map/star_map_ui.h"

namespace game {

FIELDS(HomeMainUI, wall, close_button, Hidden(back_home_button), Hidden(back_rank_button), title_text,
       loft_button, dispath_button, cabinet, show_button, showUI, playerInfoUI,
       In(show_self_gob, collect_button, starmap_button, starmap_lock_gob, prepare_for_war_button),
       cup_button, visit_button, face_template, no_neighbour_text, chatMainSmallUI, vistUI,
       Hidden(In(load_animator, load_wall)));

namespace {

constexpr int32_t cup_screen = 9;  // of scripts

int32_t Own() {
    return Store<UserCurrentDBVO>().session_id;
}
// Whether a function is open; if not, the player reads why.
bool MayOpen(int32_t function) {
    std::string tip;
    const bool is_open = Store<FunctionOpening>().IsFunctionTipsOpen(function, tip);
    if (!is_open) UIUtils::ShowTip(tip);
    return is_open;
}

}  // namespace

bool HomeMainUI::IsSelf() const {
    return session_id_ == Own();
}

void HomeMainUI::OnShow() {
    BasicUIScreen::OnShow();
    const YVKBridgeManager& scripts = YVKBridgeManager::Instance();
    Listen(back_home_button, [] { EVENT_DEFINE::HOME_SHOW_VIST_PLAYER.Raise(Own(), -1); });
    Listen(back_rank_button, [] { EVENT_DEFINE::HOME_TO_BACK_OTHER.Raise(); });
    Listen(cup_button, Bind<&HomeMainUI::OpenCup>(this));
    Listen(dispath_button, Bind<&HomeMainUI::OpenDispatch>(this));
    Listen(collect_button, [] {
        HallScreens::Open<CollectionMainUI>(
            [](CollectionMainUI& window) { window.Open(Own(), CollectionMainUI::to_collection); });
    });
    Listen(starmap_button, [&scripts] {
        if (MayOpen(GameFunction::star_map)) scripts.OpenStarMapUI(-1);
    });
    Listen(loft_button, [&scripts] {
        if (MayOpen(GameFunction::loft)) scripts.OpenHomeLoftUI();
    });
    Listen(visit_button, [this] { vistUI->Open(); });
    Listen(show_button, [this] { showUI->Open(session_id_); });
    Listen(EVENT_DEFINE::UPDATE_REDDOT, Bind<&HomeMainUI::UpdateRedDot>(this));
    Listen(EVENT_DEFINE::HOME_CHANGE_ANIMATION, Bind<&HomeMainUI::LoadAnimationFinish>(this));
    Listen(EVENT_DEFINE::REFRESH_DISPATCH_BUTTON, Bind<&HomeMainUI::RefreshDispatchButton>(this));
    for (const tolvi::Event<>& changed :
         {EVENT_DEFINE::UPDATE_RRIEND, EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER})
        Listen(changed, Bind<&HomeMainUI::ShowNeighbours>(this));
    EVENT_DEFINE::HERO_DISPATCH_CLOSE.Raise();
    chatMainSmallUI->chatFromUI = ChatFromUI::HOME;
    chatMainSmallUI->SetChatPage(ChatChannelType::Chat_Channel_ALL_Call_UP);
}

void HomeMainUI::OnHide() {
    BasicUIScreen::OnHide();
    EVENT_DEFINE::HERO_DISPATCH_CLOSE.Raise();
    showUI->Close();
    vistUI->Close();
}

void HomeMainUI::Open(const HomeParams& home, const SourceParams& source) {
    Object().SetActive(true);
    session_id_ = home.session_id;
    source_ = source;
    vistUI->Close();
    playerInfoUI->Open(session_id_);
    showUI->Close();
    UdpateState();
    UpdateRedDot();
    ShowNeighbours();
    const bool opens_collection =
        home.jump_id == CollectionMainUI::to_book || home.jump_id == CollectionMainUI::to_achievements;
    if (opens_collection) {
        HallScreens::Open<CollectionMainUI>(
            [home](CollectionMainUI& window) { window.Open(home.session_id, home.jump_id); });
    }
}

void HomeMainUI::UdpateState() {
    const bool begins_at_home = source_.session_id == Own();
    show_self_gob.SetActive(IsSelf());
    close_button.SetActive(IsSelf());
    back_home_button.SetActive(!IsSelf() && begins_at_home);
    back_rank_button.SetActive(!IsSelf() && !begins_at_home);
    loft_button.SetActive(IsSelf());
}

// Only the owner, his friends and the members of his guild see the button for his tasks.
void HomeMainUI::RefreshDispatchButton() {
    const std::string& name = GetPlayerName();
    title_text->SetValue(name.empty() ? "" : TextOf("HOME_OF", {PlayerNameText(name, 0)}));
    const bool is_near = IsSelf() || Store<Friends>().IsHasFriend(session_id_) ||
                         Store<Guild>().guild_info.GetGuildMeberVO(session_id_);
    dispath_button.SetActive(!name.empty() && is_near &&
                             !Store<FunctionOpening>().IsFunctionOff(GameFunction::dispatch));
}

void HomeMainUI::ShowNeighbours() {
    constexpr size_t most = 7;
    std::vector<HomeNeighbour> neighbours = HomeNeighbour::Friends();
    for (HomeNeighbour& member : HomeNeighbour::GuildMembers()) {
        const int32_t id = member.card.session_id;
        if (!Store<Friends>().IsHasFriend(id)) neighbours.push_back(std::move(member));
    }
    std::erase_if(neighbours, [this](const HomeNeighbour& one) {
        return one.card.session_id == session_id_ || one.card.session_id == Own();
    });
    neighbours.resize(std::min(neighbours.size(), most));
    faces_.Show(face_template, neighbours, &HomeVistFace::SetData);
    no_neighbour_text.SetActive(neighbours.empty());
}

void HomeMainUI::UpdateRedDot() {
    constexpr engine::Vec2 corner = {-8, -6};
    const RedDotManager& dots = RedDotManager::Instance();
    const FunctionOpening& functions = Store<FunctionOpening>();
    const auto is_red = [&](int32_t function, RedDotType dot) {
        return functions.IsFunctionOpen(function) && dots.CheckRedDot(static_cast<int32_t>(dot));
    };
    const auto mark = [&](const Widget<Button>& button, bool has_news) {
        if (button) RedDotManager::ShowRedDot(button->Object(), IsSelf() && has_news, corner);
    };
    CollectionMainUI::Mark(collect_button, corner);
    starmap_lock_gob.SetActive(!functions.IsFunctionOpen(GameFunction::star_map));
    mark(starmap_button, StarMapUI::HasNews());
    mark(dispath_button, is_red(GameFunction::dispatch, RedDotType::DISPATCH));
    mark(loft_button, is_red(GameFunction::loft, RedDotType::LOFT));
    const RedDotType behind_cup =
        Serves(engine::Concat(cup_screen)) ? RedDotType::GVE_EQUIP : RedDotType::ACHIEVEMENT;
    mark(cup_button, dots.CheckRedDot(static_cast<int32_t>(behind_cup)));
}

// The trophies open, unless scripts have another screen for this button.
void HomeMainUI::OpenCup() {
    if (Serves(engine::Concat(cup_screen))) return EVENT_DEFINE::YVK_OPEN_UI.Raise(cup_screen, session_id_);
    HallScreens::Open<GameUserAchieveUI>(
        [player = session_id_](GameUserAchieveUI& trophies) { trophies.Open(player); });
}

void HomeMainUI::OpenDispatch() {
    if (MayOpen(GameFunction::dispatch))
        YVKBridgeManager::Instance().OpenDispatchUI(session_id_, GetPlayerName());
}

}  // namespace game
