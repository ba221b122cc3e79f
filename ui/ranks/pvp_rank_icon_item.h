#pragma once

#include <cstdint>
#include <vector>

#include "ui/base/basic_ui_screen.h"

namespace game {

struct S2C_PVPArenaRankLevelInfo;
struct S2C_PVPRankLevelInfo;

class PvpRankStar : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<Picture> lit;
};
// The stars of a player within his rank.
class PvpRankStarItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetStar(int32_t total_star, int32_t star);
    // Changes the number of stars one by one, from those that SetStar has shown.
    void SetStarUp(int32_t current_star, int32_t new_star, const Callback<void()>& done);
    // Does the same for a rank: after a new one, the stars begin at 0.
    void SetRankLevelStarUp(int32_t current_rank_level, int32_t new_rank_level, int32_t star,
                            const Callback<void()>& done) {
        SetStarUp(current_rank_level < new_rank_level ? 0 : star, star, done);
    }
    // Ends the change at once, without calling `done`.
    void Stop();

    Widget<SceneObject> row_gob;
    std::vector<Widget<PvpRankStar>> stars{most};

  private:
    static constexpr size_t most = 5;

    void Light(int32_t star);

    int32_t lit_ = 0;
    int64_t change_ = 0;
};

// The badge of a PVP rank.
class PvpRankIconItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // Ranks without a fixed number of stars show a number instead, and with `is_show_stars` false all ranks
    // do.
    void SetRankData(const S2C_PVPArenaRankLevelInfo& info, bool is_show_stars);
    void SetRankData(int32_t arena_type, const S2C_PVPRankLevelInfo& info, bool is_show_stars);
    // Where there's only room for a line: the number follows the name.
    void SetRankLine(const S2C_PVPArenaRankLevelInfo& info);

    Widget<Picture> rank_icon;
    Widget<Text> rank_name_text;
    Widget<PvpRankStarItem> rankStarItem;
    Widget<SceneObject> high_rank_gob;
    Widget<Text> high_stars_text;
};

}  // namespace game
