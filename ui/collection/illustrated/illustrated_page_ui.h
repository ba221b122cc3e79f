#pragma once

#include <cstdint>
#include <vector>

#include "ui/collection/illustrated/book_flight.h"
#include "ui/collection/illustrated/illustrated_grid_ui.h"
#include "ui/collection/illustrated/illustrated_reward_ui.h"

namespace game {

enum class IllustratedPage : int32_t { None = -1, Hero, PetAccessory, Fetters };

// The book in which the player enters his heroes and the accessories of his pets. That brings experience, and
// so one gift after the other.
class IllustratedPageUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;
    void OnStep() override;

    void Open(int32_t session_id);
    void Close() { Object().SetActive(false); }
    void SetPage(IllustratedPage page);

    // Answers of the server.
    void TakeState(const S2C_Illustrated& state);
    void OnRefused(const S2C_Lobby_Error& error);

    S2C_Illustrated s2c_Illustrated;  // as last shown

    Widget<Button> hero_button, petornament_button;
    Widget<IllustratedHeroPageUI> heroPageUI;
    Widget<IllustratedPetAccessoryPageUI> petAccessoryPageUI;
    Widget<SceneObject> book_gob;
    Widget<Text> rewardAllValue, rewardValue, rewardresidueValue;
    Widget<ProgressBar> rewardBar;
    Widget<Button> getreward_button;
    Widget<IllustratedRewardUI> illustratedRewardUI;
    Widget<Button> oneget_button;
    Widget<Picture> quill_icon;
    Widget<Text> enter_text, news_text;  // experience that the entry would bring
    Widget<BookFlight> fly_parent;

  private:
    IllustratedGridUI& Grid() const {
        return current_page_ == IllustratedPage::PetAccessory ? *petAccessoryPageUI : *heroPageUI;
    }
    const IllustratedKind& Kind() const {
        return current_page_ == IllustratedPage::PetAccessory ? illustrated_accessories : illustrated_heroes;
    }
    void Ask();
    void SetRewardValue(int32_t experience, int32_t claimed);
    void ShowOneGet();
    void AddFly(const engine::Ref<SceneObject>& card, int32_t entry);
    void ShowHit();
    void OnClickReward();
    void OnClickOneGet();
    void DrawNext();

    IllustratedPage current_page_ = IllustratedPage::None;
    bool is_first_hero_ = true, is_first_pet_ = true;
    bool is_known_ = false;         // what was entered before
    std::vector<int32_t> to_draw_;  // one after the other, the last one first
    double asks_again_at_ = 0;      // when nobody has answered by then; 0: nothing is awaited
};

}  // namespace game
