#include "ui/team_preparation/arrays/battle_array_edit_ui.h"

#include <algorithm>
#include <functional>
#include <span>
#include <utility>

#include "app/services/sound_play_manager.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/held_records.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/sound_define.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/battles/map_data_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "net/messages/line_ups.h"
#include "ui/base/light.h"
#include "ui/base/ui_utils.h"
#include "ui/lists/card_row.h"

namespace game {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
namespace look = engine::look;
using engine::Concat;

FIELDS(BattleArrayChatperItem, choose_button, name_text, Hidden(choose_gob), Hidden(lock_gob), editUI);

void BattleArrayEditUI::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(field, chapter_button, mode_dropdown, introduction_button, population_text,
                          no_hero_text, cards_gob, open_hero_list_button, bond_list,
                          Hidden(In(chapter_list_gob, close_chapter_button, chapter_item)), cardPoolUI,
                          heroOperationUI, introductionUI));
    SlotEditor::ListFields(list);
}

namespace {

const HeroDataVO* DataOf(int32_t hero) {
    return HeroConfigManager::Instance().GetHeroData(hero);
}
int32_t ColourOf(int32_t hero) {
    return FieldOf(DataOf(hero), &HeroDataVO::colour);
}
const FieldView::Look between_panels = {.left = 16, .top = 72, .right = 324, .bottom = 180};

const engine::Color& LightOf(int32_t hero) {
    return look::quality[static_cast<size_t>(std::clamp(ColourOf(hero), 0, 3))];
}
std::string FigureOf(int32_t hero) {
    return Concat("hero/", Store<HeroCollection>().WornSkin(hero));
}

// The first level of a chapter, or -1.
int32_t FirstLevel(int32_t chapter) {
    const std::optional<ChapterInfo> info = Store<CampaignProgress>().GetChapterInfo(chapter, false);
    return info && !info->levelList.empty() ? info->levelList.front().levelID : -1;
}
const BattleConfigVO* BattleOf(int32_t mode, int32_t chapter) {
    if (mode == BattleArrayEditUI::endless)
        return EndlessBattleConfigManager::Instance().GetBattleConfigVO(chapter);
    return GveBattleConfigManager::Instance().GetBattleConfigVO(FirstLevel(chapter));
}

// The highest chapter that is open to the player. Editors begin with it.
int32_t PresentChapter() {
    const int32_t open_level = Store<CampaignProgress>().GetGveMaxOpenLevel(LevelKinds::WithoutHallAndWeek);
    return std::max(LevelCampaignConfigManager::Instance().getChapterByLevel(open_level), 1);
}
int32_t FirstOf(int32_t mode) {
    if (mode != BattleArrayEditUI::endless) return PresentChapter();
    return FieldOf(RowAt(EndlessLevelCampaignConfigManager::Instance().GetLevelInfos(), 0),
                   &EndlessLevelInfo::level);
}

// The pads of the field: a layout made for line-ups, or else the map of the battle.
std::string LayoutOf(int32_t mode, int32_t chapter) {
    const std::string& own =
        mode == BattleArrayEditUI::endless
            ? FieldOf(EndlessLevelCampaignConfigManager::Instance().GetLevelInfo(chapter),
                      &EndlessLevelInfo::recommond_battle_arrays_prefab)
            : FieldOf(LevelCampaignConfigManager::Instance().GetLevelInfo(FirstLevel(chapter)),
                      &LevelInfo::recommond_battle_arrays_prefab);
    const bool is_there = !own.empty() && own != "empty";
    return is_there ? own : FieldOf(BattleOf(mode, chapter), &BattleConfigVO::map_key);
}

}  // namespace

// ---- a chapter

void BattleArrayChatperItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, Bind<&BattleArrayChatperItem::ChooseClick>(this));
    Listen(EVENT_DEFINE::BATTLE_ARRAY_CHOOSE_CHAPTER, Bind<&BattleArrayChatperItem::SetChoose>(this));
    SetChoose();  // the list is hidden while another one is chosen
}

