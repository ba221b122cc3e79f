/*
 * Rewrites short forms of content into the plain form of the tables, in place on the Source tree.
 * Triggers, skills and behaviours have their nested records moved into lists at the top of the
 * table, and places in those lists are left where the records were; Lists holds the lists
 * meanwhile. The other functions repeat an item with growing numbers, fill an entry from one
 * before it, or add fields that follow from an id or a key. What can't be expanded is reported as
 * a problem or left to the reader, and the work goes on.
 */
#include "tools/pack_content/shorthand.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <map>
#include <optional>
#include <span>

#include "config/constants/behavior_node.h"
#include "config/constants/trigger_node.h"
#include "config/managers/battles/trigger_config_manager_v2.h"
#include "engine/core/text.h"

namespace game {

namespace {

// The lists at the top of a table, while they grow.
class Lists {
  public:
    // Takes the items out of the table, so until MoveInto its lists are empty there and have to be
    // read through this class. What the table wrote out in a list stays in front, and new items
    // come behind it.
    explicit Lists(Source& table) {
        for (size_t i = 0; i < table.items.size(); ++i) {
            if (table.items[i].kind != Source::Kind::List) continue;
            lists_[table.keys[i]].swap(table.items[i].items);
        }
    }
    // Comes last: new fields may move the table's items, which makes pointers from table.Find
    // stale. The lists here are spent afterwards.
    void MoveInto(Source& table) {
        for (auto& [name, items] : lists_) {
            // A list that the table didn't have needs a field before its items can go there.
            table.Offer(name, {.kind = Source::Kind::List, .place = table.place});
            table.Find(name)->items.swap(items);
        }
    }

    // Answers its place.
    size_t Add(std::string_view list, Source item) {
        // With 3 items there already, the new one gets place 3. Adding may move the items, so a
        // reference from At doesn't outlive an Add to the same list.
        std::vector<Source>& items = lists_[std::string(list)];
        items.push_back(std::move(item));
        return items.size() - 1;
    }
    // A name that isn't known yet gets an empty list here, which MoveInto then puts into the
    // table.
    size_t Count(std::string_view list) { return lists_[std::string(list)].size(); }
    Source& At(std::string_view list, size_t place) { return lists_[std::string(list)][place]; }

