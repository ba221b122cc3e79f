#pragma once

#include <vector>

#include "net/messages/guild_records.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/player_icon_item.h"

namespace game {

struct RedPackRecordModel {
    S2C_RedPacketReceiveInfo info;
    bool is_max = false;  // nobody got more, but somebody less
    bool is_exclusive = false;
};
class RedPackRecordItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const RedPackRecordModel& model);

    Widget<PlayerIcon> icon_item;
    Widget<Text> player_name;
    Widget<SceneObject> best, go_noget, go_diamon;
    Widget<Text> diamondnum_text;
};
struct RedPackRecordListAdapter : ListOf<RedPackRecordModel, RedPackRecordItem> {};

// Lists who has taken how much from a red packet.
class RedPackRecordUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const std::vector<S2C_RedPacketReceiveInfo>& records, int32_t total_count, bool is_exclusive,
              bool is_timed_out);
    void Close() { Object().SetActive(false); }
    // The best share first, but only once nobody can take one any more. The others stay in their order,
    // unless the red packet is for certain players: then the highest come first.
    static std::vector<RedPackRecordModel> Sorted(const std::vector<S2C_RedPacketReceiveInfo>& records,
                                                  int32_t total_count, bool is_exclusive, bool is_timed_out);

    Widget<Button> btn_close;
    Widget<RedPackRecordListAdapter> recordAdapter;
};

}  // namespace game
