#include "ui/tower/run/tower_event_ui.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "config/managers/levels/tower_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/ui/area.h"
#include "engine/ui/look.h"
#include "ui/tower/heroes/tower_war_hero_ui.h"
#include "ui/tower/run/tower_map_ui.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

FIELDS(TowerEventItem, In(content_gob, cost_icon, title_text, desc_text), choose_button, eventUI);
FIELDS(TowerEventChooseUI, title_text, desc_text, choose_button, close_button, eventUI);
FIELDS(TowerEventResultUI, background, title_text, desc_text, continue_button, leave_button, mapUI);
FIELDS(TowerEventUI, background, topUI, event_title_text, event_desc_text, In(item_parent, item_template),
       chooseUI, resultUI, mapUI);

// ---- a choice

namespace {

// In red what the player can't pay.
void TellChoice(const TowerChoice& choice, const Widget<Text>& title, const Widget<Text>& desc) {
    title->SetValue(choice.title);
    desc->SetValue(choice.desc);
    desc->SetColor(choice.can_pay ? engine::look::gold : engine::look::bad);
}

}  // namespace

void TowerEventItem::OnShow() {
    TowerScreen::OnShow();
    Listen(choose_button, Bind<&TowerEventItem::Choose>(this));
}

void TowerEventItem::SetData(const TowerChoice& choice) {
    choice_ = choice;
    SetShowContent(true);
    ShowTowerResource(cost_icon, choice.cost);
    TellChoice(choice, title_text, desc_text);
}

void TowerEventItem::Choose() {
    eventUI->Choose(*this);
}

void TowerEventChooseUI::OnShow() {
    TowerScreen::OnShow();
    Listen(choose_button, Bind<&TowerEventChooseUI::Confirm>(this));
    Listen(close_button, Bind<&TowerEventChooseUI::Close>(this));
}

void TowerEventChooseUI::Open(const TowerChoice& choice, const engine::Callback<void()>& closed) {
    choice_ = choice;
    close_callback_ = closed;
    TellChoice(choice, title_text, desc_text);
    Object().SetActive(true);
}

void TowerEventChooseUI::Close() {
    Object().SetActive(false);
    if (const engine::Callback<void()> closed = std::exchange(close_callback_, {})) closed();
}

void TowerEventChooseUI::Confirm() {
    eventUI->Send(choice_, choose_button);
}

// ---- what comes of it

void TowerEventResultUI::OnShow() {
    TowerScreen::OnShow();
    Listen(continue_button, Bind<&TowerEventResultUI::Continue>(this));
    Listen(leave_button, engine::Callback<void()>([this] { mapUI->Leave(); }));
}

void TowerEventResultUI::Open(const std::string& title, const std::string& desc, const std::string& picture) {
    title_text->SetValue(title);
    SetAddressableRawImage(background, picture);
    desc_ = desc;
    // Finds where each visible character ends. A character can have several bytes, and a markup tag belongs
    // to the character behind it.
    ends_.assign(1, 0);
    for (size_t at = 0; at < desc_.size();) {
        const size_t tag = desc_[at] == '<' ? desc_.find('>', at) : std::string::npos;
        at = tag == std::string::npos ? at + 1 : tag + 1;
        while (at < desc_.size() && (desc_[at] & 0xc0) == 0x80) ++at;
        ends_.push_back(at);
    }
    index_ = 0;
    current_time_ = 0;
    desc_text->SetValue("");
    Object().SetActive(true);
}

void TowerEventResultUI::OnStep() {
    if (index_ >= ends_.size()) return;
    current_time_ += static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (current_time_ < desc_speed) return;
    current_time_ = 0;
    desc_text->SetValue(desc_.substr(0, ends_[index_++]));
}

void TowerEventResultUI::Continue() {
    Object().SetActive(false);
    if (const engine::Callback<void()> action = std::exchange(continue_callback_, {})) action();
}

// ---- the event