  private:
    std::map<std::string, std::vector<Source>> lists_;
};

Source ListOf(std::initializer_list<int64_t> numbers, const SourcePlace& place) {
    Source list{.kind = Source::Kind::List, .place = place};
    for (const int64_t number : numbers) list.items.push_back(Source::Number(number, place));
    return list;
}

// ---- triggers

// Which list keeps the nodes of which kinds.
struct NodeList {
    std::string_view list;
    std::string_view kinds;  // with spaces around each
};
// The spaces keep a kind from being found inside a longer one: " SpellSkillNode " isn't in "
// SpellSkillNodeToPos ". Where a text goes on in the next line, a space has to stand between the
// two kinds there as well. The first row that has the kind is taken.
constexpr NodeList node_lists[] = {
    {"at_print", " PrintNode "},
    {"at_make_damage", " MakeDamageNode "},
    {"at_spell_skill", " SpellSkillNode "},
    {"at_spell_skill_to_pos", " SpellSkillNodeToPos "},
    {"at_add_buff", " AddBuffNode "},
    {"at_add_range_buff", " AddRangeBuffNode "},
    {"at_set_player", " SetPlayerPropertyNode "},
    {"at_set_hero", " SetHeroPropertyNode "},
    {"at_set_int", " SetIntNode "},
    {"at_set_gloabl_int", " SetGloablIntNode "},
    {"at_set_fp", " SetFPNode "},
    {"at_clean_buff_action", " CleanBuffNode "},
    {"at_clean_ppline_action", " CleanEXTriggerNode "},
    {"at_make_bullet", " MakeBulletNode "},
    {"at_make_bullet_effect", " MakeBulletEffectNode "},
    {"at_make_hero", " MakeHeroNode "},
    {"at_swap_hero", " SwapHeroNode "},
    {"at_remove_emitter", " RemoveBulletEmitter RemoveSkillEmitter "},
    {"at_make_bullet_emitter", " MakeBulletEmitter "},
    {"at_make_bullet_count_emitter", " MakeBulletCountEmitter "},
    {"at_make_skill_emitter", " MakeSkillEmitter "},
    {"at_make_skill_count_emitter", " MakeSkillCountEmitter "},
    {"at_change_card_pool", " ChangeCardPoolNode "},
    {"at_summon_soilder", " SummonSoilderNode "},
    {"at_add_equip_item", " AddEquipItemNode "},
    {"at_drop_equip_item", " DropEquipItemNode "},
    {"at_put_hero_in_hand", " PutHeroCardInHandNode "},
    {"at_item_four_in_one", " ItemFourInOneNode "},
    {"at_put_random_hero_card_in_hand", " PutRandomHeroCardInHandNode "},
    {"at_delete_hero", " DeleteHeroNode "},
    {"at_add_hero_abnormal", " AddHeroAbnormalNode "},
    {"at_set_enemy_property", " SetEnemyPropertyNode "},
    {"at_summon_enemy", " SummonEnemyNode "},
    {"at_add_effect_to_enemy", " AddEffectToEnemyNode "},
    {"at_make_trigger", " MakeTriggerNode "},
    {"at_delete_trigger", " DeleteTriggerNode "},
    {"at_hero_reduce_star", " DoHeroReduceStarNode "},
    {"fc_for_loop", " ForLoopNode "},
    {"fc_condition", " IFThenNode "},
    {"fc_sequence", " SequenceNode "},
    {"fc_switch_int", " SwitchIntNode "},
    {"fc_switch_string", " SwitchStringNode "},
    {"fc_for_each_loop", " EnemyListForEachLoopNode HeroListForEachLoopNode IntListForEachLoopNode "},
    {"fc_element_filter", " EnemyListFilterNode HeroListFilterNode IntListFilterNode "},
    {"compare_int", " IntCompareNode "},
    {"compare_fp", " FPCompareNode "},
    {"compare_long", " LongCompareNode "},
    {"compare_string", " StringCompareNode "},
    {"compare_fetter", " FetterCompareNode "},
    {"compare_lr",
     " ActionModeCompareNode ActionTypeCompareNode DamageTypeCompareNode HeroLableCompareNode "
     "EnemyLableCompareNode BoolAndCompareNode BoolOrCompareNode EnemyTypeCompareNode SMIDCompareNode "},
    {"compare_v2_distance", " V2DistanceCompareNode "},
    {"property_ins",
     " AttackTypePropertyNodeViewModel EnemyListPropertyNodeViewModel EnemyPropertyNodeViewModel "
     "HeroListPropertyNodeViewModel HeroPropertyNodeViewModel PlayerPropertyNodeViewModel "
     "V2PropertyNodeViewModel V3PropertyNodeViewModel SummonPropertyNodeViewModel EquipPropertyNodeViewModel "
     "IntListPropertyNodeViewModel "},
    {"property_attack_type_package", " AttackTypePackNodeViewModel "},
    {"property_v2_package", " V2PackNodeViewModel "},
    {"property_v3_package", " V3PackNodeViewModel "},
    {"property_buff_value", " GetBuffValueNodeViewModel "},
    {"as_to",
     " FPAsIntViewModel FPAsLongViewModel FPAsStringViewModel IntAsFPViewModel IntAsStringViewModel "
     "LongAsFPViewModel LongAsStringViewModel SMIDAsEnemyViewModel SMIDAsHeroViewModel SMIDAsPlayerViewModel "
     "SMIDAsIntViewModel IntAsSMIDViewModel EnemyTypeAsIntViewModel BoolenAsNotViewModel "
     "IntAsLongViewModel "},
    {"literal_int", " IntLiteralNode "},
    {"literal_fp", " FPLiteralNode "},
    {"literal_long", " LongLiteralNode "},
    {"literal_cache_int", " CustomIntLiteralNode "},
    {"literal_cache_fp", " CustomFPLiteralNode "},
    {"literal_global_cache_int", " CustomGlobalIntLiteralNode "},
    {"literal_string", " TextLiteralNode "},
    {"literal_bool", " BoolLiteralNode "},
    {"literal_buff_type", " BuffTypeLiteralNode "},
    {"literal_enemy_type", " EnemyTypeLiteralNode "},
    {"literal_attack_action_type", " ActionTypeLiteralNode "},
    {"literal_damage_type", " DamageTypeLiteralNode "},
    {"literal_attack_mode", " ActionModeLiteralNode "},
    {"literal_hero_lable", " HeroLableLiteralNode "},
    {"literal_enemy_lable", " EnemyLableLiteralNode "},
    {"math_int",
     " IntSumNodeViewModel IntSubtractionNodeViewModel IntProductNodeViewModel IntDivisionNodeViewModel "
     "IntRemainderNodeViewModel IntMaxNodeViewModel IntMinNodeViewModel IntRandomNodeViewModel "},
    {"math_fp",
     " FPSumNodeViewModel FPSubtractionNodeViewModel FPProductNodeViewModel FPDivisionNodeViewModel "
     "FPMaxNodeViewModel FPMinNodeViewModel "},
    {"math_long",
     " LongSumNodeViewModel LongSubtractionNodeViewModel LongProductNodeViewModel LongDivisionNodeViewModel "
     "LongRemainderNodeViewModel LongMaxNodeViewModel LongMinNodeViewModel "},
    {"utils_get_element_by_array",
     " EnemyListGetElementNodeViewModel HeroListGetElementNodeViewModel IntListGetElementNodeViewModel "},
    {"base_event_nodes",
     " BattleWaveViewModel EnemyDeadViewModel EnemyPassiveViewModel EnemyTimerViewModel "
     "EnemyUnderAttackViewModel "
     "EquipItemViewModel FetterOnReadViewModel HeroAfterMakeDamageViewModel HeroKillEnemyViewModel "
     "HeroNormalAttackViewModel HeroOnGroundViewModel HeroPassiveViewModel HeroSpellSkillViewModel "
     "HeroTimerViewModel HeroStarUpViewModel PlayerPassiveViewModel PlayerTimerViewModel "
     "SkillEditorViewModel "
     "PlayerRefreshHeroShopViewModel PlayerPVPHpViewModel PlayerPopulationEXPViewModel "
     "SummonAfterMakeDamageViewModel SummonDeadViewModel BuyEquipViewModel PlayerHeroBeforcOnGroundViewModel "
     "HeroSpellSkillToGroundViewModel "},
    {"extend_event_nodes",
     " ETEnemyDeadViewModel ETEnemyPassiveViewModel ETEnemyTimerViewModel ETEnemyUnderAttackViewModel "
     "ETHeroAfterMakeDamageViewModel ETHeroKillEnemyViewModel ETHeroNormalAttackViewModel "
     "ETHeroPassiveViewModel "
     "ETHeroSpellSkillViewModel ETHeroTimerViewModel ETBattleWaveViewModel ETEquipItemViewModel "
     "ETFetterOnReadViewModel ETHeroOnGroundViewModel ETHeroStarUpViewModel ETPlayerPassiveViewModel "
     "ETPlayerTimerViewModel ETPlayerPVPHpViewModel ETPlayerPopulationEXPViewModel "
     "ETSummonAfterMakeDamageViewModel ETSummonDeadViewModel ETBuyEquipViewModel "
     "ETHeroSpellSkillToGroundViewModel "},
    // These have nothing to keep.
    {"",
     " CurrentFrameNode CurrentTriggerSMIDNode CurrentBattleWaveNode CreateNewSMIDNode "
     "CurrentPlayerSMIDNode "},
};

// A node of the pipeline at hand. Its name counts within that pipeline, but its place is the one
// in the list of the whole table.
struct Node {
    std::string name;
    NodeID kind;
    std::string_view list;  // empty: it has no record
    size_t place;
};

// Tries the ids from 0 on and compares their names; a name that no id has gives NodeID::count.
NodeID KindOf(std::string_view name) {
    int32_t kind = 0;
    while (kind < static_cast<int32_t>(NodeID::count) && NameOf(static_cast<NodeID>(kind)) != name) ++kind;
    return static_cast<NodeID>(kind);
}

// Expands one pipeline. Each gets an expander of its own, as nodes_ has the names of that pipeline
// and another mustn't find them. The lists are shared, so places count on through all pipelines of
// the table.
class PipelineExpander {
  public:
    PipelineExpander(Lists& lists, std::string_view where, Problems& problems)
        : lists_(lists), where_(where), problems_(problems) {}

