#pragma once

#include <string>
#include <vector>

#include "ui/chat/chat_main_small_ui.h"
#include "ui/guild/guild_create.h"
#include "ui/guild/guild_lists.h"
#include "ui/guild/guild_main_ui.h"

namespace game {

// The guild's window: pages for members, or else the ways into a guild. It changes by itself when the player
// joins or leaves one.
class GuildUI_V3 : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(bool has_guild, GUILD_PAGE page);
    void Close() { Object().SetActive(false); }
    void OpenGuildMainUI(GUILD_PAGE page);
    // True opens the list of guilds, false the form for a new one.
    void ChangeJoinGuildUIAndCreatGuildUI(bool open_join_guild);

    Widget<SceneObject> not_have_joined_UI;
    Widget<Button> btn_no_guild_close, btn_join_guild, btn_create_guild;
    Widget<GuildJoin_V3> join_guild_UI3;
    Widget<GuildCreate_V3> create_guild_UI3;
    Widget<GuildMainUI_V3> guild_main_UI3;
    Widget<ChatMainSmallUI> chatMainSmallUI;

    bool is_init = true;  // else all is as the player has left it

  private:
    void SycnJoinGuildInfo();
    void GetRedPackList();

    bool is_joined_ = false;  // the side that is shown
};

}  // namespace game