void BattleArrayChatperItem::SetData(const Chapter& chapter) {
    chapter_ = chapter;
    name_text->SetValue(chapter.name);
    lock_gob.SetActive(chapter.is_lock);
    SetChoose();
}

void BattleArrayChatperItem::SetChoose() {
    choose_gob.SetActive(chapter_.chapter == editUI->GetChooseChapter());
}

void BattleArrayChatperItem::ChooseClick() {
    if (chapter_.is_lock) return UIUtils::ShowTip("SYSTEM_TIPS_1108");
    editUI->ChapterChange(chapter_.chapter, chapter_.name);
}

// ---- a bond

void BattleArrayBondItem::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(row, fetter_name, ready_count_text, desc_text, name_item_template));
}

void BattleArrayBondItem::SetData(const Bond& bond) {
    FetterItem::SetData(bond);
    row->SetStyle(bond.IsComplete() ? look::Panel::Style::Chosen : look::Panel::Style::Row);
    if (bond.present.size() + 1 == bond.Members().size())
        desc_text->SetValue(TextOf("LINE_UP_ONE_MORE", {desc_text->Value()}));
}

// ---- opening it

void BattleArrayEditUI::OnShow() {
    constexpr float card = 98;  // points
    if (!cards_ && cards_gob) cards_ = MakeCardRow<BattleArrayHeroListAdapter>(*cards_gob, card);
    SlotEditor::OnShow();
    Listen(answer::GVE_SET_UP_RECOMMOND_BATTLE_ARRAY_NAME,
           Bind<&BattleArrayEditUI::SetBattleArrayName>(this));
    Listen(EVENT_DEFINE::BATTLE_ARRAY_OPEN_HERO_OPERATION, Bind<&BattleArrayEditUI::OpenHeroOperation>(this));
    Listen(EVENT_DEFINE::BATTLE_ARRAY_ADD_HERO, Bind<&BattleArrayEditUI::AddHero>(this));
    Listen(EVENT_DEFINE::BATTLE_ARRAY_REMOVE_HERO, Bind<&BattleArrayEditUI::RmoveHero>(this));
    Listen(EVENT_DEFINE::BATTLE_ARRAY_LOAD_EQUIP, Bind<&BattleArrayEditUI::LoadEquipToHero>(this));
    Listen(EVENT_DEFINE::BATTLE_ARRAY_UNLOAD_EQUIP, Bind<&BattleArrayEditUI::UnloadEqupToHero>(this));
    Listen(EVENT_DEFINE::BATTLE_ARRAY_IN_BATTLE_EFFECT, Bind<&BattleArrayEditUI::PlayInBattleEffect>(this));
    Listen(introduction_button, [this] { introductionUI->Open(); });
    Listen(open_hero_list_button, [this] { cardPoolUI->Open(); });
    Listen(chapter_button, [this] { chapter_list_gob.SetActive(true); });
    Listen(close_chapter_button, [this] { chapter_list_gob.SetActive(false); });
    const auto change = Bind<&BattleArrayEditUI::ModeChange>(this);
    mode_dropdown->onValueChanged.Remove(change);
    mode_dropdown->onValueChanged.Add(change);
}

void BattleArrayEditUI::OnHide() {
    CancelCalls();
    cardPoolUI.SetActive(false);
    heroOperationUI.SetActive(false);
    introductionUI.SetActive(false);
    chapter_list_gob.SetActive(false);
    choose_mode_ = nothing;
    SlotEditor::OnHide();
    EVENT_DEFINE::BATTLE_ARRAY_PRELOAD_MAP.Raise();
}

