#include "ui/battle/training/train_pickers.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "battle/commands/training_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/ui/keyboard_focus.h"
#include "ui/base/tab_pages.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/perks/perk_icon.h"

namespace game {

void TrainHeroItem::ListFields(engine::FieldList& list) {
    BattleHeroFace::ListFields(list);
    list.Add(NAMED_FIELDS(trainUI));
}
FIELDS(TrainHeroUI, color_buttons, trainHeroItems, buy_hero_button);
FIELDS(TrainEquipmentItem, trainUI, choose_button, face, name_text, desc_text);
FIELDS(TrainEquipmentUI, level_filter, input, search_button, trainEquipListAdapter, buy_all_equipment_button,
       buy_equipment_button);
void TrainFetterItem::ListFields(engine::FieldList& list) {
    FetterItem::ListFields(list);
    list.Add(NAMED_FIELDS(fetterUI, Hidden(choose_gob)));
}
FIELDS(TrainFetterUI, color_buttons, trainFetterListAdapter, fetter_desc, buy_equipment_button);
FIELDS(TrainHykesItem, hykesUI, btn_choose, Icon, nameText, desText, Hidden(choose_gob));
FIELDS(TrainHykesUI, level_buttons, trainHykesListAdapter, clearButton, useButton);

namespace {

// A row of buttons, of which the first one is chosen at first. When the page is opened again, all is as
// before: the button, the list, and what is chosen there.
template <size_t count>
void ChooseByButtons(const engine::Ref<engine::Component>& page,
                     const std::array<Widget<Button>, count>& buttons, const Callback<void(int)>& chosen) {
    const Widget<TabPages> tabs = TabPages::On(page);
    if (tabs->Selected() != TabPages::none) return;
    tabs->chosen = chosen;
    std::vector<Tab> rows;
    for (const Widget<Button>& button : buttons) rows.push_back({.button = button});
    tabs->SetTabs(std::move(rows));
    tabs->Select(0);
}

}  // namespace

// ---- heroes

void TrainHeroItem::OnShow() {
    BattleHeroFace::OnShow();
    tapped = Bind<&TrainHeroItem::Choose>(this);
}

void TrainHeroItem::SetData(int32_t skin_id) {
    ShowCard(skin_id);
    Mark({.chosen = skin_id == trainUI->ChooseHeroID()});
}

void TrainHeroItem::Choose() {
    trainUI->ChooseHero(Skin());
}

void TrainHeroUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(buy_hero_button, Bind<&TrainHeroUI::TrainBuyHero>(this));
    if (choose_hero_id_ == -1) ChooseHero(ItemAt(HeroConfigManager::Instance().GetSkinDict().Keys(), 0));
    ChooseByButtons(this, color_buttons, Bind<&TrainHeroUI::SetColorChoose>(this));
}

void TrainHeroUI::SetColorChoose(int color) {
    std::vector<int32_t> skins;
    for (const auto& [id, skin] : HeroConfigManager::Instance().GetSkinDict()) {
        if (skin->battle_colour == color) skins.push_back(id);
    }
    FillLater(
        trainHeroItems, [this, skins] { trainHeroItems->SetItems(skins); }, Then::ToStart);
}

void TrainHeroUI::ChooseHero(int32_t skin_id) {
    choose_hero_id_ = skin_id;
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(skin_id);
    buy_hero_button->SetLabel(TextOf("TRAINING_TAKE_HERO", {TextOf(FieldOf(skin, &SkinDataVO::name))}));
    trainHeroItems->ListChanged();
}

void TrainHeroUI::TrainBuyHero() const {
    SendCommand(command::train_buy_hero, choose_hero_id_);
}

// ---- equipment

void TrainEquipmentItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, Bind<&TrainEquipmentItem::Choose>(this));
}

void TrainEquipmentItem::SetData(const TrainEquipment& item) {
    equipment_id_ = item.id;
    face->Show(item.look);
    face->Mark({.chosen = item.id == trainUI->ChooseEquipmentID()});
    name_text->SetValue(item.look.name);
    name_text->SetColor(item.look.Color());
    desc_text->SetValue(item.look.Effect());
}

void TrainEquipmentItem::Choose() {
    trainUI->ChooseEquipment(equipment_id_);
}

void TrainEquipmentUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(buy_equipment_button, [this] { Buy(choose_equipment_id_); });
    Listen(buy_all_equipment_button, [this] {
        for (const TrainEquipment& item : listed_) Buy(item.id);
    });
    Listen(search_button, Bind<&TrainEquipmentUI::SearchEquipment>(this));
    input->Object().GetOrAdd<engine::EnterPresses>().button = search_button;
    Listen(level_filter, Bind<&TrainEquipmentUI::UpdateEquipList>(this));
    UpdateEquipList();
}

void TrainEquipmentUI::UpdateEquipList() {
    listed_ = All();
    std::erase_if(listed_, [this](const TrainEquipment& item) { return !level_filter->Shows(item.level); });
    if (!listed_.empty()) ChooseEquipment(listed_.front().id);
    FillLater(
        trainEquipListAdapter, [this] { trainEquipListAdapter->SetItems(listed_); }, Then::ToStart);
}

void TrainEquipmentUI::ChooseEquipment(int32_t id) {
    choose_equipment_id_ = id;
    trainEquipListAdapter->ListChanged();
    TellChoice();
}

void TrainEquipmentUI::SearchEquipment() {
    constexpr float seconds = 0.1f;
    const auto found = std::ranges::find_if(listed_, [this](const TrainEquipment& item) {
        return item.look.name.find(input->Trimmed()) != std::string::npos;
    });
    if (found == listed_.end()) return;
    trainEquipListAdapter->SmoothScrollTo(static_cast<int>(found - listed_.begin()), seconds,
                                          engine::centred);
}

