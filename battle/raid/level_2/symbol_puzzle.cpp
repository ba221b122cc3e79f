#include "battle/raid/level_2/symbol_puzzle.h"

#include <algorithm>
#include <utility>

#include "config/managers/lookup.h"

namespace game {

using Numbers = std::vector<int32_t>;

namespace {

constexpr int32_t first_operand = 1, behind_operands = 10;

int32_t CalculateOne(int32_t x, int32_t op, int32_t y) {
    switch (op) {
        case SymbolPuzzle::plus:
            return x + y;
        case SymbolPuzzle::minus:
            return x - y;
        case SymbolPuzzle::times:
            return x * y;
        case SymbolPuzzle::divide:
            return y == 0 ? 0 : x / y;
        default:
            return 0;
    }
}

bool IsOperator(int32_t place) {
    return place % 2 == 1;
}

Numbers DivisorsOf(int32_t number) {
    Numbers divisors;
    for (int32_t i = first_operand; i <= std::min(number, behind_operands - 1); ++i) {
        if (number % i == 0) divisors.push_back(i);
    }
    return divisors;
}
int32_t AnyOf(engine::SeededRandom& random, const Numbers& numbers) {
    return numbers[static_cast<size_t>(random.Range(0, static_cast<int32_t>(numbers.size())))];
}

void Shuffle(engine::SeededRandom& random, Numbers& numbers) {
    for (auto left = static_cast<int32_t>(numbers.size()); left > 1; --left) {
        const int32_t drawn = random.Range(0, left);
        std::swap(numbers[static_cast<size_t>(drawn)], numbers[static_cast<size_t>(left - 1)]);
    }
}

// The order of the draws is the same on every client.
Numbers DrawEquation(engine::SeededRandom& random, bool is_hard) {
    constexpr int32_t most_attempts = 10;
    const int32_t operators = is_hard ? 4 : 2;
    int32_t x = 0, y = 0, z = 0;
    for (int32_t attempt = 0; attempt < most_attempts; ++attempt) {
        const int32_t op1 = SymbolPuzzle::plus - random.Range(0, operators);
        const int32_t op2 = SymbolPuzzle::plus - random.Range(0, operators);
        x = random.Range(first_operand, behind_operands);
        y = random.Range(first_operand, behind_operands);
        z = random.Range(first_operand, behind_operands);
        if (op1 == SymbolPuzzle::divide) y = AnyOf(random, DivisorsOf(x));
        if (op2 == SymbolPuzzle::divide) {
            const bool is_of_all = op1 == SymbolPuzzle::times || op1 == SymbolPuzzle::divide;
            z = AnyOf(random, DivisorsOf(is_of_all ? CalculateOne(x, op1, y) : y));
        }
        const int32_t result = SymbolPuzzle::SymbolCalculateWithPrecedence(x, op1, y, op2, z);
        if (result >= 0) return {x, op1, y, op2, z, SymbolPuzzle::equals, result};
    }
    return {x, SymbolPuzzle::plus, y, SymbolPuzzle::plus, z, SymbolPuzzle::equals, x + y + z};
}

Numbers DrawGaps(engine::SeededRandom& random, bool is_hard) {
    Numbers operands = {0, 2, 4};
    if (!is_hard) return operands;
    Numbers operators = {1, 3};
    const int32_t missing = random.Range(0, SymbolPuzzle::rooms);
    Shuffle(random, operators);
    Shuffle(random, operands);
    Numbers gaps(operators.begin(), operators.begin() + missing);
    gaps.insert(gaps.end(), operands.begin(), operands.end() - missing);
    std::ranges::sort(gaps);
    return gaps;
}

Numbers DrawChoices(engine::SeededRandom& random, int32_t place, int32_t correct) {
    constexpr size_t wrong = 2;
    Numbers others = IsOperator(place) ? Numbers{SymbolPuzzle::plus, SymbolPuzzle::minus, SymbolPuzzle::times,
                                                 SymbolPuzzle::divide}
                                       : Numbers{1, 2, 3, 4, 5, 6, 7, 8, 9};
    std::erase(others, correct);
    Shuffle(random, others);
    others.resize(wrong);
    others.insert(others.begin(), correct);
    Shuffle(random, others);
    return others;
}

}  // namespace

int32_t SymbolPuzzle::SymbolCalculateWithPrecedence(int32_t x, int32_t op1, int32_t y, int32_t op2,
                                                    int32_t z) {
    const bool is_second_first = (op1 == plus || op1 == minus) && (op2 == times || op2 == divide);
    return is_second_first ? CalculateOne(x, op1, CalculateOne(y, op2, z))
                           : CalculateOne(CalculateOne(x, op1, y), op2, z);
}

bool SymbolPuzzle::CheckSymbol(const Numbers& symbols) {
    return symbols.size() == 7 &&
           symbols[6] ==
               SymbolCalculateWithPrecedence(symbols[0], symbols[1], symbols[2], symbols[3], symbols[4]);
}

SymbolPuzzle SymbolPuzzle::GenerateSymbol(engine::SeededRandom& random, bool is_hard) {
    SymbolPuzzle puzzle{.symbols = DrawEquation(random, is_hard), .gaps = DrawGaps(random, is_hard)};
    const Numbers whole = puzzle.symbols;
    for (const int32_t gap : puzzle.gaps) puzzle.symbols[static_cast<size_t>(gap)] = 0;
    for (const int32_t gap : puzzle.gaps) {
        puzzle.choices.push_back(DrawChoices(random, gap, whole[static_cast<size_t>(gap)]));
    }
    return puzzle;
}

std::array<int32_t, SymbolPuzzle::rooms> SymbolPuzzle::Solve(const Numbers& answered) const {
    std::array<Numbers, rooms> open;
    for (size_t room = 0; room < rooms; ++room) {
        const int32_t answer = ItemAt(answered, ItemAt(gaps, room));
        open[room] = answer == 0 ? ItemAt(choices, room) : Numbers{answer};
    }
    Numbers tried = symbols;
    const auto put = [&](size_t room, int32_t value) { tried[static_cast<size_t>(gaps[room])] = value; };
    for (const int32_t first : open[0]) {
        for (const int32_t second : open[1]) {
            for (const int32_t third : open[2]) {
                put(0, first);
                put(1, second);
                put(2, third);
                if (CheckSymbol(tried)) return {first, second, third};
            }
        }
    }
    return {ItemAt(open[0], 0), ItemAt(open[1], 0), ItemAt(open[2], 0)};
}

}  // namespace game