void BattleArrayEditUI::Open(int32_t array_index, int32_t ban_card_index, int32_t mode) {
    ban_card_index_ = ban_card_index;
    ban_pools_ = {};
    saved_ = {};
    ban_card_pool_map.clear();
    battle_array_dict.clear();
    Object().SetActive(true);
    SetSlot(array_index);
    SetName("");
    banned_.Ask(*this, ask::GVE_BAN_POOL_INFO, {}, answer::GVE_BAN_CARD_POOL_INFO,
                Bind<&BattleArrayEditUI::GetBanCardInfo>(this));
    mode_dropdown->AddOptions({{0, TextOf("SYSTEM_TIPS_44")},
                               {1, TextOf("SYSTEM_TIPS_1168"), Store<CampaignProgress>().IsOpenEndless()}});
    mode_dropdown->SetValue(mode == endless ? 1 : 0);
}

void BattleArrayEditUI::PreloadBattleMap(int32_t mode) {
    const std::string layout = LayoutOf(mode, FirstOf(mode));
    // Without a server there are no maps.
    if (MapDataConfigManager& maps = MapDataConfigManager::Instance(); maps.Knows(layout))
        maps.InitMapData(layout);
}

// ---- for which field

void BattleArrayEditUI::ModeChange(int32_t value) {
    AskToSave([this, value] { SetMode(value + 1); });
    // Until the changes are saved it's still the old one.
    mode_dropdown->SetValueSilently(choose_mode_ - 1);
}

void BattleArrayEditUI::SetMode(int32_t mode) {
    choose_mode_ = mode;
    mode_dropdown->SetValueSilently(mode - 1);
    choose_chapter_ = -1;
    saved_ = {};
    ban_card_pool_map.clear();
    team_.Ask(*this, ask::GVE_RECOMMOND_BATTLE_ARRAY, {.int_value = mode}, answer::GVE_RECOMMOND_BATTLE_ARRAY,
              Bind<&BattleArrayEditUI::GetedGveRecommondTeamInfo>(this));
    if (mode == endless) {
        SetEndlessLevel();
    } else {
        SetGveChapters();
    }
}

void BattleArrayEditUI::SetGveChapters() {
    const CampaignProgress& progress = Store<CampaignProgress>();
    const LevelCampaignConfigManager& levels = LevelCampaignConfigManager::Instance();
    const int32_t open_level = progress.GetGveMaxOpenLevel(LevelKinds::WithoutHallAndWeek);
    const auto name_of = [&](int32_t level) {
        return TextOf(FieldOf(levels.GetLevelInfo(level), &LevelInfo::chapters_name));
    };
    std::vector<BattleArrayChatperItem::Chapter> chapters;
    for (int32_t chapter = 1; chapter <= progress.GetChapterNum(false); ++chapter) {
        const int32_t first = FirstLevel(chapter);
        if (first != -1) chapters.push_back({chapter, name_of(first), open_level < first});
    }
    chapter_items_.Show(chapter_item, chapters, &BattleArrayChatperItem::SetData);
    const int32_t present = PresentChapter();
    SetChapter(present, name_of(FirstLevel(present)));
}

void BattleArrayEditUI::SetEndlessLevel() {
    std::vector<BattleArrayChatperItem::Chapter> levels;
    for (const EndlessLevelInfo& level : EndlessLevelCampaignConfigManager::Instance().GetLevelInfos()) {
        levels.push_back(
            {level.level, TextOf(level.name), !Store<CampaignProgress>().EndlessIsOpenLevel(level.level)});
    }
    chapter_items_.Show(chapter_item, levels, &BattleArrayChatperItem::SetData);
    if (!levels.empty()) SetChapter(levels.front().chapter, levels.front().name);
}

void BattleArrayEditUI::ChapterChange(int32_t chapter, const std::string& name) {
    chapter_list_gob.SetActive(false);
    if (chapter != choose_chapter_) AskToSave([this, chapter, name] { SetChapter(chapter, name); });
}

