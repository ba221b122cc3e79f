#include "ui/collection/illustrated/illustrated_reward_ui.h"

#include <algorithm>

#include "app/stores/server.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/templates/view_template.h"
#include "engine/ui/look.h"
#include "net/messages/heroes.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/collection/illustrated/illustrated_events.h"

namespace game {

FIELDS(IllustratedRewardItemUI, valueBar, Hidden(canget), gift_icon, Hidden(geted), maxValueText,
       curValueText, getButton);
FIELDS(IllustratedRewardInfoUI, title_text, reward_icons, btn_close);
FIELDS(IllustratedRewardUI, reward_root);

namespace look = engine::look;

void RewardWay::Paint(const engine::Sheet& sheet) {
    const auto [x, y, width, height] = sheet.area;
    const float dot = sheet.Size(10), bar = sheet.Size(8);
    const float bottom = y + (height - bar) / 2;
    sheet.list.Box({x, bottom, width, bar}, {look::field, look::field, 0, look::line, sheet.Line(1)});
    if (share_ > 0) {
        sheet.list.Box({x, bottom, width * std::min(share_, 1.0f), bar},
                       {.top = look::gold, .bottom = look::dark_gold});
    }
    const engine::Color light = share_ >= 1 ? look::text : look::line;
    sheet.list.Box({x + width - dot / 2, y + (height - dot) / 2, dot, dot}, light, dot / 2);
}

// ---- a gift

void IllustratedRewardItemUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(getButton, Bind<&IllustratedRewardItemUI::Press>(this));
}

void IllustratedRewardItemUI::SetData(const Shown& shown) {
    shown_ = shown;
    const RewardState state = shown.State();
    const auto [id, min, max] = shown.data;
    valueBar->SetShare(shown.isHave() ? static_cast<float>(shown.value - min) / static_cast<float>(max - min)
                       : shown.value >= max ? 1.0f
                                            : 0.0f);
    canget.SetActive(state == RewardState::CanGet);
    geted.SetActive(state == RewardState::GetEnd);
    gift_icon->SetTint(state == RewardState::CanGet   ? look::gold
                       : state == RewardState::GetEnd ? look::line
                                                      : look::note);
    maxValueText->SetValue(GameUtils::GetFullValue(max));
    maxValueText->SetColor(state == RewardState::ShortOf ? look::note : look::gold);
    curValueText->SetValue(shown.isHave() ? GameUtils::GetFullValue(shown.value) : "");
}

void IllustratedRewardItemUI::Press() {
    if (shown_.State() != RewardState::CanGet)
        return EVENT_DEFINE::ILLUSTRATED_REWARD_INFO.Raise(shown_.data.id);
    if (shown_.IsNext()) return IllustratedRewardUI::Claim(shown_.data.id);
    UIUtils::ShowError(TextOf("SYSTEM_TIPS_608"));
}

// ---- what is in it

void IllustratedRewardInfoUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&IllustratedRewardInfoUI::Close>(this));
}

void IllustratedRewardInfoUI::Open(int32_t id) {
    const IllustratedConfigVO* row =
        PlayerConfigManager::Instance().GetIllustrated().Find(static_cast<size_t>(id - 1));
    if (!row) return;
    Object().SetActive(true);
    title_text->SetValue(TextOf("BOOK_REWARD_AT", {GameUtils::GetFullValue(row->exp)}));
    reward_icons->SetShowName(true, true);
    reward_icons->SetListed(row->resource, row->item_reward);
}

// ---- all of them

void IllustratedRewardUI::OnStart() {
    BasicUIScreen::OnStart();
    auto& list = engine::AddWidget<engine::ListView>(*reward_root, "rewards", engine::AreaLayout::Fill(),
                                                     engine::ScrollView::Axes::Horizontal);
    list.spacing = 0;
    // Leaves room behind the last gift, which lies on the end of its way.
    list.padding = {.left = 8, .right = 40};
    engine::MakeBlock(list.AddTemplate("reward", engine::AreaLayout()),
                      engine::WidgetClass::Of<IllustratedRewardItemUI>());
    rewards_ = list.Object().Add<RewardListAdapter>();
    Fill();
}

void IllustratedRewardUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::ILLUSTRATED_REWARD_INFO, Bind<&IllustratedRewardUI::OpenReward>());
}

void IllustratedRewardUI::Refresh(int32_t value, int32_t claimed) {
    value_ = value;
    claimed_ = claimed;
    Fill();
}

void IllustratedRewardUI::Fill() {
    if (value_ < 0) return;  // nobody has told yet
    std::vector<IllustratedRewardItemUI::Shown> gifts;
    int32_t before = 0;
    for (const IllustratedConfigVO& row : PlayerConfigManager::Instance().GetIllustrated())
        gifts.push_back({{row.id, std::exchange(before, row.exp), row.exp}, value_, claimed_});
    // Scrolls to the first gift that can be taken, or else to the next one.
    const auto next =
        std::ranges::find_if(gifts, [](const auto& gift) { return gift.State() != RewardState::GetEnd; });
    const auto place = static_cast<int>(next - gifts.begin());
    const bool is_any_left = next != gifts.end();
    FillLater(rewards_, [this, gifts, place, is_any_left] {
        rewards_->SetItems(gifts);
        if (is_any_left) rewards_->ScrollTo(place, engine::centred);
    });
    EVENT_DEFINE::ILLUSTRATED_REWARD_VALUE.Raise(value_);
}

void IllustratedRewardUI::OpenReward(int32_t id) {
    HallScreens::Open<IllustratedRewardInfoUI>([id](IllustratedRewardInfoUI& info) { info.Open(id); });
}

void IllustratedRewardUI::Claim(int32_t id) {
    Server::Send(C2S_MESSAGE_TYPE::ILLUSTRATED_DRAW_BOX, {.int_value = id});
}

}  // namespace game
