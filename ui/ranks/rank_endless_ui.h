#pragma once

#include <cstdint>
#include <vector>

#include "engine/ui/drop_down.h"
#include "net/messages/endless_records.h"
#include "net/messages/gve_records.h"
#include "ui/ranks/rank_page.h"

namespace game {

enum class Enum_EndlessRankType : int32_t { OneRank = 1, PeopleRank = 2 };

// The players who have come furthest in each level of the abyss; in the level with keys also for each key.
class RankEndlessUI : public RankPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void SetPage(int32_t type);

    std::vector<Widget<Button>> numberButton{2};
    Widget<engine::DropDown> levelDropDown, keyLevelDropDown;

    Enum_EndlessRankType curEndlessRankType = Enum_EndlessRankType::OneRank;

  private:
    static constexpr int32_t every_key = -1;

    void SendRequest() override;
    void LevelDropDownOnValueChanged(int level);
    void KeyLevelDropDownOnValueChanged(int key);
    void GetedRankList(const S2C_GVERankListInfo& ranks);
    RankLine LineOf(const S2C_GVERankPlayerInfo& run, int32_t rank) const;

    std::vector<int32_t> level_list_, key_id_list_;
    int32_t curLevel_ = 0, curKeyId_ = every_key;
};

}  // namespace game
