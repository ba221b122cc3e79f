#pragma once

#include <cstdint>

#include "ui/star_map/talent_summary.h"

namespace game {

// A window about a star with several levels: what the next one does, and what it costs.
class EndlessSkillPopUI final : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t id, bool is_can_open);
    void Close() { Object().SetActive(false); }

    Widget<Button> close_utton, up_lv_button;
    Widget<Picture> skill_icon;
    Widget<Text> title_name, level, desc, own_num, need_num;

  private:
    void SetData();
    void UpgradeLv();
    int32_t GetCostSkillDot() const;

    int32_t skill_id = -1;
    int32_t skill_data_level = 0;
    bool is_can_open = false;
    const SecretDictionTalentUp* skill_info = nullptr;
};

}  // namespace game
