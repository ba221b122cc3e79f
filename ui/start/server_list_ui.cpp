#include "ui/start/server_list_ui.h"

#include <algorithm>
#include <utility>

#include "app/accounts/login_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/constants/define.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/account.h"

namespace game {

FIELDS(ServerItem, btn_choose, server_name, server_state_gobs, In(level_gob, level_text), name_text);
FIELDS(ServerGroupItem, btn_choose, number_text, choose_gob);
FIELDS(ServerListUI, btn_close, btn_self, self_choose_gob, btn_recommend, recommend_choose_gob,
       serverGroupListAdapter, last_login_server_item, serverListAdapter);
FIELDS(ServerOpenUI, desc_text, countdown_text);

// ---- a server

namespace {

// Index into ServerItem::server_state_gobs; -1 for no mark.
int32_t MarkOf(const S2C_ServerInfo& server) {
    if (server.state != 1) return 1;
    switch (server.show_state) {
        case 1:
            return 0;
        case 2:
            return 2;
        case 3:
            return 3;
        default:
            return -1;
    }
}

}  // namespace

void ServerItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_choose, Bind<&ServerItem::ChooseClick>(this));
}

void ServerItem::SetData(const S2C_ServerInfo& server) {
    serverInfo = server;
    server_name->SetValue(server.name);
    const S2C_ServerInfo role = UserDBManager::Instance().GetLoggedServerInfo(server.server_id);
    const bool has_role = !role.game_name.empty() && role.game_name != DEFINE::EMPTY;
    level_gob.SetActive(has_role);
    name_text.SetActive(has_role);
    level_text->SetValue(engine::Concat(role.game_level));
    name_text->SetValue(role.game_name);
    const int32_t mark = MarkOf(server);
    for (int32_t i = 0; i < 4; ++i) server_state_gobs[static_cast<size_t>(i)].SetActive(i == mark);
}

void ServerItem::ChooseClick() {
    if (auto* list = Object().GetAbove<ServerListUI>()) list->ChooseServer(serverInfo);
}

// ---- a region

void ServerGroupItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_choose, Bind<&ServerGroupItem::ChooseClick>(this));
    Listen(EVENT_DEFINE::CHOOSE_SERVER_GROUP_ITEM, Bind<&ServerGroupItem::OnChooseGroup>(this));
}

void ServerGroupItem::SetData(int32_t region, const std::string& region_name) {
    region_id = region;
    number_text->SetValue(region_name);
    OnChooseGroup(Object().GetAbove<ServerListUI>()->GetCurrentRegion());
}

void ServerGroupItem::OnChooseGroup(int32_t region) {
    choose_gob.SetActive(region == region_id);
}

void ServerGroupItem::ChooseClick() {
    Object().GetAbove<ServerListUI>()->GetServerList(region_id);
    EVENT_DEFINE::CHOOSE_SERVER_GROUP_ITEM.Raise(region_id);
}

// ---- the list

void ServerListUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&ServerListUI::Close>(this));
    Listen(btn_self, Bind<&ServerListUI::ShowMyServers>(this));
    Listen(btn_recommend, Bind<&ServerListUI::ShowRecommended>(this));
    Listen(S2C_MESSAGE_TYPE::GET_SERVER_LIST, Bind<&ServerListUI::GetedServerList>(this));
    Listen(EVENT_DEFINE::CHOOSE_SERVER_GROUP_ITEM, Bind<&ServerListUI::OnChooseGroup>(this));
}

void ServerListUI::Open() {
    Object().SetActive(true);
    EVENT_DEFINE::SERVER_LIST_WANTED.Raise();
}

void ServerListUI::Close() {
    Object().SetActive(false);
}

void ServerListUI::ChooseServer(const S2C_ServerInfo& server) {
    // A copy, as the item that holds the record may be filled anew while the event is handled.
    const S2C_ServerInfo chosen = server;
    EVENT_DEFINE::ACCOUNT_USER_LOGIN_FINISH.Raise(chosen);
    Close();
}

