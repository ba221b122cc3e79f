#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "app/stores/question.h"
#include "net/messages/profile_records.h"
#include "ui/home/home_hero_info.h"
#include "ui/home/home_show_badge_buff_ui.h"
#include "ui/home/home_show_item.h"
#include "ui/home/home_show_set_ui.h"

namespace game {

// The shelves of a home: heroes, trophies, titles, badges and wings, one kind at a time. The owner arranges
// them.
class HomeShowUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open(int32_t session_id);
    void Close() { Object().SetActive(false); }
    void SetShowType(HOME_SHOW_TYPE type);
    void HeroOnClick() { SetShowType(HOME_SHOW_TYPE::HERO); }
    void AchievementOnClick() { SetShowType(HOME_SHOW_TYPE::ACHIEVEMENT); }
    void TitleOnClick() { SetShowType(HOME_SHOW_TYPE::TITLE); }
    void BadgeOnClick() { SetShowType(HOME_SHOW_TYPE::BADGE); }
    void WingOnClick() { SetShowType(HOME_SHOW_TYPE::WING); }
    void OpenBadgeBuffUI();
    // The owner wants to change what stands in this place.
    void ShowSet(int32_t pos);
    // Of the hero who is seen there, in pixels of the screen.
    void OpenHeroInfo(int32_t pos, const engine::Rect& seen);
    bool IsOwn() const;

    Widget<Button> close_button;
    Widget<HomeCabinet> cabinet;
    Widget<Button> hero_button, achievement_button, title_button, badge_button, wing_button;
    Widget<Text> count_text;
    Widget<HomeShelfAdapter> shelf_list;
    Widget<Button> open_badge_buff;
    Widget<HomeShowBadgeBuffUI> badgeBuffUI;
    Widget<HomeShowSetUI> setUI;
    Widget<HomeHeroInfoUI> heroInfoUI;

  private:
    using Places = tolvi::OrderedMap<int32_t, HomeShowVO>;  // by slot; one that isn't there is empty

    Places& PlacesOf(HOME_SHOW_TYPE type) { return shown_[static_cast<size_t>(type)]; }
    void Clear();
    // Puts a thing into a place; one without an id empties it.
    void Put(HOME_SHOW_TYPE type, int32_t pos, const HomeShowVO& thing);
    void PutAll(HOME_SHOW_TYPE type, const tolvi::OrderedMap<int32_t, int32_t>& ids);
    void Take(const S2C_GetOthersHomeShowInfo& home);
    void TakeOrnaments(const S2C_HomeSetShowInfo& changed);
    void TakeHero(const S2C_OthersHomeIndexHeroInfo& changed);
    void TakeTrophy(const S2C_HomeIndexHonorInfo& changed);
    void TakeWing(const S2C_HomeIndexWingInfo& changed);
    void UpdateShowList();

    int32_t session_id_ = -1;
    Question things_;
    HOME_SHOW_TYPE show_type_ = HOME_SHOW_TYPE::NONE;
    std::array<Places, 6> shown_;  // by kind
    S2C_HomeFunctionUnlockInfo unlock_info_;
};

}  // namespace game
