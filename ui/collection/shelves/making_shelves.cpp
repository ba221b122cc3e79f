#include <algorithm>
#include <utility>

#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"
#include "engine/ui/look.h"
#include "net/messages/gve.h"
#include "net/messages/items.h"
#include "ui/battle/equipment/equipment_look.h"
#include "ui/collection/shelves/shelf_ui.h"

// The shelves of equipment for battles, and of the formulas that make it.
namespace game {

namespace {

const ShopConfigManager& Table() {
    return ShopConfigManager::Instance();
}
std::string LevelText(int32_t level) {
    return TextOf("SHELF_LEVEL", {std::to_string(level)});
}

// All levels of a kind of equipment, the lowest first. Sorts a copy, as others use the order of the table.
std::vector<const EquipmentConfigVO*> LevelsOf(const std::vector<const EquipmentConfigVO*>& kind) {
    std::vector<const EquipmentConfigVO*> levels = kind;
    std::ranges::stable_sort(levels, {}, &EquipmentConfigVO::lv);
    return levels;
}

BookEntry CardOf(int32_t id, const EquipmentLook& look) {
    return {.id = id,
            .name = look.name,
            .picture = look.icon,
            .stand_in = look.IconWithoutArt(),
            .color = look.Color()};
}
BookNote NoteOf(const EquipmentLook& look) {
    return {
        .picture = look.icon, .stand_in = look.IconWithoutArt(), .color = look.Color(), .name = look.name};
}
BookNote::Row RowOf(const EquipmentLook& look, std::string name, std::string text) {
    return {.picture = look.icon,
            .stand_in = look.IconWithoutArt(),
            .color = look.Color(),
            .name = std::move(name),
            .text = std::move(text)};
}

// The item that a formula makes out of equipment of this level.
EquipmentLook ProductOf(const EquipmentFormulaVO& formula, int32_t level) {
    const EquipmentConfigVO* item = Table().TryGetEquipmentVOByIndex(formula.index, level);
    return item ? EquipmentLook::OfConfig(item->id) : EquipmentLook();
}
// The player's level of a formula, from 0.
int32_t LevelOf(int32_t formula, const Collected& collected) {
    const int32_t* const known = collected.formulas->Find(formula);
    return known ? *known : 0;
}

// The levels of equipment that a formula of this level takes, the lowest first.
const std::vector<int32_t>& LevelsTaken(int32_t formula_level) {
    return FieldOf(Table().GetFormulaLvUpVO(formula_level), &FormulaLevelUpVO::need_equip_lv);
}

}  // namespace

// ---- equipment

void CollectionEquipPageUI::Ask(ShelfUI& book, int32_t player) {
    book.things.Ask(book, C2S_MESSAGE_TYPE::GET_EQUIP_FETTER, {.session_id = player},
                    S2C_MESSAGE_TYPE::GET_EQUIP_FETTER, Bind<&ShelfUI::TakeEquipment>(&book));
}

std::vector<BookEntry> CollectionEquipPageUI::Cards(const Collected& collected) {
    constexpr int32_t exclusive = 6;  // for a single hero
    std::vector<BookEntry> cards;
    for (const auto& [kind, items] : Table().GetMyEquipmentDict()) {
        const EquipmentConfigVO* lowest = LevelsOf(items).front();
        if (lowest->lv == exclusive) continue;
        const EquipmentLook look = EquipmentLook::OfConfig(lowest->id);
        BookEntry card = CardOf(kind, look);
        card.color = engine::look::line;  // the card stands for all levels
        card.is_owned = Has(*collected.equipment, kind);
        cards.push_back(std::move(card));
    }
    return cards;
}

BookNote CollectionEquipPageUI::Tell(int32_t kind, const Collected&) {
    const auto* items = Table().GetMyEquipmentDict().Find(kind);
    if (!items) return {};
    const std::vector<const EquipmentConfigVO*> levels = LevelsOf(*items);
    BookNote note = NoteOf(EquipmentLook::OfConfig(levels.front()->id));
    note.text = TextOf(levels.front()->desc);
    for (const EquipmentConfigVO* item : levels) {
        const EquipmentLook look = EquipmentLook::OfConfig(item->id);
        note.rows.push_back(RowOf(look, LevelText(item->lv), look.Effect()));
    }
    return note;
}

// ---- formulas

void CollectionEquipFormulaUI::Ask(ShelfUI& book, int32_t player) {
    book.things.Ask(book, C2S_MESSAGE_TYPE::GET_TARGET_EQUIP_COMBINE, {.int_value = player},
                    S2C_MESSAGE_TYPE::GET_TARGET_EQUIP_COMBINE, Bind<&ShelfUI::TakeFormulas>(&book));
    book.heroes.Ask(book, C2S_MESSAGE_TYPE::GVE_HERO_INFO, {.int_value = player},
                    S2C_MESSAGE_TYPE::GVE_HERO_INFO, Bind<&ShelfUI::TakeHeroes>(&book));
}

int32_t CollectionEquipFormulaUI::TypeOf(int32_t formula) {
    return FieldOf(Table().GetEquipFormulaVO(formula), &EquipmentFormulaVO::type);
}

std::vector<BookEntry> CollectionEquipFormulaUI::Cards(const Collected& collected) {
    constexpr int32_t frame_above = 3;  // levels from 0, in the colours of equipment
    std::vector<BookEntry> cards;
    for (const int32_t id : Table().GetEquipmentFormulaList()) {
        const EquipmentFormulaVO* formula = Table().GetEquipFormulaVO(id);
        if (!formula) continue;
        const int32_t* const level = collected.formulas->Find(id);
        EquipmentLook look{.icon = formula->formula_icon,
                           .name = TextOf(formula->formula_name),
                           .text = {},
                           .level = (level ? *level : 0) + frame_above,
                           .heroes = {}};
        BookEntry card = CardOf(id, look);
        card.is_owned = level != nullptr;
        if (level) card.note = LevelText(*level + 1);
        cards.push_back(std::move(card));
    }
    return cards;
}

void CollectionEquipFormulaUI::Press(int32_t formula, const Collected& collected) {
    EVENT_DEFINE::HOME_COLLECTION_FORMULA_CLICK.Raise(formula, LevelOf(formula, collected));
}

BookNote CollectionEquipFormulaUI::Tell(int32_t formula, const Collected& collected) {
    const EquipmentFormulaVO* row = Table().GetEquipFormulaVO(formula);
    if (!row) return {};
    const int32_t level = LevelOf(formula, collected);
    std::string materials;
    for (const int32_t kind : row->equipment_index) {
        const EquipmentConfigVO* item = Table().TryGetEquipmentVOByIndex(kind, 1);
        if (!materials.empty()) materials += " + ";
        if (item) materials += TextOf(item->name);
    }
    const std::vector<int32_t>& taken = LevelsTaken(level);
    if (taken.empty()) return {};
    BookNote note = NoteOf(ProductOf(*row, taken.back()));
    note.about = TextOf("SHELF_FORMULA_TAKES", {materials});
    note.text = ProductOf(*row, taken.back()).text;
    // Lists the best product first.
    for (size_t i = taken.size(); i-- > 0;) {
        const EquipmentLook product = ProductOf(*row, taken[i]);
        if (!product.IsKnown()) continue;
        const int32_t points = SystemConfigManager::Instance().GetEquipNeedPoint(taken[i]);
        std::string name = LevelText(taken[i]);
        if (points > 0) name += TextOf("SHELF_POINTS", {std::to_string(points)});
        BookNote::Row& made = note.rows.emplace_back(RowOf(product, std::move(name), product.Effect()));
        for (const int32_t kind : row->equipment_index) {
            const EquipmentConfigVO* item = Table().TryGetEquipmentVOByIndex(kind, taken[i]);
            if (!item) continue;
            const EquipmentLook look = EquipmentLook::OfConfig(item->id);
            made.made_of.push_back({look.icon, look.IconWithoutArt(), look.Color()});
        }
    }
    return note;
}

}  // namespace game
