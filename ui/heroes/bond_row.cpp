#include "ui/heroes/bond_row.h"

#include <algorithm>
#include <tuple>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/text.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/look.h"
#include "ui/heroes/hero_skill_and_fetter_tips_ui.h"

namespace game {

FIELDS(FetterNameItem, Hidden(choose_gob), color_icon, hero_icon, Hidden(obj_is_need), hero_name,
       btn_open_hero_info);
FIELDS(FetterItem, btn_open_tips, fetter_name, ready_count_text, desc_text, name_item_template, members_text);

Bond Bond::Of(std::string_view id) {
    return {.record = HeroConfigManager::Instance().GetFettersData(id), .present = {}};
}

const std::vector<int32_t>& Bond::Members() const {
    return FieldOf(record, &FettersDataVO::hero_compose);
}

bool Bond::IsOfSeason() const {
    const std::vector<int32_t>& season = Store<HeroCollection>().all_hero_list;
    return record && std::all_of(Members().begin(), Members().end(), [&](int32_t member) {
               return std::find(season.begin(), season.end(), HeroUtils::GetHeroConfigId(member)) !=
                      season.end();
           });
}

std::string Bond::EffectsOfMembers(const std::function<int32_t(int32_t hero)>& quality_of, Tell tell) const {
    const HeroConfigManager& heroes = HeroConfigManager::Instance();
    std::string lines;
    for (const int32_t member : Members()) {
        const std::vector<std::string>& own = FieldOf(heroes.GetHeroData(member), &HeroDataVO::fetters_id);
        const auto place = std::find(own.begin(), own.end(), record->id);
        if (place == own.end()) continue;
        const std::string& effect = CardConfigManager::Instance().GetFetterDesc(
            member, quality_of(member), static_cast<int32_t>(place - own.begin()));
        const bool is_known = tell == Tell::Others && effect == record->desc;
        if (effect.empty() || effect == "empty" || is_known) continue;
        if (!lines.empty()) lines += '\n';
        lines += engine::Concat(TextOf(FieldOf(heroes.GetSkinData(member), &SkinDataVO::name)), "  ",
                                TextOf(effect));
    }
    return lines;
}

std::string Bond::Description(const std::function<int32_t(int32_t hero)>& quality_of) const {
    if (!record) return {};
    const std::string lines = EffectsOfMembers(quality_of, Tell::Others);
    return engine::Concat(lines, lines.empty() ? "" : "\n", TextOf(record->desc));
}

bool Bond::IsBefore(const Bond& a, const Bond& b) {
    const auto rank = [](const Bond& bond) {
        const auto missing = static_cast<int32_t>(bond.Members().size() - bond.present.size());
        return std::tuple(!bond.IsComplete(), -FieldOf(bond.record, &FettersDataVO::fetters_colour), missing,
                          FieldOf(bond.record, &FettersDataVO::index));
    };
    return rank(a) < rank(b);
}

void FetterNameItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_open_hero_info, Bind<&FetterNameItem::Touch>(this));
}

void FetterNameItem::SetData(int32_t hero, bool is_there, const MemberMarks& marks) {
    hero_ = hero;
    choose_gob.SetActive(marks.chosen);
    obj_is_need.SetActive(marks.wished);
    btn_open_hero_info.SetActive(static_cast<bool>(touched));
    const HeroConfigManager& config = HeroConfigManager::Instance();
    const SkinDataVO* skin = config.GetSkinData(Store<HeroCollection>().WornSkin(hero));
    const HeroDataVO* data = config.GetHeroData(hero);
    color_icon->SetLight(QualityFrame::Light::Above);
    color_icon->SetBlocksTouches(false);  // where no button lies on it, what is behind tells about the bond
    const engine::Color colour = QualityColors::GetHeroColorByIndex(FieldOf(data, &HeroDataVO::colour));
    color_icon->SetColor(is_there ? colour : engine::look::line);
    hero_icon.SetActive(skin != nullptr);
    hero_name->SetValue(skin ? TextOf(skin->name) : "");
    hero_name->SetColor(is_there ? colour : name_of_missing);
    if (!skin || !hero_icon) return;
    SetAddressableRawImage(hero_icon, skin->icon, {"visored-helm", engine::look::note});
    engine::Area::Of(hero_icon->Object())->SetOpacity(is_there ? 1 : 0.35f);
}

void ShowBondName(const Bond& bond, const engine::Widget<engine::Text>& name,
                  const engine::Widget<engine::Text>& count) {
    name->SetValue(bond.record ? TextOf(bond.record->name) : "");
    name->SetColor(QualityColors::GetHeroColorByIndex(FieldOf(bond.record, &FettersDataVO::fetters_colour)));
    count->SetValue(engine::Concat('[', bond.present.size(), '/', bond.Members().size(), ']'));
    count->SetColor(bond.IsComplete() ? engine::look::good : engine::look::note);
}

void FetterItem::ShowMembersText(const Bond& bond) const {
    if (!members_text) return;
    const HeroCollection& own = Store<HeroCollection>();
    const std::string text = bond.EffectsOfMembers(
        [&](int32_t hero) { return bond.quality < 0 ? own.GetHeroCardQuality(hero) : bond.quality; },
        Bond::Tell::Others);
    members_text->SetValue(text);
    engine::Area& area = *engine::Area::Of(members_text->Object());
    area.SetFit(engine::Area::Fit::Height);
    area.FitNow();
    constexpr float usual = 138, top = 132;
    area.SetPosition({area.Position().x, -top - area.Size().y / 2});
    engine::Area& row = *engine::Area::Of(Object());
    row.SetSize({row.Size().x, usual + (text.empty() ? 0 : area.Size().y)});
}

void FetterItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_open_tips, Callback<void()>([this] { OpenTips(); }));
}

void FetterItem::OpenTips() {
    if (const Callback<void()> tell = tell_) return tell();
    HeroSkillAndFetterTipsUI::TellOfBond(fetter_id_);
}

void FetterItem::SetData(const Bond& bond) {
    fetter_id_ = bond.record ? bond.record->id : "";
    tell_ = bond.tell;
    ShowBondName(bond, fetter_name, ready_count_text);
    desc_text->SetValue(bond.record ? TextOf(bond.record->desc) : "");
    desc_text->SetColor(bond.IsComplete() ? engine::look::text : engine::look::note);
    ShowMembersText(bond);
    members_.Show(name_item_template, bond.Members(), [&](FetterNameItem& item, int32_t hero) {
        const bool is_there = std::find(bond.present.begin(), bond.present.end(), hero) != bond.present.end();
        item.touched = hero_touched;
        item.SetData(hero, is_there, marks_of ? marks_of(hero) : MemberMarks());
    });
    FitMembers();
}

// Makes the faces smaller when the row is too narrow for all of them.
void FetterItem::FitMembers() const {
    const SceneObject* row = name_item_template ? name_item_template->Object().Parent() : nullptr;
    const auto* places = row ? row->Get<engine::Stack>() : nullptr;
    if (!places || members_.Count() == 0) return;
    const engine::Vec2 usual = engine::Area::Of(name_item_template->Object())->Size();
    const float room = engine::Area::Of(*row)->Size().x + places->spacing;
    const float width = std::min(usual.x, room / static_cast<float>(members_.Count()) - places->spacing);
    for (int member = 0; member < members_.Count(); ++member)
        engine::Area::Of(members_[member]->Object())->SetSize({width, usual.y - usual.x + width});
}

}  // namespace game
