#include "ui/heroes/souls/hero_soul_buff_item.h"

#include "app/services/sound_play_manager.h"
#include "app/text/quality_colors.h"
#include "config/managers/heroes/card_config_manager.h"
#include "engine/templates/fields.h"

namespace game {

void HeroSoulBuffItem::ListFields(engine::FieldList& list) {
    SoulBuffRow::ListFields(list);
    list.Add(NAMED_FIELDS(score_bar, btn_lock, btn_unlock,
                          In(unlock_buff_gob, extra_buff_desc_text, btn_unlock_buff), Hidden(rune_effect)));
}

void HeroSoulBuffItem::OnShow() {
    SoulBuffRow::OnShow();
    rune_effect.SetActive(false);
    Listen(btn_lock, Callback<void()>([this] { shown_.keep(true); }));
    Listen(btn_unlock, Callback<void()>([this] { shown_.keep(false); }));
    Listen(btn_unlock_buff, Callback<void()>([this] { shown_.open(); }));
}

void HeroSoulBuffItem::SetData(const Shown& shown) {
    constexpr float best = 1000;
    shown_ = shown;
    SoulBuffRow::SetData(shown.place);
    const SoulState::Buff& buff = shown.place.buff;
    const bool has_buff = buff.id != 0;
    score_bar.SetActive(has_buff);
    if (has_buff) {
        const int32_t colour =
            FieldOf(CardConfigManager::Instance().GetHeroSoulBuffPoolVO(buff.id), &HeroSoulBuffPool::colour);
        const engine::Color color = QualityColors::GetEquipmentColorByLevel(colour + 1);
        score_bar->SetColors(color, color);
        score_bar->SetValue(static_cast<float>(buff.score) / best);
    }
    btn_lock.SetActive(has_buff && !shown.is_kept);
    btn_unlock.SetActive(has_buff && shown.is_kept);
    unlock_buff_gob.SetActive(shown.can_be_bought);
    extra_buff_desc_text->SetValue(shown.adds);
}

void HeroSoulBuffItem::ShowRuneEffect() {
    constexpr int32_t good_buff = 333;
    SoundPlayManager::Instance().PlayFunctionSound(good_buff);
    StartRoutine(Flash(rune_effect));
}

}  // namespace game