    void Expand(const std::string& id, Source& pipeline) {
        const Source* const graph = pipeline.Find("nodes");
        if (!graph) return;
        // Copied, since graph is stale once "nodes" is removed, and the place is needed after
        // that.
        const SourcePlace place = graph->place;
        for (size_t i = 0; i < graph->items.size(); ++i) AddNode(graph->keys[i], graph->items[i]);
        // A second pass, since a node may name one that comes behind it. Connect adds nothing to
        // the lists, so the reference from At holds.
        for (const Node& node : nodes_) {
            if (!node.list.empty()) Connect(node.name, lists_.At(node.list, node.place));
        }
        pipeline.Remove("nodes");

        // The first node kept in base_event_nodes begins the pipeline; those in extend_event_nodes
        // don't count for this. Without one the pipeline gets none of the fields below.
        const auto begin = std::find_if(nodes_.begin(), nodes_.end(),
                                        [](const Node& node) { return node.list == "base_event_nodes"; });
        if (begin == nodes_.end()) return problems_.Add(place, where_, "there is no event to begin with");
        pipeline.Offer("id", {Source::Kind::Text, place, id});
        pipeline.Offer(
            "trigger_type_id",
            Source::Number(TriggerConfigManagerV2::ConvertEventTypeToTriggerType(begin->kind), place));
        // The place in the table's list: if earlier pipelines have put 2 events there, this is 2.
        pipeline.Offer("event_node_index", Source::Number(static_cast<int64_t>(begin->place), place));
        // Counts the nodes of this pipeline alone, ints first: two CustomIntLiteralNode and one
        // CustomFPLiteralNode give [2, 1].
        pipeline.Offer("cache_length",
                       ListOf({Count("literal_cache_int"), Count("literal_cache_fp")}, place));
    }

  private:
    void AddNode(const std::string& name, const Source& source) {
        // The single key of a node's object is its kind. With no key or with several the kind
        // stays empty, and no row fits.
        const std::string kind = source.keys.size() == 1 ? source.keys[0] : "";
        const auto row = std::find_if(std::begin(node_lists), std::end(node_lists), [&](const NodeList& row) {
            return !kind.empty() && row.kinds.find(engine::Concat(" ", kind, " ")) != std::string_view::npos;
        });
        if (row == std::end(node_lists)) {
            // The node isn't kept, so a node that names it gets a problem of its own in Connect.
            return problems_.Add(source.place, engine::Concat(where_, ".", name),
                                 "must be a node: {\"IntSumNodeViewModel\": {...}}");
        }
        // A kind whose list has an empty name keeps no record: its place is 0, and Expand doesn't
        // connect it. It can still be named by others.
        const size_t place = row->list.empty() ? 0 : lists_.Add(row->list, source.items[0]);
        nodes_.push_back({name, KindOf(kind), row->list, place});
    }

