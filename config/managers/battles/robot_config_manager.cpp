/*
 * Scores the choices of robot players by looking up rows of the loaded tables. The public getters
 * mostly just pick a table and pass it to one of three helpers: CoinScore and PopScore treat the
 * amounts in a row as minimums, ExactScore wants each field to be equal. All three let the last
 * fitting row win, so the order of rows matters. GetDitaiIndexBySite stands apart and cuts a
 * seat's pads out of one flat list.
 */
#include "config/managers/battles/robot_config_manager.h"

namespace game {
namespace {

// By what a robot can pay: a row needs at least so much.
template <class Row>
int32_t CoinScore(const tolvi::Rows<Row>& rows, int32_t pop_level, int32_t gold, int32_t soul) {
    // The population level must be equal, and both gold and soul must suffice. If rows ask for 0,
    // 10 and 50 gold and no soul, 30 gold fits the first two and the row for 10 counts. So within
    // a level the rows have to ascend; otherwise a cheaper row further down would win.
    const auto fits = [&](const Row& row) {
        return row.pop_level == pop_level && row.cion <= gold && row.soul <= soul;
    };
    return FieldOf(LastWhere(rows, fits), &Row::cion_score);
}

template <class Row>
int32_t PopScore(const tolvi::Rows<Row>& rows, int32_t pop_level, int32_t population) {
    // The same rule with one amount: for rows at 0, 2 and 5 a population of 4 takes the score of
    // the row for 2.
    const auto fits = [&](const Row& row) {
        return row.pop_level == pop_level && row.residue_pop <= population;
    };
    return FieldOf(LastWhere(rows, fits), &Row::residue_pop_score);
}

// By what must be the same.
template <class Row, class... Fields>
int32_t ExactScore(const tolvi::Rows<Row>& rows, int32_t Row::*score, const Fields&... fields) {
    // `fields` come in pairs, a member of the row and the value it must have. The order of the
    // pairs doesn't matter to the result, but a value has to follow its own member.
    return FieldOf(LastWhere(rows, [&](const Row& row) { return Holds(row, fields...); }), score);
}

// Here the population must match exactly, unlike in PopScore: with rows for 2 and 4, a population
// of 3 finds none and scores 0.
int32_t CardPopScore(const tolvi::Rows<BuyCardPop>& rows, int32_t pop_level, int32_t colour,
                     int32_t population) {
    return ExactScore(rows, &BuyCardPop::card_score, &BuyCardPop::pop_level, pop_level,
                      &BuyCardPop::card_type, colour, &BuyCardPop::residue_pop, population);
}

}  // namespace

int32_t RobotConfigManager::GetPopLevelUpWishPopScore(int32_t pop_level, int32_t population) const {
    return PopScore(Data().pop_levelup_wishpop, pop_level, population);
}

int32_t RobotConfigManager::GetPopLevelUpWishCoin(int32_t pop_level, int32_t gold, int32_t soul) const {
    return CoinScore(Data().pop_levelup_wishcoin, pop_level, gold, soul);
}

int32_t RobotConfigManager::GetRefreshShopCionScore(int32_t pop_level, int32_t gold, int32_t soul) const {
    return CoinScore(Data().draw_card_cion, pop_level, gold, soul);
}

int32_t RobotConfigManager::GetRefreshShopPopScore(int32_t pop_level, int32_t population) const {
    return PopScore(Data().draw_card_pop, pop_level, population);
}

// No population level takes part, so one row serves a number of cards at all levels.
int32_t RobotConfigManager::GetRefreshShopHandcardCountScore(int32_t handcards) const {
    return ExactScore(Data().draw_handcard_count, &HandcardCount::handcard_score,
                      &HandcardCount::handcard_count, handcards);
}

int32_t RobotConfigManager::GetBuyCardCionScore(int32_t pop_level, int32_t gold, int32_t soul) const {
    return CoinScore(Data().buycard_coin, pop_level, gold, soul);
}

int32_t RobotConfigManager::GetBuyCardColorScore(int32_t pop_level, int32_t colour) const {
    return ExactScore(Data().buycard_cardscore, &BuyCardCardScore::card_score, &BuyCardCardScore::pop_level,
                      pop_level, &BuyCardCardScore::card_type, colour);
}

int32_t RobotConfigManager::GetBuyCardHandcardCountScore(int32_t handcards) const {
    return ExactScore(Data().buycard_handcard_count, &HandcardCount::handcard_score,
                      &HandcardCount::handcard_count, handcards);
}

int32_t RobotConfigManager::GetBuyCardPopScore(int32_t pop_level, int32_t colour, int32_t population) const {
    return CardPopScore(Data().buycard_pop, pop_level, colour, population);
}

int32_t RobotConfigManager::GetBuyCardFetterScore(int32_t pop_level, int32_t colour) const {
    return ExactScore(Data().buycard_fetterscore, &BuyCardFetterScore::card_score,
                      &BuyCardFetterScore::pop_level, pop_level, &BuyCardFetterScore::fetter_type, colour);
}

// The only score by three fields besides those of CardPopScore: level, colour and star all have to
// match one row.
int32_t RobotConfigManager::GetBuyCardLevelUpScore(int32_t pop_level, int32_t colour, int32_t star) const {
    return ExactScore(Data().buycard_starlevel, &BuyCardStarLevelScore::starlevel_score,
                      &BuyCardStarLevelScore::pop_level, pop_level, &BuyCardStarLevelScore::starcolour_type,
                      colour, &BuyCardStarLevelScore::starlevel_type, star);
}

// put_pop has the same kind of rows as buycard_pop, so both share CardPopScore; only the table
// differs.
int32_t RobotConfigManager::GetPutHeroPopScore(int32_t pop_level, int32_t colour, int32_t population) const {
    return CardPopScore(Data().put_pop, pop_level, colour, population);
}

// Takes the row type of the purchase scores as well, but reads the table for placing heroes.
int32_t RobotConfigManager::GetPutHeroFetterScore(int32_t pop_level, int32_t colour) const {
    return ExactScore(Data().put_fetter, &BuyCardFetterScore::card_score, &BuyCardFetterScore::pop_level,
                      pop_level, &BuyCardFetterScore::fetter_type, colour);
}

std::vector<std::vector<int32_t>> RobotConfigManager::GetDitaiIndexBySite(int32_t game_mode,
                                                                          int32_t site) const {
    constexpr int32_t groups = 4;
    // PVP between teams has pads of its own, behind those of the two seats of the other modes.
    const bool is_team_pvp = game_mode == 4 || game_mode == 6 || game_mode == 7;
    // Each seat owns four groups in a row. Site 1 starts at 4 in the usual modes and takes 4 to 7;
    // in mode 4 the eight groups before are skipped, so it starts at 12 and takes 12 to 15.
    const int32_t first = site * groups + (is_team_pvp ? 2 * groups : 0);
    std::vector<std::vector<int32_t>> pads;
    // Adds one entry for each group in any case, so callers can count on four lists.
    for (int32_t at = first; at < first + groups; ++at) pads.push_back(ItemAt(Data().put_position, at));
    return pads;
}

}  // namespace game

INSTANCE(game::RobotConfigManager)
