#pragma once

#include <string>
#include <vector>

#include "engine/animation/animation_controller.h"
#include "engine/ui/input_field.h"
#include "net/messages/guild_records.h"
#include "ui/guild/red_packets/red_envelope.h"
#include "ui/guild/red_packets/red_packet_records.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/player_icon_item.h"

namespace game {

struct RedPackSmallModel {
    S2C_RedPacketSimpleInfo info;
};
// One of several red packets that the player can open.
class GuildRedPackSmallItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const RedPackSmallModel& model);

    Widget<RedEnvelope> envelope;
    Widget<SceneObject> select_gob;
    Widget<Text> diamondnum_text;
    Widget<Button> btn_select;

  private:
    void Mark(const std::string& chosen) { select_gob.SetActive(chosen == id_); }

    std::string id_;
};
struct GuildRedPackSmallListAdapter : ListOf<RedPackSmallModel, GuildRedPackSmallItem> {};

// The red packets that the player can open now, with one of them in front.
class RedPackPopListUI : public BasicUIScreen {
  public:
    // Names of the animations, under which art may replace ours.
    static constexpr std::string_view ANIM_REDPACK_OPEN = "gong_hui_hong_bao_quanping_kai";
    static constexpr std::string_view ANIM_REDPACK_LIST = "gong_hui_hong_bao_quanping";

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;
    void OnStep() override;

    void Open();
    void Close() { Object().SetActive(false); }
    // Reads the list from the store, and closes the page when it's empty.
    void GetRedPackList();
    // Plays while the server answers; raises GUILD_REDPACK_OPEN_ANI_FINISH at its end.
    void PlayOpenAni();
    // Red packets that end earlier come first.
    static bool SortTime(const RedPackSmallModel& a, const RedPackSmallModel& b) {
        return a.info.expire_time < b.info.expire_time;
    }
    // The id of the red packet in front; empty without one.
    const std::string& Current() const { return current_; }

    Widget<RedEnvelope> envelope;
    Widget<PlayerIcon> icon_item;
    Widget<Text> player_name, messageText;
    Widget<SceneObject> exclusive_gob, time_gob;
    Widget<Text> lefttimeText;
    Widget<Button> btn_open;
    Widget<SceneObject> coin_gob;  // moves while it's being opened
    Widget<GuildRedPackSmallListAdapter> smallAdapter;
    Widget<SceneObject> mask;  // nothing can be touched meanwhile

  private:
    void RefreshRedPackNew();
    void SetCurrentRedPack(const std::string& id);
    void OnClickOpen();

    std::vector<RedPackSmallModel> smalllist_;
    std::string current_;
    engine::Ref<engine::AnimationController> animator_;
    bool is_play_open_ani_ = false;
};

// The player's share of a red packet, and what he can say to it.
class RedPackPopOpenUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void ShowOpen(const S2C_RedPacketInfo& info);
    void ShowLook(const S2C_RedPacketInfo& info) { ShowOpen(info); }
    void Close() { Object().SetActive(false); }
    // The player has just opened the red packet. `comes_from_middle`: it was in the middle of the screen
    // before, and moves to its place.
    void Celebrate(bool comes_from_middle);

    Widget<RedEnvelope> envelope;
    Widget<ShareBurst> burst;
    Widget<PlayerIcon> icon_item;
    Widget<Text> player_name, messageText;
    Widget<SceneObject> exclusive_gob;
    Widget<SceneObject> diamond_root;
    Widget<Text> diamondnum_text, diamondnummax_text;
    Widget<Text> title_text;
    Widget<SceneObject> roastbg_gob;  // for who has come too late
    Widget<Text> roast_text;
    Widget<SceneObject> input_gob;
    Widget<Text> reply_player_name;
    Widget<engine::InputField> input_reply;
    Widget<Button> btn_reset_reply, btn_send_thank, btn_send_roast;
    Widget<SceneObject> thanked, roasted;
    Widget<Button> btn_record;
    Widget<RedPackRecordUI> recordUI;

  private:
    void TakeNews(const S2C_RedPacketInfo& info);
    void SetRedPackInfo();
    void OnClickSendThank();
    void OnClickSendRoast() { OnClickSendThank(); }
    void OnClickResetReply();
    void OnClickRecord();

    S2C_RedPacketInfo redpackinfo_;
    bool is_roast_ = false;
    std::string currentDialogue_;  // said if he writes nothing
};

enum class REDPACKPOP_PAGE : int32_t { NONE = -1, LIST, OPEN, LOOK };

// Red packets over any screen of the hall: the player opens one, and sees who got how much.
class GuildRedPackPopUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    // Opens the list of red packets that wait for the player.
    static void GuildRedPackPopOpen0();
    static void GuildRedPackPopShowOpen(const S2C_RedPacketInfo& info);
    static void GuildRedPackPopShowLook(const S2C_RedPacketInfo& info);
    static void CloseGuildRedPackPopUI();

    void Open(REDPACKPOP_PAGE page);
    void ShowOpen(const S2C_RedPacketInfo& info) { Show(REDPACKPOP_PAGE::OPEN, info); }
    void ShowLook(const S2C_RedPacketInfo& info) { Show(REDPACKPOP_PAGE::LOOK, info); }
    void Close() { Object().SetActive(false); }
    bool IsPage(REDPACKPOP_PAGE page) const { return page == current_page; }
    void SetPage(REDPACKPOP_PAGE page);

    REDPACKPOP_PAGE current_page = REDPACKPOP_PAGE::NONE;  // while it's shown

    Widget<SceneObject> list_state_gob, open_state_gob;
    Widget<RedPackPopListUI> listUI;
    Widget<RedPackPopOpenUI> openUI;
    Widget<Button> btn_close;

  private:
    void Show(REDPACKPOP_PAGE page, const S2C_RedPacketInfo& info);
    void RespGetRedPacket(const S2C_RedPacketInfo& info);
    void OnClose();

    S2C_RedPacketInfo currentRedpack_;
};

}  // namespace game
