#pragma once

#include <string>
#include <vector>

#include "net/messages/guild_records.h"
#include "ui/guild/red_packets/red_envelope.h"
#include "ui/guild/red_packets/send_form.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/player_icon_item.h"

namespace game {

struct RedPackRobModel {
    S2C_RedPacketSimpleInfo info;
};
// A red packet of the guild, which the player can open or only look at.
class GuildRedPackRobItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const RedPackRobModel& model);

    Widget<RedEnvelope> envelope;
    Widget<PlayerIcon> icon_item;
    Widget<Text> player_name, messageText, diamondnum_text, playnum_text;
    Widget<SceneObject> exclusive_gob, time_gob;
    Widget<Text> lefttimeText;
    Widget<Text> timeout_text;
    Widget<Button> btn_open, btn_look, btn_over;

  private:
    bool IsForPlayer() const { return !info_.exclusive || info_.is_exclusive_target_player; }
    void OnClickOpen();
    void OnClickLook();
    void ShowEnd(bool is_over);

    S2C_RedPacketSimpleInfo info_;
};
struct GuildRedPackRobGridAdapter : GridOf<RedPackRobModel, GuildRedPackRobItem> {
    // Updates the shown red packets without moving them; new ones come with the next SetData.
    void RefreshData(const std::vector<S2C_RedPacketSimpleInfo>& robs);
};

// The list of all red packets of the guild.
class RedPackRobUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    // Red packets that can be opened come first, and of these the one that ends first.
    static bool SortRob(const RedPackRobModel& a, const RedPackRobModel& b);

    Widget<SceneObject> no_gob;
    Widget<GuildRedPackRobGridAdapter> robAdapter;

  private:
    void Refresh();
    void SetListAdapter();
};

enum class REDPACK_PAGE : int32_t { NONE = -1, ROB, SEND };

// The page of red packets: those that there are, and those that the player can send.
class GuildRedPackUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    void SetPage(REDPACK_PAGE page);

    REDPACK_PAGE current_page = REDPACK_PAGE::NONE;

    Widget<Button> close_button, btn_rob, btn_send;
    Widget<RedPackRobUI> robUI;
    Widget<RedPackSendUI> sendUI;
    Widget<RedPackSendPopUI> sendPopUI;
};

}  // namespace game
