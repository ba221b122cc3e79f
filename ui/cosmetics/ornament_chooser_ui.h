#pragma once

#include <cstdint>
#include <vector>

#include "engine/ui/drop_down.h"
#include "ui/cosmetics/ornament_pages.h"
#include "ui/cosmetics/user_use_ui.h"
#include "ui/heroes/hero_card.h"
#include "ui/lists/list_adapter.h"

namespace game {

class OrnamentChooserUI;

struct ShownOrnament {
    PlayWithAdornVO entry;
    bool is_chosen = false;
};

// An ornament in the list, shown on the player himself.
class OrnamentItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const ShownOrnament& ornament);

    Widget<OrnamentChooserUI> chooser;  // around it
    Widget<ChosenRing> choose_gob;
    Widget<ItemShowcase> showcase;
    Widget<Text> name_text;
    Widget<SceneObject> use_gob, lock_gob;
    Widget<Button> choose_button;

  private:
    int32_t cur_id_ = 0;
};
struct OrnamentListAdapter : GridOf<ShownOrnament, OrnamentItem> {};

// The list of all ornaments of a kind. The chosen one is shown on the player himself, and worn when he
// presses the button.
class OrnamentChooserUI final : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open(const OrnamentPage& page);
    void Close() { Object().SetActive(false); }
    void ChooseItem(int32_t id);
    int32_t Chosen() const { return curChooseId_; }

    Widget<engine::DropDown> filterUI;
    Widget<OrnamentListAdapter> item_list;
    Widget<SceneObject> portrait_gob;  // of a hero, as large as there is room
    Widget<UserUseUI> useUI;

  private:
    void InitList();
    void OfferWays();
    void OnFilter(int);
    void UpdateUserInfo();
    void UpdateRedDot();
    void DeleteRedDot(int32_t id);
    void ShowChosen();
    void ShowPortrait(const std::string& address);
    std::vector<PlayWithAdornVO> Listed() const;
    void UpdateList(Then then);

    const OrnamentPage* page_ = nullptr;
    std::vector<PlayWithAdornVO> adorn_list_;
    int32_t curChooseId_ = 0;
    bool is_show_redDot_ = false;
};
// Other names of the chooser, for each kind of ornaments.
using UserIconFrameUI = OrnamentChooserUI;
using UserRoomUI = OrnamentChooserUI;
using UserRoomShowUI = OrnamentChooserUI;
using UserAchieveUI = OrnamentChooserUI;
using UserBorderUI = OrnamentChooserUI;
using UserBubbleUI = OrnamentChooserUI;
using UserMessageUI = OrnamentChooserUI;
using UserVisitingCardUI = OrnamentChooserUI;
using UserNameUI = OrnamentChooserUI;
using UserChatBGUI = OrnamentChooserUI;
using UserIndividualBGUI = OrnamentChooserUI;
using UserMainBGUI = OrnamentChooserUI;
using UserRankBGUI = OrnamentChooserUI;
using UserBattleFlagUI = OrnamentChooserUI;

}  // namespace game
