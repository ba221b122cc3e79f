/*
 * Runs the popup in which the player picks a waiting red packet, opens it, sees his share and
 * answers with a few words. The list page sends the request; the popup keeps the server's answer
 * and has the list play its opening animation, whose end turns to the page with the content. That
 * page works out from the answer whether the player can thank, has come too late or was not meant,
 * and sends his reply. The pages talk through events, so a page must be shown, and listening,
 * before the event that it waits for is raised.
 */
#include "ui/guild/red_packets/red_packet_popup.h"

#include <algorithm>
#include <cmath>

#include "app/chat/chat_sender.h"
#include "app/services/player_actions.h"
#include "app/services/sound_play_manager.h"
#include "app/stores/people/guild.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/question.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "engine/animation/tween.h"
#include "engine/templates/fields.h"
#include "net/messages/guild.h"
#include "ui/base/countdown.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/guild/guild_events.h"
#include "ui/guild/red_packets/red_packet_events.h"

namespace game {

FIELDS(GuildRedPackSmallItem, select_gob, envelope, diamondnum_text, btn_select);
FIELDS(RedPackPopListUI, smallAdapter, envelope, icon_item, player_name, messageText, exclusive_gob,
       In(time_gob, lefttimeText), coin_gob, btn_open, Hidden(mask));
FIELDS(RedPackPopOpenUI, envelope, burst, icon_item, player_name, messageText, exclusive_gob, title_text,
       In(roastbg_gob, roast_text), In(diamond_root, diamondnum_text), diamondnummax_text,
       In(input_gob, reply_player_name, input_reply, btn_reset_reply), btn_send_thank, btn_send_roast,
       thanked, roasted, btn_record, recordUI);
FIELDS(GuildRedPackPopUI, In(list_state_gob, listUI), In(open_state_gob, openUI), btn_close);

// ---- one of several

void GuildRedPackSmallItem::OnShow() {
    BasicUIScreen::OnShow();
    // A click only raises the event. Each item that is shown hears it and compares the id with its
    // own, which also takes the mark off the item chosen before.
    Listen(btn_select, [this] { EVENT_DEFINE::GUILD_REDPACK_POP_SMALLITEM_SELECT.Raise(id_); });
    Listen(EVENT_DEFINE::GUILD_REDPACK_POP_SMALLITEM_SELECT, Bind<&GuildRedPackSmallItem::Mark>(this));
}

void GuildRedPackSmallItem::SetData(const RedPackSmallModel& model) {
    id_ = model.info.id;
    envelope->SetKind(model.info.config_id);
    diamondnum_text->SetValue(RedPacketTexts::Jade(model.info.config_id));
    // The list is filled later than the choice is announced, so a new item may have missed the
    // event and asks the list for the current id instead.
    const auto* list = Object().GetAbove<RedPackPopListUI>();
    Mark(list ? list->Current() : "");
}

// ---- what waits to be opened

void RedPackPopListUI::OnCreate() {
    BasicUIScreen::OnCreate();
    animator_ = Object().GetOrAdd<engine::AnimationController>();
    animator_->Define({.name = std::string(ANIM_REDPACK_LIST)});
    animator_->Define({.name = std::string(ANIM_REDPACK_OPEN), .clip = {.length = 2.8f}});
}

void RedPackPopListUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_open, Bind<&RedPackPopListUI::OnClickOpen>(this));
    Listen(EVENT_DEFINE::GUILD_REDPACK_POP_SMALLITEM_SELECT,
           Bind<&RedPackPopListUI::SetCurrentRedPack>(this));
    Listen(EVENT_DEFINE::GUILD_REDPACK_REFRESH_NEW, Bind<&RedPackPopListUI::RefreshRedPackNew>(this));
    // Forgets the choice of the last visit, so the list starts with the red packet that ends
    // first.
    current_.clear();
}
void RedPackPopListUI::OnHide() {
    BasicUIScreen::OnHide();
    // If the page is hidden in the middle of the animation, a flag left set would make PlayOpenAni
    // and RefreshRedPackNew do nothing from then on.
    is_play_open_ani_ = false;
    mask.SetActive(false);
}

void RedPackPopListUI::Open() {
    is_play_open_ani_ = false;
    mask.SetActive(false);
    if (coin_gob) coin_gob->SetLocalScale({1, 1, 1});
    // The page is shown before the list is read, because GetRedPackList puts a red packet in front
    // by raising an event that OnShow starts to listen for.
    Object().SetActive(true);
    GetRedPackList();
}

