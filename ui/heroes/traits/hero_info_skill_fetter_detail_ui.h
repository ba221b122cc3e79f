#pragma once

#include <cstdint>
#include <string>

#include "ui/heroes/growth/quality_effect_row.h"
#include "ui/heroes/hero_quality_item.h"
#include "ui/heroes/hero_skill_and_fetter_tips_ui.h"

namespace game {

// A skill or a bond in the list of all that a hero has.
class HeroInfoFetterDetailItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Shown {
        bool is_skill = false;
        std::string id;
        bool is_chosen = false;
        Callback<void(bool is_skill, std::string id)> choose;
    };
    void SetData(const Shown& shown);

    Widget<Button> btn_click;
    Widget<ChosenRing> choose_gob;
    Widget<Picture> icon;
    Widget<Text> name_text, num_text;  // of a bond: how many of its heroes the player has

  private:
    Shown shown_;
};

// Describes one of a hero's skills or bonds in full, with a list of the others.
class HeroInfoSkillFetterDetailUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t hero_id, bool is_select_skill, const std::string& select_id);
    void Close() { Object().SetActive(false); }

    engine::Template<HeroInfoFetterDetailItem> item_template;
    Widget<HeroSkillTipsUI> skill_info;
    Widget<HeroFetterTipsUI> fetter_info;
    Widget<Button> btn_close;

  private:
    void Choose(bool is_skill, std::string id) { Open(hero_id_, is_skill, id); }

    int32_t hero_id_ = 0;
    RowPool<HeroInfoFetterDetailItem> item_list_;
};

// Describes what a quality opens, with a list of the other qualities.
class HeroInfoLevelSkillDetail : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // `reached` is the quality that the hero has: he may be another player's.
    void Open(int32_t hero_id, int32_t quality, int32_t reached);
    void Close() { Object().SetActive(false); }

    Widget<Text> quality_text, desc_text;
    Widget<HeroQualityItem> quality_item;
    Widget<QualityEffectAdapter> effectListAdapter;
    Widget<Button> close_btn;
};

}  // namespace game
