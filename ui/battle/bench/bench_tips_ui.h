#pragma once

#include "ui/battle/heroes/hero_bonds.h"
#include "ui/battle/notices/battle_damage_tips_ui.h"

namespace game {

class DamageRow final : public TipsItem {
  public:
    void ListFields(engine::FieldList& list) override;
};

// Beside the field: who has done most, or which bonds the heroes there have.
class BenchTipsUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void OpenFetter() { Choose(Page::Bonds); }
    void OpenDamageTips() { Choose(Page::Damage); }

    Widget<SceneObject> card_gob;
    Widget<Button> btn_damage, btn_fetter;
    Widget<Text> empty_text;
    engine::Template<DamageRow> damage_template;
    engine::Template<ShopOperationFetterItem> fetter_template;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    enum class Page { Bonds, Damage };
    void Choose(Page page);
    void ShowDamage();

    Page page_ = Page::Bonds;
    RowPool<DamageRow> heroes_;
    RowPool<ShopOperationFetterItem> bonds_;
    double updated_at_ = 0;  // seconds of the runtime
};

}  // namespace game