void BattleArrayEditUI::SetChapter(int32_t chapter, const std::string& name) {
    choose_chapter_ = chapter;
    chapter_button->SetLabel(name);
    chapter_list_gob.SetActive(false);
    battle_array_dict.clear();
    saved_.heroes.clear();
    places_.Ask(*this, ask::GVE_BATTLE_ARRAY_POSITION,
                {.chapter = chapter, .index = static_cast<int32_t>(Slot()), .battle_type = choose_mode_},
                answer::GVE_BATTLE_ARRAY_POSITION, Bind<&BattleArrayEditUI::GetedBattleArray>(this));
    EVENT_DEFINE::BATTLE_ARRAY_CHOOSE_CHAPTER.Raise();
    pads_.clear();
    field->ShowMap(LayoutOf(choose_mode_, chapter), between_panels, Bind<&BattleArrayEditUI::MakePads>(this));
    UpdateHeroList();
}

void BattleArrayEditUI::ShowField(FieldPlan plan) {
    field->Show(std::move(plan), between_panels);
    MakePads();
}

// ---- what the server tells

void BattleArrayEditUI::GetBanCardInfo(const S2C_BanCardPoolList& pools) {
    ban_pools_ = pools;
    UpdateHeroList();
    cardPoolUI->UpdateCardPoolList(true);
}

void BattleArrayEditUI::GetedGveRecommondTeamInfo(const S2C_RecommondBattleArrays& teams) {
    const D2D_BattleArray team = ItemAt(teams.recommond_battle_arrays, static_cast<int32_t>(Slot()));
    SetName(team.name);
    ban_card_pool_map = saved_.pool = team.hero_ids;
    UpdateHeroList();
    cardPoolUI->UpdateCardPoolList(true);
}

void BattleArrayEditUI::GetedBattleArray(const S2C_GveRecommondBattleArrays& heroes) {
    battle_array_dict.clear();
    for (const auto& [hero, place] : heroes.lineup_hero_info_map) {
        if (place.position < 0) continue;
        BattleArrayHeroInfo& info = battle_array_dict.emplace_back();
        info.hero_id = hero;
        info.position = place.position;
        info.state = GetBattleArrayState(hero);
        info.equip_list = place.equip_ids;
        info.equip_alchemy_list = place.equip_alchemy_ids;
    }
    saved_.heroes = battle_array_dict;
    arrived_ = 0;
    UpdateHeroList();
    Arrive();
}

void BattleArrayEditUI::SetBattleArray() {
    saved_ = sent_;
    TakeSaved();
}

void BattleArrayEditUI::SetBattleArrayName(const S2C_GVEBattleArrayInfo& info) {
    if (info.index == static_cast<int32_t>(Slot())) SetName(info.name);
}

// ---- who belongs to the team

BattleArrayState BattleArrayEditUI::GetBattleArrayState(int32_t hero) const {
    if (!Store<HeroCollection>().HasGveHero(hero)) return BattleArrayState::NOT_OWNED;
    return IsBanCard(hero) ? BattleArrayState::BAN : BattleArrayState::OWNED;
}

void BattleArrayEditUI::GoToCardPool(int32_t hero) {
    if (!IsInBanPool(hero)) ban_card_pool_map.push_back(hero);
    cardPoolUI->UpdateCardPoolList(false);
    UpdateHeroList();
}

void BattleArrayEditUI::CancelBanPool(int32_t hero) {
    std::erase(ban_card_pool_map, hero);
    cardPoolUI->UpdateCardPoolList(false);
    UpdateHeroList();
    EVENT_DEFINE::BATTLE_ARRAY_REMOVE_HERO.Raise(hero);
}

// ---- who stands where

const BattleArrayHeroInfo* BattleArrayEditUI::FindHero(int32_t hero) const {
    if (hero <= 0) return nullptr;
    const auto found = std::ranges::find(battle_array_dict, HeroUtils::GetHeroOriginalId(hero),
                                         [](const BattleArrayHeroInfo& info) { return info.hero_id; });
    return found == battle_array_dict.end() ? nullptr : &*found;
}

const BattleArrayHeroInfo* BattleArrayEditUI::HeroOn(int32_t pad) const {
    const auto found = std::ranges::find(battle_array_dict, pad,
                                         [](const BattleArrayHeroInfo& info) { return info.position; });
    return found == battle_array_dict.end() ? nullptr : &*found;
}

