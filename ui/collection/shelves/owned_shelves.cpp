#include <algorithm>

#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/heroes/magic_formation_config_manager.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "engine/assets/placeholder.h"
#include "engine/core/text.h"
#include "engine/ui/look.h"
#include "net/messages/heroes.h"
#include "net/messages/items.h"
#include "ui/battle/equipment/equipment_look.h"
#include "ui/collection/shelves/shelf_ui.h"

// The shelves of suits, magic formations and enemies.
namespace game {

namespace {

using engine::Concat;

// The last part of an address such as "item/bell": some things look like the icon of that name.
std::string IconIn(const std::string& address) {
    return address.substr(address.find('/') + 1);
}

// ---- suits

const PetConfigManager& Pets() {
    return PetConfigManager::Instance();
}
int32_t QualityOf(int32_t piece) {
    return FieldOf(Pets().GetNewEquipVO(piece), &GveNewEquipVO::quality);
}
// The best of the player's pieces for this part of a suit; 0 when he has none.
int32_t BestOf(const std::vector<int32_t>& part, const std::vector<int32_t>& pieces) {
    int32_t best = 0;
    for (const int32_t piece : part) {
        if (Has(pieces, piece) && (best == 0 || QualityOf(piece) > QualityOf(best))) best = piece;
    }
    return best;
}
struct SuitState {
    int32_t parts = 0;     // how many of its parts the player has
    int32_t quality = -1;  // of the best piece
};
SuitState StateOf(const GveNewEquipSuitVO& suit, const std::vector<int32_t>& pieces) {
    SuitState state;
    for (const std::vector<int32_t>& part : suit.equip_ids) {
        const int32_t best = BestOf(part, pieces);
        if (best == 0) continue;
        ++state.parts;
        state.quality = std::max(state.quality, QualityOf(best));
    }
    if (state.parts > 0) return state;
    for (const std::vector<int32_t>& part : suit.equip_ids) {
        if (!part.empty()) state.quality = std::max(state.quality, QualityOf(part.back()));
    }
    return state;
}
std::string CountOf(int32_t parts, const GveNewEquipSuitVO& suit) {
    return Concat(parts, '/', suit.equip_ids.size());
}

}  // namespace

void CollectionPetSuitPageUI::Ask(ShelfUI& book, int32_t player) {
    book.things.Ask(book, C2S_MESSAGE_TYPE::GVE_EQUIP_PICTORIALS_HOT, {.session_id = player},
                    S2C_MESSAGE_TYPE::GVE_EQUIP_PICTORIALS_HOT, Bind<&ShelfUI::TakePieces>(&book));
}

std::vector<BookEntry> CollectionPetSuitPageUI::Cards(const Collected& collected) {
    std::vector<BookEntry> cards;
    for (const auto& [id, suit] : Pets().GetHeroEquipSuit()) {
        if (suit.equip_ids.empty() || suit.equip_ids.front().empty()) continue;
        const GveNewEquipVO* first = Pets().GetNewEquipVO(suit.equip_ids.front().front());
        const SuitState state = StateOf(suit, *collected.pieces);
        const std::string icon = first ? first->icon : "";
        cards.push_back({.id = id,
                         .name = TextOf(suit.name),
                         .picture = icon,
                         .stand_in = IconIn(icon),
                         .color = QualityColors::GetPetEquipmentColorByLevel(state.quality),
                         .is_owned = state.parts == static_cast<int32_t>(suit.equip_ids.size()),
                         .note = CountOf(state.parts, suit)});
    }
    return cards;
}

BookNote CollectionPetSuitPageUI::Tell(int32_t id, const Collected& collected) {
    const GveNewEquipSuitVO* suit = Pets().GetHeroEquipSuitVO(id);
    if (!suit) return {};
    const SuitState state = StateOf(*suit, *collected.pieces);
    BookNote note{.color = QualityColors::GetPetEquipmentColorByLevel(state.quality),
                  .name = TextOf(suit->name),
                  .about = CountOf(state.parts, *suit),
                  .suit_label = suit->suit_attr_type};
    for (size_t i = 0; i < std::min(suit->number.size(), suit->desc.size()); ++i) {
        const std::string line = Concat(TextOf("SUITEQUIP_TIPS_2", {std::to_string(suit->number[i])}), ": ",
                                        TextOf(suit->desc[i]));
        const bool is_reached = state.parts >= suit->number[i];
        note.text +=
            is_reached ? line : QualityColors::GetColorStr("808080", QualityColors::ClearColor(line));
        note.text += "\n";
    }
    for (const std::vector<int32_t>& part : suit->equip_ids) {
        const int32_t best = BestOf(part, *collected.pieces);
        const GveNewEquipVO* piece = part.empty() ? nullptr : Pets().GetNewEquipVO(best ? best : part.back());
        if (!piece) continue;
        note.rows.push_back(
            {.picture = piece->icon,
             .stand_in = IconIn(piece->icon),
             .color = QualityColors::GetPetEquipmentColorByLevel(piece->quality),
             .name = Concat(TextOf(piece->name), " ×", Store<PetCollection>().GetNewEquipNum(piece->id)),
             .text = TextOf(piece->obtain_desc.empty() ? piece->equip_desc : piece->obtain_desc),
             .is_owned = best != 0});
    }
    if (!note.rows.empty()) {
        note.picture = note.rows.front().picture;
        note.stand_in = note.rows.front().stand_in;
    }
    return note;
}

// ---- magic formations

namespace {

EquipmentLook LookOf(const MagicFormationVO& formation, int32_t level) {
    const MagicFormationInfo* own = Store<Backpack>().formation_package_dict.Find(formation.id);
    const bool is_whole = own && own->activate_formation_info.size() == formation.anima_index.size();
    return EquipmentLook::OfFormation(formation, level, is_whole);
}

}  // namespace

std::vector<BookEntry> CollectionMagicFormationUI::Cards(const Collected&) {
    const MagicFormationConfigManager& table = MagicFormationConfigManager::Instance();
    std::vector<BookEntry> cards;
    for (const int32_t id : table.GetFormationList()) {
        const MagicFormationVO* formation = table.TryGetFormationVO(id);
        if (!formation) continue;
        const MagicFormationInfo* own = Store<Backpack>().formation_package_dict.Find(id);
        const EquipmentLook look = LookOf(*formation, own ? own->level : 0);
        cards.push_back({.id = id,
                         .name = look.name,
                         .picture = own ? look.icon : "",
                         .stand_in = own ? IconIn(look.icon) : "",
                         .color = look.Color(),
                         .is_owned = own != nullptr,
                         .note = own ? TextOf("SHELF_LEVEL", {std::to_string(own->level + 1)}) : ""});
    }
    return cards;
}

BookNote CollectionMagicFormationUI::Tell(int32_t id, const Collected&) {
    const MagicFormationVO* formation = MagicFormationConfigManager::Instance().TryGetFormationVO(id);
    const MagicFormationInfo* own = Store<Backpack>().formation_package_dict.Find(id);
    if (!formation || !own) return {};
    const EquipmentLook look = LookOf(*formation, own->level);
    BookNote note{.picture = look.icon,
                  .stand_in = IconIn(look.icon),
                  .color = look.Color(),
                  .name = look.name,
                  .text = look.text};
    const auto levels = static_cast<int32_t>(formation->effect_desc.size());
    for (int32_t level = 0; level < levels; ++level) {
        const EquipmentLook step = LookOf(*formation, level);
        note.rows.push_back({.picture = step.icon,
                             .stand_in = IconIn(step.icon),
                             .color = step.Color(),
                             .name = TextOf("SHELF_LEVEL", {std::to_string(level + 1)}),
                             .text = step.text,
                             .is_owned = level <= own->level});
    }
    return note;
}

// ---- enemies

namespace {

std::vector<const EnemyPrefabVO*> ListedEnemies() {
    constexpr int32_t in_book = 1;
    std::vector<const EnemyPrefabVO*> listed;
    for (const auto& [id, enemy] : EnemyConfigManager::Instance().GetEnemyPrefabs()) {
        if (enemy.show_type == in_book) listed.push_back(&enemy);
    }
    return listed;
}

}  // namespace

void HomeEnemyPageUI::Ask(ShelfUI& book, int32_t) {
    book.things.Ask(book, C2S_MESSAGE_TYPE::ENEMY_HAND_BOOK, {}, S2C_MESSAGE_TYPE::ENEMY_HAND_BOOK,
                    Bind<&ShelfUI::TakeEnemies>(&book));
}

std::vector<BookEntry> HomeEnemyPageUI::Cards(const Collected& collected) {
    std::vector<BookEntry> cards;
    for (const EnemyPrefabVO* enemy : ListedEnemies()) {
        const bool is_met = Has(*collected.enemies, enemy->prefab);
        cards.push_back({.id = static_cast<int32_t>(cards.size()) + 1,
                         .name = TextOf(is_met ? enemy->name : "SHELF_ENEMY_UNKNOWN"),
                         .picture = enemy->enemy_icon,
                         .stand_in = "evil-minion",
                         .color = engine::look::bad,
                         .is_owned = is_met,
                         .is_figure = true});
    }
    return cards;
}

void HomeEnemyPageUI::TellOfSkill(int32_t enemy_id) {
    const EnemyConfigManager& table = EnemyConfigManager::Instance();
    const BattleEnemyInfoVO* enemy = table.GetEnemyInfoVO(enemy_id);
    const EnemyPrefabVO* look = enemy ? table.GetEnemyPrefabVO(enemy->prefab) : nullptr;
    if (!look) return;
    const engine::PlaceholderLook sign = engine::PlaceholderFor(look->map_icon);
    BookNotePopUI::Tell({.picture = look->map_icon,
                         .stand_in = sign.icon,
                         .color = sign.color,
                         .name = TextOf(look->name),
                         .text = TextOf(enemy->skill_desc)});
}

BookNote HomeEnemyPageUI::Tell(int32_t number, const Collected&) {
    const EnemyPrefabVO* enemy = ItemAt(ListedEnemies(), number - 1);
    if (!enemy) return {};
    const std::string& icon = enemy->enemy_icon;
    return {.picture = icon,
            .stand_in = "evil-minion",
            .color = engine::look::bad,
            .name = TextOf(enemy->name),
            .text = TextOf(enemy->desc),
            .portrait = icon.substr(0, icon.rfind('/')) + "/portrait",
            .labels = enemy->enemy_label};
}

}  // namespace game
