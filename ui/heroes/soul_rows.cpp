#include "ui/heroes/soul_rows.h"

#include <algorithm>
#include <cstdlib>

#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/constants/trigger_buff_type.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"

namespace game {

FIELDS(SoulRow, Hidden(choose_gob), icon, name_text, score_text, base_buff_text, In(lock_gob, unlock_text),
       btn_choose);
FIELDS(SoulBuffRow, colour_frame, lock_icon, full_icon, buff_desc_text, score_text, unlock_text);

using engine::Concat;

namespace {

int64_t HalvesToEven(int64_t value, int64_t divisor) {
    const int64_t whole = value / divisor, rest = 2 * std::abs(value % divisor);
    const bool goes_up = rest > divisor || (rest == divisor && whole % 2 != 0);
    return whole + (goes_up ? (value < 0 ? -1 : 1) : 0);
}

std::string TextOfHundredths(int64_t hundredths) {
    const int64_t rest = std::abs(hundredths % 100);
    std::string text = Concat(hundredths < 0 ? "-" : "", std::abs(hundredths / 100));
    if (rest != 0) text += Concat('.', rest / 10, rest % 10 == 0 ? "" : Concat(rest % 10));
    return text;
}

std::string Describe(const HeroSoulBuffPool* buff, const std::string& value) {
    return buff ? TextOf(buff->desc, {value}) : "";
}

int32_t Bound(const HeroSoulBuffPool* buff, bool is_highest) {
    const std::vector<int32_t>& range = FieldOf(buff, &HeroSoulBuffPool::value_range);
    return range.empty() ? 0 : is_highest ? range.back() : range.front();
}

}  // namespace

const std::vector<int32_t>& SoulsOf(int32_t hero) {
    return FieldOf(HeroConfigManager::Instance().GetHeroData(hero), &HeroDataVO::hero_soul);
}

int32_t SoulState::Score() const {
    int32_t score = 0;
    for (const Buff& buff : buffs) score += buff.score;
    return score;
}

int32_t SoulState::Adds(int32_t soul_id) const {
    const HeroSoulVO* soul = CardConfigManager::Instance().GetHeroSoulVO(soul_id);
    const int32_t places =
        std::min(FieldOf(soul, &HeroSoulVO::trigger_num), static_cast<int32_t>(buffs.size()));
    int32_t sum = 0;
    for (int32_t place = 0; place < places; ++place) {
        if ((static_cast<uint32_t>(open) >> (place & 31) & 1) != 0)
            sum += SystemConfigManager::Instance().GetHeroSoulExtraValue(place, soul->base_trigger_id);
    }
    return sum;
}

// ---- texts

std::string SoulTexts::Value(int32_t id, int32_t value) {
    constexpr int64_t frames_a_second = 30, one = 10'000;
    const HeroSoulBuffPool* buff = CardConfigManager::Instance().GetHeroSoulBuffPoolVO(id);
    const std::vector<int32_t>& types = FieldOf(buff, &HeroSoulBuffPool::trigger_type);
    const int32_t type = types.empty() ? 0 : types[0];
    const bool is_number = FieldOf(buff, &HeroSoulBuffPool::val_type) == 1;
    const int64_t exact = is_number ? value / one * one : value;
    const int64_t hundredths = HalvesToEven(exact * 100, IsTime(type) ? one * frames_a_second : one);
    return Concat(TextOfHundredths(hundredths), Unit(is_number));
}

std::string SoulTexts::Decimal(const engine::Fixed& value) {
    return TextOfHundredths(HalvesToEven((value * 100).Raw(), engine::Fixed(1).Raw()));
}

std::string SoulTexts::Whole(const engine::Fixed& value) {
    return Concat(HalvesToEven(value.Raw(), engine::Fixed(1).Raw()));
}

bool SoulTexts::IsTime(int32_t trigger_type) {
    const auto type = static_cast<TriggerBuffType>(trigger_type);
    return type == TriggerBuffType::add_summon_duartion_time || type == TriggerBuffType::add_burn_damage_time;
}

std::string SoulTexts::DescribeSoul(int32_t soul, const SoulState& state) {
    const HeroSoulVO* row = soul > 0 ? CardConfigManager::Instance().GetHeroSoulVO(soul) : nullptr;
    if (!row) return {};
    const int32_t id = row->base_trigger_id;
    const HeroSoulBuffPool* buff = CardConfigManager::Instance().GetHeroSoulBuffPoolVO(id);
    return Describe(buff, Value(id, Bound(buff, false) + state.Adds(soul)));
}

std::string SoulTexts::DescribeDrawn(int32_t id, int32_t value, bool tells_range) {
    const HeroSoulBuffPool* buff = CardConfigManager::Instance().GetHeroSoulBuffPoolVO(id);
    std::string text = Value(id, value);
    if (tells_range)
        text += Concat('(', Value(id, Bound(buff, false)), '-', Value(id, Bound(buff, true)), ')');
    return Describe(buff, text);
}

std::string SoulTexts::DescribePlace(int32_t soul, int32_t place) {
    const int32_t base =
        FieldOf(CardConfigManager::Instance().GetHeroSoulVO(soul), &HeroSoulVO::base_trigger_id);
    const int32_t extra = SystemConfigManager::Instance().GetHeroSoulExtraValue(place, base);
    if (extra == 0) return {};
    const HeroSoulBuffPool* buff = CardConfigManager::Instance().GetHeroSoulBuffPoolVO(base);
    return TextOf("HERO_SOUL_ADDS", {Describe(buff, Value(base, extra))});
}

// ---- a soul

void SoulRow::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_choose, Bind<&SoulRow::Tap>(this));
}

