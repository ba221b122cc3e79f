#include "ui/cosmetics/user_emoji_ui.h"

#include <algorithm>

#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/belongings/own_emojis.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/items/item_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "net/messages/items.h"
#include "net/messages/profile.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(UserEmojiItem, emoji_ui, Hidden(choose_gob), icon, text_num, choose_button);
FIELDS(UserEmojiConfigItem, user_emoji_ui, emoji_icon, show_text, btn_add, btn_change, btn_cross);
FIELDS(UserEmojiUI, title_text, dropdown_select, have_num, emoji_list, emoji_animation, show_icon_name,
       btn_manual_send, btn_auto_send, config, btn_close);

namespace {

constexpr auto dot = static_cast<int32_t>(RedDotType::EMOJI);
constexpr int32_t co_op = 1, duels = 2;  // types of emojis

const ExpressionInfo* EmojiOf(int32_t id) {
    return ItemConfigManager::Instance().GetEmojiConfig(id);
}
// What the server has stored, or soon will.
std::vector<int32_t>& StoredEmojis(bool is_gve, bool is_manual) {
    Offers& offers = Store<Offers>();
    if (is_gve) return is_manual ? offers.gve_emoji_config_manual_list : offers.gve_emoji_config_auto_list;
    return is_manual ? offers.pvp_emoji_config_manual_list : offers.pvp_emoji_config_auto_list;
}

}  // namespace

// ---- one of them

void UserEmojiItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] { emoji_ui->UpdateSelectEmoji(emoji_id_); });
}

void UserEmojiItem::SetData(const ShownEmoji& emoji) {
    emoji_id_ = emoji.id;
    const ExpressionInfo* config = EmojiOf(emoji.id);
    icon.SetActive(config != nullptr);
    if (config) ShowAsset(icon, config->preview);
    if (icon) engine::Area::Of(icon->Object())->SetOpacity(emoji.is_owned ? 1 : 0.35f);
    text_num->SetValue(EmojiCount(emoji.id));
    choose_gob.SetActive(emoji.is_chosen);
    RedDotManager::ShowRedDot(Object(), RedDotManager::Instance().CheckRedDotBySubId(dot, emoji.id), {-4, 4});
}

// ---- a place

void UserEmojiConfigItem::OnShow() {
    BasicUIScreen::OnShow();
    const auto put = [this] {
        user_emoji_ui->Change(static_cast<size_t>(index_), user_emoji_ui->Choozen_Emoji_Id);
    };
    Listen(btn_add, put);
    Listen(btn_change, put);
    Listen(btn_cross, [this] { user_emoji_ui->Change(static_cast<size_t>(index_), 0); });
}

void UserEmojiConfigItem::SetData(int32_t index, int32_t emoji_id, bool is_manual) {
    index_ = index;
    constexpr int32_t first_moment = 414;
    show_text->SetValue(is_manual ? std::to_string(index + 1)
                                  : TextOf(engine::Concat("SYSTEM_TIPS_", first_moment + index)));
    const ExpressionInfo* emoji = EmojiOf(emoji_id);
    const bool is_chosen = emoji_id == user_emoji_ui->Choozen_Emoji_Id;
    emoji_icon.SetActive(emoji != nullptr);
    if (emoji) ShowAsset(emoji_icon, emoji->preview);
    btn_add.SetActive(!emoji);
    btn_cross.SetActive(emoji && is_chosen);
    btn_change.SetActive(emoji && !is_chosen);
}

// ---- all of it

void UserEmojiUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&UserEmojiUI::Close>(this));
    Listen(btn_manual_send, [this] { OnClickSet(true); });
    Listen(btn_auto_send, [this] { OnClickSet(false); });
    Listen(dropdown_select, Bind<&UserEmojiUI::DropdownChanged>(this));
    Listen(EVENT_DEFINE::EMOJI_CONFIG_UPDATE, Bind<&UserEmojiUI::UpdateConfigEmoji>(this));
    Listen(EVENT_DEFINE::EMOJI_SHOP_UPDATE, Bind<&UserEmojiUI::RefreshList>(this));
    Listen(EVENT_DEFINE::REFRESH_USER_CARDBACKPACK, Bind<&UserEmojiUI::RefreshList>(this));
}

// Sends the changes however the player leaves.
void UserEmojiUI::OnHide() {
    if (is_filled_) SendConfig();
    Server::Send(C2S_MESSAGE_TYPE::REM_ITEM_RED_DOT, {.red_dot_id = dot, .rem_item_id = {-1}});
    BasicUIScreen::OnHide();
}

void UserEmojiUI::Open(bool is_gve) {
    Close();  // the screen may still show the other set
    is_gve_ = is_gve;
    config_manual_send_ = true;
    manual_ = automatic_ = {};
    has_chosen_ = false;
    Object().SetActive(true);
    title_text->SetValue(TextOf(is_gve ? "EMOJIS_OF_COOP" : "EMOJIS_OF_DUELS"));
    dropdown_select->SetOptions({TextOf("EMOJIS_ALL"), TextOf("EMOJIS_OWN"), TextOf("EMOJIS_NOT_OWN")});
    dropdown_select->SetValueSilently(all);
    emoji_list->SetNormalizedPosition(1);
    UpdateConfigEmoji();
    Server::Send(C2S_MESSAGE_TYPE::PACKAGE_EXPRESSION_SYNC);
}

bool UserEmojiUI::IsOwn(int32_t emoji_id) const {
    return OwnsEmoji(emoji_id, is_gve_);
}