void TowerEventUI::OnShow() {
    TowerScreen::OnShow();
    Listen(tower::select_option, Bind<&TowerEventUI::TakeOption>(this));
    Listen(tower::gamble, Bind<&TowerEventUI::TakeGamble>(this));
    Listen(tower::leave, Bind<&TowerEventUI::TakeLeave>(this));
    Listen(tower::recruit, Bind<&TowerEventUI::RecruitOrLeave>(this));
    Listen(tower::give_up_recruit, Bind<&TowerEventUI::DoLeave>(this));
    Listen(EVENT_DEFINE::TOWER_RECRUIT_HERO, Bind<&TowerEventUI::Recruit>(this));
    Listen(EVENT_DEFINE::TOWER_RECRUIT_GIVE_UP, Bind<&TowerEventUI::GiveUpRecruit>(this));
}

void TowerEventUI::Open() {
    Object().SetActive(true);
    topUI->UpdateInfo();
    resultUI.SetActive(false);
    chooseUI.SetActive(false);
}

void TowerEventUI::ShowHeader(const std::string& name, const std::string& desc, const std::string& picture) {
    event_title_text->SetValue(TextOf(name));
    event_desc_text->SetValue(TextOf(desc));
    SetAddressableRawImage(background, picture);
}

void TowerEventUI::SetEventData(const S2C_TowerOptionsEvent& event) {
    const TowerConfigManager& table = TowerConfigManager::Instance();
    std::vector<TowerChoice> choices;
    for (const int32_t id : event.option_ids) {
        const TowerEventInfoVO* option = table.GetEventInfoVO(id);
        if (!option) continue;
        if (choices.empty()) ShowHeader(option->event_name, option->event_desc, option->background);
        const bool can_pay =
            std::all_of(option->costs.begin(), option->costs.end(), [](const std::vector<int32_t>& cost) {
                const bool is_resource = ItemAt(cost, 0) == static_cast<int32_t>(TowerItemType::resource);
                return !is_resource ||
                       Climb().CanPay(static_cast<TowerResourceType>(ItemAt(cost, 1)), ItemAt(cost, 2));
            });
        const std::vector<int32_t> cost = option->costs.empty() ? std::vector<int32_t>() : option->costs[0];
        const bool is_paid = ItemAt(cost, 0) == static_cast<int32_t>(TowerItemType::resource);
        choices.push_back({.id = id,
                           .can_pay = can_pay,
                           .cost = static_cast<TowerResourceType>(is_paid ? ItemAt(cost, 1) : 0),
                           .title = TextOf(option->option_name),
                           .desc = TextOf(option->option_desc)});
    }
    items_.Show(item_template, choices, &TowerEventItem::SetData);
}

void TowerEventUI::SetGambleData(const S2C_TowerGambleEvent& event) {
    gambleEvent_ = event;
    UpateGambleList();
}

void TowerEventUI::UpateGambleList() {
    const TowerGambleInfoVO* game = TowerConfigManager::Instance().GetGambleInfoVO(gambleEvent_.gamble_id);
    std::vector<TowerChoice> choices;
    if (game) {
        const auto round = static_cast<size_t>(std::max(gambleEvent_.current_index, 0));
        const int32_t cost =
            round < game->cost.size() && game->cost[round].size() > 1 ? game->cost[round][1] : 0;
        const int32_t rate = round < game->successrate.size() ? game->successrate[round] : 0;
        ShowHeader(game->event_name, game->event_desc, game->background);
        const auto paid_with =
            static_cast<TowerResourceType>(round < game->cost.size() ? ItemAt(game->cost[round], 0) : 0);
        choices = {{.id = game->gamble_id,
                    .is_event = false,
                    .can_pay = Climb().CanPay(paid_with, cost),
                    .cost = paid_with,
                    .title = TextOf(game->option_name),
                    .desc = TextOf(game->option_desc, {std::to_string(cost), engine::Concat(rate, '%')})},
                   {.id = game->gamble_id,
                    .is_event = false,
                    .is_leave = true,
                    .title = TextOf(game->out_name),
                    .desc = TextOf(game->out_desc)}};
    }
    items_.Show(item_template, choices, &TowerEventItem::SetData);
}