    // Puts kinds, places and ports where names of nodes are.
    void Connect(const std::string& node, Source& record) {
        // Goes down through nested lists and objects. A text in a record is read as the name of a
        // node, at whatever depth it stands.
        for (Source& value : record.items) {
            if (value.kind != Source::Kind::Text) {
                Connect(node, value);
                continue;
            }
            std::string_view name = value.text;
            int64_t port = 0;
            // "sum.1" is port 1 of "sum". Without a dot, or without a number behind it, the port
            // stays 0. The last dot counts, so a name that has dots itself needs its port written.
            const size_t dot = name.rfind('.');
            if (dot != std::string_view::npos) {
                std::from_chars(name.data() + dot + 1, name.data() + name.size(), port);
                name = name.substr(0, dot);
            }
            const auto found = std::find_if(nodes_.begin(), nodes_.end(),
                                            [&](const Node& node) { return node.name == name; });
            if (found == nodes_.end()) {
                problems_.Add(value.place, engine::Concat(where_, ".", node),
                              engine::Concat("there is no node ", name, " in this pipeline"));
                continue;
            }
            // The text gives way to a list of kind, place and port. The view called name points
            // into that text, so it can't be used after this.
            value = ListOf({static_cast<int64_t>(found->kind), static_cast<int64_t>(found->place), port},
                           value.place);
        }
    }

    int64_t Count(std::string_view list) const {
        return std::count_if(nodes_.begin(), nodes_.end(),
                             [&](const Node& node) { return node.list == list; });
    }

    Lists& lists_;
    std::string where_;
    Problems& problems_;
    std::vector<Node> nodes_;
};

// ---- skills

struct EventList {
    std::string_view list;  // its events are called the same, without "_list"
    int32_t track;
};
// The tracks are written out because they don't follow from the order: 7 is left out, so
// make_player_damage_list is the eighth row and has track 8, not 7.
constexpr EventList event_lists[] = {
    {"make_damage_list", 0},    {"select_range_list", 1},       {"play_animation_list", 2},
    {"play_effect_list", 3},    {"ssummon_oilder_list", 4},     {"add_buff_list", 5},
    {"make_bullet_list", 6},    {"make_player_damage_list", 8}, {"play_dp_effect_list", 9},
    {"bullet_effect_list", 10}, {"spell_skill_list", 11},       {"do_action_list", 12},
    {"use_trigger_list", 13},   {"play_sound_fx_list", 14},     {"select_target_list", 15},
};

// {"from": 0, "to": 10, "select_range": {...}} becomes a track of its own.
void AddTrack(const Source& event, Lists& lists, Source& tracks, std::string_view where, Problems& problems) {
    // If select_range_list has 4 items, the example becomes {"type": 1, "action_list":
    // [{"start_frame": 0, "end_frame": 10, "event_array_index": 4}]}, and the object of the event
    // becomes item 4 of that list. The keys may come in any order, as frames and event go to
    // different fields.
    Source action{.kind = Source::Kind::Object, .place = event.place};
    Source track = action;
    for (size_t i = 0; i < event.items.size(); ++i) {
        const std::string& key = event.keys[i];
        const auto row = std::find_if(std::begin(event_lists), std::end(event_lists),
                                      [&](const EventList& row) { return row.list == key + "_list"; });
        if (key == "from" || key == "to") {
            action.Offer(key == "from" ? "start_frame" : "end_frame", event.items[i]);
        } else if (row != std::end(event_lists)) {
            track.Offer("type", Source::Number(row->track, event.place));
            const size_t place = lists.Add(row->list, event.items[i]);
            action.Offer("event_array_index", Source::Number(static_cast<int64_t>(place), event.place));
        } else {
            // The loop goes on and the track is still added, so one wrong key doesn't hide the
            // next.
            problems.Add(event.items[i].place, engine::Concat(where, ".", key), "there is no such event");
        }
    }
    track.Offer("action_list",
                {.kind = Source::Kind::List, .place = event.place, .items = {std::move(action)}});
    tracks.items.push_back(std::move(track));
}

// ---- behaviours

// ["COMPOSITE_SEQUENCE", ["CONDITION_HP_ZERO"], ["ACTION_DEAD", 0]]: the kind of a node, its numbers, and the
// nodes below it. A list of numbers works on the keys of the tree; an object has what else a node may have.
class BehaviourExpander {
  public:
    BehaviourExpander(Lists& lists, Problems& problems) : lists_(lists), problems_(problems) {}

    // Answers the place of the root, the number of nodes and the number of keys. The example above
    // has three nodes and no operations, so as the first tree it becomes [0, 3, 0]. An unknown
    // root gives [-1, 0, 0].
    Source Expand(const Source& root) {
        // Slots and keys are counted for one tree, while places in the lists go on through all
        // trees.
        slots_ = 0;
        keys_ = 0;
        // Has to run before the list is made, since it is what counts slots_ and keys_.
        const int64_t node = AddNode(root);
        return ListOf({node, slots_, keys_}, root.place);
    }

