#pragma once

#include "app/stores/belongings/item_any_info.h"
#include "ui/battle/chat/user_emoji_animation_ui.h"
#include "ui/cosmetics/card_item_ui.h"
#include "ui/players/player_icon_item.h"

namespace game {

struct PlayWithOrnament;

// A large preview of an item: an ornament as others will see it, or a moving emoji. Hidden for other kinds of
// items.
class ItemShowcase : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const ItemAnyInfo& info);

    bool shows_player = false;  // also on backgrounds, and with names

    Widget<SceneObject> landscape_gob;
    Widget<SceneObject> preview_gob;  // holds what moves
    Widget<PlayerIconItem> face;      // the player himself, in a frame
    Widget<CardItemUI> cardUI;
    Widget<PlayerIconItem> card_face;  // and on a card
    Widget<Text> card_name;
    Widget<Picture> icon;
    Widget<Text> icontext;
    Widget<UserEmojiAnimationUI> emoji_anim;

  private:
    void ShowOrnament(const PlayWithOrnament& ornament);
    void ShowPlayer(const PlayWithOrnament& ornament);
};

}  // namespace game
