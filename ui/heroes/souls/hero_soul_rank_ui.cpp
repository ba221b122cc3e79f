#include "ui/heroes/souls/hero_soul_rank_ui.h"

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/user_db_manager.h"
#include "app/text/player_texts.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/wing_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "net/messages/heroes.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/hero_figure.h"
#include "ui/heroes/souls/soul_events.h"

namespace game {

FIELDS(HeroSoulRankDetailUI, hero_preview_parent, wing_icon, name_text, level_text, qualityItem, items,
       base_buff_text, score_text, item_gob, close_button);
FIELDS(HeroSoulRankUI, rankListAdapter, self_rank_item, close_button);

// ---- a soul

void PlayerHeroSoulItem::ListFields(engine::FieldList& list) {
    SoulRow::ListFields(list);
    list.Add(NAMED_FIELDS(color, full_all_gob));
}

void PlayerHeroSoulItem::SetData(int32_t soul_id, bool is_unlock, const SoulState& state) {
    const HeroSoulVO* soul = CardConfigManager::Instance().GetHeroSoulVO(soul_id);
    SoulRow::SetData({.soul = soul_id, .hero_level = 0, .is_open = is_unlock, .state = state});
    const std::vector<SoulBuffRow::Shown> places = SoulBuffRow::Of(soul_id, state);
    bool all_full = soul && !places.empty();
    for (size_t i = 0; i < color.size(); ++i) {
        color[i].SetActive(is_unlock && i < places.size());
        if (i >= places.size()) continue;
        const SoulState::Buff& buff = places[i].buff;
        const HeroSoulBuffPool* pool =
            buff.id == 0 ? nullptr : CardConfigManager::Instance().GetHeroSoulBuffPoolVO(buff.id);
        color[i]->SetTint(pool ? QualityColors::GetEquipmentColorByLevel(pool->colour + 1)
                               : engine::look::line);
        all_full &= buff.score >= SoulState::best_score;
    }
    full_all_gob.SetActive(all_full);
}

// ---- a hero

void HeroSoulRankDetailUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HeroSoulRankDetailUI::Close>(this));
    for (size_t slot = 0; slot < items.size(); ++slot) {
        if (!items[slot]) continue;
        items[slot]->tapped = Callback<void()>([this, slot] {
            if (!items[slot]->lock_gob.Active()) ChooseSoul(static_cast<int32_t>(slot));
        });
    }
}

void HeroSoulRankDetailUI::Open(int32_t session_id, int32_t hero_id) {
    hero_id_ = hero_id;
    choose_soul_index_ = -1;
    hero_soul_info_ = {};
    Object().SetActive(true);
    // Nothing of whoever was looked at before.
    name_text->SetValue("");
    level_text->SetValue("");
    hero_preview_parent.SetActive(false);
    wing_icon.SetActive(false);
    qualityItem.SetActive(false);
    for (const Widget<PlayerHeroSoulItem>& item : items) item.SetActive(false);
    item_list_.Show(item_gob, std::vector<SoulBuffRow::Shown>(), &SoulBuffRow::SetData);
    base_buff_text->SetValue("");
    score_text->SetValue("");
    question_.Ask(*this, C2S_MESSAGE_TYPE::HERO_SOUL_PURIFY_DETAIL,
                  {.session_id = session_id, .hero_id = hero_id}, S2C_MESSAGE_TYPE::HERO_SOUL_PURIFY_DETAIL,
                  Bind<&HeroSoulRankDetailUI::GetedHeroSoulDetaiInfo>(this),
                  {S2C_MESSAGE_TYPE::HERO_SOUL_PURIFY_DETAIL_ERROR, &UIUtils::ShowRefusal});
}

void HeroSoulRankDetailUI::GetedHeroSoulDetaiInfo(const S2C_GetPlayerSoulRankInfo& told) {
    const S2C_HomeHeroInfo& hero = told.hero_info;
    const HeroConfigManager& config = HeroConfigManager::Instance();
    const int32_t colour = FieldOf(config.GetHeroData(hero.hero_id), &HeroDataVO::colour);
    name_text->SetValue(TextOf(FieldOf(config.GetSkinData(hero.wear_skin_id), &SkinDataVO::name)));
    name_text->SetColor(QualityColors::GetHeroColorByIndex(colour));
    level_text->SetValue(PlayerTexts::Level(hero.level + 1));
    qualityItem.SetActive(true);
    qualityItem->SetQuality(hero.quality, colour);
    hero_preview_parent.SetActive(true);
    if (hero_preview_parent) HeroFigure::On(*hero_preview_parent).Show(hero.wear_skin_id);
    const WingConfigManager& wings = WingConfigManager::Instance();
    const S2C_HomeWingInfo& worn = told.hero_wing_info;
    const WingPlumageShowVO* wing = wings.GetPlumageShowVO(
        FieldOf(wings.GetWingVOById(worn.wing_id), &WingVO::plumage_id), worn.quality, worn.level);
    wing_icon.SetActive(wing != nullptr);
    if (wing) SetAddressableRawImage(wing_icon, wing->icon, {"feathered-wing", engine::look::gold});
    hero_soul_info_ = told.hero_soul;
    UpdateSoulList();
    if (choose_soul_index_ == -1) ChooseSoul(0);
}

