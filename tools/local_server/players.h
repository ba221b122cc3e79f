#pragma once

#include <cstdint>
#include <functional>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "net/messages/account.h"
#include "net/messages/items.h"

namespace game {

// Everybody who has an account on the local server.
struct Player {
    int32_t id = 0;  // of the account, and of its character
    std::string account;
    std::string salt;
    std::string password;  // salted digest; empty: signs in with a code
    S2C_UserInfo character;
    S2C_GvePetPackage pets;

    static const tolvi::RecordType Type;
};

// Keeps them in a file, so that the next run finds them. From any thread.
class Players {
  public:
    // Without a file nothing is kept.
    explicit Players(std::string file);

    // Nothing when the name is taken.
    std::optional<int32_t> Register(const std::string& account, std::string_view password);
    // The account with this name and password.
    std::optional<int32_t> SignIn(std::string_view account, std::string_view password) const;
    // Also for one that had none.
    void SetPassword(int32_t id, std::string_view password);
    // The one that belongs to a telephone number; a new one at first.
    int32_t ByPhone(const std::string& phone);

    // What a client shows to prove who it is. It stays the same, and says nothing about the password.
    std::string PassFor(int32_t id) const;
    std::optional<int32_t> Owner(std::string_view pass) const;

    // A copy.
    std::optional<Player> Find(int32_t id) const;
    // Changes a player, and saves it.
    void Change(int32_t id, const std::function<void(Player& player)>& change);

  private:
    struct Saved {
        std::string secret;  // that passes are signed with
        std::vector<Player> players;

        static const tolvi::RecordType Type;
    };

    std::string SignatureOf(int32_t id) const;
    Player& Add(const std::string& account);
    void Save();

    const std::string file_;
    mutable std::mutex mutex_;
    Saved saved_;  // players by id, from 1
};

}  // namespace game