void ServerListUI::GetedServerList(const S2C_ServerList& list) {
    UserCurrentDBVO& user = Store<UserCurrentDBVO>();
    user.all_servers = list.servers;

    const bool has_played = !user.logged_servers.empty();
    last_login_server_item.SetActive(has_played);
    if (has_played) {
        last_login_server_item->SetData(UserDBManager::Instance().GetLoggedServerInfo(user.pre_server_id));
        ShowMyServers();
    } else {
        ShowRecommended();
    }

    std::vector<S2C_RegionInfo> regions = list.regions;
    std::erase_if(regions, [&](const S2C_RegionInfo& region) {
        return std::none_of(user.all_servers.begin(), user.all_servers.end(),
                            [&](const S2C_ServerInfo& server) {
                                return server.region_id == region.region_id && server.recommend;
                            });
    });
    StartRoutine(FillRegions(std::move(regions)));
}

void ServerListUI::ShowMyServers() {
    StartRoutine(FillServers(Store<UserCurrentDBVO>().logged_servers));
    EVENT_DEFINE::CHOOSE_SERVER_GROUP_ITEM.Raise(my_servers);
}

void ServerListUI::ShowRecommended() {
    EVENT_DEFINE::CHOOSE_SERVER_GROUP_ITEM.Raise(recommended);
    ShowServersThat([](const S2C_ServerInfo& server) { return server.show_state == 2; });
}

void ServerListUI::GetServerList(int32_t region_id) {
    ShowServersThat([region_id](const S2C_ServerInfo& server) {
        return server.region_id == region_id && server.recommend;
    });
}

void ServerListUI::ShowServersThat(const std::function<bool(const S2C_ServerInfo&)>& matches) {
    std::vector<S2C_ServerInfo> servers = Store<UserCurrentDBVO>().all_servers;
    std::erase_if(servers, [&](const S2C_ServerInfo& server) { return !matches(server); });
    std::stable_sort(servers.begin(), servers.end(), [](const S2C_ServerInfo& a, const S2C_ServerInfo& b) {
        return a.server_id > b.server_id;  // new ones first
    });
    StartRoutine(FillServers(std::move(servers)));
}

void ServerListUI::OnChooseGroup(int32_t region) {
    current_region_ = region;
    self_choose_gob.SetActive(region == my_servers);
    recommend_choose_gob.SetActive(region == recommended);
}

engine::Routine ServerListUI::FillRegions(std::vector<S2C_RegionInfo> regions) {
    co_await engine::EndOfFrame();
    serverGroupListAdapter->SetData(std::move(regions));
}

engine::Routine ServerListUI::FillServers(std::vector<S2C_ServerInfo> servers) {
    co_await engine::EndOfFrame();
    serverListAdapter->SetData(std::move(servers));
}

// ---- before the servers open

void ServerOpenUI::Open(int64_t open_time) {
    Object().SetActive(true);
    open_time_ = open_time;
    is_countdown_ = open_time > 0;
    const std::tm date = GameUtils::GetDateTime(open_time / 1000);
    char moment[64];
    std::strftime(moment, sizeof(moment), "%Y年%m月%d日%H:%M:%S", &date);
    desc_text->SetValue(TextOf("SYSTEM_TIPS_652", {moment}));
    if (is_countdown_) {
        countdown_text->SetValue(GameUtils::GetTimeDownMillSec(open_time - Server::Now()));
    } else {
        Finish();
    }
}

void ServerOpenUI::OnStep() {
    if (!is_countdown_) return;
    const int64_t left = open_time_ - Server::Now();
    if (left > 0) {
        countdown_text->SetValue(GameUtils::GetTimeDownMillSec(left));
    } else {
        Finish();
    }
}

void ServerOpenUI::Finish() {
    is_countdown_ = false;
    EVENT_DEFINE::SERVER_OPEN_TIME_FINISH.Raise();
    Close();
}

void ServerOpenUI::Close() {
    Object().SetActive(false);
}

}  // namespace game