std::vector<int32_t> BattleArrayEditUI::HeroesOnField() const {
    std::vector<int32_t> heroes;
    for (const BattleArrayHeroInfo& info : battle_array_dict) heroes.push_back(info.hero_id);
    return heroes;
}

void BattleArrayEditUI::AddHero(int32_t hero, int32_t pad) {
    const int32_t id = HeroUtils::GetHeroOriginalId(hero);
    std::erase_if(battle_array_dict, [&](const BattleArrayHeroInfo& other) { return other.hero_id == id; });
    BattleArrayHeroInfo& info = battle_array_dict.emplace_back();
    info.hero_id = id;
    info.position = pad;
    info.state = GetBattleArrayState(id);
    arrived_ = battle_array_dict.size();
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_wujiangshangzhen);
    EVENT_DEFINE::BATTLE_ARRAY_IN_BATTLE_EFFECT.Raise(pad);
    UpdateHeroList();
}

// Takes a hero off the field. One who can't fight leaves the team as well.
void BattleArrayEditUI::RmoveHero(int32_t hero) {
    const int32_t id = HeroUtils::GetHeroOriginalId(hero);
    if (!IsBattleArry(id)) return;
    std::erase_if(battle_array_dict, [&](const BattleArrayHeroInfo& info) { return info.hero_id == id; });
    if (GetBattleArrayState(id) != BattleArrayState::OWNED && std::erase(ban_card_pool_map, hero) > 0)
        cardPoolUI->UpdateCardPoolList(true);
    UpdateHeroList();
}

void BattleArrayEditUI::LoadEquipToHero(int32_t hero, int32_t equip) {
    for (BattleArrayHeroInfo& info : battle_array_dict) {
        if (info.hero_id == HeroUtils::GetHeroOriginalId(hero)) info.equip_list.push_back(equip);
    }
}

void BattleArrayEditUI::UnloadEqupToHero(int32_t hero, int32_t equip) {
    for (BattleArrayHeroInfo& info : battle_array_dict) {
        const auto worn = std::ranges::find(info.equip_list, equip);
        if (info.hero_id != HeroUtils::GetHeroOriginalId(hero) || worn == info.equip_list.end()) continue;
        info.equip_list.erase(worn);
        heroOperationUI->ShowEquips(info);
    }
}

void BattleArrayEditUI::OpenHeroOperation(int32_t hero) {
    const BattleArrayHeroInfo* info = FindHero(hero);
    if (!info) return;
    heroOperationUI->is_edit = true;
    heroOperationUI->has_alchemy = choose_mode_ == endless;
    heroOperationUI->Open(*info, HeroesOnField(), true);
}

void BattleArrayEditUI::Cancel() {
    for (const BattleArrayHeroInfo& info : std::exchange(battle_array_dict, {})) {
        if (GetBattleArrayState(info.hero_id) != BattleArrayState::OWNED)
            std::erase(ban_card_pool_map, info.hero_id);
    }
    cardPoolUI->UpdateCardPoolList(true);
    UpdateHeroList();
}

// ---- the field

void BattleArrayEditUI::MakePads() {
    pads_.clear();
    // In modes where each player has his own part of the field, the line-up is for the first part.
    const int32_t parts =
        FieldOr(BattleOf(choose_mode_, choose_chapter_), &BattleConfigVO::sub_scene_count, 1);
    const auto own = static_cast<int32_t>(field->PadCount()) / std::max(parts, 1);
    for (size_t pad = 0; pad < field->PadCount(); ++pad) {
        SceneObject& object = field->Pad(pad)->Object();
        PadSigns signs;
        signs.pill = engine::AddWidget<look::Panel>(object, "pill",
                                                    FieldView::SignAt(FieldView::Side::Under, {104, 26}, -4),
                                                    look::Panel::Style::Sunken);
        signs.name =
            engine::AddWidget<Text>(signs.pill->Object(), "name", engine::AreaLayout::Fill(), "",
                                    Text::Style{.size = look::note_size, .align_x = engine::AlignX::Center});
        signs.plus = engine::AddWidget<Text>(
            object, "plus",
            engine::AreaLayout{.anchor_min = {0, 0},
                               .anchor_max = {1, 0},
                               .pivot = {0.5f, 0},
                               .position = {},
                               .size = {0, 44}},
            "+", Text::Style{.size = look::title_size, .align_x = engine::AlignX::Center, .outline = 1});
        pads_.push_back(signs);
        object.SetActive(field->PadIndex(pad) < own);
        Listen(field->Pad(pad), [this, index = field->PadIndex(pad)] {
            const BattleArrayHeroInfo* info = HeroOn(index);
            EVENT_DEFINE::BATTLE_ARRAY_OPEN_HERO_OPERATION.Raise(info ? info->hero_id : -1);
        });
    }
    UpdateBattleMap();
}

