#include "ui/gve/chapter_map.h"

#include <algorithm>
#include <array>

#include "app/services/sound_play_manager.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/look.h"
#include "ui/battle/field/landscape.h"
#include "ui/gve/gve_lobby_events.h"

namespace game {

using engine::Area;
using engine::Concat;
using engine::Vec2;

FIELDS(GveDifficultyItem, In(lock_gob, lockButton, lock_sign, lock_name, lock_playernum),
       In(unlock_gob, unlockButton, pass_gob, unlock_name, unlock_playernum), In(select_gob, select_name));
FIELDS(GvePetIcon, ring, selectPointPetIcon);
FIELDS(GveChapterItem, field, level_template, pet_icon);

namespace {

// Each chapter has its own season, and hard variants are all burnt.
std::string SeasonOf(const GveChapterModel& chapter) {
    static constexpr std::array seasons = {"meadow", "autumn", "snow", "abyss"};
    const auto index = static_cast<size_t>(std::max(chapter.chapter_id - 1, 0));
    return chapter.is_hall ? "ember" : seasons[index % seasons.size()];
}

// The last enemy of the level's table: that stands in the order of strength.
std::string StrongestOf(int32_t level) {
    const std::vector<int32_t>& enemies = FieldOf(LevelChoice::InfoOf(level), &LevelInfo::battle_enemy_id);
    if (enemies.empty()) return {};
    return FieldOf(EnemyConfigManager::Instance().GetEnemyInfoVO(enemies.back()), &BattleEnemyInfoVO::prefab);
}

}  // namespace

// ---- a level

// Lets the widths follow the texts, so that icon and words are centred together.
void GveDifficultyItem::OnCreate() {
    BasicUIScreen::OnCreate();
    for (const Widget<Text>& text : {lock_name, lock_playernum, unlock_name, unlock_playernum})
        if (text) Area::Of(text->Object())->SetFit(Area::Fit::Width);
}

void GveDifficultyItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(lockButton, Bind<&GveDifficultyItem::Select>(this));
    Listen(unlockButton, Bind<&GveDifficultyItem::Select>(this));
    SceneObject* pad = Object().Parent();
    if (auto* button = pad ? pad->Get<Button>() : nullptr)
        Listen(engine::Ref<Button>(*button), Bind<&GveDifficultyItem::Select>(this));
}

void GveDifficultyItem::SetData(int32_t level, int32_t curselect) {
    const CampaignProgress& progress = Store<CampaignProgress>();
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    const LevelInfo* info = LevelChoice::InfoOf(level);
    level_ = level;
    Object().SetName(Concat("level", level));

    is_pass_ = player.IsPassLevel(level);
    is_open_ = progress.GveIsOpenLevel(level);
    if (progress.IsOpenSpecialChannel && level == player.normalLevelStartID && player.prologueLevelEndID >= 1)
        is_open_ = player.IsPassLevel(player.prologueLevelEndID);
    // A hard level can only be won once.
    const bool can_play = is_open_ && !(is_pass_ && Is(info, GVELevelType::HALL));

    const std::string name = TextOf(FieldOf(info, &LevelInfo::name));
    const int32_t number = info ? LevelChoice::NumberOf(*info) : 0;
    const std::string title = number > 0 ? Concat(number, ' ', name) : name;
    const std::string players =
        TextOf("GVE_PLAYERS", {std::to_string(FieldOf(info, &LevelInfo::room_player_num))});
    for (const Widget<Text>& text : {lock_name, unlock_name, select_name}) text->SetValue(title);
    for (const Widget<Text>& text : {lock_playernum, unlock_playernum}) text->SetValue(players);
    lock_gob.SetActive(!can_play);
    unlock_gob.SetActive(can_play);
    pass_gob.SetActive(is_pass_);
    lock_sign->SetSprite({.name = is_pass_ ? "check-mark" : "padlock"});
    lock_sign->SetTint(is_pass_ ? engine::look::good : engine::look::note);
    RefreshSelect(curselect);
}

FieldView::Standing GveDifficultyItem::Standing() const {
    constexpr engine::Color closed = engine::Hex(0x6a7890), open = engine::Hex(0xc8d4e4);
    constexpr engine::Color in_the_dark = engine::Hex(0x9aa6b8);
    namespace look = engine::look;
    return {.figure = StrongestOf(level_),
            .ring = cur_selectlevel_ == level_ ? look::gold
                    : is_pass_                 ? look::good
                    : is_open_                 ? open
                                               : closed,
            .tint = is_open_ ? engine::Color() : in_the_dark};
}

void GveDifficultyItem::Select() {
    if (cur_selectlevel_ == level_) return;
    EVENT_DEFINE::SELECT_GVESELECT.Raise(level_);
    if (!is_open_) EVENT_DEFINE::GVE_UNLOCKINFO.Raise(level_, true);
}

void GveDifficultyItem::RefreshSelect(int32_t level) {
    cur_selectlevel_ = level;
    select_gob.SetActive(level == level_);
}

// ---- the companion

void GvePetIcon::OnCreate() {
    BasicUIScreen::OnCreate();
    ring->SetColor(engine::look::gold);
}

void GvePetIcon::SetPetIcon() {
    const int32_t pet = Store<PetCollection>().current_pet_id;
    if (std::exchange(pet_id_, pet) == pet) return;
    ShowAsset(selectPointPetIcon, FieldOf(PetConfigManager::Instance().GetPet(pet), &PetDataVO::icon));
}

void GvePetIcon::StandOn(SceneObject& pad) {
    Area& area = *Area::Of(Object());
    engine::StopTweensOf(area);
    Object().SetActive(true);
    Join(pad);
    SetPetIcon();
    PlayAniNormal();
}

