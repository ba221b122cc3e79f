#pragma once

#include <string>
#include <vector>

#include "app/stores/question.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/input_field.h"
#include "ui/guild/red_packets/recipient_picker.h"
#include "ui/guild/red_packets/red_envelope.h"
#include "ui/lists/list_adapter.h"
#include "ui/rewards/reward_icons.h"

namespace game {

struct GuildRedPackVO;
struct VipShopVO;

struct RedPackSendModel {
    int32_t id = 0;  // from 1
};
// A kind of red packet that the player can send.
class GuildRedPackSendItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const RedPackSendModel& model);

    Widget<RedEnvelope> envelope;
    Widget<Text> openname_text, diamondnum_text;
    Widget<RewardIcons> rewards;  // reward of the sender
    Widget<Button> btn_open;

  private:
    void OnClickOpen();

    int32_t id_ = 0;
};
struct GuildRedPackSendGridAdapter : GridOf<RedPackSendModel, GuildRedPackSendItem> {};

class RedPackSendUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open();
    void GetRedPackList();
    void Close() { Object().SetActive(false); }

    Widget<GuildRedPackSendGridAdapter> sendAdapter;
};

// The form for a red packet: how it's shared out, among whom, and its greeting. It goes to the guild when
// it's paid for.
class RedPackSendPopUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t id);
    void Close() { Object().SetActive(false); }

    Widget<RedEnvelope> envelope;
    Widget<Text> diamondnum_text, greeting_text;
    Widget<Toggle> toggle_normal, toggle_luck;  // one of them is on
    Widget<SceneObject> selectnum_gob, inputnum_gob;
    Widget<engine::DropDown> playnum_dropdown;
    Widget<engine::InputField> input_num, input_message;
    Widget<Button> btn_reset;
    Widget<Toggle> toggle_selectplay;
    Widget<Button> btn_selectplay;
    Widget<Text> selectnumText;
    Widget<Button> btn_close, btn_send;
    Widget<GuildRedPackSelectMemberUI> selectMemberUI;

  private:
    void SetData();
    void SetPlaynumType();
    void ChangeTypeNormal(bool is_on);
    void ChangeTypeLuck(bool is_on) { ChangeTypeNormal(!is_on); }
    void ChangeSelectPlayNum(int option);
    void EndEditInputPlayNum(const std::string& text);
    void SetCount(int32_t count);
    void OnResetString();
    void EndEditMessage(const std::string& text);
    void ChangeOnlyMember(bool is_only);
    void OnOpenSelectPlay();
    void TakeRecipients();
    void RefreshSelectNum();
    void OnSend();
    C2S_RedPacketPreorder Order() const;
    void SendMessage();
    void Resp_RED_PACKET_PREORDER(const S2C_IntHolder& order);
    bool ToPay(int32_t tid);

    int32_t redpack_id_ = 0;
    const GuildRedPackVO* configvo_ = nullptr;
    const VipShopVO* shopVO_ = nullptr;      // null: it isn't sold
    std::vector<int32_t> playnumList_;       // behind the options
    int32_t playnum_ = 0;                    // shares
    std::vector<int32_t> selectMemberList_;  // the player first; only if it's for some of them alone
    std::string currentDialogue_;
    Question order_{Question::IfLost::Forget};
};

}  // namespace game
