#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/heroes/bond_row.h"
#include "ui/lists/list_adapter.h"

namespace game {

class HeroBanPoolUI;

// A bond whose heroes may be left out together. Those who are already are dark.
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

// The bonds that heroes who are left out belong to: one without a hero is worth little, and so the others can
// go with him.
class HeroBanFetterUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const std::vector<int32_t>& ban_card_pool);
    void Close();
    // The player has all of its heroes, and some of them still come.
    static std::vector<std::string> CanComposeFetterList(const std::vector<int32_t>& ban_card_pool);

    Widget<HeroBanFetterListAdapter> heroBanFetterListAdapter;
    Widget<Button> btn_save, btn_close;
    Widget<HeroBanPoolUI> heroBanPoolUI;

  private:
    void Save();
};

}  // namespace game