// Shows the heroes of a team that was just taken over, one after the other.
void BattleArrayEditUI::Arrive() {
    constexpr float between = 0.2f;
    CancelCalls();
    UpdateBattleMap();
    if (arrived_ >= battle_array_dict.size()) return;
    EVENT_DEFINE::BATTLE_ARRAY_IN_BATTLE_EFFECT.Raise(battle_array_dict[arrived_].position);
    ++arrived_;
    CallLater(between, Bind<&BattleArrayEditUI::Arrive>(this));
}

void BattleArrayEditUI::PlayInBattleEffect(int32_t pad) {
    constexpr float seconds = 2, across = 130, rise = 90;
    for (size_t i = 0; i < field->PadCount(); ++i) {
        if (field->PadIndex(i) != pad) continue;
        auto& light =
            engine::AddWidget<Glow>(field->Pad(i)->Object(), "arrival",
                                    FieldView::SignAt(FieldView::Side::Under, {across, across}, rise));
        light.SetBlocksTouches(false);
        engine::PlayTween(engine::FadeTo(*engine::Area::Of(light.Object()), 0, seconds)
                              .WhenDone([&object = light.Object()] { object.Destroy(); }));
    }
}

void BattleArrayEditUI::UpdateBattleMap() {
    for (size_t pad = 0; pad < pads_.size(); ++pad) ShowPad(pad);
    ShowBonds();
}

// The pad that the next hero is expected on, which is marked.
size_t BattleArrayEditUI::FirstFreePad() const {
    size_t pad = 0;
    while (pad < pads_.size() && HeroOn(field->PadIndex(pad))) ++pad;
    return pad;
}

void BattleArrayEditUI::ShowPad(size_t pad) {
    const BattleArrayHeroInfo* info = HeroOn(field->PadIndex(pad));
    const bool is_there = info && info - battle_array_dict.data() < static_cast<std::ptrdiff_t>(arrived_);
    const PadSigns& signs = pads_[pad];
    const bool is_invited = !is_there && FirstFreePad() == pad && !hero_list.empty() && held_ == -1;
    signs.pill.SetActive(is_there || is_invited);
    signs.plus.SetActive(!is_there);
    if (!is_there) {
        signs.name->SetValue(TextOf("LINE_UP_PULL"));
        signs.name->SetColor(look::gold);
        return field->Put(pad, {});
    }
    const engine::Color& light = LightOf(info->hero_id);
    const bool fights = GetBattleArrayState(info->hero_id) == BattleArrayState::OWNED;
    field->Put(pad, {.figure = FigureOf(info->hero_id),
                     .ring = fights ? light : look::bad,
                     .tint = fights ? engine::Color() : engine::Hex(0x6a7890)});
    const HeroCollection& own = Store<HeroCollection>();
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(own.WornSkin(info->hero_id));
    signs.name->SetValue(
        Concat(TextOf(FieldOf(skin, &SkinDataVO::name)), ' ', own.GetGveHeroCardLevel(info->hero_id) + 1));
    signs.name->SetColor(fights ? light : look::bad);
}

void BattleArrayEditUI::HoldHero(int32_t hero, engine::Vec2 point) {
    if (std::exchange(held_, hero) != hero) UpdateBattleMap();
    field->Hold(FigureOf(hero), point);
}

