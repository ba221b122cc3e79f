#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/question.h"
#include "config/managers/lookup.h"
#include "net/messages/line_ups_records.h"
#include "ui/team_preparation/pools/ban_pool_items.h"
#include "ui/team_preparation/pools/hero_ban_fetter_ui.h"
#include "ui/team_preparation/slot_editor.h"

namespace game {

// Edits a ban pool: heroes that the shops in battles don't offer, so that others come more often. Each family
// of modes has three pools.
class HeroBanPoolUI : public SlotEditor {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens a pool. For duels, `pvp_mode` 1 is the fair kind, in which everybody has the same heroes.
    void Open(bool is_gve, int32_t pvp_mode, int32_t ban_card_index);
    // Takes the server's pools. Only the first answer is shown; later ones confirm that something was saved.
    void ShowPool(const S2C_BanCardPoolList& pools);
    void Save() override;

    bool IsInBanPool(int32_t hero) const { return Has(ban_card_pool_map, hero); }
    void GoToBanPool(int32_t hero);
    void CancelBanPool(int32_t hero);
    void Toggle(int32_t hero);
    // The colour whose limit the hero counts for; -1 if there's no limit for him.
    int32_t GetBanPoolColour(int32_t hero) const;
    int32_t GetHeroCountByColor(int32_t colour) const;
    bool IsBanPoolLimit(int32_t hero) const;

    // Bonds whose heroes the player wants to ban together.
    bool IsChooseFetter(const std::string& fetter) const { return Has(ban_hero_fetter_list, fetter); }
    void ChooseFetter(const std::string& fetter);
    void ClearFetter() { ban_hero_fetter_list.clear(); }
    int32_t GetBanFetterHeroCount(int32_t colour) const;
    bool IsBanFetterPoolLimit(int32_t hero) const;

    std::vector<int32_t> ban_card_pool_map;  // ids of the heroes who are banned
    std::vector<std::string> ban_hero_fetter_list;

    Widget<BanColourListAdapter> colour_list;
    Widget<Text> ban_count_text, left_count_text, least_text;
    Widget<ColourShares> left_shares;
    Widget<Button> ban_fetter_button;
    Widget<HeroBanFetterUI> heroBanFetterUI;

  protected:
    bool IsChanged() const override;
    void Cancel() override;

  private:
    // Indices into heroes_: colours, and then special heroes.
    static constexpr size_t red = 3, special = 4;

    void CollectHeroes();
    void Send(const std::string& name, Tell tell);
    void SetBanCardSuccess();
    void Refresh();
    void ShowShares();
    int32_t MoreOfColour(int32_t colour) const;
    int32_t BannedOf(int32_t colour) const;
    int32_t MoreOfAll() const;

    std::array<std::vector<int32_t>, 5> heroes_;
    std::vector<int32_t> current_ban_card_pool_map_, sent_;  // stored by the server; on the way there
    bool is_gve_ = true;
    int32_t pvp_mode_ = 0;
    int32_t ban_card_need_num_ = 0, ban_card_min_num_ = 0;
    Question pools_;
};

}  // namespace game
