#pragma once

#include <string>

#include "app/stores/people/player_card.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// A small one, beside a name. Without art its icon alone is drawn there: on a tile nobody would make it out.
void ShowEmblem(const Widget<Picture>& emblem, const std::string& icon);

// Shows the emblem and the name of a player's guild on two widgets, or that he has none.
void ShowGuild(const Widget<Picture>& emblem, const Widget<Text>& name, const PlayerCard& card);

}  // namespace game
