#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>

#include "config/records/raid.h"
#include "engine/math/big_int.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"

namespace game {

// One of two rooms: what it has done, and whether it now fights the dragon or those who guard it.
class DragonBossDetalItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Init(int32_t room_index);
    void SetData(bool is_boss, const engine::BigInt& damage);
    // Whom the room fights now; `state` tells whether that was before, during or after the change.
    void SetState(bool is_boss, int32_t state);
    int32_t room_index() const { return room_index_; }

    Widget<Text> name_text, damge_text;
    std::array<Widget<SceneObject>, 3> step_boss_gobs, step_enemy_gobs;

  private:
    int32_t room_index_ = -1;
};

// Tells which room fights whom, and when they change. Closes by itself.
class DragonBossDetailUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;
    void OnStep() override;

    void Init();
    void Open(int32_t min_room_index, int32_t max_room_index, const engine::BigInt& damage_min,
              const engine::BigInt& damage_max);
    void OpenChange(int32_t min_room_index, int32_t max_room_index);
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button;
    Widget<DragonBossDetalItem> team_1_item, team_2_item;
    Widget<Text> cd_text;

  private:
    void Stay();

    int32_t close_time_index_ = -1;   // frame
    int32_t change_time_index_ = -1;  // frame
    int32_t change_max_room_index_ = -1;
};

// A buff of the dragon in percent, with what players have added to it.
class DragonBuffItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const std::string& desc, int32_t total_value, int32_t value);

    Widget<Text> name_text;
};

// All buffs of the dragon in the phase that is fought.
class DragonBuffList : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // `added` is what players have added, by the kind of the buff.
    void Show(const std::map<int32_t, int32_t>& added = {});

    engine::Template<DragonBuffItem> dragon_buff_item;

  private:
    RowPool<DragonBuffItem> items_;
};

// Shows for a second what was just done to a boss, over a place of the field.
class RaidDebuffTipItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(int32_t debuff, engine::Vec3 place);
    void SetAddHp(const engine::BigInt& added, engine::Vec3 place);

    Widget<Text> desc_text;

  private:
    void Show(const std::string& text, engine::Vec3 place);
    void Close() { Object().SetActive(false); }
};

}  // namespace game