std::vector<TrainEquipment> TrainEquipmentUI::All() const {
    std::vector<TrainEquipment> all;
    for (const auto& [id, row] : ShopConfigManager::Instance().GetEquipmentDict()) {
        TrainEquipment& item = all.emplace_back(
            TrainEquipment{.id = row.id, .level = row.lv, .look = EquipmentLook::OfConfig(row.id)});
        item.look.level = EquipmentLook::LevelFor(row.hero_config_id, item.look.level);
    }
    std::ranges::sort(all, {}, &TrainEquipment::id);
    return all;
}

void TrainEquipmentUI::Buy(int32_t id) const {
    SendCommand(command::train_buy_equipment, id);
}

void TrainEquipmentUI::TellChoice() const {
    EVENT_DEFINE::TRAIN_EQUIP_SELECT_ITEM.Raise();
}

std::vector<TrainEquipment> EndlessTrainAlchemyEquipmentUI::All() const {
    std::vector<TrainEquipment> all;
    for (const AlchemyEquipConfigVo* row :
         EndlessLevelCampaignConfigManager::Instance().GetAlchemyInfoList()) {
        all.push_back({.id = row->id, .level = row->quality, .look = EquipmentLook::OfAlchemy(row->id)});
    }
    return all;
}

void EndlessTrainAlchemyEquipmentUI::Buy(int32_t id) const {
    SendCommand(command::train_buy_alchemy_equipment, id);
}

void EndlessTrainAlchemyEquipmentUI::TellChoice() const {
    EVENT_DEFINE::ENDLESS_TRAIN_ALCHEMY_EQUIP_SELECT_ITEM.Raise();
}

// ---- bonds

void TrainFetterItem::SetData(const std::string& fetter_id) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    FetterItem::SetData(
        Bond::Of(fetter_id, [me](int32_t skin) { return me && me->HasHeroInBattleFiled(skin); }));
    choose_gob.SetActive(fetter_id == fetterUI->ChooseFetterID());
}

void TrainFetterItem::OpenTips() {
    fetterUI->ChooseFetter(fetter_id_);
}

void TrainFetterUI::OnShow() {
    Listen(buy_equipment_button, Bind<&TrainFetterUI::TrainBuyFetterHeros>(this));
    ChooseByButtons(this, color_buttons, Bind<&TrainFetterUI::SetColorChoose>(this));
    OwnPlayerView::OnShow();
}

void TrainFetterUI::SetColorChoose(int color) {
    std::vector<std::string> ids;
    for (const auto& [index, id] : HeroConfigManager::Instance().GetFetters()) {
        const FettersDataVO* bond = HeroConfigManager::Instance().GetFettersData(id);
        if (bond && bond->fetters_colour == color) ids.push_back(id);
    }
    if (!ids.empty()) ChooseFetter(ids.front());
    FillLater(
        trainFetterListAdapter, [this, ids] { trainFetterListAdapter->SetItems(ids); }, Then::ToStart);
}

void TrainFetterUI::ChooseFetter(const std::string& fetter_id) {
    choose_fetter_id_ = fetter_id;
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
    EVENT_DEFINE::TRAIN_FETTER_SELECT_ITEM.Raise();
}

void TrainFetterUI::Refresh(const PlayerInGameVO& me) {
    trainFetterListAdapter->ListChanged();
    fetter_desc->SetValue(
        Bond::Of(choose_fetter_id_).Description([&me](int32_t skin) { return me.GetHeroQuality(skin); }));
}

void TrainFetterUI::TrainBuyFetterHeros() const {
    for (const int32_t skin : Bond::Of(choose_fetter_id_).Members())
        SendCommand(command::train_buy_hero, skin);
}

// ---- perks

void TrainHykesItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_choose, Bind<&TrainHykesItem::Choose>(this));
}

void TrainHykesItem::SetData(const HykesDataVO* perk) {
    hykes_id_ = perk->id;
    ShowPerkIcon(Icon, perk->id);
    nameText->SetValue(TextOf(perk->name));
    desText->SetValue(TextOf(perk->desc));
    choose_gob.SetActive(perk->id == hykesUI->ChosenHykes());
}

void TrainHykesItem::Choose() {
    hykesUI->ChooseHykes(hykes_id_);
}

void TrainHykesUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(useButton, Bind<&TrainHykesUI::UseBtnClick>(this));
    Listen(clearButton, [] { SendCommand(command::train_clear_hykes); });
    ChooseByButtons(this, level_buttons, Bind<&TrainHykesUI::SetLevel>(this));
}

void TrainHykesUI::SetLevel(int tab) {
    const std::vector<const HykesDataVO*> perks = HykesConfigManager::Instance().GetHykesByLevel(tab + 1);
    if (!perks.empty()) ChooseHykes(perks.front()->id);
    FillLater(
        trainHykesListAdapter, [this, perks] { trainHykesListAdapter->SetItems(perks); }, Then::ToStart);
}

void TrainHykesUI::ChooseHykes(int32_t hykes_id) {
    choose_hykes_id_ = hykes_id;
    trainHykesListAdapter->ListChanged();
    EVENT_DEFINE::TRAIN_HYKES_SELECT_ITEM.Raise(hykes_id);
}

void TrainHykesUI::UseBtnClick() const {
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    if (HykesInGameManager::Instance().IsHasHykes(own, choose_hykes_id_))
        return UIUtils::ShowTip("SYSTEM_TIPS_308");
    if (SendCommand(command::train_select_hykes, choose_hykes_id_)) UIUtils::ShowTip("SYSTEM_TIPS_307");
}

}  // namespace game
