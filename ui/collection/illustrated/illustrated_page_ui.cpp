#include "ui/collection/illustrated/illustrated_page_ui.h"

#include <algorithm>
#include <utility>

#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/illustrated_book.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "net/messages/heroes.h"
#include "ui/base/tab_pages.h"
#include "ui/base/ui_utils.h"
#include "ui/collection/illustrated/illustrated_events.h"

namespace game {

FIELDS(IllustratedPageUI, heroPageUI, petAccessoryPageUI, hero_button, petornament_button, book_gob,
       rewardAllValue, rewardValue, rewardresidueValue, rewardBar, getreward_button, illustratedRewardUI,
       oneget_button, quill_icon, enter_text, news_text, fly_parent);

namespace {

double Now() {
    return engine::Runtime::Current().Clock().real_total;
}

}  // namespace

void IllustratedPageUI::OnShow() {
    BasicUIScreen::OnShow();
    const auto tabs = TabPages::On(this);
    tabs->chosen = [this](int page) { SetPage(static_cast<IllustratedPage>(page)); };
    tabs->SetTabs({{.button = hero_button}, {.button = petornament_button}});
    Listen(getreward_button, Bind<&IllustratedPageUI::OnClickReward>(this));
    Listen(oneget_button, Bind<&IllustratedPageUI::OnClickOneGet>(this));
    Listen(EVENT_DEFINE::ILLUSTRATED_FLY, Bind<&IllustratedPageUI::AddFly>(this));
    Listen(EVENT_DEFINE::ILLUSTRATED_EXP_UPDATE, Bind<&IllustratedPageUI::SetRewardValue>(this));
    Listen(S2C_MESSAGE_TYPE::ILLUSTRATED_INFO, Bind<&IllustratedPageUI::TakeState>(this));
    Listen(S2C_MESSAGE_TYPE::ILLUSTRATED_DRAW_ERROR, Bind<&IllustratedPageUI::OnRefused>(this));
    RedDotManager& dots = RedDotManager::Instance();
    if (hero_button) dots.Register(RedDotType::ILLUSTRATE_HERO, hero_button->Object(), {-4, -4});
    if (petornament_button)
        dots.Register(RedDotType::ILLUSTRATE_PET_ACCESSORY, petornament_button->Object(), {-4, -4});
    if (getreward_button) dots.Register(RedDotType::ILLUSTRATE_BOX, getreward_button->Object(), {-4, -4});
    fly_parent->Clear();
    fly_parent->has_arrived = Bind<&IllustratedPageUI::ShowHit>(this);
    Ask();
}

void IllustratedPageUI::OnHide() {
    to_draw_.clear();
    BasicUIScreen::OnHide();
}

void IllustratedPageUI::OnStep() {
    BasicUIScreen::OnStep();
    if (asks_again_at_ == 0 || Now() < asks_again_at_) return;
    to_draw_.clear();
    Ask();
}

// Shows the last known state until the server has answered.
void IllustratedPageUI::Open(int32_t) {
    is_first_hero_ = is_first_pet_ = true;
    current_page_ = IllustratedPage::None;
    s2c_Illustrated = Store<IllustratedBook>().state;
    is_known_ = Store<IllustratedBook>().is_known;
    Object().SetActive(true);
    SetRewardValue(s2c_Illustrated.exp, s2c_Illustrated.dawn_exp);
    TabPages::On(this)->Select(static_cast<int>(IllustratedPage::Hero));
}

void IllustratedPageUI::Ask() {
    constexpr double patience = 5;
    asks_again_at_ = Now() + patience;
    Server::Send(C2S_MESSAGE_TYPE::ILLUSTRATED_INFO);
}

void IllustratedPageUI::SetPage(IllustratedPage page) {
    if (std::exchange(current_page_, page) == page) return;
    const bool is_hero = page == IllustratedPage::Hero;
    to_draw_.clear();
    heroPageUI.SetActive(false);
    petAccessoryPageUI.SetActive(false);
    Grid().Open(Kind(), s2c_Illustrated, std::exchange(is_hero ? is_first_hero_ : is_first_pet_, false));
    ShowOneGet();
}

void IllustratedPageUI::TakeState(const S2C_Illustrated& state) {
    asks_again_at_ = 0;
    const S2C_Illustrated before = std::exchange(s2c_Illustrated, state);
    for (const auto& [entry, drawn] : state.draw_map) {
        if (DrawCountOf(before, entry) != drawn) fly_parent->FlyStart(entry);
    }
    SetRewardValue(state.exp, state.dawn_exp);
    if (std::exchange(is_known_, true)) {
        Grid().Refresh(state);
    } else {
        Grid().Open(Kind(), state, true);
    }
    ShowOneGet();
    DrawNext();
}

void IllustratedPageUI::SetRewardValue(int32_t experience, int32_t claimed) {
    const PlayerConfigManager& config = PlayerConfigManager::Instance();
    const int32_t last = config.GetIllustratedMaxID(), next = std::min(last - 1, claimed) + 1;
    const auto needed = [&](int32_t id) {
        return FieldOf(RowAt(config.GetIllustrated(), id - 1), &IllustratedConfigVO::exp);
    };
    const int32_t all = needed(next), before = needed(next - 1);
    const int32_t has = experience - before, needs = all - before;
    rewardValue->SetValue(engine::Concat(has, '/', needs));
    rewardAllValue->SetValue(engine::Concat(experience, '/', all));
    rewardresidueValue->SetValue(has < needs ? TextOf("BOOK_TO_NEXT", {std::to_string(needs - has)}) : "");
    rewardBar->SetValue(has < needs ? static_cast<float>(has) / static_cast<float>(needs) : 1);
    getreward_button.SetActive(claimed < last && has >= needs);
    illustratedRewardUI->Refresh(experience, claimed);
}

void IllustratedPageUI::ShowOneGet() {
    std::vector<int32_t> entries = Grid().Drawable();
    const auto count = std::unique(entries.begin(), entries.end()) - entries.begin();
    oneget_button->SetInteractable(count > 0);
    const engine::Color& ink = count > 0 ? engine::look::text_on_gold : engine::look::note;
    quill_icon->SetTint(ink);
    enter_text->SetColor(ink);
    news_text->SetColor(ink);
    news_text->SetValue(count > 0
                            ? TextOf(Kind().news, {std::to_string(count), std::to_string(Grid().Gain())})
                            : TextOf(Kind().nothing_new));
}

void IllustratedPageUI::AddFly(const engine::Ref<SceneObject>& card, int32_t entry) {
    constexpr double patience = 5;
    asks_again_at_ = Now() + patience;
    if (!card || !book_gob) return;
    fly_parent->target = engine::Area::Of(*book_gob)->ScreenRect().Center();
    fly_parent->AddFly(engine::Area::Of(*card)->ScreenRect().Center(), entry);
}

void IllustratedPageUI::ShowHit() {
    if (!book_gob) return;
    constexpr float larger = 1.25f, seconds = 0.2f;
    engine::StopTweensOf(*book_gob);
    book_gob->SetLocalScale({larger, larger, 1});
    engine::PlayTween(engine::ScaleTo(*book_gob, {1, 1, 1}, seconds));
}

void IllustratedPageUI::OnClickReward() {
    LockUntilAnswer(getreward_button, {S2C_MESSAGE_TYPE::ILLUSTRATED_INFO});
    IllustratedRewardUI::Claim(s2c_Illustrated.dawn_exp + 1);
}

// Draws all entries one after the other, each when the server has answered the one before.
void IllustratedPageUI::OnClickOneGet() {
    if (!to_draw_.empty() || Grid().IsMasked()) return;
    to_draw_ = Grid().Drawable();
    EVENT_DEFINE::ILLUSTRATED_ALLGET.Raise(static_cast<int32_t>(current_page_));
    Grid().TellDrawable();
    std::ranges::reverse(to_draw_);
    DrawNext();
}

void IllustratedPageUI::DrawNext() {
    if (to_draw_.empty()) return;
    const int32_t id = to_draw_.back();
    to_draw_.pop_back();
    Grid().Draw(id);
}

void IllustratedPageUI::OnRefused(const S2C_Lobby_Error& error) {
    to_draw_.clear();
    fly_parent->Clear();
    UIUtils::ShowRefusal(error);
    Ask();
}

}  // namespace game
