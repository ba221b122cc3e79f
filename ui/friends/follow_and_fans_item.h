#pragma once

#include <cstdint>

#include "engine/core/ref.h"
#include "net/messages/friends_records.h"
#include "ui/friends/friend_row.h"
#include "ui/lists/list_adapter.h"

namespace game {

class FollowAndFansItem;

namespace EVENT_DEFINE {
EVENT(INDIVIDUA_OPEN_FOLLOW_BUTTON_LIST, engine::Ref<FollowAndFansItem>)  // what can be done about him
}

// The two lists: those whom a player follows, and those who follow him.
enum class Relation : int32_t { Follows = 0, Fans = 1 };

struct RelationRow {
    S2C_Relation player;
    Relation kind = Relation::Follows;
    bool is_new = false;
    bool is_own = false;  // the list is that of the player himself
    bool is_in_profile = false;
};

class FollowAndFansItem : public FriendRow {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const RelationRow& row);
    int32_t Id() const { return Player(); }

    Widget<SceneObject> special_gob, new_gob;
    Widget<Text> counts_text;  // how many he follows, and how many follow him
    Widget<Button> more_button, chat_button;

  protected:
    void Choose() override;

  private:
    PlayerCard card_;
};
using FollowAndFans2Item = FollowAndFansItem;
struct FollowAndFansListAdapter : ListOf<RelationRow, FollowAndFansItem> {};
using FollowAndFansList2Adapter = FollowAndFansListAdapter;

}  // namespace game