  private:
    // Adds a node and, by calling itself, those below it, and answers its place. An unknown name
    // gives -1, which the parent then has among its children, and nothing below that node is
    // looked at.
    int64_t AddNode(const Source& source) {
        const std::string_view name = source.items.empty() ? "" : std::string_view(source.items[0].text);
        const std::optional<BehaviorNode> kind = FindBehaviorNode(name);
        if (!kind) {
            problems_.Add(source.place, "trees", engine::Concat("there is no behaviour ", name));
            return -1;
        }
        const SourcePlace& place = source.place;
        Source children = ListOf({}, place), numbers = children, operations = children;
        Source effect{.kind = Source::Kind::Object, .place = place};
        // Stays -1 for a node without a "dialog".
        int64_t dialog = -1;
        // Its place comes before those of its children.
        const size_t at = lists_.Add("nodes", {});
        // The lists go side by side: the same place means the same node in each. So they have to
        // be equally long before, and a node needs an entry in each even if it has nothing to put
        // there. The entries are filled at the end and by place, since adding children may move
        // them.
        for (const std::string_view list : {"param", "operation", "effect", "call_dialog_id"})
            lists_.Add(list, {});
        for (size_t i = 1; i < source.items.size(); ++i) {
            const Source& item = source.items[i];
            const bool is_list = item.kind == Source::Kind::List && !item.items.empty();
            // The first item tells a child from an operation: a text is the name of a node,
            // anything else begins an operation.
            if (is_list && item.items[0].kind == Source::Kind::Text) {
                children.items.push_back(Source::Number(AddNode(item), place));
            } else if (is_list) {
                operations.items.push_back(item);
                CountKeys(item);
            } else if (const Source* const shown = item.Find("effect")) {
                // An object that has both "effect" and "dialog" gives just its effect here; the
                // two have to be written as two objects.
                effect = *shown;
            } else if (const Source* const spoken = item.Find("dialog")) {
                engine::ParseNumber(spoken->text, dialog);
            } else {
                numbers.items.push_back(item);
            }
        }
        // Offered for each node, so that one without an effect has -1 as its effect_id.
        effect.Offer("effect_id", Source::Number(-1, place));
        const auto object = [&](std::string_view field, Source value) {
            Source made{.kind = Source::Kind::Object, .place = place};
            made.Offer(field, std::move(value));
            return made;
        };
        Source node = object("command", Source::Number(static_cast<int64_t>(*kind), place));
        node.Offer("children", std::move(children));
        // Given after the children have theirs, so a parent has a higher slot than the nodes below
        // it: in the example the root has place 0 but slot 2.
        node.Offer("mem_composite_id", Source::Number(slots_++, place));
        lists_.At("nodes", at) = std::move(node);
        lists_.At("param", at) = object("param", std::move(numbers));
        lists_.At("operation", at) = object("datas", std::move(operations));
        lists_.At("effect", at) = std::move(effect);
        lists_.At("call_dialog_id", at) = Source::Number(dialog, place);
        return static_cast<int64_t>(at);
    }

    // Key, operator, 1 for another key, that key or a number.
    void CountKeys(const Source& operation) {
        int64_t key = 0, kind = 0, other = 0;
        if (operation.items.size() == 4) {
            engine::ParseNumber(operation.items[0].text, key);
            engine::ParseNumber(operation.items[2].text, kind);
            engine::ParseNumber(operation.items[3].text, other);
        }
        // Keys count from 0, so the highest one plus 1 is needed. With the numbers 2, operator, 1,
        // 5 that is 6; with 2, operator, 0, 5 the 5 is a plain number, and 3 are enough.
        keys_ = std::max({keys_, key + 1, kind == 1 ? other + 1 : 0});
    }

    Lists& lists_;
    Problems& problems_;
    int64_t slots_ = 0, keys_ = 0;
};

// ---- growth

// A number as it was written: 0.05 is 5 with 2 decimals. Sums are exact.
struct Decimal {
    int64_t digits = 0;
    int decimals = 0;

