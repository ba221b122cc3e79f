#pragma once

#include "ui/base/basic_ui_screen.h"
#include "ui/guild/guild_banner.h"

namespace game {

// Shows the player's guild: its banner, and its data below that. Pages derive from it; their layouts decide
// which of the fields there are.
class GuildFacts : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void ShowFacts();

    Widget<GuildBanner> guild_banner;
    Widget<Picture> guild_icon;
    Widget<Text> guild_name, guild_num, guild_level, guild_exp;
    Widget<ProgressBar> exp_progress_bar;
    Widget<Text> member_count, text_pvp_score;
    Widget<Text> guild_joincondition1, guild_joincondition2, guild_joincondition3;
    Widget<Text> guild_proclamation, guild_declare;
};

}  // namespace game