// New red packets, and the end of old ones, wait until the one that is being opened has been seen.
void RedPackPopListUI::RefreshRedPackNew() {
    if (!is_play_open_ani_) Open();
}

void RedPackPopListUI::GetRedPackList() {
    smalllist_.clear();
    for (const S2C_RedPacketSimpleInfo& info : Store<Guild>().guild_RedPackList) {
        if (Guild::CanTake(info)) smalllist_.push_back({info});
    }
    // The popup hears this event and closes itself.
    if (smalllist_.empty()) return EVENT_DEFINE::GUILD_REDPACK_LIST_CLOSE.Raise();
    // Stable, so red packets that end at the same time keep the store's order.
    std::ranges::stable_sort(smalllist_, SortTime);
    const auto is_current = [this](const RedPackSmallModel& model) { return model.info.id == current_; };
    const auto present = std::ranges::find_if(smalllist_, is_current);
    // A refresh keeps the red packet in front where it can. With A, B, C sorted and B current,
    // place is 1; once B is gone it's 0, and A comes to the front.
    const auto place = present == smalllist_.end() ? 0 : present - smalllist_.begin();
    FillLater(smallAdapter, [this, place] {
        smallAdapter->SetData(smalllist_);
        smallAdapter->ScrollTo(static_cast<int>(place));
    });
    animator_->Play(ANIM_REDPACK_LIST);
    // Raised only after smalllist_ is complete, since SetCurrentRedPack looks the id up there.
    EVENT_DEFINE::GUILD_REDPACK_POP_SMALLITEM_SELECT.Raise(smalllist_[static_cast<size_t>(place)].info.id);
}

void RedPackPopListUI::SetCurrentRedPack(const std::string& id) {
    const auto chosen =
        std::ranges::find_if(smalllist_, [&](const RedPackSmallModel& model) { return model.info.id == id; });
    // An id that isn't in the list empties current_, and OnClickOpen then sends nothing.
    current_ = chosen == smalllist_.end() ? "" : id;
    if (current_.empty()) return;
    const S2C_RedPacketSimpleInfo& info = chosen->info;
    envelope->SetKind(info.config_id);
    icon_item->SetData(CardOf(info));
    ShowPlayerName(player_name, info.name);
    ShowPlayerName(messageText, info.content);
    exclusive_gob.SetActive(info.exclusive);
    time_gob.SetActive(true);
    const auto countdown = Countdown::On(lefttimeText);
    countdown->text = &GameUtils::GetTimeDownSec;
    // When the time of the red packet in front runs out, the list is read again, unless one is
    // being opened.
    countdown->ended = Bind<&RedPackPopListUI::RefreshRedPackNew>(this);
    countdown->Until(info.expire_time);
}

void RedPackPopListUI::OnClickOpen() {
    if (current_.empty()) return;
    // The button stays locked until the answer comes, so a second click can't ask twice. The
    // animation doesn't start here but in RespGetRedPacket, when the answer is there.
    LockUntilAnswer(btn_open, {S2C_MESSAGE_TYPE::RED_PACKET_RECEIVE});
    Server::Send(C2S_MESSAGE_TYPE::RED_PACKET_RECEIVE, {.str_value = current_});
}

void RedPackPopListUI::PlayOpenAni() {
    // A further answer must not start the animation again. The mask set below stays on after the
    // animation, until the page is hidden or opened anew.
    if (is_play_open_ani_) return;
    is_play_open_ani_ = true;
    mask.SetActive(true);
    animator_->Play(ANIM_REDPACK_OPEN);
}

// The coin spins for a quarter of the animation, then the content is shown.
void RedPackPopListUI::OnStep() {
    if (!is_play_open_ani_ || !animator_->IsPlaying(ANIM_REDPACK_OPEN)) return;
    constexpr double is_open = 0.25;
    // Runs from 0 to 1 over the first quarter of the clip: 0.7 seconds with the length of 2.8
    // defined in OnCreate.
    const double progress = std::min(animator_->NormalizedTime() / is_open, 1.0);
    // One and a half sine waves: the scale is 1.2 at a sixth of the way, 0.8 at half, 1.2 again at
    // five sixths, and back to 1 at the end.
    const auto size = static_cast<float>(1 + 0.2 * std::sin(progress * 3 * 3.14159));
    if (coin_gob) coin_gob->SetLocalScale({size, size, 1});
    if (progress < 1) return;
    // Cleared before the event, so that the next step doesn't raise it a second time.
    is_play_open_ani_ = false;
    EVENT_DEFINE::GUILD_REDPACK_OPEN_ANI_FINISH.Raise();
}

