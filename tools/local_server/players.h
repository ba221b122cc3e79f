#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/ordered_map.h"
#include "base/serialization/own_records.h"
#include "net/messages/account_records.h"
#include "net/messages/items_records.h"
#include "net/messages/new_player.h"
#include "net/messages/shared_records.h"
#include "tools/local_server/say.h"

namespace game {

// A level that players can reach.
struct PlayerLevel {
    int32_t experience = 0;  // needed for the next level
    // Rewards for reaching this level.
    std::vector<S2C_UserResourcesVO> resources;
    std::vector<S2C_ItemReward> items;
};

// A player with an account on the local server.
struct Player {
    int32_t id = 0;  // of the account, and of its character
    std::string account;
    std::string phone;  // empty: signs in with the password alone
    std::string salt;
    std::string password;  // salted digest; empty: signs in with a code alone
    std::string pass_key;  // drawn with each new password, which ends older passes; empty: there was none
    S2C_UserInfo character;
    S2C_BasePackage items;
    S2C_GveHeroesPackage heroes;
    S2C_GvePetPackage pets;
    S2C_HeroAccessoryPackage accessories;
    S2C_RunePackage runes;
    S2C_OrnamentPackage ornaments;                     // new ones have no kind yet
    tolvi::OrderedMap<int32_t, int32_t> refills;       // see Players::TakeRefill
    tolvi::OrderedMap<std::string, std::string> kept;  // JSON of each family's record, by its name
    bool is_gone = false;                              // has deleted his account: only his number stays

    std::span<const PlayerLevel> levels;  // from the first on; for all the same

    // The noble rank that others see. It's empty if the player hides it.
    S2C_PeerageInfo ShownPeerage() const {
        return character.peerage_hide ? S2C_PeerageInfo() : character.peerage_info;
    }

    static const tolvi::RecordType Type;
};

// A player as he was when somebody asked for him; empty if there is none. Unlike a copy it costs nothing.
class FoundPlayer {
  public:
    FoundPlayer(std::nullopt_t = std::nullopt) {}
    explicit FoundPlayer(std::shared_ptr<const Player> player) : player_(std::move(player)) {}

    explicit operator bool() const { return player_ != nullptr; }
    const Player* operator->() const { return player_.get(); }
    const Player& operator*() const { return *player_; }
    const Player& value() const {
        if (!player_) throw std::bad_optional_access();
        return *player_;
    }
    Player value_or(Player other) const { return player_ ? *player_ : std::move(other); }

  private:
    std::shared_ptr<const Player> player_;
};

class Players;
class RecordFile;

// A record that a family saves with each player, under the family's name. It can be of any type in
// base/serialization/own_records.h. Players who have none get a new one.
//
//     constexpr Kept<S2C_MailList> mailbox{"mail"};
//
//     const S2C_MailList list = players.Find(id, mailbox);
//     players.Change(id, mailbox, [](S2C_MailList& list, Player&) { list.mails.clear(); });
template <class Record>
struct Kept {
    std::string_view name;
};
// A record that belongs to no player, such as the guilds or the ranking of a season.
//
//     constexpr Common<Guilds> guilds{"guilds"};
template <class Record>
struct Common {
    std::string_view name;
};

// Changes several players and common records together: either all changes are saved, or none. Until then
// these are copies.
//
//     players.Change([&](Changes& all) {
//         all.Of(anna, ties).friends.push_back(ben);
//         all.Of(ben, ties).friends.push_back(anna);
//     });
class Changes {
  public:
    // Whether the player has an account. For others, such as sample players, changes aren't saved.
    bool Has(int32_t id) const;
    Player& Of(int32_t id);
    template <class Record>
    Record& Of(int32_t id, const Kept<Record>& kept) {
        return Open<Record>(Of(id).kept, kept.name);
    }
    template <class Record>
    Record& Of(const Common<Record>& common) {
        return Open<Record>(OpenCommon(common.name), common.name);
    }

  private:
    friend class Players;
    using Texts = tolvi::OrderedMap<std::string, std::string>;
    struct Record {
        Texts& home;
        std::string name;
        const tolvi::ValueType& type;
        std::shared_ptr<void> value;
    };

