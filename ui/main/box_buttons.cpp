#include "ui/main/box_buttons.h"

#include <algorithm>

#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "config/managers/items/gacha_config_managers.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/countdown.h"

namespace game {

FIELDS(GveBoxButton, btn_box, progress_text, ani_get);
FIELDS(LimitTimeLuckyBoxButton, luckyBox, leftTime);
FIELDS(LimitTimeGiftButton, gift_button, left_time_text);

void GveBoxButton::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::REFRESH_USER_GVE_CARDBACKPACK, Bind<&GveBoxButton::UpdateBoxInfo>(this));
    UpdateBoxInfo();
}

void GveBoxButton::UpdateBoxInfo() {
    constexpr int32_t slots = 4;
    const HeroCollection& heroes = Store<HeroCollection>();
    const int32_t slot = heroes.box_index + 1 < slots ? heroes.box_index + 1 : 0;
    const GveBoxInfo* next = heroes.box_open_time_map.Find(slot);
    const GveBoxVO* box = next ? GachaShopConfigManager::Instance().GetGveBox(next->id) : nullptr;
    btn_box.SetActive(box);
    if (!box) return;
    progress_text->SetValue(engine::Concat(std::min(heroes.box_exp, box->open_exp), '/', box->open_exp));
    ani_get.SetActive(heroes.box_exp >= box->open_exp);
}

void LimitTimeLuckyBoxButton::OnShow() {
    BasicUIScreen::OnShow();
    CallEvery(0, 1, Bind<&LimitTimeLuckyBoxButton::RefreshButton>(this));
    RefreshButton();
}

void LimitTimeLuckyBoxButton::RefreshButton() {
    const std::vector<SingleLuckyBox>& boxes = Store<Offers>().GetLuckyBoxList();
    const int64_t now = Server::Now();
    const auto left = std::find_if(boxes.begin(), boxes.end(),
                                   [&](const SingleLuckyBox& box) { return box.expire_time >= now; });
    luckyBox.SetActive(left != boxes.end());
    if (left != boxes.end()) leftTime->SetValue(GameUtils::GetTimeDownSec((left->expire_time - now) / 1000));
}

void LimitTimeGiftButton::Open(int32_t gift, int64_t end_time) {
    gift_id = gift;
    Object().SetActive(true);
    const auto countdown = Countdown::On(left_time_text);
    countdown->text = &GameUtils::GetTimeDownSec;
    countdown->ended = [this] { Object().SetActive(false); };
    countdown->Until(end_time);
}

}  // namespace game