// ---- what was in it

void RedPackPopOpenUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_send_thank, Bind<&RedPackPopOpenUI::OnClickSendThank>(this));
    Listen(btn_send_roast, Bind<&RedPackPopOpenUI::OnClickSendRoast>(this));
    Listen(btn_reset_reply, Bind<&RedPackPopOpenUI::OnClickResetReply>(this));
    Listen(btn_record, Bind<&RedPackPopOpenUI::OnClickRecord>(this));
    Listen(S2C_MESSAGE_TYPE::RED_PACKET_TOCAO, Bind<&RedPackPopOpenUI::TakeNews>(this));
}

void RedPackPopOpenUI::ShowOpen(const S2C_RedPacketInfo& info) {
    Object().SetActive(true);
    redpackinfo_ = info;
    SetRedPackInfo();
    recordUI->Close();
}

// The player has answered, or others have opened it: what he is writing stays.
void RedPackPopOpenUI::TakeNews(const S2C_RedPacketInfo& info) {
    // The message may be about another red packet than the one shown.
    if (info.simple_info.id != redpackinfo_.simple_info.id) return;
    // SetRedPackInfo may draw a new random line and put it into the input, so the typed text and
    // the offered line are saved here and put back below.
    const std::string reply = input_reply->Value(), offered = currentDialogue_;
    redpackinfo_ = info;
    SetRedPackInfo();
    // Opens the record again with the new claims, but only if the player is looking at it.
    if (recordUI.Active()) OnClickRecord();
    currentDialogue_ = offered;
    input_reply->SetPlaceholder(offered);
    input_reply->SetValue(reply);
}

void RedPackPopOpenUI::SetRedPackInfo() {
    const S2C_RedPacketSimpleInfo& info = redpackinfo_.simple_info;
    const std::vector<S2C_RedPacketReceiveInfo>& claims = redpackinfo_.receive_infos;
    // A red packet for certain players lists them before they have taken anything: then the amount is 0.
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    const auto own = std::ranges::find_if(claims, [self](const S2C_RedPacketReceiveInfo& claim) {
        return claim.session_id == self && claim.ingot_count > 0;
    });
    const bool is_thank = own != claims.end();
    const bool is_full = info.total_count == info.received_count;
    const bool is_timeout = info.state == static_cast<int32_t>(REDPACK_STATE::TIMEOUT);
    const bool is_for_others = info.exclusive && !info.is_exclusive_target_player;
    const bool has_answered = redpackinfo_.tucaoed;
    // A share of his own comes first: who got one of 5 thanks even when all 5 are taken, who got
    // none may only roast. OnClickResetReply below picks its line by this flag, so it must be set
    // before.
    is_roast_ = !is_thank && (is_full || is_timeout);

    envelope->SetKind(info.config_id);
    envelope->SetOpen(true);
    icon_item->SetData(CardOf(info));
    ShowPlayerName(player_name, info.name);
    ShowPlayerName(reply_player_name, info.name);
    ShowPlayerName(messageText, info.content);
    // Shown here only to a player who isn't among the chosen ones, while the list page shows it
    // for every exclusive red packet.
    exclusive_gob.SetActive(is_for_others);

    // The first that applies wins: a red packet for others says so even if it's also full or timed
    // out. With none, the text stays empty and isn't looked up.
    const std::string_view outcome = is_for_others ? "SYSTEM_TIPS_747"
                                     : is_thank    ? "SYSTEM_TIPS_745"
                                     : is_full     ? "SYSTEM_TIPS_746"
                                     : is_timeout  ? "SYSTEM_TIPS_788"
                                                   : "";
    const std::string text = outcome.empty() ? "" : TextOf(outcome);
    // Both texts get the same words; is_roast_ decides which of the two is seen.
    title_text->SetValue(text);
    title_text.SetActive(!is_roast_);
    roast_text->SetValue(text);
    roastbg_gob.SetActive(is_roast_);
    diamond_root.SetActive(is_thank);
    // own may be read only when is_thank holds; otherwise it's the end of the list.
    diamondnum_text->SetValue(is_thank ? std::to_string(own->ingot_count) : "0");
    diamondnummax_text->SetValue(RedPacketTexts::Jade(info.config_id));

    btn_send_thank.SetActive(is_thank && !has_answered);
    thanked.SetActive(is_thank && has_answered);
    btn_send_roast.SetActive(is_roast_ && !has_answered);
    roasted.SetActive(is_roast_ && has_answered);
    input_gob.SetActive(!has_answered);
    input_reply->SetLimit(longest_answer);
    if (!has_answered) OnClickResetReply();
}

