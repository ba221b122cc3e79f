#include "ui/home/home_show_set_ui.h"

#include <algorithm>
#include <utility>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "net/messages/honours.h"
#include "net/messages/profile.h"
#include "ui/base/tab_pages.h"

namespace game {

FIELDS(HomeShowSetItem, setUI, Hidden(choose_gob), hero_item, In(thing_gob, thing, name_text, note_text),
       choose_button);
FIELDS(HomeShowSetUI, title_text, close_button, In(pages_gob, page_buttons), setGridAdapter, gives_text,
       hint_text, change_button);

// ---- one of them

void HomeShowSetItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] { setUI->Choose(candidate_.thing.id, candidate_.thing.lv); });
    Listen(EVENT_DEFINE::HOME_SHOW_CHOOSE_ITEM, Bind<&HomeShowSetItem::SetChoose>(this));
}

void HomeShowSetItem::SetData(const HomeCandidate& candidate) {
    candidate_ = candidate;
    const bool is_hero = candidate.type == HOME_SHOW_TYPE::HERO;
    hero_item.SetActive(is_hero);
    thing_gob.SetActive(!is_hero);
    if (is_hero) {
        hero_item->Show(candidate.thing.id);
    } else {
        const ShelfLook look = ShelfKind::Of(candidate.type).look(candidate.thing);
        thing->SetData(look);
        name_text->SetValue(look.name);
        note_text->SetValue(look.note);
    }
    SetChoose();
}

void HomeShowSetItem::SetChoose() {
    choose_gob.SetActive(setUI && setUI->Chosen() == candidate_.thing.id);
}

// ---- all of them

void HomeShowSetUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HomeShowSetUI::Close>(this));
    Listen(change_button, Bind<&HomeShowSetUI::ChangeClick>(this));
}

void HomeShowSetUI::Open(const ShelfKind& kind, int32_t pos, int32_t id,
                         const std::vector<int32_t>& show_list) {
    kind_ = &kind;
    pos_ = pos;
    current_show_id_ = choose_id_ = id;
    change_.Forget();
    show_list_ = show_list;
    honor_infos_ = {};
    Object().SetActive(true);
    title_text->SetValue(TextOf(kind.add_text));
    ShowButton();
    ShowPages();
    // An empty list would say that he has no trophies, which only the server knows.
    setGridAdapter.SetActive(kind.type != HOME_SHOW_TYPE::ACHIEVEMENT);
    if (kind.type == HOME_SHOW_TYPE::ACHIEVEMENT)
        trophies_.Ask(*this, C2S_MESSAGE_TYPE::BATTLE_HONOR,
                      {.session_id = Store<UserCurrentDBVO>().session_id}, S2C_MESSAGE_TYPE::BATTLE_HONOR,
                      Bind<&HomeShowSetUI::GetedHonorData>(this));
}

// Opens on the page with the thing that stands there now.
void HomeShowSetUI::ShowPages() {
    const std::span<const ShelfPage> pages = kind_->pages;
    pages_gob.SetActive(!pages.empty());
    const auto tabs = TabPages::On(pages_gob);
    tabs->chosen = [this](int) { UpdateList(); };
    std::vector<Tab> buttons;
    for (size_t at = 0; at < pages.size(); ++at) {
        page_buttons[at]->SetLabel(TextOf(pages[at].name));
        buttons.push_back({.button = page_buttons[at]});
    }
    tabs->SetTabs(std::move(buttons));
    if (pages.empty()) return UpdateList();
    const int32_t wanted = current_show_id_ == nothing ? pages.front().id : kind_->page_of(current_show_id_);
    const auto page = std::ranges::find(pages, wanted, &ShelfPage::id);
    tabs->Select(page == pages.end() ? 0 : static_cast<int>(page - pages.begin()));
}

void HomeShowSetUI::GetedHonorData(const S2C_HonorInfos& honours) {
    honor_infos_ = honours;
    UpdateList();
    setGridAdapter.SetActive(true);
}

void HomeShowSetUI::UpdateList() {
    const int page = TabPages::On(pages_gob)->Selected();
    std::vector<HomeCandidate> candidates;
    for (const HomeShowVO& thing : kind_->candidates(honor_infos_)) {
        const bool is_elsewhere =
            thing.id != current_show_id_ && std::ranges::find(show_list_, thing.id) != show_list_.end();
        const bool is_here =
            kind_->pages.empty() || (page != TabPages::none &&
                                     kind_->page_of(thing.id) == kind_->pages[static_cast<size_t>(page)].id);
        if (is_here && !is_elsewhere) candidates.push_back({kind_->type, thing});
    }
    FillLater(
        setGridAdapter, [list = setGridAdapter, candidates] { list->SetData(candidates); }, Then::ToStart);
}

void HomeShowSetUI::Choose(int32_t id, int32_t level) {
    choose_id_ = choose_id_ == id ? nothing : id;
    level_ = level;
    ShowButton();
    EVENT_DEFINE::HOME_SHOW_CHOOSE_ITEM.Raise();
}

void HomeShowSetUI::ShowButton() {
    const bool takes_away = choose_id_ == nothing && current_show_id_ != nothing;
    change_button->SetLabel(TextOf(takes_away ? "SHELF_TAKE_AWAY" : "SHELF_PUT"));
    const bool is_other = choose_id_ != current_show_id_;
    change_button->SetInteractable(is_other);
    hint_text.SetActive(!is_other && current_show_id_ != nothing);
    gives_text->SetValue(choose_id_ == nothing ? "" : kind_->look({.id = choose_id_, .lv = level_}).gives);
}

void HomeShowSetUI::ChangeClick() {
    LockUntilAnswer(change_button, {S2C_MESSAGE_TYPE::HOME_SET_SHOW_INFO});
    change_.Ask(*this, C2S_MESSAGE_TYPE::HOME_SET_SHOW_INFO,
                {.type = kind_->wire_type,
                 .index = pos_,
                 .value = choose_id_,
                 .level = kind_->type == HOME_SHOW_TYPE::ACHIEVEMENT ? level_ : 0},
                S2C_MESSAGE_TYPE::HOME_SET_SHOW_INFO, Bind<&HomeShowSetUI::Close>(this));
}

}  // namespace game
