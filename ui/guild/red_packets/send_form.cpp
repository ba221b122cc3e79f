#include "ui/guild/red_packets/send_form.h"

#include <algorithm>

#include "app/payment/recharge_manager.h"
#include "app/stores/player/energy_and_limits.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/guild.h"
#include "ui/base/ui_utils.h"
#include "ui/guild/red_packets/red_packet_events.h"

namespace game {

FIELDS(GuildRedPackSendItem, envelope, openname_text, diamondnum_text, rewards, btn_open);
FIELDS(RedPackSendUI, sendAdapter);
FIELDS(RedPackSendPopUI, envelope, diamondnum_text, greeting_text, toggle_normal, toggle_luck,
       In(selectnum_gob, playnum_dropdown), In(inputnum_gob, input_num), input_message, btn_reset,
       toggle_selectplay, btn_selectplay, selectnumText, btn_close, btn_send, selectMemberUI);

namespace {

const GuildRedPackVO* PackageOf(int32_t id) {
    return GuildConfigManager::Instance().GetRedPackByID(id - 1);
}
const VipShopVO* ProductOf(const GuildRedPackVO* package) {
    return package ? ShopConfigManager::Instance().GetVipShopVO(package->pay_id) : nullptr;
}
std::string PriceOf(const VipShopVO& product, std::string_view text = "PRICE_YUAN") {
    return TextOf(text, {GameUtils::PriceText(product.need_money)});
}
int32_t MemberCount() {
    return static_cast<int32_t>(Store<Guild>().guild_info.members.size());
}
void Refuse(std::string_view why) {
    UIUtils::ShowError(TextOf(why), {}, "SYSTEM_TIPS_26");
}

}  // namespace

// ---- what there is to send

void GuildRedPackSendItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_open, Bind<&GuildRedPackSendItem::OnClickOpen>(this));
}

void GuildRedPackSendItem::SetData(const RedPackSendModel& model) {
    id_ = model.id;
    const GuildRedPackVO* package = PackageOf(id_);
    const VipShopVO* product = ProductOf(package);
    envelope->SetKind(id_);
    openname_text->SetValue(product ? TextOf(product->pay_title) : "");
    diamondnum_text->SetValue(RedPacketTexts::Jade(id_));
    rewards.SetActive(package != nullptr);
    rewards->SetShowName(false, false);
    if (package) rewards->SetListed(package->resource_rewards, package->item_rewards);
    btn_open.SetActive(product != nullptr);
    btn_open->SetLabel(product ? PriceOf(*product) : "");
}

void GuildRedPackSendItem::OnClickOpen() {
    const int32_t least = Store<Guild>().guild_RedPack_GuildMemberNum;
    if (MemberCount() < least) return UIUtils::ShowError(TextOf("SYSTEM_TIPS_753", {std::to_string(least)}));
    EVENT_DEFINE::GUILD_OPEN_REDPACK_SENDPOP.Raise(id_);
}

void RedPackSendUI::Open() {
    Object().SetActive(true);
    GetRedPackList();
}
void RedPackSendUI::GetRedPackList() {
    std::vector<RedPackSendModel> packages;
    for (int32_t id = 1; id <= GuildConfigManager::Instance().GetRedPackMaxNum(); ++id)
        packages.push_back({id});
    FillLater(
        sendAdapter, [this, packages] { sendAdapter->SetData(packages); }, Then::ToStart);
}

// ---- the form

void RedPackSendPopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&RedPackSendPopUI::Close>(this));
    Listen(btn_send, Bind<&RedPackSendPopUI::OnSend>(this));
    Listen(btn_reset, Bind<&RedPackSendPopUI::OnResetString>(this));
    Listen(btn_selectplay, Bind<&RedPackSendPopUI::OnOpenSelectPlay>(this));
    Listen(toggle_normal, Bind<&RedPackSendPopUI::ChangeTypeNormal>(this));
    Listen(toggle_luck, Bind<&RedPackSendPopUI::ChangeTypeLuck>(this));
    Listen(toggle_selectplay, Bind<&RedPackSendPopUI::ChangeOnlyMember>(this));
    Listen(playnum_dropdown, Bind<&RedPackSendPopUI::ChangeSelectPlayNum>(this));
    Listen(input_message, Callback<void(const std::string&)>(
                              [this](const std::string& text) { greeting_text->SetValue(text); }));
    const Callback<void(const std::string&)> counted = Bind<&RedPackSendPopUI::EndEditInputPlayNum>(this);
    const Callback<void(const std::string&)> greeted = Bind<&RedPackSendPopUI::EndEditMessage>(this);
    input_num->ended.Add(counted);
    input_message->ended.Add(greeted);
    WhenItEnds([this, counted, greeted] {
        input_num->ended.Remove(counted);
        input_message->ended.Remove(greeted);
    });
    Listen(EVENT_DEFINE::SELECT_MEMBER_CLOSE, Bind<&RedPackSendPopUI::TakeRecipients>(this));
}

void RedPackSendPopUI::Open(int32_t id) {
    redpack_id_ = id;
    configvo_ = PackageOf(id);
    shopVO_ = ProductOf(configvo_);
    order_.Forget();  // of what he has closed the form for
    if (!configvo_) return;
    Object().SetActive(true);
    PlayAnimation();
    SetData();
}

void RedPackSendPopUI::SetData() {
    selectMemberUI->Close();
    envelope->SetKind(redpack_id_);
    diamondnum_text->SetValue(RedPacketTexts::Jade(redpack_id_));
    playnumList_ = {configvo_->num.begin(), configvo_->num.end()};
    std::vector<std::string> options;
    for (const int32_t count : playnumList_) options.push_back(std::to_string(count));
    playnum_dropdown->SetOptions(options);
    input_num->SetContent(engine::InputField::Content::Integer);
    input_message->SetLimit(longest_greeting);
    toggle_normal->SetOnSilently(true);
    toggle_luck->SetOnSilently(false);
    toggle_selectplay->SetOnSilently(false);
    selectMemberList_.clear();
    SetPlaynumType();
    OnResetString();
    btn_send->SetInteractable(shopVO_ != nullptr);
    btn_send->SetLabel(shopVO_ ? PriceOf(*shopVO_, "RED_PACKET_PAY") : "");
}

// ---- among how many

void RedPackSendPopUI::SetPlaynumType() {
    const bool is_normal = toggle_normal->On();
    selectnum_gob.SetActive(is_normal);
    inputnum_gob.SetActive(!is_normal);
    playnum_dropdown->SetValueSilently(0);
    const int32_t least = Store<Guild>().guild_RedPack_PlayNum_Min;
    input_num->SetValueSilently(std::to_string(least));
    SetCount(!is_normal ? least : playnumList_.empty() ? 0 : playnumList_[0]);
}

void RedPackSendPopUI::ChangeTypeNormal(bool is_on) {
    toggle_normal->SetOnSilently(is_on);
    toggle_luck->SetOnSilently(!is_on);
    SetPlaynumType();
}

void RedPackSendPopUI::ChangeSelectPlayNum(int option) {
    const auto count = [this](int place) { return playnumList_[static_cast<size_t>(place)]; };
    if (option < 0 || option >= std::ssize(playnumList_)) return;
    if (count(option) > MemberCount()) {
        option = static_cast<int>(playnumList_.size()) - 1;
        while (option > 0 && count(option) > MemberCount()) --option;
        playnum_dropdown->SetValueSilently(option);
        UIUtils::ShowTip("SYSTEM_TIPS_754");
    }
    SetCount(count(option));
}

void RedPackSendPopUI::EndEditInputPlayNum(const std::string& text) {
    const int32_t least = Store<Guild>().guild_RedPack_PlayNum_Min;
    const int32_t most = std::max(least, MemberCount());
    int32_t count = least;
    const bool is_number = engine::ParseNumber(text, count);
    if (is_number && count < least) UIUtils::ShowTip("SYSTEM_TIPS_755");
    if (is_number && count > most) UIUtils::ShowTip("SYSTEM_TIPS_754");
    SetCount(is_number ? std::clamp(count, least, most) : least);
    input_num->SetValueSilently(std::to_string(playnum_));
}

