#include "battle/combat/heroes/basic_hero_manager.h"

#include "engine/core/guard.h"

namespace game {

engine::Shared<BasicHero> BasicHeroManager::GetHero(int32_t smid) const {
    const engine::Shared<BasicHero>* hero = heroes_.TryGetRefValue(smid);
    return hero ? *hero : nullptr;
}

void BasicHeroManager::RegisterSM(const engine::Shared<BasicHero>& hero) {
    if (!hero || !is_init_ || !heroes_.TryAdd(hero->SMID(), hero)) return;
    keys_.Add(hero->SMID());
}

void BasicHeroManager::UnRegisterSM(int32_t smid) {
    const engine::Shared<BasicHero> hero = GetHero(smid);
    if (!is_init_ || !hero) return;
    heroes_.TryRemove(smid);
    keys_.Remove(smid);
    hero->Clear();
}

void BasicHeroManager::Update() {
    if (!is_init_) return;
    const tolvi::FixedArray<int32_t> heroes = keys_.GetReadOnlyArray();
    for (int32_t i = heroes.Count() - 1; i >= 0; --i) {
        if (const engine::Shared<BasicHero> hero = GetHero(heroes[i])) {
            engine::Guard("hero", [&] { hero->Update(); });
        }
    }
}

void BasicHeroManager::Clear() {
    is_init_ = false;
    const tolvi::FixedArray<int32_t> heroes = keys_.GetReadOnlyArray();
    for (int32_t i = heroes.Count() - 1; i >= 0; --i) {
        if (const engine::Shared<BasicHero> hero = GetHero(heroes[i])) {
            engine::Guard("hero", [&] { hero->Clear(); });
        }
    }
    heroes_.Clear();
    keys_.Clear();
}

void BasicHeroManager::AddTo(StateDigest& digest) const {
    for (const int32_t smid : keys_.GetReadOnlyArray()) {
        if (const engine::Shared<BasicHero> hero = GetHero(smid)) hero->AddTo(digest);
    }
}

}  // namespace game
