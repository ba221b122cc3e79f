// For --screen: faces, skills and bonds of heroes, as all screens show them.
#include <array>

#include "app/feature.h"
#include "ui/heroes/bond_row.h"
#include "ui/heroes/hero_face.h"
#include "ui/heroes/hero_skill_and_fetter_tips_ui.h"
#include "ui/heroes/team_fetters.h"

namespace game {

namespace {

class HeroFaceSection : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    struct Shown {
        int32_t hero;
        ShownGrowth growth;
        HeroMarks marks = {};
        bool with_skin = false;
    };

  protected:
    void Show(const std::array<Shown, 2>& heroes) {
        const Widget<HeroFace> faces[] = {left_face, right_face};
        for (size_t i = 0; i < heroes.size(); ++i) {
            faces[i]->shows_skin_name = heroes[i].with_skin;
            faces[i]->Show(heroes[i].hero);
            faces[i]->SetGrowth(heroes[i].growth);
            faces[i]->Mark(heroes[i].marks);
        }
    }

  private:
    Widget<HeroFace> left_face, right_face;
};
FIELDS(HeroFaceSection, left_face, right_face);

class BestHeroesSection final : public HeroFaceSection {
  public:
    void OnShow() override {
        HeroFaceSection::OnShow();
        Show({{{600400, {57, 5}, {.chosen = true}}, {600100, {51, 12}}}});
    }
};
class HeroMarksSection final : public HeroFaceSection {
  public:
    void OnShow() override {
        HeroFaceSection::OnShow();
        Show({{{602800, {}, {.owned = false}}, {603600, {25, 3}, {.banned = true}}}});
    }
};
class HeroSkinsSection final : public HeroFaceSection {
  public:
    void OnShow() override {
        HeroFaceSection::OnShow();
        Show({{{600200, {35, 8}, {}, true}, {604000, {0, 1}, {}, true}}});
    }
};

class BondSection final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        BasicUIScreen::OnShow();
        bond->SetData(Bond::Of("alley", [](int32_t hero) { return hero != 604400; }));
    }

  private:
    Widget<BondRow> bond;
};
FIELDS(BondSection, bond);

void ShowSkill(HeroSkillAndFetterTipsUI& tips) {
    tips.ShowSkillTips("fire_rain");
}
void ShowBond(HeroSkillAndFetterTipsUI& tips) {
    tips.ShowFetterTips("elements");
}
void ShowBonds(BanPoolHeroInfoUI& pop) {
    pop.Open(602200);
}

constexpr TrialRow trials[] = {
    Trial<HeroSkillAndFetterTipsUI, ShowSkill>("test/hero_skill"),
    Trial<HeroSkillAndFetterTipsUI, ShowBond>("test/hero_bond"),
    Trial<BanPoolHeroInfoUI, ShowBonds>("test/hero_bonds"),
    Trial<BondSection>("test/shared/bond_row"),
    Trial<BestHeroesSection>("test/shared/hero_face"),
    Trial<HeroMarksSection>("test/shared/hero_marks"),
    Trial<HeroSkinsSection>("test/shared/hero_skins"),
};

}  // namespace

namespace features {
extern const Feature heroes_trials{.trials = trials};
}

}  // namespace game
