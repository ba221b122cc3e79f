#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <string>

#include "net/messages/account_records.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"

namespace game {

// A server: its name, how busy it is, and the player's character there.
class ServerItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const S2C_ServerInfo& server);
    // Tells the list that holds this item, if there is one, that the server was chosen.
    void ChooseClick();

    Widget<Button> btn_choose;
    Widget<Text> server_name, name_text;
    Widget<SceneObject> level_gob;
    Widget<Text> level_text;
    std::array<Widget<SceneObject>, 4> server_state_gobs;  // open, closed, recommended, busy
    S2C_ServerInfo serverInfo;
};

// A tab for the servers of a region.
class ServerGroupItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t region_id, const std::string& region_name);
    void ChooseClick();

    Widget<Button> btn_choose;
    Widget<Text> number_text;
    Widget<SceneObject> choose_gob;
    int32_t region_id = 0;

  private:
    void OnChooseGroup(int32_t region);
};

struct ServerGroupListAdapter
    : ListOf<S2C_RegionInfo, ServerGroupItem, &S2C_RegionInfo::region_id, &S2C_RegionInfo::region_name> {};
struct ServerGridAdapter : GridOf<S2C_ServerInfo, ServerItem> {};

// The list from which the player chooses a server.
class ServerListUI : public BasicUIScreen {
  public:
    // Tabs that aren't regions of the server's list.
    static constexpr int32_t my_servers = -1;
    static constexpr int32_t recommended = -2;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens the list, and asks the game server for it.
    void Open();
    void Close();
    void ChooseServer(const S2C_ServerInfo& server);
    void GetServerList(int32_t region_id);
    int32_t GetCurrentRegion() const { return current_region_; }

    Widget<Button> btn_close;
    Widget<Button> btn_self, btn_recommend;
    Widget<SceneObject> self_choose_gob, recommend_choose_gob;
    Widget<ServerGroupListAdapter> serverGroupListAdapter;
    Widget<ServerItem> last_login_server_item;
    Widget<ServerGridAdapter> serverListAdapter;

  private:
    void GetedServerList(const S2C_ServerList& list);
    void ShowMyServers();
    void ShowRecommended();
    void ShowServersThat(const std::function<bool(const S2C_ServerInfo&)>& matches);
    void OnChooseGroup(int32_t region);

    // A list can only be filled after its first frame, so these wait for it.
    engine::Routine FillRegions(std::vector<S2C_RegionInfo> regions);
    engine::Routine FillServers(std::vector<S2C_ServerInfo> servers);

    int32_t current_region_ = 0;
};

// Counts down until the servers open, and then raises "SERVER_OPEN_TIME_FINISH".
class ServerOpenUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    void Open(int64_t open_time);  // of the server's clock, in ms
    void Close();

    Widget<Text> desc_text, countdown_text;

  private:
    void Finish();

    int64_t open_time_ = 0;
    bool is_countdown_ = false;
};

}  // namespace game
