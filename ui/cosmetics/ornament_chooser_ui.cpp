#include "ui/cosmetics/ornament_chooser_ui.h"

#include <algorithm>

#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/ornament_entries.h"
#include "app/stores/lookups.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/text/text_of.h"
#include "engine/assets/assets.h"
#include "engine/core/text.h"
#include "engine/render/texture.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "net/messages/items.h"

namespace game {

FIELDS(OrnamentItem, chooser, Hidden(choose_gob), showcase, name_text, Hidden(use_gob), Hidden(lock_gob),
       choose_button);
FIELDS(OrnamentChooserUI, filterUI, item_list, portrait_gob, useUI);

namespace {

// Whether the player would look the same without it. Only names have no colour then.
bool IsUsualOrnament(const PlayWithAdornVO& entry) {
    return entry.type != OrnamentKind::name_color &&
           Has(SettingList(SYSTEMCONFIG_ID::USER_DEFAULT_VISITING_CARD), entry.id);
}

}  // namespace

// ---- one of them

void OrnamentItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] { chooser->ChooseItem(cur_id_); });
}

void OrnamentItem::SetData(const ShownOrnament& ornament) {
    constexpr float pale = 0.5f;
    const PlayWithAdornVO& entry = ornament.entry;
    cur_id_ = entry.id;
    showcase->shows_player = true;
    showcase->SetData(ItemAnyInfo::OfItem(entry.id, 1));
    if (showcase) engine::Area::Of(showcase->Object())->SetOpacity(entry.ishave ? 1 : pale);
    name_text->SetValue(TextOf(entry.name));
    use_gob.SetActive(entry.isuseing);
    lock_gob.SetActive(!entry.ishave);
    choose_gob.SetActive(ornament.is_chosen);
    RedDotManager::ShowRedDot(Object(), entry.is_new && !entry.isuseing, {-12, -12});
}

// ---- all of a kind

void OrnamentChooserUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(filterUI, Bind<&OrnamentChooserUI::OnFilter>(this));
    Listen(EVENT_DEFINE::REFRESH_USER_CARDBACKPACK, Bind<&OrnamentChooserUI::UpdateUserInfo>(this));
    Listen(EVENT_DEFINE::UPDATE_REDDOT, Bind<&OrnamentChooserUI::UpdateRedDot>(this));
    useUI->lapsed = Bind<&OrnamentChooserUI::UpdateUserInfo>(this);
}

// All new ornaments count as seen when the player leaves.
void OrnamentChooserUI::OnHide() {
    BasicUIScreen::OnHide();
    if (std::exchange(is_show_redDot_, false)) DeleteRedDot(-1);
}

void OrnamentChooserUI::Open(const OrnamentPage& page) {
    page_ = &page;
    Object().SetActive(true);
    is_show_redDot_ = RedDotManager::Instance().CheckRedDot(RedDotOf(page.kind));

    InitList();
    OfferWays();
    const auto worn = std::ranges::find(adorn_list_, true, &PlayWithAdornVO::isuseing);
    const bool is_worn = worn != adorn_list_.end();
    curChooseId_ = adorn_list_.empty() ? 0 : is_worn ? worn->id : adorn_list_.front().id;
    ShowChosen();
    UpdateList(Then::ToStart);
}

void OrnamentChooserUI::InitList() {
    adorn_list_ = GetInfoVoList(page_->kind);
}

void OrnamentChooserUI::OfferWays() {
    filterUI.SetActive(page_->has_filter);
    std::vector<std::string> names;
    for (const GetWay way : {GetWay::All, GetWay::Activity, GetWay::Combat, GetWay::Join, GetWay::Other}) {
        names.push_back(TextOf(engine::Concat("ORNAMENT_FROM_", static_cast<int32_t>(way))));
    }
    filterUI->SetOptions(names);
    filterUI->SetValueSilently(0);
}

std::vector<PlayWithAdornVO> OrnamentChooserUI::Listed() const {
    const auto way = static_cast<GetWay>(filterUI->Value());
    std::vector<PlayWithAdornVO> listed = adorn_list_;
    if (way != GetWay::All) {
        std::erase_if(listed, [&](const PlayWithAdornVO& entry) {
            return entry.get_avenue != static_cast<int32_t>(way);
        });
    }
    return listed;
}

void OrnamentChooserUI::UpdateList(Then then) {
    std::vector<ShownOrnament> shown;
    for (const PlayWithAdornVO& entry : Listed()) shown.push_back({entry, entry.id == curChooseId_});
    FillLater(
        item_list, [this, shown] { item_list->SetItems(shown); }, then);
}

// The chosen ornament stays chosen if the filter lets it through.
void OrnamentChooserUI::OnFilter(int) {
    const std::vector<PlayWithAdornVO> listed = Listed();
    const bool is_there = std::ranges::count(listed, curChooseId_, &PlayWithAdornVO::id) > 0;
    if (!is_there && !listed.empty()) curChooseId_ = listed.front().id;
    ShowChosen();
    UpdateList(Then::ToStart);
}

void OrnamentChooserUI::ChooseItem(int32_t id) {
    curChooseId_ = id;
    const auto entry = std::ranges::find(adorn_list_, id, &PlayWithAdornVO::id);
    if (entry != adorn_list_.end() && std::exchange(entry->is_new, false)) DeleteRedDot(id);
    ShowChosen();
    UpdateList(Then::Stay);
}

void OrnamentChooserUI::ShowChosen() {
    const auto entry = std::ranges::find(adorn_list_, curChooseId_, &PlayWithAdornVO::id);
    useUI.SetActive(entry != adorn_list_.end());
    if (entry == adorn_list_.end()) return;
    // Without another ornament of its kind he would look the same, but for the ring around his face.
    const bool matters = entry->type == OrnamentKind::frame || !IsUsualOrnament(*entry);
    useUI->UpdateInfo(*entry, page_->can_take_off && matters);
    ShowPortrait(entry->icon);
    page_->tell(*entry);
}

// A large portrait takes the place of the small picture.
void OrnamentChooserUI::ShowPortrait(const std::string& address) {
    using engine::PaintedPicture;
    const bool is_there =
        address.ends_with("/portrait") && engine::Assets::Current().HasFile<engine::Texture>(address);
    portrait_gob.SetActive(is_there);
    if (!is_there || !portrait_gob) return;
    PaintedPicture::On(*portrait_gob, PaintedPicture::Style::Portrait).SetAddress(address);
    useUI->showcase.SetActive(false);
}

void OrnamentChooserUI::UpdateUserInfo() {
    InitList();
    ShowChosen();
    UpdateList(Then::Stay);
}

// Only marks the rows anew, and keeps their order while the player looks at them.
void OrnamentChooserUI::UpdateRedDot() {
    const RedDotManager& dots = RedDotManager::Instance();
    is_show_redDot_ = dots.CheckRedDot(RedDotOf(page_->kind));
    for (PlayWithAdornVO& entry : adorn_list_)
        entry.is_new = entry.ishave && dots.CheckRedDotBySubId(RedDotOf(page_->kind), entry.id);
    UpdateList(Then::Stay);
}

void OrnamentChooserUI::DeleteRedDot(int32_t id) {
    Server::Send(C2S_MESSAGE_TYPE::REM_ITEM_RED_DOT,
                 {.red_dot_id = RedDotOf(page_->kind), .rem_item_id = {id}});
}

}  // namespace game