SoulState HeroSoulRankDetailUI::StateOf(int32_t slot) const {
    const S2C_HeroSoulInfoItem* told = hero_soul_info_.pos_map.Find(slot);
    if (!told) return {};
    const HeroSoulInfoItem item(*told);
    return SoulState::Of(&item);
}

void HeroSoulRankDetailUI::UpdateSoulList() {
    const std::vector<int32_t>& souls = SoulsOf(hero_id_);
    for (size_t i = 0; i < items.size(); ++i) {
        items[i].SetActive(i < souls.size());
        if (i >= souls.size()) continue;
        const bool is_open = (static_cast<uint32_t>(hero_soul_info_.slot_unlock) >> i & 1) != 0;
        items[i]->SetData(souls[i], is_open, StateOf(static_cast<int32_t>(i)));
    }
    UpdateBuffList();
}

void HeroSoulRankDetailUI::ChooseSoul(int32_t index) {
    choose_soul_index_ = index;
    EVENT_DEFINE::HERO_SOUL_PLAER_CHOOSE_SOUL_ITEM.Raise();
    UpdateBuffList();
}

void HeroSoulRankDetailUI::UpdateBuffList() {
    for (size_t i = 0; i < items.size(); ++i) items[i]->Mark(static_cast<int32_t>(i) == choose_soul_index_);
    const int32_t soul_id = ItemAt(SoulsOf(hero_id_), choose_soul_index_);
    const HeroSoulVO* soul = soul_id > 0 ? CardConfigManager::Instance().GetHeroSoulVO(soul_id) : nullptr;
    const SoulState state = StateOf(choose_soul_index_);
    std::vector<SoulBuffRow::Shown> places;
    if (soul) places = SoulBuffRow::Of(soul_id, state);
    // Visitors don't need to know what opens a place.
    for (SoulBuffRow::Shown& place : places) place.unlock_score = 0;
    item_list_.Show(item_gob, places, &SoulBuffRow::SetData);
    base_buff_text->SetValue(SoulTexts::DescribeSoul(soul_id, state));
    score_text->SetValue(engine::Concat(state.Score()));
}

// ---- the ranks

void HeroSoulRankItem::ListFields(engine::FieldList& list) {
    RankFace::ListFields(list);
    list.Add(NAMED_FIELDS(check_button));
}

void HeroSoulRankItem::OnShow() {
    RankFace::OnShow();
    Listen(check_button, Bind<&HeroSoulRankItem::CheckClick>(this));
}

void HeroSoulRankItem::SetData(const Shown& shown) {
    shown_ = shown;
    RankFace::SetData(shown.line);
    check_button.SetActive(shown.line.rank != RankLine::unranked);
}

void HeroSoulRankItem::CheckClick() {
    HallScreens::Open<HeroSoulRankDetailUI>([player = shown_.line.player.session_id, hero = shown_.hero_id](
                                                HeroSoulRankDetailUI& detail) { detail.Open(player, hero); });
}

void HeroSoulRankUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HeroSoulRankUI::Close>(this));
}

void HeroSoulRankUI::Open(int32_t hero_id) {
    hero_id_ = hero_id;
    Object().SetActive(true);
    self_rank_item.SetActive(false);
    rankListAdapter->SetData({});
    rankListAdapter.SetActive(false);  // empty it would say that nobody is there
    question_.Ask(*this, C2S_MESSAGE_TYPE::HERO_SOUL_PURIFY_RANK, {.hero_id = hero_id},
                  S2C_MESSAGE_TYPE::HERO_SOUL_PURIFY_RANK, Bind<&HeroSoulRankUI::GetedRankList>(this),
                  {S2C_MESSAGE_TYPE::HERO_SOUL_PURIFY_RANK_ERROR, &UIUtils::ShowRefusal});
}

void HeroSoulRankUI::GetedRankList(const S2C_HeroSoulRankListInfo& ranks) {
    const auto line = [&](const S2C_HeroSoulRankPlayerInfo& player, int32_t rank) {
        HeroSoulRankItem::Shown shown{
            .line = {.rank = rank, .player = CardOf(player), .has_plain_name = true}, .hero_id = hero_id_};
        if (player.session_id == 0) shown.line.player = OwnCard();
        shown.line.facts = UserDBManager::Instance().GetServerName(shown.line.player.server_id);
        shown.line.score = engine::Concat(player.score);
        return shown;
    };
    std::vector<HeroSoulRankItem::Shown> lines;
    for (const S2C_HeroSoulRankPlayerInfo& player : ranks.rank_list)
        lines.push_back(line(player, static_cast<int32_t>(lines.size()) + 1));
    self_rank_item.SetActive(true);
    self_rank_item->SetData(line(ranks.self_info, ranks.self_ranking));
    FillLater(
        rankListAdapter, [this, lines] { rankListAdapter->SetData(lines); }, Then::ToStart);
    rankListAdapter.SetActive(true);
}

}  // namespace game
