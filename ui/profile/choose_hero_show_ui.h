#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "base/event.h"
#include "ui/heroes/hero_face.h"
#include "ui/lists/list_adapter.h"
#include "ui/profile/profile_hero_ui.h"

namespace game {

struct S2C_UserInfo;

namespace EVENT_DEFINE {
EVENT(INDIVIDUA_SOCIAL_CHOOSE_HERO_SHOW, int32_t, int32_t)  // ChooseHeroShowItem::Kind, and who was touched
EVENT(INDIVIDUA_SOCIAL_CHOOSE_HERO_SHOW_END)                // the player is done
}  // namespace EVENT_DEFINE

// A hero in the list, or one of his skins.
class ChooseHeroShowItem : public HeroFace {
  public:
    enum Kind : int32_t { hero = 1, skin = 2 };
    struct Shown {
        Kind kind = hero;
        int32_t id = 0;
        bool is_chosen = false;
    };
    void SetData(const Shown& shown);
    void OnClickAction() override;

  private:
    Shown shown_;
};
struct SocialHeroShowGridAdapter : GridOf<ChooseHeroShowItem::Shown, ChooseHeroShowItem> {};

// The player chooses the hero whom others see on his page and in the hall.
class ChooseHeroShowUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void Back();

    Widget<ProfileHeroUI> heroUI;
    Widget<Button> btn_back, btn_save;
    Widget<Button> hero_button, skin_button;     // the tabs
    Widget<SceneObject> filter_gob;              // of the heroes
    std::array<Widget<Button>, 5> type_buttons;  // all, and then by HeroDataVO::main_attribute
    Widget<SocialHeroShowGridAdapter> gridAdapter;

    int32_t selectHeroId = 0, selectSkinId = 0;

  private:
    void OpenTab(int tab);
    void SetType(int button);
    void Choose(int32_t kind, int32_t id);
    void ShowList(Then then);
    std::vector<int32_t> Heroes(int32_t attribute) const;
    void Save();
    void Take(const S2C_UserInfo& player);

    ChooseHeroShowItem::Kind kind_ = ChooseHeroShowItem::hero;
    int32_t curType_ = 0;  // the place of its button
    bool is_sent_ = false;
};

}  // namespace game