void SoulRow::SetData(const Shown& shown) {
    const HeroSoulVO* soul = CardConfigManager::Instance().GetHeroSoulVO(shown.soul);
    const int32_t level = FieldOf(soul, &HeroSoulVO::unlock_hero_lv);
    icon.SetActive(soul != nullptr);
    if (soul) SetAddressableRawImage(icon, soul->icon, {"spectre", engine::Hex(0xb58cff)});
    name_text->SetValue(soul ? TextOf(soul->name) : "");
    const bool is_locked = shown.hero_level < level && !shown.is_open;
    score_text->SetValue(is_locked ? "" : Concat(shown.state.Score()));
    base_buff_text->SetValue(SoulTexts::DescribeSoul(shown.soul, {}));
    lock_gob.SetActive(is_locked);
    unlock_text->SetValue(TextOf("HERO_SOUL_2", {std::to_string(level)}));
    Mark(false);
}

// ---- its buffs

std::vector<SoulBuffRow::Shown> SoulBuffRow::Of(int32_t soul_id, const SoulState& state) {
    const HeroSoulVO* soul = CardConfigManager::Instance().GetHeroSoulVO(soul_id);
    std::vector<Shown> rows;
    for (int32_t place = 0; place < FieldOf(soul, &HeroSoulVO::trigger_num); ++place) {
        const auto index = static_cast<size_t>(place);
        Shown& row = rows.emplace_back();
        row.unlock_score = index < soul->unlock_score.size() ? soul->unlock_score[index] : 0;
        row.score = state.Score();
        row.is_open = (state.open >> (place & 31) & 1) != 0;
        if (row.is_open && index < state.buffs.size()) row.buff = state.buffs[index];
    }
    return rows;
}

void SoulBuffRow::SetData(const Shown& shown) {
    constexpr int32_t best = 1000;
    const bool has_buff = shown.buff.id != 0;
    const HeroSoulBuffPool* buff =
        has_buff ? CardConfigManager::Instance().GetHeroSoulBuffPoolVO(shown.buff.id) : nullptr;
    const engine::Color color =
        buff ? QualityColors::GetEquipmentColorByLevel(buff->colour + 1) : engine::look::line;
    colour_frame->SetColor(color);
    const bool is_best = has_buff && shown.buff.score >= best;
    lock_icon.SetActive(!is_best);
    lock_icon->SetSprite({.name = shown.is_open ? "rune-stone" : "padlock"});
    lock_icon->SetTint(has_buff ? color : engine::look::note);
    full_icon.SetActive(is_best);
    buff_desc_text->SetValue(buff ? SoulTexts::DescribeDrawn(buff->id, shown.buff.value, shown.tells_range)
                                  : "");
    buff_desc_text->SetColor(color);
    score_text->SetValue(has_buff ? Concat(shown.buff.score) : "");
    score_text->SetColor(color);
    const bool waits = !has_buff && !shown.is_open && shown.score < shown.unlock_score;
    std::string opens = waits ? TextOf("HERO_SOUL_1", {std::to_string(shown.unlock_score)}) : "";
    if (!has_buff && !shown.adds.empty()) opens += (opens.empty() ? "" : "  ") + shown.adds;
    unlock_text->SetValue(opens);
}

engine::Routine SoulBuffRow::Flash(Widget<ChosenRing> ring) {
    ring.SetActive(true);
    co_await engine::Seconds(0.8);
    ring.SetActive(false);
}

}  // namespace game
