#include "ui/main/limit_tips_ui.h"

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "config/constants/privileges.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/main/hall_events.h"

namespace game {

FIELDS(LimitTipsUI, progress_text, progress_bar, btn_close);
FIELDS(TipsButtonUI, tips_type, hold_button, tips_gob);

WeeklyLimit WeeklyLimit::Of(int32_t type) {
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    const PlayerConfigManager& table = PlayerConfigManager::Instance();
    const int64_t* earned = player.weekly_limit_info.Find(type);
    WeeklyLimit week = {.earned = earned ? *earned : 0, .limit = table.GetWeelyLimitExp()};
    if (type == gold) {
        week.limit = table.GetWeelyLimitGold();
        week.limit += week.limit *
                      ShopConfigManager::Instance().GetHeroPrivilege(player.god_level, ForGods::gold_a_week) /
                      100;
    }
    return week;
}

void LimitTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&LimitTipsUI::Close>(this));
}

void LimitTipsUI::Open(const WeeklyLimit& week) {
    Object().SetActive(true);
    progress_text->SetValue(engine::Concat(week.earned, '/', week.limit));
    progress_bar->SetValue(week.limit > 0 ? static_cast<float>(week.earned) / static_cast<float>(week.limit)
                                          : 0);
}

void LimitTipsUI::Close() {
    Object().SetActive(false);
    EVENT_DEFINE::CLOSE_LIMIT_TIPS.Raise();
}

void TipsButtonUI::OnStart() {
    using engine::PointerStep;
    if (!hold_button) return;
    auto& pointer = hold_button->Object().GetOrAdd<engine::PointerListener>();
    pointer.On(PointerStep::Press).Add(Bind<&TipsButtonUI::OnPress>(this));
    pointer.On(PointerStep::Hold).Add(Bind<&TipsButtonUI::OnHold>(this));
    pointer.On(PointerStep::Release).Add(Bind<&TipsButtonUI::OnRelease>(this));
}

void TipsButtonUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::CLOSE_LIMIT_TIPS, Bind<&TipsButtonUI::Release>(this));
}

void TipsButtonUI::OnHide() {
    BasicUIScreen::OnHide();
    Release();
}

void TipsButtonUI::OnHold(const engine::PointerEvent& event) {
    constexpr double seconds = 0.2;
    if (is_press_ && event.held >= seconds && !tips_gob.Active()) tips_gob->Open(WeeklyLimit::Of(tips_type));
}

void TipsButtonUI::Release() {
    is_press_ = false;
    tips_gob.SetActive(false);
}

}  // namespace game