    static bool Parse(std::string_view text, Decimal& number) {
        // "0.05" has its point at 1 and gives the digits "005", so decimals is 3 - 1 = 2. Without
        // a point both lengths are the same, and decimals is 0.
        const size_t point = std::min(text.find('.'), text.size());
        std::string digits(text.substr(0, point));
        if (point < text.size()) digits += text.substr(point + 1);
        number.decimals = static_cast<int>(digits.size() - point);
        // Fewer than 18 characters, with the sign, surely fit in an int64_t. Longer numbers are
        // refused.
        return digits.size() < 18 && engine::ParseNumber(digits, number.digits);
    }
    // Zeros are put in front until a digit stands before the point: 5 with 2 decimals becomes
    // "005" and then "0.05". The sign is kept apart, or it would count as a digit. Zeros at the
    // end stay, as in "1.50".
    std::string Text() const {
        const std::string sign = digits < 0 ? "-" : "";
        std::string text = std::to_string(std::abs(digits));
        const auto least = static_cast<size_t>(decimals) + 1;
        if (text.size() < least) text.insert(0, least - text.size(), '0');
        if (decimals > 0) text.insert(text.size() - static_cast<size_t>(decimals), ".");
        return sign + text;
    }
    // Brings both to the same decimals first, so at most one of the loops has work. 1.5 grown
    // three times by 0.25 is 150 + 3 * 25 = 225 with 2 decimals, so "2.25". The step is a copy,
    // and the caller's keeps its form.
    void Grow(Decimal step, int64_t times) {
        for (; decimals < step.decimals; ++decimals) digits *= 10;
        for (; step.decimals < decimals; ++step.decimals) step.digits *= 10;
        digits += step.digits * times;
    }
};

// Adds the step so many times to all numbers. Answers whether both have the same form.
bool Grow(Source& value, const Source& step, int64_t times) {
    // A Null takes the form of the step and starts from zero, or from an empty list or object:
    // after 2 times a step of 5 it is 10.
    if (value.kind == Source::Kind::Null) {
        value = {step.kind, step.place, step.kind == Source::Kind::Number ? "0" : ""};
    }
    if (value.kind != step.kind) return false;
    switch (step.kind) {
        case Source::Kind::Number: {
            Decimal number, more;
            if (!Decimal::Parse(value.text, number) || !Decimal::Parse(step.text, more)) return false;
            number.Grow(more, times);
            value.text = number.Text();
            return true;
        }
        case Source::Kind::List:
            // Lists grow place by place. If the value is longer than the step, its other items
            // stay as they are.
            if (value.items.size() < step.items.size()) value.items.resize(step.items.size());
            for (size_t i = 0; i < step.items.size(); ++i) {
                // What has grown before a failure stays grown; AddGrown stops with a problem then.
                if (!Grow(value.items[i], step.items[i], times)) return false;
            }
            return true;
        case Source::Kind::Object:
            for (size_t i = 0; i < step.items.size(); ++i) {
                value.Offer(step.keys[i], {});
                if (!Grow(*value.Find(step.keys[i]), step.items[i], times)) return false;
            }
            return true;
        default:
            // Nothing can be added to a text or the like, even if both sides have the same kind.
            return false;
    }
}

// Adds what only the model has.
void Complete(Source& value, const Source& model) {
    // Anything but an object counts as complete, so a list of its own is kept whole and gets
    // nothing from the model's.
    if (value.kind != Source::Kind::Object) return;
    for (size_t i = 0; i < model.keys.size(); ++i) {
        Source* const own = value.Find(model.keys[i]);
        if (own) {
            // {"a": {"x": 1}} with the model {"a": {"x": 2, "y": 3}, "b": 4} becomes {"a": {"x":
            // 1, "y": 3}, "b": 4}.
            Complete(*own, model.items[i]);
        } else {
            value.Offer(model.keys[i], model.items[i]);
        }
    }
}

// Sets all that the change has.
void Replace(Source& value, const Source& change) {
    // Unlike Complete, this doesn't go into nested objects: a field that the change has is
    // replaced as a whole. The old one is removed before the new one is offered.
    for (size_t i = 0; i < change.keys.size(); ++i) {
        value.Remove(change.keys[i]);
        value.Offer(change.keys[i], change.items[i]);
    }
}

// The fields alone decide, so a plain record can't have "count" together with "first" or "round".
bool IsGrowth(const Source& value) {
    return value.Find("count") && (value.Find("first") || value.Find("round"));
}

// Puts count rounds behind the items. A count of 3, a "first" of 10 and a step of 5 give 10, 15,
// 20. A "round" of A and B gives A, B, then both grown once, then both grown twice. Items made
// before a problem stay in the list.
void AddGrown(const Source& growth, std::vector<Source>& items, Problems& problems) {
    constexpr size_t most = 10'000;
    size_t count = 0;
    // Tested first, so that a count with some zeros too many gives a problem and not a list of
    // that length.
    if (!engine::ParseNumber(growth.Find("count")->text, count) || count > most) {
        return problems.Add(growth.place, "count", engine::Concat("must be a number up to ", most));
    }
    const Source* const step = growth.Find("step");
    const Source* const later = growth.Find("from");
    const Source* const first = growth.Find("first");
    // A single first item is seen as a round of one, so that both forms share the loop.
    const std::span<const Source> round = first ? std::span(first, 1) : growth.Find("round")->items;
    for (size_t i = 0; i < count * round.size(); ++i) {
        Source& item = items.emplace_back(round[i % round.size()]);
        // i / round.size() is the number of whole rounds before this item. Grow is called for 0
        // times too, which finds a step of the wrong form at the first item.
        if (step && !Grow(item, *step, static_cast<int64_t>(i / round.size()))) {
            return problems.Add(step->place, "step", "must have numbers where the first item has some");
        }
        // Changes come after the step and in the order in which they are written, so they win over
        // the growth, and a later one over an earlier one. With a "first" and a count of 5, a
        // change from 3 is for items 3 and 4.
        for (size_t change = 0; later && change < later->items.size(); ++change) {
            size_t from = 0;
            if (!engine::ParseNumber(later->keys[change], from) || from >= count) {
                return problems.Add(later->items[change].place, "from", "must name one of the items");
            }
            if (i >= from) Replace(item, later->items[change]);
        }
    }
}

}  // namespace

void ExpandBehaviours(Source& table, Problems& problems) {
    Lists lists(table);
    BehaviourExpander expander(lists, problems);
    // The short list takes the place of the tree it was made from, so trees keep their numbers.
    // Nodes go to other lists, so "trees" doesn't grow during the loop.
    for (size_t tree = 0; tree < lists.Count("trees"); ++tree) {
        lists.At("trees", tree) = expander.Expand(Source(lists.At("trees", tree)));
    }
    lists.MoveInto(table);
}

void ExpandGrowth(Source& table, Problems& problems) {
    // A growth that stands by itself becomes a list. It is read while that list is made, so the
    // table is overwritten afterwards.
    if (IsGrowth(table)) {
        Source list{.kind = Source::Kind::List, .place = table.place};
        AddGrown(table, list.items, problems);
        table = std::move(list);
    }
    // In a list, a growth gives its items to the list around it: [{"count": 3, "first": 10,
    // "step": 5}, 7] becomes [10, 15, 20, 7]. In an object keys and items go in pairs, so their
    // number has to stay, and a growth there becomes one item that is a list.
    std::vector<Source> items;
    for (Source& item : table.items) {
        if (table.kind == Source::Kind::List && IsGrowth(item)) {
            // What is made here goes in as it is; a growth nested in it isn't expanded by this
            // call.
            AddGrown(item, items, problems);
        } else {
            ExpandGrowth(item, problems);
            items.push_back(std::move(item));
        }
    }
    table.items = std::move(items);
}

void ExpandLikeness(Source& table, Problems& problems) {
    for (size_t at = 0; at < table.items.size(); ++at) {
        Source& map = table.items[at];
        // Just the maps right below the table are looked at, and an entry can be like another one
        // of the same map.
        if (map.kind != Source::Kind::Object) continue;
        for (size_t i = 0; i < map.items.size(); ++i) {
            const Source* const like = map.items[i].Find("like");
            if (!like) continue;
            // Searches the entries before i, which have had their turn already. So a chain works,
            // c like b and b like a, and no two entries can wait for each other. If nothing is
            // found, the search ends at i itself.
            const auto model =
                std::find(map.keys.begin(), map.keys.begin() + static_cast<ptrdiff_t>(i), like->text);
            const auto place = static_cast<size_t>(model - map.keys.begin());
            if (place == i) {
                problems.Add(like->place, engine::Concat(table.keys[at], ".", map.keys[i], ".like"),
                             engine::Concat("there is no ", like->text, " before it"));
                continue;
            }
            // like points into this entry, so it is removed after its last use, and the model is
            // known by its place.
            map.items[i].Remove("like");
            Complete(map.items[i], map.items[place]);
        }
    }
}

namespace {

// What circles around a hero whose quality shows it, in the colour of his rarity.
Source LightsOf(const Source* rarity, const SourcePlace& place) {
    constexpr std::string_view lights[] = {"fx/light/blue.prefab", "fx/light/purple.prefab",
                                           "fx/light/gold.prefab", "fx/light/red.prefab"};
    size_t rank = 0;
    Source list{.kind = Source::Kind::List, .place = place};
    // Without a rarity the rank stays 0, which gives blue; 2 gives gold twice. A text that is no
    // number, or a rank from 4 on, leaves the list empty.
    if (!rarity || (engine::ParseNumber(rarity->text, rank) && rank < std::size(lights)))
        list.items.assign(2, {Source::Kind::Text, place, std::string(lights[rank])});
    return list;
}

}  // namespace

void ExpandSkins(Source& table) {
    struct Name {
        std::string_view field, before, behind;  // the number
    };
    // The id of the skin goes in between: 1203 gives "HERO_1203_NAME" and "hero/1203/icon".
    constexpr Name names[] = {
        {"name", "HERO_", "_NAME"},   {"skin_name", "HERO_", "_SKIN"}, {"desc", "HERO_", "_DESC"},
        {"icon", "hero/", "/icon"},   {"card_icon", "hero/", "/card"}, {"prefab", "hero/", "/model"},
        {"spine", "hero/", "/spine"},
    };
    constexpr std::string_view absent[] = {"skill_id", "passive_skill_id", "hero_preview_video",
                                           "skin_background", "skin_bg_video"};
    Source* const skins = table.Find("skin_list");
    if (!skins) return;
    for (size_t i = 0; i < skins->items.size(); ++i) {
        Source& skin = skins->items[i];
        const Source* const number = skin.Find("skin_id");
        int64_t id = 0;
        // The reader tells what is wrong.
        if (!number || !engine::ParseNumber(number->text, id)) continue;
        const SourcePlace place = skin.place;
        // Copied before the first Offer, as a new field may move the one that number points to.
        const std::string text = number->text;
        // Without its last two digits an id is that of the hero: 1203 gives 1200.
        const Source hero = Source::Number(id - id % 100, place);
        skin.Offer("skin_index", Source::Number(static_cast<int64_t>(i), place));
        skin.Offer("hero_config_id", hero);
        skin.Offer("hero_original_id", hero);
        const Source* const heroes = table.Find("hero");
        // Each step may find nothing. Without the hero or his colour, battle_colour isn't offered,
        // and LightsOf gets null.
        const Source* const owner = heroes ? heroes->Find(skin.Find("hero_config_id")->text) : nullptr;
        const Source* const colour = owner ? owner->Find("colour") : nullptr;
        if (colour) skin.Offer("battle_colour", *colour);
        skin.Offer("awake_effect_prefabs", LightsOf(colour, place));
        skin.Offer("prefab_height", {Source::Kind::Number, place, "1.7"});
        for (const Name& name : names) {
            skin.Offer(name.field,
                       {Source::Kind::Text, place, engine::Concat(name.before, text, name.behind)});
        }
        // A hero keeps his skills in other clothes.
        const auto first = std::ranges::find_if(skins->items, [&](const Source& other) {
            const Source* const first_number = other.Find("skin_id");
            return first_number && first_number->text == hero.text;
        });
        for (const std::string_view field : {"skill_id", "passive_skill_id"}) {
            // The first skin is the one whose id is the hero's, 1200 for 1203. It may stand
            // anywhere in the list; if it is missing, or lacks the field, nothing is taken over.
            const Source* const skill = first == skins->items.end() ? nullptr : first->Find(field);
            if (skill) skin.Offer(field, *skill);
        }
        // skill_id and passive_skill_id are among these too, so this comes after the skills of the
        // first skin were offered.
        for (const std::string_view field : absent) skin.Offer(field, {Source::Kind::Text, place, "empty"});
    }
}

// All pipelines of the table share the same lists, so MoveInto waits until the last one is
// expanded. The pointers from table.Find hold until then.
void ExpandTriggers(Source& table, Problems& problems) {
    Lists lists(table);
    const auto expand_all = [&](Source* pipelines, const std::string& where) {
        for (size_t i = 0; pipelines && i < pipelines->keys.size(); ++i) {
            const std::string& id = pipelines->keys[i];
            PipelineExpander(lists, engine::Concat(where, ".", id), problems).Expand(id, pipelines->items[i]);
        }
    };
    Source* const triggers = table.Find("triggers");
    for (size_t i = 0; triggers && i < triggers->keys.size(); ++i) {
        Source& trigger = triggers->items[i];
        Source* const pipelines = trigger.Find("pipelines");
        if (!pipelines) continue;
        expand_all(pipelines, engine::Concat("triggers.", triggers->keys[i]));
        // Has the ids in the order in which they are written. It is offered after the loop, since
        // a new field may move the pipelines that the loop reads.
        Source order{.kind = Source::Kind::List, .place = pipelines->place};
        for (const std::string& id : pipelines->keys) {
            order.items.push_back({Source::Kind::Text, pipelines->place, id});
        }
        trigger.Offer("pipelines_ids", std::move(order));
    }
    // Here the pipelines stand right in the map, with no trigger around them, so no list of ids is
    // made.
    expand_all(table.Find("skill_actions"), "skill_actions");
    lists.MoveInto(table);
}

void ExpandSkills(Source& table, Problems& problems) {
    Lists lists(table);
    Source* const skills = table.Find("skill_map");
    for (size_t i = 0; skills && i < skills->items.size(); ++i) {
        Source* const timelines = skills->items[i].Find("timeline");
        for (size_t at = 0; timelines && at < timelines->items.size(); ++at) {
            Source& timeline = timelines->items[at];
            const Source* const events = timeline.Find("events");
            // A timeline without events stays as it is.
            if (!events) continue;
            Source tracks{.kind = Source::Kind::List, .place = events->place};
            const std::string where = engine::Concat("skill_map.", skills->keys[i], ".timeline[", at, "]");
            // The tracks are finished before "events" is removed, since the loop reads from there.
            for (const Source& event : events->items) AddTrack(event, lists, tracks, where, problems);
            timeline.Remove("events");
            timeline.Offer("action_list", std::move(tracks));
        }
    }
    lists.MoveInto(table);
}

void ExpandSounds(Source& table) {
    constexpr size_t most = 10'000;
    const Source* const sounds = table.Find("sounds");
    if (!sounds || sounds->kind != Source::Kind::Object) return;
    Source list{.kind = Source::Kind::List, .place = sounds->place};
    for (size_t i = 0; i < sounds->keys.size(); ++i) {
        // The limit keeps one large key from making a list of that length. On a return the table
        // is unchanged, as the list is built apart from it.
        size_t index = 0;
        // Otherwise the reader tells that there is no field "sounds".
        if (!engine::ParseNumber(sounds->keys[i], index) || index >= most) return;
        // The key is the place in the list, so keys may come in any order: "0" and "3" make a list
        // of 4, with default items at 1 and 2.
        if (list.items.size() <= index) list.items.resize(index + 1);
        list.items[index] = sounds->items[i];
        list.items[index].Offer("index", Source::Number(static_cast<int64_t>(index), sounds->items[i].place));
    }
    // The list has copies, so the map can go now; the pointer to it is stale from here on.
    table.Remove("sounds");
    table.Offer("sound_list", std::move(list));
}

}  // namespace game
