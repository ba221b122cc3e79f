#pragma once

#include <cstdint>
#include <vector>

#include "config/managers/lookup.h"
#include "net/messages/line_ups_records.h"
#include "ui/heroes/hero_face.h"
#include "ui/team_preparation/slot_editor.h"

namespace game {

// Base of the editors for teams.
class TeamEditor : public SlotEditor {
  public:
    bool IsInBanPool(int32_t hero) const { return Has(ban_card_pool_map, hero); }
    // Whether the hero is in the ban pool of the team's battles, and so can't join it.
    bool IsBanCard(int32_t hero) const;
    virtual void GoToCardPool(int32_t hero) = 0;
    virtual void CancelBanPool(int32_t hero) = 0;
    // A touched hero joins the team or leaves it. Nobody who is banned joins.
    void Toggle(int32_t hero);
    int32_t GetAllPopulation() const;

    std::vector<int32_t> ban_card_pool_map;  // ids of the heroes in the team

  protected:
    S2C_BanCardPoolList ban_pools_;
    int32_t ban_card_index_ = -1;  // of these; -1 for none
};

// A hero of the season. A touch lets him join the team or leave it; a long press tells his bonds.
class TeamHeroCard : public HeroFace {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnClickAction() override;

    void SetData(int32_t hero);

    Widget<Picture> in_pool_gob;
    Widget<TeamEditor> editor;

  private:
    int32_t hero_id_ = -1;
};
using HeroLeftItem = TeamHeroCard;
using BattleArrayHeroCardItem = TeamHeroCard;

}  // namespace game
