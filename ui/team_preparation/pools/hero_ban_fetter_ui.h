#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/heroes/bond_row.h"
#include "ui/lists/list_adapter.h"

namespace game {

class HeroBanPoolUI;

// A bond whose heroes can be banned together. Those who are banned already are dark.
class HeroBanFetterItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const std::string& fetter);

    Widget<FetterItem> bond;
    Widget<Button> btn_check;
    Widget<Picture> check_gob;
    Widget<HeroBanPoolUI> heroBanPoolUI;

  private:
    void BtnClickCheck();
    bool IsTooMuch() const;
    void Draw();

    std::string fetter_id_;
};
struct HeroBanFetterListAdapter : ListOf<std::string, HeroBanFetterItem> {};

// Lists the bonds of banned heroes. A bond is worth little without one of its heroes, so the player can ban
// the others with him.
class HeroBanFetterUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const std::vector<int32_t>& ban_card_pool);
    void Close();
    // Bonds whose heroes the player owns, and of which not all are banned yet.
    static std::vector<std::string> CanComposeFetterList(const std::vector<int32_t>& ban_card_pool);

    Widget<HeroBanFetterListAdapter> heroBanFetterListAdapter;
    Widget<Button> btn_save, btn_close;
    Widget<HeroBanPoolUI> heroBanPoolUI;

  private:
    void Save();
};

}  // namespace game