void GvePetIcon::HopTo(SceneObject& pad) {
    if (!Visible()) return StandOn(pad);
    engine::StopTweensOf(*Area::Of(Object()));
    PlayAniUp([this, to = engine::Ref(pad)] {
        if (!to) return;
        Join(*to);
        PlayAniDown();
    });
}

// Beside the head of who stands there: above it may be the name of another level. Whoever stands at the left
// end leans out of the picture, the more the wider it is, and has room at his other side.
void GvePetIcon::Join(SceneObject& pad) {
    Object().SetParent(&pad);
    const engine::Rect field = Area::Of(*pad.Parent())->ScreenRect();
    const bool is_at_left_end = Area::Of(pad)->ScreenRect().Center().x < field.x + field.width / 4;
    Area& area = *Area::Of(Object());
    const engine::Vec2 size = area.Layout().size;
    engine::AreaLayout place = FieldView::SignAt(FieldView::Side::Above, size, -size.y);
    place.position.x = is_at_left_end ? 62 : -62;
    area.SetLayout(place);
}

void GvePetIcon::Leave(SceneObject& page) {
    engine::StopTweensOf(*Area::Of(Object()));
    Object().SetActive(false);
    Object().SetParent(&page);
}

void GvePetIcon::PlayAniUp(const Callback<void()>& done) {
    Area& area = *Area::Of(Object());
    SoundPlayManager::Instance().PlayFunctionSound(338);
    engine::PlayTween(engine::ChangeTo<&Area::Shift, &Area::SetShift>(area, Vec2{0, 40}, 0.12f)
                          .Ease(engine::easing::OutQuad)
                          .WhenDone(done));
}

void GvePetIcon::PlayAniDown() {
    Area& area = *Area::Of(Object());
    engine::PlayTween(
        engine::ChangeTo<&Area::Shift, &Area::SetShift>(area, Vec2{}, 0.16f).Ease(engine::easing::InQuad));
}

void GvePetIcon::PlayAniNormal() {
    Area::Of(Object())->SetShift({});
}

// ---- a chapter

void GveChapterItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::SELECT_GVESELECT, Bind<&GveChapterItem::RefreshSelect>(this));
    Listen(EVENT_DEFINE::INITSELECT_GVESELECT, Bind<&GveChapterItem::InitSelectSet>(this));
}

void GveChapterItem::SetData(const GveChapterModel& model) {
    const bool is_other = model.chapter_id != model_.chapter_id || model.is_hall != model_.is_hall ||
                          model.Levels().size() != model_.Levels().size();
    model_ = model;
    if (is_other) ShowField();
    SetLevel();
    SetInitPet();
    EVENT_DEFINE::GVES_MAPLOADFINISH.Queue();
}

std::shared_ptr<Landscape> GveChapterItem::LandOf(const GveChapterModel& model) {
    const auto levels = static_cast<int>(model.Levels().size());
    // Ways with this number of bends end at the left, where a castle would be hidden by the bars.
    const bool ends_left = levels / 2 % 2 == 0;
    const auto end = ends_left ? FieldPlan::End::Gate : FieldPlan::End::Castle;
    return std::make_shared<Landscape>(FieldPlan::Winding(levels, end), FieldColors::Of(SeasonOf(model)));
}

void GveChapterItem::ShowField() {
    pet_icon->Leave(Object());
    cells_.clear();
    // The field lies between the bars, and beside the panel of the chosen level.
    field->Show(model_.land ? model_.land : LandOf(model_), {.top = 132, .right = 536, .bottom = 112});
    for (size_t pad = 0; pad < field->PadCount(); ++pad) {
        GveDifficultyItem& cell = level_template.Copy(&field->Pad(pad)->Object());
        Area& area = *Area::Of(cell.Object());
        area.SetLayout(FieldView::SignAt(FieldView::Side::Under, area.Layout().size, 2));
        cells_.emplace_back(cell);
    }
}

void GveChapterItem::SetLevel() {
    for (size_t pad = 0; pad < cells_.size(); ++pad) {
        cells_[pad]->SetData(model_.Levels()[pad].levelID, model_.curSelect);
        field->Put(pad, cells_[pad]->Standing());
    }
}

int GveChapterItem::IndexOf(int32_t level) const {
    const std::vector<LevelOpenData>& levels = model_.Levels();
    const auto found = std::ranges::find(levels, level, &LevelOpenData::levelID);
    return found == levels.end() ? -1 : static_cast<int>(found - levels.begin());
}

Widget<GveDifficultyItem> GveChapterItem::Cell(int32_t level) const {
    const int index = IndexOf(level);
    return index < 0 ? Widget<GveDifficultyItem>() : cells_[static_cast<size_t>(index)];
}

void GveChapterItem::SetInitPet() {
    at_ = IndexOf(model_.curSelect);
    if (at_ < 0) return pet_icon->Leave(Object());
    pet_icon->StandOn(field->Pad(static_cast<size_t>(at_))->Object());
}

void GveChapterItem::RefreshSelect(int32_t level) {
    const int target = IndexOf(level);
    for (size_t pad = 0; pad < cells_.size(); ++pad) {
        cells_[pad]->RefreshSelect(level);
        field->Put(pad, cells_[pad]->Standing());
    }
    if (target == std::exchange(at_, target)) return;
    if (target < 0) return pet_icon->Leave(Object());
    pet_icon->HopTo(field->Pad(static_cast<size_t>(target))->Object());
}

void GveChapterItem::InitSelectSet(int32_t chapter, int32_t level) {
    if (chapter != model_.chapter_id) return;
    model_.curSelect = level;
    SetLevel();
    SetInitPet();
}

}  // namespace game