    explicit Changes(Players& players);
    ~Changes();
    template <class T>
    T& Open(Texts& home, std::string_view name) {
        if (void* known = Known(home, name)) return *static_cast<T*>(known);
        const std::string* const text = home.Find(std::string(name));
        const auto value = text ? std::make_shared<T>(Read<T>(*text)) : std::make_shared<T>();
        records_.push_back({home, std::string(name), tolvi::value_type<T>, value});
        return *value;
    }
    void* Known(const Texts& home, std::string_view name) const;
    template <class T>
    static T Read(std::string_view text) {
        T record;
        Read(text, tolvi::value_type<T>, &record);
        return record;
    }
    static void Read(std::string_view text, const tolvi::ValueType& type, void* record);
    Texts& OpenCommon(std::string_view name);
    // Writes the records back to where they were read from.
    void Write();

    Players& players_;
    std::map<int32_t, Player> changed_;
    Texts common_;  // only those that were asked for
    std::vector<Record> records_;
};

// All players with an account, saved in a database. Several servers can share it: each sees the others'
// changes. Can be used on any thread.
class Players {
  public:
    // With an empty name nothing is saved. The database has the file's name with the ending .db. If there is
    // none yet, it takes over the players of the file, which servers kept them in before, and leaves that as
    // it is. The oldest files numbered players from 1; these get new numbers, and their passes stay valid.
    explicit Players(const std::string& file);
    ~Players();

    // Sets what new accounts begin with. Existing players get the heroes, pets and runes that they lack.
    // Called before the first request.
    void BeginWith(NewPlayer start, std::vector<PlayerLevel> levels = {});
    const NewPlayer& Start() const { return start_; }
    const std::vector<PlayerLevel>& Levels() const { return levels_; }

    // Empty if the name is taken.
    std::optional<int32_t> Register(const std::string& account, std::string_view password);
    // The account with this name and password; empty if there is none.
    std::optional<int32_t> SignIn(std::string_view account, std::string_view password) const;
    // Also for an account without a password. Ends all passes that the player had.
    void SetPassword(int32_t id, std::string_view password);
    // The account with this telephone number. If there is none, it's created.
    int32_t ByPhone(const std::string& phone);
    // Lets the player sign in with this number. Returns false if it belongs to another account.
    bool BindPhone(int32_t id, const std::string& phone);

    // The pass by which a client proves who it is. It's the same until the player has a new password.
    std::string PassFor(int32_t id) const;
    std::optional<int32_t> Owner(std::string_view pass) const;
    // Deletes an account and all of its data. Others who know the player see that he has left. Returns
    // whether the account is deleted, so a repeated request succeeds, too.
    bool Delete(std::string_view pass);

    // Also finds sample players (people.h).
    FoundPlayer Find(int32_t id) const;
    // Grows with each change of anybody, also by another server.
    int64_t LastChange() const;
    // Ids of all players with an account.
    std::vector<int32_t> Ids() const;
    // Changes a player and saves him. The function must not use this class, which throws then.
    void Change(int32_t id, const std::function<void(Player& player)>& change);
    void Change(const std::function<void(Changes& all)>& change);
    // Saves all changes that are made meanwhile together: all, or none if it throws. They can be seen there
    // at once. Other threads wait, so it must not wait for one of them.
    void Together(const std::function<void()>& changes);

    // The same for a record that a family keeps.
    template <class Record>
    Record Find(int32_t id, const Kept<Record>& kept) const {
        return *See(id, kept);
    }
    // The same without a copy, for who only looks.
    template <class Record>
    std::shared_ptr<const Record> See(int32_t id, const Kept<Record>& kept) const {
        return std::static_pointer_cast<const Record>(RecordOf(id, kept.name, ReadNew<Record>));
    }
    // Also within a change, for who has the player at hand.
    template <class Record>
    static Record KeptWith(const Player& player, const Kept<Record>& kept) {
        const std::string* const text = player.kept.Find(std::string(kept.name));
        return text ? Changes::Read<Record>(*text) : Record();
    }
    template <class Record>
    void Change(int32_t id, const Kept<Record>& kept,
                const std::type_identity_t<std::function<void(Record& record, Player& player)>>& change) {
        Change([&](Changes& all) {
            if (all.Has(id)) change(all.Of(id, kept), all.Of(id));
        });
    }
    template <class Record>
    Record Find(const Common<Record>& common) const {
        return *See(common);
    }
    template <class Record>
    std::shared_ptr<const Record> See(const Common<Record>& common) const {
        return std::static_pointer_cast<const Record>(RecordOf(nobody, common.name, ReadNew<Record>));
    }

