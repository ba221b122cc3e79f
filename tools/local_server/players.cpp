#include "tools/local_server/players.h"

#include <algorithm>
#include <charconv>
#include <cstddef>
#include <filesystem>
#include <limits>
#include <map>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <optional>
#include <utility>

#include "base/serialization/own_records.h"
#include "base/storage/json_manager.h"
#include "base/utils.h"
#include "config/constants/resources.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/items.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/heroes/wearing.h"
#include "tools/local_server/people.h"
#include "tools/local_server/record_file.h"

namespace game {

namespace {

constexpr int32_t first_id = 10001;

std::string Hex(std::span<const uint8_t> bytes) {
    std::string text;
    for (const uint8_t byte : bytes) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

std::string RandomText() {
    uint8_t bytes[16];
    if (RAND_bytes(bytes, sizeof bytes) != 1) engine::Throw(engine::ErrorKind::Io, "no random numbers");
    return Hex(bytes);
}

std::string Digest(std::string_view password, std::string_view salt) {
    constexpr int rounds = 100'000;
    uint8_t digest[32];
    PKCS5_PBKDF2_HMAC(password.data(), static_cast<int>(password.size()),
                      reinterpret_cast<const uint8_t*>(salt.data()), static_cast<int>(salt.size()), rounds,
                      EVP_sha256(), sizeof digest, digest);
    return Hex(digest);
}

bool AreEqual(std::string_view a, std::string_view b) {
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

// ---- what players are given. The kind of an item is its id / 100000.

constexpr int32_t ornament_kind = 4, hero_kind = 6, accessory_kind = 19;

// Who has as much as the record holds keeps that.
void Raise(int32_t& count, int32_t more) {
    constexpr int64_t most = std::numeric_limits<int32_t>::max();
    count = static_cast<int32_t>(std::min(int64_t{count} + more, most));
}

void GiveResource(Player& player, const S2C_UserResourcesVO& resource) {
    S2C_UserInfo& character = player.character;
    if (resource.type < 0 || static_cast<size_t>(resource.type) >= character.resources.size())
        engine::Throw(engine::ErrorKind::Argument, engine::Concat("there is no resource ", resource.type));
    character.resources[static_cast<size_t>(resource.type)] += resource.count;
    if (resource.type != Resource::experience) return;
    character.exp += resource.count;
    // On the highest level experience only adds up.
    const auto last = static_cast<int32_t>(player.levels.size());
    for (int32_t& level = character.level; level > 0 && level < last; ++level) {
        const int32_t needed = player.levels[static_cast<size_t>(level - 1)].experience;
        if (character.exp < needed) break;
        character.exp -= needed;
    }
}

// Gives a hero or a skin. A hero has a hundred ids: the first is his own, the others are his skins. Skins are
// kept even for a hero whom the player doesn't have yet. A hero whom he has already becomes cards.
void GiveHero(S2C_GveHeroesPackage& heroes, const S2C_ItemReward& item) {
    constexpr int32_t own = -1;  // in place of the battles left to try him
    const int32_t id = item.id - item.id % 100;
    std::vector<int32_t>& skins = heroes.hero_have_skin_ids;
    if (std::ranges::count(skins, item.id) == 0) skins.push_back(item.id);
    const bool is_himself = item.id == id;
    const bool is_new = is_himself && heroes.gve_card_package.Add(id, {.count = own, .wear_skin_id = id});
    S2C_GveHeroInfo* hero = heroes.gve_card_package.Find(id);
    if (!hero) return;
    for (const int32_t skin : skins) {
        if (skin / 100 == id / 100) hero->have_skin_map.Add(skin, 1);
    }
    if (is_himself) Raise(hero->hero_card_num, item.count - (is_new ? 1 : 0));
}

void GiveItem(S2C_BasePackage& items, const S2C_ItemReward& item) {
    std::vector<S2C_Item>& all = items.item_package;
    auto place =
        std::find_if(all.begin(), all.end(), [&](const S2C_Item& had) { return had.pid == item.id; });
    if (place == all.end()) place = all.insert(place, {.id = std::to_string(item.id), .pid = item.id});
    Raise(place->num, item.count);
    place->time_of_gain = tolvi::Utils::GetCurrentMillisecond();
}

void Receive(Player& player, std::span<const S2C_UserResourcesVO> resources,
             std::span<const S2C_ItemReward> items) {
    for (const S2C_UserResourcesVO& resource : resources) GiveResource(player, resource);
    for (const S2C_ItemReward& item : items) {
        if (item.id / 100000 == hero_kind) {
            GiveHero(player.heroes, item);
        } else if (item.id / 100000 == accessory_kind) {
            WornAccessories{player.accessories}.Add(item.id, item.count);
        } else if (item.id / 100000 == ornament_kind) {
            player.ornaments.ornaments.push_back({.id = item.id, .num = item.count});
        } else if (item.id == Players::hero_experience) {
            player.heroes.exp_pool += item.count;
        } else if (item.id == Players::energy || item.id == Players::story_stamina) {
            Raise(player.refills[item.id], item.count);
        } else {
            GiveItem(player.items, item);
        }
    }
}

// Gives the rewards of all levels above the old one, and returns them in one record.
S2C_UserLevelInfo RewardLevels(Player& player, int32_t old_level) {
    S2C_UserLevelInfo reached{.level = player.character.level, .exp = player.character.exp};
    Goods rewards;
    for (int32_t level = old_level + 1; level <= reached.level; ++level) {
        const PlayerLevel& row = player.levels[static_cast<size_t>(level - 1)];
        Receive(player, row.resources, row.items);
        AddUp(rewards, {row.resources, row.items});
        player.runes = WornRunes::Grown(std::move(player.runes), level);
    }
    reached.up_level_reward_resource = std::move(rewards.resources);
    reached.up_level_reward_items = std::move(rewards.items);
    return reached;
}

}  // namespace

PARTIAL_RECORD(Player, (levels), id, account, phone, salt, password, pass_key, character, items, heroes, pets,
               accessories, runes, ornaments, refills, kept, is_gone);

RECORD(Players::Saved, secret, players, common);

namespace {

constexpr std::string_view secret_name = "secret", kept_prefix = "kept.";

std::string DatabaseOf(const std::string& file) {
    return file.empty() ? file : std::filesystem::path(file).replace_extension(".db").string();
}

}  // namespace

class Players::Turn {
  public:
    explicit Turn(Players& players) : players_(players), lock_(players.Lock()) {
        if (players.turn_) return;
        writing_.emplace(*players.file_);
        players.turn_ = this;
    }
    ~Turn() {
        if (players_.turn_ != this) return;
        players_.turn_ = nullptr;
        Restore();
    }
    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;

    // Within another turn that one saves it, with all else. Throws if it can't be written: then nothing has
    // changed.
    void Save(Saved changed) {
        players_.turn_->Take(std::move(changed));
        if (players_.turn_ == this) Write();
    }

  private:
    void Take(Saved changed) {
        if (!changed.secret.empty()) {
            writing_->Put(nobody, secret_name, changed.secret);
            players_.secret_ = std::move(changed.secret);
        }
        for (const auto& [name, text] : changed.common) {
            const std::string* const known = players_.common_.Find(name);
            if (known && *known == text) continue;
            common_.try_emplace(name, known ? std::optional(*known) : std::nullopt);
            players_.common_[name] = text;
            ++players_.changes_;
        }
        for (Player& player : changed.players) {
            const auto place = static_cast<size_t>(player.id - first_id);
            const auto known = place < players_.players_.size() ? players_.players_[place] : nullptr;
            if (known && tolvi::AreEqual(Player::Type, known.get(), &player)) continue;
            before_.try_emplace(place, known);
            players_.Place(std::move(player));
            ++players_.changes_;
        }
    }
    void Write() {
        for (const auto& [name, before] : common_) PutText(nobody, name, players_.common_.At(name));
        for (const auto& [place, before] : before_)
            Put(before ? *before : Player(), *players_.players_[place]);
        writing_->Commit();
        common_.clear();
        before_.clear();
    }
    // Only what differs.
    void Put(const Player& old, const Player& player) {
        for (const tolvi::Field& field : Player::Type.fields) {
            const tolvi::RecordType alone{.fields = {&field, 1}};
            if (field.name == "kept" || tolvi::AreEqual(alone, &old, &player)) continue;
            writing_->Put(player.id, field.name,
                          tolvi::JsonManager::JsonVoToString(*field.type, field.In(&player)));
        }
        for (const auto& [name, text] : player.kept) {
            const std::string* const known = old.kept.Find(name);
            if (!known || *known != text) PutText(player.id, name, text);
        }
        for (const std::string& name : old.kept.Keys()) {
            if (!player.kept.Has(name)) PutText(player.id, name, "");
        }
    }
    void PutText(int32_t owner, std::string_view name, std::string_view text) {
        writing_->Put(owner, engine::Concat(kept_prefix, name), text);
    }
    void Restore() {
        if (!common_.empty() || !before_.empty()) ++players_.changes_;
        for (auto& [name, text] : common_) {
            if (text) players_.common_[name] = std::move(*text);
            if (!text) players_.common_.Remove(name);
        }
        for (auto& [place, player] : before_) {
            if (!player) return players_.players_.resize(place);  // he and all behind him are new
            players_.players_[place] = std::move(player);
        }
    }

    Players& players_;
    const std::unique_lock<std::recursive_mutex> lock_;
    std::optional<RecordFile::Writing> writing_;
    // What isn't saved yet, as it was before.
    std::map<std::string, std::optional<std::string>> common_;
    std::map<size_t, std::shared_ptr<const Player>> before_;  // by place
};

Players::Players(const std::string& file)
    : file_(std::make_unique<RecordFile>(
          DatabaseOf(file), [this](int32_t owner, const Changes::Texts& texts) { Take(owner, texts); })) {
    Turn turn(*this);
    if (!secret_.empty()) return;
    Saved all = Older(file);
    if (all.secret.empty()) all.secret = RandomText();
    turn.Save(std::move(all));
}

Players::~Players() = default;

Players::Saved Players::Older(const std::string& file) {
    if (file == DatabaseOf(file) || !engine::FileExists(file)) return {};
    const std::optional<std::string> text = engine::ReadTextFile(file);
    if (!text) engine::Throw(engine::ErrorKind::Io, engine::Concat("cannot read ", file));
    Saved all;
    try {
        tolvi::JsonManager::StringToVO(*text, tolvi::value_type<Saved>, &all);
    } catch (const engine::Error& error) {
        engine::Throw(error.Kind(), engine::Concat(file, ": ", error.what()));
    }
    int32_t id = first_id;
    for (Player& player : all.players) player.id = player.character.session_id = id++;
    return all;
}

std::unique_lock<std::recursive_mutex> Players::Lock() const {
    std::unique_lock lock(mutex_);
    if (is_changing_)
        engine::Throw(engine::ErrorKind::InvalidOperation,
                      "players are asked for while one is being changed");
    return lock;
}

void Players::Load() const {
    // Asking the database takes as long as a hundred looks at what is here.
    const auto now = std::chrono::steady_clock::now();
    if (now < next_load_) return;
    file_->ReadNews();
    next_load_ = now + std::chrono::milliseconds(1);
}

void Players::Take(int32_t owner, const Changes::Texts& texts) {
    ++changes_;
    Player player{.id = owner};
    for (const auto& [name, text] : texts) {
        if (!name.starts_with(kept_prefix)) {
            const auto field = std::ranges::find(Player::Type.fields, name, &tolvi::Field::name);
            if (field != Player::Type.fields.end())
                tolvi::JsonManager::StringToVO(text, *field->type, field->In(&player));
        } else if (!text.empty()) {
            player.kept[name.substr(kept_prefix.size())] = text;
        }
    }
    if (owner != nobody) return Place(std::move(player));
    secret_ = texts.At(std::string(secret_name));
    common_ = std::move(player.kept);
}

void Players::Place(Player player) {
    const auto place = static_cast<size_t>(int64_t{player.id} - first_id);
    if (place > players_.size()) engine::Throw(engine::ErrorKind::Format, "there are none before this one");
    if (place == players_.size()) players_.emplace_back();
    players_[place] = std::make_shared<const Player>(std::move(player));
}

const Player* Players::PlaceOf(int32_t id) const {
    const auto place = static_cast<size_t>(int64_t{id} - first_id);  // huge for smaller ones
    return place < players_.size() ? players_[place].get() : nullptr;
}

const Player* Players::At(int32_t id) const {
    const Player* const player = PlaceOf(id);
    return player && !player->is_gone ? player : nullptr;
}

void Players::BeginWith(NewPlayer start, std::vector<PlayerLevel> levels) {
    Turn turn(*this);
    start_ = std::move(start);
    levels_ = std::move(levels);
    const S2C_GveHeroesPackage first = start_.Of(S2C_MESSAGE_TYPE::PACKAGE_GVE_HERO_SYNC);
    const S2C_GvePetPackage first_pets = start_.Of(S2C_MESSAGE_TYPE::PACKAGE_GVE_PET_SYNC);
    const S2C_RunePackage first_runes = start_.Of(S2C_MESSAGE_TYPE::PACKAGE_RUNE_SYNC);
    const bool has_stones = start_.Of(S2C_MESSAGE_TYPE::UPDATE_USER_DATA).stone_switch;
    const auto has_all = [](const auto& package, const auto& wanted) {
        return std::ranges::all_of(wanted.Keys(), [&](int32_t id) { return package.Has(id); });
    };
    const auto grown_runes = [&](const Player& player) {
        S2C_RunePackage runes = player.runes;
        for (const auto& [id, rune] : first_runes.rune_map) runes.rune_map.Add(id, rune);
        return WornRunes::Grown(std::move(runes), player.character.level);
    };
    // Another server on these players waits meanwhile, so only those are compared who lack something.
    Saved changed;
    for (const auto& player : players_) {
        if (!has_all(player->heroes.gve_card_package, first.gve_card_package) ||
            !has_all(player->pets.gve_card_package, first_pets.gve_card_package) ||
            player->ornaments.ornaments.empty() || player->character.stone_switch != has_stones ||
            player->runes != grown_runes(*player))
            changed.players.push_back(*player);
    }
    for (Player& player : changed.players) {
        for (const auto& [id, hero] : first.gve_card_package) {
            if (!player.heroes.gve_card_package.Has(id)) GiveHero(player.heroes, {.id = id, .count = 1});
        }
        for (const auto& [id, pet] : first_pets.gve_card_package) player.pets.gve_card_package.Add(id, pet);
        if (player.ornaments.ornaments.empty())
            player.ornaments = start_.Of(S2C_MESSAGE_TYPE::PACKAGE_ORNAMENT_SYNC);
        player.character.stone_switch = has_stones;
        player.runes = grown_runes(player);
    }
    turn.Save(std::move(changed));
}

std::optional<int32_t> Players::Register(const std::string& account, std::string_view password) {
    const std::string salt = RandomText(), digest = Digest(password, salt);
    Turn turn(*this);
    for (const auto& player : players_) {
        if (player->account == account) return {};
    }
    Player player = Newcomer(account);
    player.salt = salt;
    player.password = digest;
    turn.Save({.players = {player}});
    return player.id;
}

// The password is checked without the lock, as that takes long.
std::optional<int32_t> Players::SignIn(std::string_view account, std::string_view password) const {
    struct Known {
        int32_t id;
        std::string salt, digest;
    };
    std::vector<Known> all;
    {
        const auto lock = Lock();
        Load();
        for (const auto& player : players_) {
            if (player->account == account && !player->password.empty())
                all.push_back({player->id, player->salt, player->password});
        }
    }
    for (const Known& one : all) {
        if (AreEqual(one.digest, Digest(password, one.salt))) return one.id;
    }
    return {};
}

void Players::SetPassword(int32_t id, std::string_view password) {
    const std::string salt = RandomText(), digest = Digest(password, salt), key = RandomText();
    Change(id, [&](Player& player) {
        player.salt = salt;
        player.password = digest;
        player.pass_key = key;
    });
}

const Player* Players::WithPhone(const std::string& phone) const {
    // Finds the account with this number. An account with a password that is merely named like the number
    // belongs to somebody else; in older files those without a password belong to it.
    const auto player = std::ranges::find_if(players_, [&](const auto& player) {
        const bool is_older = player->phone.empty() && player->password.empty();
        return !player->is_gone && (is_older ? player->account : player->phone) == phone;
    });
    return player == players_.end() ? nullptr : player->get();
}

int32_t Players::ByPhone(const std::string& phone) {
    Turn turn(*this);
    const Player* const known = WithPhone(phone);
    Player player = known ? *known : Newcomer(phone);
    player.phone = phone;
    turn.Save({.players = {player}});
    return player.id;
}

bool Players::BindPhone(int32_t id, const std::string& phone) {
    Turn turn(*this);
    const Player* const known = At(id);
    const Player* const owner = WithPhone(phone);
    if (!known || (owner && owner != known)) return false;
    Player player = *known;
    player.phone = phone;
    turn.Save({.players = {player}});
    return true;
}

std::string Players::SignatureOf(int32_t id) const {
    const Player* const player = PlaceInPass(id);
    const std::string key = player ? player->pass_key : std::string();
    const std::string text = key.empty() ? std::to_string(id) : engine::Concat(id, '-', key);
    uint8_t signature[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    HMAC(EVP_sha256(), secret_.data(), static_cast<int>(secret_.size()),
         reinterpret_cast<const uint8_t*>(text.data()), text.size(), signature, &size);
    return Hex({signature, 16});
}

const Player* Players::PlaceInPass(int32_t id) const {
    return PlaceOf(id < first_id ? id + first_id - 1 : id);
}

std::string Players::PassFor(int32_t id) const {
    const auto lock = Lock();
    Load();
    return engine::Concat(id, "-", SignatureOf(id));
}

const Player* Players::Signed(std::string_view pass) const {
    int32_t id = 0;
    const auto [end, error] = std::from_chars(pass.data(), pass.data() + pass.size(), id);
    const std::string_view signature = pass.substr(static_cast<size_t>(end - pass.data()));
    if (error != std::errc() || !AreEqual(signature, "-" + SignatureOf(id))) return nullptr;
    return PlaceInPass(id);
}

std::optional<int32_t> Players::Owner(std::string_view pass) const {
    const auto lock = Lock();
    Load();
    const Player* const player = Signed(pass);
    return player && !player->is_gone ? std::optional(player->id) : std::nullopt;
}

bool Players::Delete(std::string_view pass) {
    Turn turn(*this);
    const Player* const known = Signed(pass);
    if (!known || known->is_gone) return known != nullptr;
    Player player = Newcomer(known->id);
    player.pass_key = known->pass_key;
    player.character.name = "已注销";
    player.is_gone = true;
    turn.Save({.players = {player}});
    return true;
}

FoundPlayer Players::Find(int32_t id) const {
    const auto lock = Lock();
    Load();
    if (PlaceOf(id)) return FoundPlayer(players_[static_cast<size_t>(id - first_id)]);
    // Sample players last as long as the program.
    if (const Person* const person = FindPerson(id))
        return FoundPlayer({std::shared_ptr<void>(), &person->player});
    return {};
}

int64_t Players::LastChange() const {
    const auto lock = Lock();
    Load();
    return changes_;
}

std::vector<int32_t> Players::Ids() const {
    const auto lock = Lock();
    Load();
    std::vector<int32_t> ids;
    for (const auto& player : players_) {
        if (!player->is_gone) ids.push_back(player->id);
    }
    return ids;
}

void Players::Change(int32_t id, const std::function<void(Player& player)>& change) {
    Change([&](Changes& all) {
        if (all.Has(id)) change(all.Of(id));
    });
}

void Players::Change(const std::function<void(Changes& all)>& change) {
    Turn turn(*this);
    Changes all(*this);
    change(all);  // may throw, and then nothing has changed
    all.Write();
    Saved changed{.common = std::move(all.common_)};
    for (auto& [id, player] : all.changed_) {
        if (At(id)) changed.players.push_back(std::move(player));
    }
    turn.Save(std::move(changed));
}

void Players::Together(const std::function<void()>& changes) {
    Turn turn(*this);
    changes();
    turn.Save({});
}

std::shared_ptr<const void> Players::RecordOf(int32_t owner, std::string_view name, Reader reader) const {
    const auto lock = Lock();
    Load();
    const Player* player = PlaceOf(owner);
    if (const Person* const person = player ? nullptr : FindPerson(owner)) player = &person->player;
    if (!player && owner != nobody) return reader("");  // there are too many of them to remember
    const std::string* const found = (player ? player->kept : common_).Find(std::string(name));
    const std::string_view text = found ? *found : std::string_view();
    auto& all = read_[owner];
    auto known = all.find(name);
    if (known == all.end()) known = all.try_emplace(std::string(name)).first;
    ReadRecord& last = known->second;
    if (last.reader != reader || last.text != text) last = {reader, std::string(text), reader(text)};
    return last.record;
}

Changes::Changes(Players& players) : players_(players) {
    players.is_changing_ = true;
}

Changes::~Changes() {
    players_.is_changing_ = false;
}

Changes::Texts& Changes::OpenCommon(std::string_view name) {
    const std::string* const text = players_.common_.Find(std::string(name));
    if (text && !common_.Has(std::string(name))) common_[std::string(name)] = *text;
    return common_;
}

bool Changes::Has(int32_t id) const {
    return players_.At(id) != nullptr;
}

Player& Changes::Of(int32_t id) {
    const auto [place, is_new] = changed_.try_emplace(id);
    Player& player = place->second;
    if (const Player* const old = is_new ? players_.At(id) : nullptr) player = *old;
    player.levels = players_.levels_;
    return player;
}

void* Changes::Known(const Texts& home, std::string_view name) const {
    for (const Record& record : records_) {
        if (&record.home == &home && record.name == name) return record.value.get();
    }
    return nullptr;
}

void Changes::Read(std::string_view text, const tolvi::ValueType& type, void* record) {
    tolvi::JsonManager::StringToVO(text, type, record);
}

void Changes::Write() {
    for (const Record& record : records_)
        record.home[record.name] = tolvi::JsonManager::JsonVoToString(record.type, record.value.get());
}

Messages Players::Give(Player& player, std::span<const S2C_UserResourcesVO> resources,
                       std::span<const S2C_ItemReward> items) {
    constexpr int32_t as_window = 2;  // 1: as passing tips
    const int32_t old_level = player.character.level;
    const size_t old_accessories = player.accessories.accessorys.size();
    const S2C_RunePackage old_runes = player.runes;
    Receive(player, resources, items);
    const S2C_UserLevelInfo reached = RewardLevels(player, old_level);
    Goods told;  // one sum of each thing
    AddUp(told, {{resources.begin(), resources.end()}, {items.begin(), items.end()}});
    Messages messages = {Say(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, player.character),
                         Say(S2C_MESSAGE_TYPE::PACKAGE_BASE_SYNC, player.items),
                         Say(S2C_MESSAGE_TYPE::PACKAGE_GVE_HERO_SYNC, player.heroes),
                         Say(S2C_MESSAGE_TYPE::RESOURCES_CHANGE,
                             {.type = as_window, .resources = told.resources, .item_rewards = told.items})};
    if (reached.level > old_level) messages.push_back(Say(S2C_MESSAGE_TYPE::PUSH_USER_UP_LEVEL, reached));
    if (player.accessories.accessorys.size() > old_accessories)
        messages.push_back(Say(S2C_MESSAGE_TYPE::HERO_ACCESSORY_PACKAGE, player.accessories));
    if (player.runes != old_runes) messages.push_back(Say(S2C_MESSAGE_TYPE::PACKAGE_RUNE_SYNC, player.runes));
    return messages;
}

Messages Players::TellAgain(const Player& player) {
    return {Say(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, player.character),
            Say(S2C_MESSAGE_TYPE::PACKAGE_BASE_SYNC, player.items),
            Say(S2C_MESSAGE_TYPE::PACKAGE_GVE_HERO_SYNC, player.heroes),
            Say(S2C_MESSAGE_TYPE::HERO_ACCESSORY_PACKAGE, player.accessories),
            Say(S2C_MESSAGE_TYPE::PACKAGE_RUNE_SYNC, player.runes)};
}

int32_t Players::TakeRefill(Player& player, int32_t item) {
    const int32_t* const given = player.refills.Find(item);
    const int32_t count = given ? *given : 0;
    player.refills.Remove(item);
    return count;
}

Player Players::Newcomer(const std::string& account) const {
    Player player = Newcomer(first_id + static_cast<int32_t>(players_.size()));
    player.account = account;
    return player;
}

Player Players::Newcomer(int32_t id) const {
    using namespace S2C_MESSAGE_TYPE;
    Player player{.id = id,
                  .character = start_.Of(UPDATE_USER_DATA),
                  .items = start_.Of(PACKAGE_BASE_SYNC),
                  .heroes = start_.Of(PACKAGE_GVE_HERO_SYNC),
                  .pets = start_.Of(PACKAGE_GVE_PET_SYNC),
                  .accessories = start_.Of(HERO_ACCESSORY_PACKAGE),
                  .runes = start_.Of(PACKAGE_RUNE_SYNC),
                  .ornaments = start_.Of(PACKAGE_ORNAMENT_SYNC)};
    player.character.session_id = id;
    player.character.create_time = tolvi::Utils::GetCurrentMillisecond();
    return player;
}

}  // namespace game