// Takes what the server has stored, but keeps what the player has changed here meanwhile, and the set that he
// looks at.
void UserEmojiUI::UpdateConfigEmoji() {
    const Offers& offers = Store<Offers>();
    const auto load = [](EmojiSet& set, const std::vector<int32_t>& stored) {
        if (set.had_changed) return;
        set.emojis = {};
        std::copy_n(stored.begin(), std::min(stored.size(), places), set.emojis.begin());
    };
    load(manual_, StoredEmojis(is_gve_, true));
    load(automatic_, StoredEmojis(is_gve_, false));
    // Nothing is sent back before the server has told what it has stored.
    is_filled_ = is_gve_ ? offers.gve_emoji_config_is_manual : offers.pvp_emoji_config_is_manual;
    RefreshList();
}

// ---- the list

void UserEmojiUI::DropdownChanged(int value) {
    const auto owned = std::ranges::count_if(emoji_ids_all_, [this](int32_t id) { return IsOwn(id); });
    if (value == own && owned == 0) return UIUtils::ShowTip("SYSTEM_TIPS_425");
    if (value == not_own && owned == std::ssize(emoji_ids_all_)) return UIUtils::ShowTip("SYSTEM_TIPS_426");
    emoji_list->SetNormalizedPosition(1);
    has_chosen_ = false;
    RefreshList();
}

// Emojis that the player has come first. The first one is chosen until he chooses another.
void UserEmojiUI::RefreshList() {
    emoji_ids_all_ = ItemConfigManager::Instance().GetEmojiIdsByType(is_gve_ ? co_op : duels);
    std::stable_partition(emoji_ids_all_.begin(), emoji_ids_all_.end(),
                          [this](int32_t id) { return IsOwn(id); });
    const int filter = dropdown_select->Value();
    listed_.clear();
    std::ranges::copy_if(emoji_ids_all_, std::back_inserter(listed_),
                         [&](int32_t id) { return filter == all || IsOwn(id) == (filter == own); });
    const Offers& offers = Store<Offers>();
    const auto bought = (is_gve_ ? offers.gve_shop_emoji_set : offers.pvp_shop_emoji_set).Count();
    have_num->SetValue(engine::Concat(bought, "/", emoji_ids_all_.size()));
    has_chosen_ = has_chosen_ && Has(listed_, Choozen_Emoji_Id);
    LookAt(has_chosen_ ? Choozen_Emoji_Id : listed_.empty() ? 0 : listed_.front());
}

void UserEmojiUI::UpdateSelectEmoji(int32_t emoji_id) {
    has_chosen_ = true;
    LookAt(emoji_id);
}

void UserEmojiUI::LookAt(int32_t emoji_id) {
    Choozen_Emoji_Id = emoji_id;
    const ExpressionInfo* emoji = EmojiOf(emoji_id);
    show_icon_name->SetValue(emoji ? TextOf(emoji->expression_name) : "");
    if (emoji) emoji_animation->ShowAni(emoji->gif, false);
    ShowEmojis();
    SetConfigList();
    EVENT_DEFINE::INDIVIDUA_EMOJI_ITEM_CHOOSE.Raise();
}

void UserEmojiUI::ShowEmojis() {
    std::vector<ShownEmoji> shown;
    for (const int32_t id : listed_) shown.push_back({id, IsOwn(id), id == Choozen_Emoji_Id});
    FillLater(emoji_list, [this, shown] { emoji_list->SetItems(shown); });
}

// ---- the places

void UserEmojiUI::SetConfigList() {
    for (size_t index = 0; index < places; ++index)
        config[index]->SetData(static_cast<int32_t>(index), Active().emojis[index], config_manual_send_);
    btn_manual_send->SetStyle(config_manual_send_ ? Button::Style::Chosen : Button::Style::Quiet);
    btn_auto_send->SetStyle(config_manual_send_ ? Button::Style::Quiet : Button::Style::Chosen);
}

bool UserEmojiUI::Change(size_t index, int32_t emoji_id) {
    EmojiSet& set = Active();
    const auto refuse = [](std::string_view why) {
        UIUtils::ShowTip(why);
        return false;
    };
    if (emoji_id != 0 && std::ranges::count(set.emojis, emoji_id) > 0) return refuse("SYSTEM_TIPS_434");
    if (emoji_id != 0 && !IsOwn(emoji_id)) return refuse("SYSTEM_TIPS_425");
    set.emojis[index] = emoji_id;
    set.had_changed = true;
    SetConfigList();
    return true;
}

void UserEmojiUI::OnClickSet(bool is_manual) {
    if (is_manual == config_manual_send_) return;
    if (Active().had_changed) SendConfig();
    config_manual_send_ = is_manual;
    SetConfigList();
}

// Always tells which set is in use; the emojis only when they have changed and some are left.
void UserEmojiUI::SendConfig() {
    EmojiSet& set = Active();
    const bool is_told =
        set.had_changed && std::ranges::any_of(set.emojis, [](int32_t id) { return id > 0; });
    Server::Send(C2S_MESSAGE_TYPE::SET_EXPRESSION_INFO,
                 {.config_type = is_gve_ ? co_op : duels,
                  .is_automatic = !config_manual_send_,
                  .expression_list = is_told ? std::vector<int32_t>(set.emojis.begin(), set.emojis.end())
                                             : std::vector<int32_t>()});
    if (is_told) StoredEmojis(is_gve_, config_manual_send_).assign(set.emojis.begin(), set.emojis.end());
    set.had_changed = false;
}

}  // namespace game