    // Gives a player resources and items of any kind. The returned messages tell his client. Enough
    // experience raises his level, which brings further rewards. Call it within the change that takes the
    // goods from somewhere, so that nothing is lost or doubled if the server ends:
    //
    //     players.Change(id, mailbox, [&](Mailbox& box, Player& player) {
    //         messages = Players::Give(player, box.mails[0].resources, box.mails[0].item_rewards);
    //         box.mails[0].state = MailState::taken;
    //     });
    static Messages Give(Player& player, std::span<const S2C_UserResourcesVO> resources,
                         std::span<const S2C_ItemReward> items);
    // All that Give can change, for a client that may have missed its messages.
    static Messages TellAgain(const Player& player);

    // Items that refill a value which a family keeps. It takes them with TakeRefill and adds them to its
    // value.
    static constexpr int32_t energy = 100822, story_stamina = 100853;
    static int32_t TakeRefill(Player& player, int32_t item);
    static constexpr int32_t hero_experience = 100133;  // fills the pool of all heroes

  private:
    friend class Changes;
    static constexpr int32_t nobody = 0;  // owns the common records
    // All that is saved, or a part that has changed.
    struct Saved {
        std::string secret;  // signs the passes
        std::vector<Player> players;
        Changes::Texts common;  // JSON of each record, by its name

        static const tolvi::RecordType Type;
    };
    static Saved Older(const std::string& file);

    // Locks the players for a change, against other servers, too, and reads what these have changed.
    class Turn;

    // Reads a record from its JSON. There is one such function for each type of record.
    using Reader = std::shared_ptr<const void> (*)(std::string_view text);
    template <class Record>
    static std::shared_ptr<const void> ReadNew(std::string_view text) {
        return std::make_shared<const Record>(Changes::Read<Record>(text));
    }
    struct ReadRecord {
        Reader reader = nullptr;
        std::string text;
        std::shared_ptr<const void> record;
    };
    std::shared_ptr<const void> RecordOf(int32_t owner, std::string_view name, Reader reader) const;

    std::unique_lock<std::recursive_mutex> Lock() const;
    // The caller holds the mutex. What another server has changed may come a millisecond late.
    void Load() const;
    void Take(int32_t owner, const Changes::Texts& texts);
    void Place(Player player);
    const Player* PlaceOf(int32_t id) const;
    // Like PlaceOf, but null for deleted accounts.
    const Player* At(int32_t id) const;
    const Player* WithPhone(const std::string& phone) const;
    // As a pass has it: older ones have ids that count from 1.
    std::string SignatureOf(int32_t id) const;
    const Player* PlaceInPass(int32_t id) const;
    // The player whose pass this is; null if it isn't valid.
    const Player* Signed(std::string_view pass) const;
    Player Newcomer(int32_t id) const;
    Player Newcomer(const std::string& account) const;

    const std::unique_ptr<RecordFile> file_;
    NewPlayer start_;
    std::vector<PlayerLevel> levels_;
    mutable std::recursive_mutex mutex_;
    mutable std::chrono::steady_clock::time_point next_load_;
    Turn* turn_ = nullptr;      // which saves what is changed now
    bool is_changing_ = false;  // a function that must not ask for anything
    int64_t changes_ = 0;
    std::string secret_;                                  // signs the passes
    std::vector<std::shared_ptr<const Player>> players_;  // by id, without gaps
    Changes::Texts common_;
    // Records as they were last read, by owner and name: most are asked for far more often than they change.
    mutable std::map<int32_t, std::map<std::string, ReadRecord, std::less<>>> read_;
};

}  // namespace game