void TowerEventUI::ShowAll() {
    for (int i = 0; i < items_.Count(); ++i) items_[i]->SetShowContent(true);
}

void TowerEventUI::Choose(const TowerEventItem& item) {
    chooseUI->Open(item.Choice(), Bind<&TowerEventUI::ShowAll>(this));
    // Moves the window to where the touched option is.
    engine::Area& pop = *engine::Area::Of(chooseUI->Object());
    const engine::Area& touched = *engine::Area::Of(item.Object());
    const float way = (touched.ScreenRect().Center().y - pop.ScreenRect().Center().y) /
                      std::max(0.01f, pop.ScreenRect().height / std::max(pop.Size().y, 1.0f));
    pop.SetPosition(pop.Position() + engine::Vec2{0, way});
    for (int i = 0; i < items_.Count(); ++i) items_[i]->SetShowContent(&*items_[i] != &item);
}

void TowerEventUI::Send(const TowerChoice& choice, const Widget<Button>& button) {
    current_event_id_ = choice.id;
    if (choice.is_event) {
        Ask(button, tower::select_option, choice.id);
    } else if (choice.is_leave) {
        Ask(button, tower::leave);
    } else {
        Ask(button, tower::gamble);
    }
}

// ---- what the server answers

void TowerEventUI::TakeOption() {
    const TowerEventInfoVO* option = TowerConfigManager::Instance().GetEventInfoVO(current_event_id_);
    chooseUI.SetActive(false);
    if (!option) return AfterOption();
    resultUI->SetContinueCallBack(Bind<&TowerEventUI::AfterOption>(this));
    resultUI->Open(TextOf(option->option_name), TextOf(option->option_continue), option->background);
}

void TowerEventUI::AfterOption() {
    if (Climb().current_event.options_event.battle_event.battle_id != 0) {
        mapUI->warHeroUI->Open(true);
        Close();
    } else {
        RecruitOrLeave();
    }
}

void TowerEventUI::TakeGamble(const S2C_GambleResult& result) {
    enum State { fail = 1, success = 2 };
    chooseUI.SetActive(false);
    gambleEvent_.current_index = result.current_index;
    if (result.state == fail) return UpateGambleList();
    const TowerGambleInfoVO* game = TowerConfigManager::Instance().GetGambleInfoVO(gambleEvent_.gamble_id);
    resultUI->SetContinueCallBack(result.state == success ? Bind<&TowerEventUI::RecruitOrLeave>(this)
                                                          : Bind<&TowerEventUI::DoLeave>(this));
    if (!game) return;
    resultUI->Open(TextOf(game->option_name), TextOf(game->option_continue), game->background);
}

void TowerEventUI::TakeLeave() {
    const TowerGambleInfoVO* game = TowerConfigManager::Instance().GetGambleInfoVO(gambleEvent_.gamble_id);
    chooseUI.SetActive(false);
    resultUI->SetContinueCallBack(Bind<&TowerEventUI::DoLeave>(this));
    if (game) {
        resultUI->Open(TextOf(game->out_name), TextOf(game->out_continue), game->background);
    } else {
        DoLeave();
    }
}

void TowerEventUI::RecruitOrLeave() {
    if (Climb().recruit_label_to_times.Empty()) return DoLeave();
    mapUI->OpenRecruits();
}

void TowerEventUI::DoLeave() {
    mapUI->LeaveNode();
    Close();
}

void TowerEventUI::Recruit(int32_t kind, int32_t hero) {
    TowerRequests::Send(tower::recruit, {.tag = kind, .hero_id = hero});
}

void TowerEventUI::GiveUpRecruit() {
    TowerRequests::Send(tower::give_up_recruit);
}

}  // namespace game
