#include "ui/battle/bench/bench_tips_ui.h"

#include <algorithm>
#include <string>
#include <vector>

#include "app/text/text_of.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/statistics/statistics_manager.h"
#include "engine/scene/runtime.h"
#include "ui/battle/hud/own_player.h"
#include "ui/heroes/bond_row.h"

namespace game {

FIELDS(DamageRow, color, hero_icon, damage_text, scrollbar);
FIELDS(BenchTipsUI, card_gob, btn_damage, btn_fetter, empty_text, damage_template, fetter_template);

namespace {

constexpr size_t most_rows = 5;

}  // namespace

void BenchTipsUI::OnShow() {
    OwnPlayerView::OnShow();
    Listen(btn_damage, [this] { Choose(Page::Damage); });
    Listen(btn_fetter, [this] { Choose(Page::Bonds); });
    Choose(page_);
}

void BenchTipsUI::OnStep() {
    OwnPlayerView::OnStep();
    constexpr double second = 1;
    if (page_ == Page::Damage && engine::Runtime::Current().Clock().total >= updated_at_ + second)
        ShowDamage();
}

void BenchTipsUI::Choose(Page page) {
    page_ = page;
    const auto mark = [&](const Widget<Button>& tab, Page own) {
        tab->SetStyle(own == page ? Button::Style::Chosen : Button::Style::Row);
    };
    mark(btn_damage, Page::Damage);
    mark(btn_fetter, Page::Bonds);
    heroes_.Show(damage_template, std::vector<StatisVO>(), [](DamageRow&, const StatisVO&) {});
    bonds_.Show(fetter_template, std::vector<Bond>(), &ShopOperationFetterItem::SetData);
    empty_text.SetActive(false);
    if (page == Page::Damage) return ShowDamage();
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void BenchTipsUI::ShowDamage() {
    updated_at_ = engine::Runtime::Current().Clock().total;
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const auto own = me ? StatisticsManager::Instance().GetPlayerStaisVO(me->session_id) : nullptr;
    std::vector<StatisVO> ranking = own ? own->GetHerosTotalDamageSTA() : std::vector<StatisVO>();
    std::erase_if(ranking, [](const StatisVO& hero) { return hero.key <= 0; });
    // At the end of a battle all heroes leave the field: what they did stays to be read.
    if (ranking.empty() && heroes_.Count() > 0) return;
    if (ranking.size() > most_rows) ranking.resize(most_rows);
    const double most = ranking.empty() ? 1 : ranking.front().key.ToDouble();
    heroes_.Show(damage_template, ranking, [&](DamageRow& row, const StatisVO& hero) {
        row.SetData(hero, static_cast<float>(hero.key.ToDouble() / most));
    });
    empty_text.SetActive(ranking.empty());
    empty_text->SetValue(TextOf("BENCH_NO_DAMAGE"));
}

// Bonds that the player can still complete come behind those that his heroes have.
void BenchTipsUI::Refresh(const PlayerInGameVO& me) {
    if (page_ != Page::Bonds) return;
    std::vector<Bond> bonds;
    const auto possible = me.has_compose_fetter_list.Get();
    for (const std::string& id : *possible) {
        Bond bond = Bond::Of(id, [&](int32_t hero) { return me.HasHeroInBattleFiled(hero); });
        if (bond.record) bonds.push_back(std::move(bond));
    }
    std::ranges::stable_sort(bonds, Bond::IsBefore);
    if (bonds.size() > most_rows) bonds.resize(most_rows);
    bonds_.Show(fetter_template, bonds, &ShopOperationFetterItem::SetData);
    empty_text.SetActive(bonds.empty());
    empty_text->SetValue(TextOf("BENCH_NO_BONDS"));
}

}  // namespace game