void BattleArrayEditUI::DropHero(int32_t hero, engine::Vec2 point) {
    const int found = field->PadAt(point);
    if (found < 0) return;
    const auto pad = static_cast<size_t>(found);
    const int32_t index = field->PadIndex(pad);
    if (field->Pad(pad)->Object().Active() && !HeroOn(index))
        EVENT_DEFINE::BATTLE_ARRAY_ADD_HERO.Raise(hero, index);
}

void BattleArrayEditUI::LetGo() {
    held_ = -1;
    field->LetGo();
    UpdateBattleMap();
}

// ---- who waits

void BattleArrayEditUI::UpdateHeroList() {
    hero_list.clear();
    std::ranges::copy_if(ban_card_pool_map, std::back_inserter(hero_list), [this](int32_t hero) {
        return !IsBattleArry(hero) && GetBattleArrayState(hero) == BattleArrayState::OWNED;
    });
    std::ranges::stable_sort(hero_list, std::greater(), [](int32_t hero) {
        return std::pair(ColourOf(hero), FieldOf(DataOf(hero), &HeroDataVO::hero_config_id));
    });
    population_text->SetValue(std::to_string(GetAllPopulation()));
    ShowHeroes();
    UpdateBattleMap();
}

void BattleArrayEditUI::ShowHeroes() {
    FillLater(cards_, [this] { cards_->SetItems(hero_list); });
    no_hero_text.SetActive(hero_list.empty());
    no_hero_text->SetValue(TextOf(ban_card_pool_map.empty() ? "LINE_UP_NOBODY" : "LINE_UP_ALL_THERE"));
}

void BattleArrayEditUI::ShowBonds() {
    std::vector<Bond> bonds = TeamInfoPop::BondsOf(HeroesOnField(), &Bond::IsOfSeason);
    std::ranges::stable_sort(bonds, &Bond::IsBefore);
    FillLater(bond_list, [this, bonds] { bond_list->SetItems(bonds); });
}

// ---- saving

bool BattleArrayEditUI::IsChanged() const {
    const auto is_same = [this](const BattleArrayHeroInfo& info) {
        const BattleArrayHeroInfo* now = FindHero(info.hero_id);
        return now && now->position == info.position && now->equip_list == info.equip_list;
    };
    return !AreSame(ban_card_pool_map, saved_.pool) || battle_array_dict.size() != saved_.heroes.size() ||
           !std::ranges::all_of(saved_.heroes, is_same);
}

void BattleArrayEditUI::Save() {
    // It would take the place of what isn't there yet.
    if (team_.IsOpen() || places_.IsOpen()) return UIUtils::ShowTip("KEY_ERROR_1");
    C2S_SetUpGveRecommondBattleArray team{
        .chapter = choose_chapter_, .index = static_cast<int32_t>(Slot()), .battle_type = choose_mode_};
    for (const int32_t hero : ban_card_pool_map) {
        const BattleArrayHeroInfo* info = FindHero(hero);
        team.lineup_hero_info_map[hero] =
            info ? D2D_LineHeroInfo{info->position, info->equip_list, info->equip_alchemy_list}
                 : D2D_LineHeroInfo{.position = -1};
    }
    sent_ = {ban_card_pool_map, battle_array_dict};
    AwaitSaved(Name(), {answer::GVE_SET_BATTLE_ARRAY_POSITION});
    saving.Ask(*this, ask::GVE_SET_BATTLE_ARRAY_POSITION, team, answer::GVE_SET_BATTLE_ARRAY_POSITION,
               Bind<&BattleArrayEditUI::SetBattleArray>(this));
}

// A new name is saved at once, without the line-up.
void BattleArrayEditUI::Rename(const std::string& name) {
    SetName(name);
    Server::Send(ask::GVE_SET_UP_RECOMMOND_BATTLE_ARRAY_NAME,
                 {.index = static_cast<int32_t>(Slot()), .name = name});
}

}  // namespace game