// With fewer shares than chosen players, only the first of these, the player himself, stays.
void RedPackSendPopUI::SetCount(int32_t count) {
    playnum_ = count;
    if (std::ssize(selectMemberList_) > count) selectMemberList_.resize(1);
    RefreshSelectNum();
}

// ---- among whom

void RedPackSendPopUI::ChangeOnlyMember(bool is_only) {
    selectMemberList_.clear();
    if (is_only) selectMemberList_ = {Store<UserCurrentDBVO>().session_id};
    RefreshSelectNum();
}
void RedPackSendPopUI::OnOpenSelectPlay() {
    selectMemberUI->Open(selectMemberList_, playnum_);
}
void RedPackSendPopUI::TakeRecipients() {
    selectMemberList_ = selectMemberUI->Chosen();
    RefreshSelectNum();
}
void RedPackSendPopUI::RefreshSelectNum() {
    const bool is_only_member = toggle_selectplay->On();
    btn_selectplay->SetInteractable(is_only_member);
    selectnumText.SetActive(is_only_member);
    selectnumText->SetValue(engine::Concat(selectMemberList_.size(), "/", playnum_));
}

// ---- what stands on it

void RedPackSendPopUI::OnResetString() {
    currentDialogue_ = RedPacketTexts::GetDialogue(REDPACK_DIALOGUE_TYPE::SEND);
    EndEditMessage("");
}
// An empty greeting is replaced by one of the table.
void RedPackSendPopUI::EndEditMessage(const std::string& text) {
    if (!text.empty()) return;
    input_message->SetPlaceholder(currentDialogue_);
    input_message->SetValue(currentDialogue_);
    greeting_text->SetValue(currentDialogue_);
}

// ---- sending it

void RedPackSendPopUI::OnSend() {
    const EnergyAndLimits& limits = Store<EnergyAndLimits>();
    if (shopVO_ && limits.IsShowAntiIndulgeTip(shopVO_->need_money))
        return limits.ShowAntiTip(shopVO_->need_money);
    if (tolvi::StringData::Instance().CheckHasBadWord(input_message->Value()))
        return Refuse("SYSTEM_TIPS_94");
    if (toggle_selectplay->On() && std::ssize(selectMemberList_) < playnum_) return Refuse("SYSTEM_TIPS_748");
    SendMessage();
}

C2S_RedPacketPreorder RedPackSendPopUI::Order() const {
    const REDPACK_TYPE type = toggle_normal->On() ? REDPACK_TYPE::NORMAL : REDPACK_TYPE::LUCK;
    return {.id = redpack_id_,
            .type = static_cast<int32_t>(type),
            .num = playnum_,
            .content = input_message->Value(),
            .exclusive = toggle_selectplay->On(),
            .target_session_ids = selectMemberList_};
}

void RedPackSendPopUI::SendMessage() {
    LockUntilAnswer(btn_send, {S2C_MESSAGE_TYPE::RED_PACKET_PREORDER});
    // He pays for what he sees, not for what he has changed since.
    const auto pay = [this, order = Order()](const S2C_IntHolder& number) {
        if (order == Order()) Resp_RED_PACKET_PREORDER(number);
    };
    order_.Ask(*this, C2S_MESSAGE_TYPE::RED_PACKET_PREORDER, Order(), S2C_MESSAGE_TYPE::RED_PACKET_PREORDER,
               pay);
}

void RedPackSendPopUI::Resp_RED_PACKET_PREORDER(const S2C_IntHolder& order) {
    if (ToPay(order.int_value)) Close();
}
bool RedPackSendPopUI::ToPay(int32_t tid) {
    return shopVO_ &&
           RechargeManager::Instance().AddRecharge(configvo_->pay_id, RechargeType::GUILD_RED_PACKET, tid);
}

}  // namespace game