void RedPackPopOpenUI::Celebrate(bool comes_from_middle) {
    constexpr float slide = 0.2f, grow = 0.22f, settle = 0.12f;  // seconds
    if (comes_from_middle) {
        constexpr float to_middle = 150;
        engine::Area& area = *engine::Area::Of(Object());
        const engine::Vec2 place = area.Position();
        // Starts 150 to the right of its real place and slides back there.
        area.SetPosition(place + engine::Vec2{to_middle, 0});
        PlayTween(engine::ChangeTo<&engine::Area::Position, &engine::Area::SetPosition>(area, place, slide)
                      .Ease(engine::easing::OutCubic));
    }
    // SetRedPackInfo shows this only for a share of the player's own, so ShowOpen must have run;
    // without a share there is nothing to celebrate.
    if (!diamond_root.Active()) return;
    burst->Play();
    // Grows from 0.3 past its size to 1.25, then settles at 1, in 0.34 seconds altogether.
    diamond_root->SetLocalScale({0.3f, 0.3f, 1});
    PlayTween(engine::InTurn({ScaleTo(*diamond_root, {1.25f, 1.25f, 1}, grow).Ease(engine::easing::OutQuad),
                              ScaleTo(*diamond_root, {1, 1, 1}, settle)}));
}

void RedPackPopOpenUI::OnClickResetReply() {
    currentDialogue_ =
        RedPacketTexts::GetDialogue(is_roast_ ? REDPACK_DIALOGUE_TYPE::ROAST : REDPACK_DIALOGUE_TYPE::THANK);
    // The line is both placeholder and value: if the player deletes the text, he still sees what
    // will be said instead.
    input_reply->SetPlaceholder(currentDialogue_);
    input_reply->SetValue(currentDialogue_);
}

namespace {

// The player's words about a red packet, when the server has taken them.
void SayInGuild(const std::string& text) {
    // SendToCao takes no argument, so the text is put into the store first. If the guild chat
    // can't be used now, the player is told why and nothing is sent there.
    Store<Guild>().tocaoString = text;
    const std::string why_not = ChatSender::WhyNot({.page = ChatChannelType::Chat_Channel_Guild});
    why_not.empty() ? Store<Guild>().SendToCao() : UIUtils::ShowTip(why_not);
}

}  // namespace

// Serves both buttons, since OnClickSendRoast calls it too. Text with a bad word ends here, before
// the buttons are locked, so the player can change it and try again.
void RedPackPopOpenUI::OnClickSendThank() {
    const std::string typed = input_reply->Trimmed();
    const std::string& text = typed.empty() ? currentDialogue_ : typed;
    if (tolvi::StringData::Instance().CheckHasBadWord(text))
        return UIUtils::ShowError(TextOf("SYSTEM_TIPS_94"), {}, "SYSTEM_TIPS_26");
    for (const Widget<Button>& button : {btn_send_thank, btn_send_roast})
        LockUntilAnswer(button, {S2C_MESSAGE_TYPE::RED_PACKET_TOCAO});
    // Wherever he is by then.
    Question::AskOnce(PlayerActions::Instance(), C2S_MESSAGE_TYPE::RED_PACKET_TOCAO,
                      {.red_packet_id = redpackinfo_.simple_info.id, .tucao = text},
                      S2C_MESSAGE_TYPE::RED_PACKET_TOCAO, [text] { SayInGuild(text); });
}

void RedPackPopOpenUI::OnClickRecord() {
    const S2C_RedPacketSimpleInfo& info = redpackinfo_.simple_info;
    recordUI->Open(redpackinfo_.receive_infos, info.total_count, info.exclusive,
                   info.state == static_cast<int32_t>(REDPACK_STATE::TIMEOUT));
}

// ---- both

