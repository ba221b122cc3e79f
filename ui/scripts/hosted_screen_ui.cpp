#include "ui/scripts/hosted_screen_ui.h"

#include <utility>

#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"

namespace game {

using engine::Concat;

FIELDS(HostedItem, row_button, row_icon, row_name, row_note, done_icon, lock_icon);
FIELDS(HostedEnemyItem, enemy_icon, enemy_name);
FIELDS(HostedScreenUI, landscape, hosted_back_button, title_text, In(purse_gob, purse_text), refill_button,
       option_buttons, hosted_list, large_portrait, portrait, In(tall_gob, tall_portrait), name_text,
       note_text, desc_text, In(enemies_gob, enemy_template), In(rewards_gob, reward_icons), start_button,
       Hidden(other_button), In(cost_gob, cost_text));

void HostedItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(row_button, Bind<&HostedItem::Choose>(this));
}

void HostedItem::SetData(const HostedRow& row, bool is_chosen, const std::function<void()>& choose) {
    row_button->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Row);
    row_button->SetInteractable(row.state != HostedRow::State::Locked);
    choose_ = choose;
    ShowAsset(row_icon, Concat(row.picture, "/icon"));
    row_name->SetValue(row.name);
    row_note->SetValue(row.note);
    done_icon.SetActive(row.state == HostedRow::State::Done);
    lock_icon.SetActive(row.state == HostedRow::State::Locked);
}

void HostedEnemyItem::SetData(const HostedEnemy& enemy) {
    ShowAsset(enemy_icon, Concat(enemy.picture, "/icon"));
    enemy_name->SetValue(enemy.name);
}

void HostedScreenUI::OnCreate() {
    BasicUIScreen::OnCreate();
    if (desc_text) desc_place_ = engine::Area::Of(desc_text->Object())->Layout();
    if (start_button) start_place_ = engine::Area::Of(start_button->Object())->Layout();
}

void HostedScreenUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(start_button, Bind<&HostedScreenUI::Start>(this));
    Listen(other_button, [this] {
        if (const std::function<void()> other = other_) other();
    });
    Listen(refill_button, [this] {
        if (const std::function<void()> refill = page_.refill) refill();
    });
    for (size_t option = 0; option < option_buttons.size(); ++option) {
        Listen(option_buttons[option], [this, option] {
            if (option >= page_.options.size()) return;
            if (const std::function<void()> open = page_.options[option].open)
                open();  // in place of this one
        });
    }
}

void HostedScreenUI::Open(HostedPage page) {
    page_ = std::move(page);
    Object().SetActive(true);
    landscape->SetAddress(page_.backdrop);
    title_text->SetValue(page_.title);
    purse_text->SetValue(page_.purse);
    purse_gob.SetActive(!page_.purse.empty());
    refill_button.SetActive(page_.refill != nullptr);
    for (size_t option = 0; option < option_buttons.size(); ++option) {
        const Widget<Button>& button = option_buttons[option];
        button.SetActive(page_.options.size() > 1 && option < page_.options.size());
        if (!button.Active()) continue;
        button->SetLabel(page_.options[option].name);
        button->SetStyle(static_cast<int>(option) == page_.option ? Button::Style::Chosen
                                                                  : Button::Style::Quiet);
    }
    is_new_ = true;
    has_chosen_ = false;
    Choose(page_.chosen);
}

void HostedScreenUI::Refresh(HostedPage page) {
    const bool is_same = page.title == page_.title && page.option == page_.option;
    const bool stays = has_chosen_ && is_same;
    if (stays) page.chosen = page_.chosen;
    Open(std::move(page));
    has_chosen_ = stays;
    if (stays) is_new_ = false;
}

void HostedScreenUI::Choose(int chosen) {
    page_.chosen = chosen;
    FillLater(hosted_list, [this] {
        hosted_list->SetData(page_.rows, page_.chosen, [this](int place) {
            has_chosen_ = true;
            Choose(place);
        });
        if (std::exchange(is_new_, false)) hosted_list->ScrollTo(page_.chosen, engine::centred);
    });

    const HostedRow row = static_cast<size_t>(chosen) < page_.rows.size()
                              ? page_.rows[static_cast<size_t>(chosen)]
                              : HostedRow{.state = HostedRow::State::Locked};
    const bool is_alone = page_.rows.size() == 1 && !row.picture.empty();
    hosted_list.SetActive(!is_alone);
    large_portrait.SetActive(is_alone);
    const bool has_room = row.enemies.empty();
    tall_gob.SetActive(has_room);
    tall_portrait.SetActive(!is_alone && !row.picture.empty());
    portrait.SetActive(!is_alone && !has_room && !row.picture.empty());
    const Widget<Picture>& beside_list = has_room ? tall_portrait : portrait;
    if (!row.picture.empty())
        ShowAsset(is_alone ? large_portrait : beside_list, Concat(row.picture, "/portrait"));
    name_text->SetValue(row.name);
    note_text->SetValue(row.note);
    PlaceDescription(has_room);
    desc_text->SetValue(row.desc);
    enemies_gob.SetActive(!row.enemies.empty());
    enemies_.Show(enemy_template, row.enemies, &HostedEnemyItem::SetData);
    rewards_gob.SetActive(!row.rewards.empty());
    reward_icons->SetData(row.rewards);
    ShowButtons(row);
    cost_gob.SetActive(start_ && row.cost > 0);
    cost_text->SetValue(Concat(row.cost));
}

// Somebody who stands in full height begins below it, else he stands beside it.
void HostedScreenUI::PlaceDescription(bool is_wide) {
    if (!desc_text) return;
    constexpr float more = 244;
    engine::AreaLayout place = desc_place_;
    if (is_wide) {
        place.position.x += place.pivot.x * more;
        place.size.x += more;
    }
    engine::Area::Of(desc_text->Object())->SetLayout(place);
}

void HostedScreenUI::ShowButtons(const HostedRow& row) {
    const bool is_locked = row.state == HostedRow::State::Locked;
    start_ = is_locked ? nullptr : row.start;
    other_ = is_locked ? nullptr : row.other;
    start_button->SetLabel(row.start_text);
    start_button.SetActive(start_ != nullptr);
    other_button->SetLabel(row.other_text);
    other_button.SetActive(other_ != nullptr);
    if (!start_button) return;
    constexpr float gap = 16;
    engine::AreaLayout place = start_place_;
    if (other_) {
        const float narrow = (place.size.x - gap) / 2;
        place.position.x += (1 - place.pivot.x) * (place.size.x - narrow);
        place.size.x = narrow;
    }
    engine::Area::Of(start_button->Object())->SetLayout(place);
}

void HostedScreenUI::Start() {
    if (const std::function<void()> start = start_) start();  // a copy, as it may open another page
}

void PlainPageUI::OnShow() {
    HostedScreenUI::OnShow();
    Listen(hosted_back_button, [this] { Object().SetActive(false); });
}

}  // namespace game
