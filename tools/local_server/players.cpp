#include "tools/local_server/players.h"

#include <algorithm>
#include <charconv>
#include <cstddef>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

#include "base/serialization/record_fields.h"
#include "base/storage/json_manager.h"
#include "base/utils.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/io/files.h"

namespace game {

namespace {

constexpr tolvi::Field player_fields[] = {
    {"id", offsetof(Player, id), tolvi::value_type<int32_t>},
    {"account", offsetof(Player, account), tolvi::value_type<std::string>},
    {"salt", offsetof(Player, salt), tolvi::value_type<std::string>},
    {"password", offsetof(Player, password), tolvi::value_type<std::string>},
    {"character", offsetof(Player, character), tolvi::value_type<S2C_UserInfo>},
    {"pets", offsetof(Player, pets), tolvi::value_type<S2C_GvePetPackage>},
};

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

}  // namespace

const tolvi::RecordType Player::Type = tolvi::MakeRecordType<Player>("Player", player_fields);

const tolvi::RecordType Players::Saved::Type = [] {
    static constexpr tolvi::Field fields[] = {
        {"secret", offsetof(Saved, secret), tolvi::value_type<std::string>},
        {"players", offsetof(Saved, players), tolvi::value_type<std::vector<Player>>},
    };
    return tolvi::MakeRecordType<Saved>("Players", fields);
}();

Players::Players(std::string file) : file_(std::move(file)) {
    if (!file_.empty() && engine::FileExists(file_)) {
        const std::optional<std::string> text = engine::ReadTextFile(file_);
        if (!text) engine::Throw(engine::ErrorKind::Io, engine::Concat("cannot read ", file_));
        if (auto saved = tolvi::JsonManager::StringToVO<Saved>(*text)) saved_ = std::move(*saved);
    }
    if (saved_.secret.empty()) saved_.secret = RandomText();
}

std::optional<int32_t> Players::Register(const std::string& account, std::string_view password) {
    const std::lock_guard lock(mutex_);
    for (const Player& player : saved_.players) {
        if (player.account == account) return {};
    }
    Player& player = Add(account);
    player.salt = RandomText();
    player.password = Digest(password, player.salt);
    Save();
    return player.id;
}

std::optional<int32_t> Players::SignIn(std::string_view account, std::string_view password) const {
    const std::lock_guard lock(mutex_);
    for (const Player& player : saved_.players) {
        if (player.account != account || player.password.empty()) continue;
        if (AreEqual(player.password, Digest(password, player.salt))) return player.id;
    }
    return {};
}

void Players::SetPassword(int32_t id, std::string_view password) {
    Change(id, [&](Player& player) {
        player.salt = RandomText();
        player.password = Digest(password, player.salt);
    });
}

int32_t Players::ByPhone(const std::string& phone) {
    const std::lock_guard lock(mutex_);
    for (const Player& player : saved_.players) {
        if (player.account == phone) return player.id;
    }
    const int32_t id = Add(phone).id;
    Save();
    return id;
}

std::string Players::SignatureOf(int32_t id) const {
    const std::string text = std::to_string(id);
    uint8_t signature[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    HMAC(EVP_sha256(), saved_.secret.data(), static_cast<int>(saved_.secret.size()),
         reinterpret_cast<const uint8_t*>(text.data()), text.size(), signature, &size);
    return Hex({signature, 16});
}

std::string Players::PassFor(int32_t id) const {
    const std::lock_guard lock(mutex_);
    return engine::Concat(id, "-", SignatureOf(id));
}

std::optional<int32_t> Players::Owner(std::string_view pass) const {
    int32_t id = 0;
    const auto [end, error] = std::from_chars(pass.data(), pass.data() + pass.size(), id);
    const std::string_view signature = pass.substr(static_cast<size_t>(end - pass.data()));
    const std::lock_guard lock(mutex_);
    if (error != std::errc() || id < 1 || static_cast<size_t>(id) > saved_.players.size()) return {};
    if (!AreEqual(signature, "-" + SignatureOf(id))) return {};
    return id;
}

std::optional<Player> Players::Find(int32_t id) const {
    const std::lock_guard lock(mutex_);
    if (id < 1 || static_cast<size_t>(id) > saved_.players.size()) return {};
    return saved_.players[static_cast<size_t>(id) - 1];
}

void Players::Change(int32_t id, const std::function<void(Player& player)>& change) {
    const std::lock_guard lock(mutex_);
    if (id < 1 || static_cast<size_t>(id) > saved_.players.size()) return;
    change(saved_.players[static_cast<size_t>(id) - 1]);
    Save();
}

Player& Players::Add(const std::string& account) {
    constexpr int64_t starting_resource = 1000;
    constexpr int32_t default_pet = 900001;

    Player& player = saved_.players.emplace_back();
    player.id = static_cast<int32_t>(saved_.players.size());
    player.account = account;
    player.character.session_id = player.id;
    player.character.image = {.image_type = 1, .imageurl = "empty"};
    player.character.level = 1;
    player.character.resources.assign(64, starting_resource);
    player.character.create_time = tolvi::Utils::GetCurrentMillisecond();
    player.pets.now_pet_id = default_pet;
    return player;
}

void Players::Save() {
    if (!file_.empty()) engine::WriteTextFile(file_, tolvi::JsonManager::JsonVoToString(saved_));
}

}  // namespace game