void GuildRedPackPopUI::GuildRedPackPopOpen0() {
    HallScreens::Open<GuildRedPackPopUI>([](GuildRedPackPopUI& popup) { popup.Open(REDPACKPOP_PAGE::LIST); });
}
void GuildRedPackPopUI::GuildRedPackPopShowOpen(const S2C_RedPacketInfo& info) {
    // The callback keeps its own copy of info and doesn't depend on the caller's object.
    HallScreens::Open<GuildRedPackPopUI>([info](GuildRedPackPopUI& popup) { popup.ShowOpen(info); });
}
void GuildRedPackPopUI::GuildRedPackPopShowLook(const S2C_RedPacketInfo& info) {
    HallScreens::Open<GuildRedPackPopUI>([info](GuildRedPackPopUI& popup) { popup.ShowLook(info); });
}
void GuildRedPackPopUI::CloseGuildRedPackPopUI() {
    // Looks only for a popup that is already there and doesn't open one. It calls Close and not
    // OnClose, so neither of the closing events is raised.
    if (const Widget<GuildRedPackPopUI> popup = HallScreens::Held<GuildRedPackPopUI>()) popup->Close();
}

void GuildRedPackPopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&GuildRedPackPopUI::OnClose>(this));
    Listen(EVENT_DEFINE::GUILD_REDPACK_LIST_CLOSE, Bind<&GuildRedPackPopUI::OnClose>(this));
    Listen(EVENT_DEFINE::GUILD_REDPACK_OPEN_ANI_FINISH,
           Callback<void()>([this] { SetPage(REDPACKPOP_PAGE::OPEN); }));
    Listen(S2C_MESSAGE_TYPE::RED_PACKET_RECEIVE, Bind<&GuildRedPackPopUI::RespGetRedPacket>(this));
    PlayAnimation();
}
void GuildRedPackPopUI::OnHide() {
    BasicUIScreen::OnHide();
    current_page = REDPACKPOP_PAGE::NONE;
}

void GuildRedPackPopUI::Open(REDPACKPOP_PAGE page) {
    Object().SetActive(true);
    // Must follow SetActive: an empty list raises GUILD_REDPACK_LIST_CLOSE, which the popup hears
    // only once OnShow has run.
    SetPage(page);
}
void GuildRedPackPopUI::Show(REDPACKPOP_PAGE page, const S2C_RedPacketInfo& info) {
    // Stored first, because SetPage hands currentRedpack_ to the open page.
    currentRedpack_ = info;
    Open(page);
}

void GuildRedPackPopUI::SetPage(REDPACKPOP_PAGE page) {
    current_page = page;
    const bool is_list = page == REDPACKPOP_PAGE::LIST;
    // Read before the pages are switched, as the next lines change it. It tells Celebrate whether
    // to slide the red packet over from the middle.
    const bool was_in_list = listUI.Active() && list_state_gob.Active();
    list_state_gob.SetActive(is_list);
    open_state_gob.SetActive(!is_list);
    is_list ? listUI->Open() : openUI->ShowOpen(currentRedpack_);
    // OPEN and LOOK show the same page, but only a red packet just opened gets the sound and the
    // celebration.
    if (page != REDPACKPOP_PAGE::OPEN) return;
    SoundPlayManager::Instance().PlayFunctionSound(274);
    openUI->Celebrate(was_in_list);
}

// The server's answer when the player has opened the red packet in front.
void GuildRedPackPopUI::RespGetRedPacket(const S2C_RedPacketInfo& info) {
    // An answer that comes when the list isn't shown is dropped. Otherwise it's only stored here,
    // and the page turns at GUILD_REDPACK_OPEN_ANI_FINISH.
    if (!IsPage(REDPACKPOP_PAGE::LIST)) return;
    currentRedpack_ = info;
    listUI->PlayOpenAni();
}

void GuildRedPackPopUI::OnClose() {
    // Read before Close, since OnHide sets the page to NONE and the test would then be true even
    // for the list. Closing from LIST raises only the first event, from OPEN or LOOK both.
    const bool has_seen_one = !IsPage(REDPACKPOP_PAGE::LIST);
    Close();
    EVENT_DEFINE::GUILD_REDPACK_POPUI_MAINCLOSE.Raise();
    if (has_seen_one) EVENT_DEFINE::GUILD_REDPACK_POPUI_CLOSE.Raise();
}

}  // namespace game
