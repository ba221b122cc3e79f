#pragma once

#include <atomic>
#include <cstdint>
#include <cstdio>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

#include "base/ordered_map.h"
#include "base/serialization/own_records.h"
#include "net/messages/account.h"
#include "net/messages/items.h"
#include "net/messages/new_player.h"
#include "net/messages/shared.h"
#include "tools/local_server/say.h"

namespace game {

// A level of all players.
struct PlayerLevel {
    int32_t experience = 0;  // that leads to the next one
    // What everybody gets who reaches it.
    std::vector<S2C_UserResourcesVO> resources;
    std::vector<S2C_ItemReward> items;
};

// Everybody who has an account on the local server.
struct Player {
    int32_t id = 0;  // of the account, and of its character
    std::string account;
    std::string phone;  // empty: signs in with the password alone
    std::string salt;
    std::string password;  // salted digest; empty: signs in with a code alone
    S2C_UserInfo character;
    S2C_BasePackage items;
    S2C_GveHeroesPackage heroes;
    S2C_GvePetPackage pets;
    S2C_HeroAccessoryPackage accessories;
    S2C_RunePackage runes;
    S2C_OrnamentPackage ornaments;                     // those without a kind he has just been given
    tolvi::OrderedMap<int32_t, int32_t> refills;       // see Players::TakeRefill
    tolvi::OrderedMap<std::string, std::string> kept;  // JSON of each family's record, by its name
    bool is_gone = false;                              // has deleted his account: only his number stays

    std::span<const PlayerLevel> levels;  // from the first on; for all the same

    // His noble rank as others see it: he may hide it.
    S2C_PeerageInfo ShownPeerage() const {
        return character.peerage_hide ? S2C_PeerageInfo() : character.peerage_info;
    }

    static const tolvi::RecordType Type;
};

class Players;

// What a family keeps of each player for itself: any record (base/serialization/own_records.h), saved with
// the player under this name, which is the family's. Who has none yet has a new one.
//
//     constexpr Kept<S2C_MailList> mailbox{"mail"};
//
//     const S2C_MailList list = players.Find(id, mailbox);
//     players.Change(id, mailbox, [](S2C_MailList& list, Player&) { list.mails.clear(); });
template <class Record>
struct Kept {
    std::string_view name;
};
// The same for what belongs to nobody alone: guilds, the history of a chat, the ranks of a season.
//
//     constexpr Common<Guilds> guilds{"guilds"};
template <class Record>
struct Common {
    std::string_view name;
};

// Several players, or what belongs to nobody, changed together: whole or not at all. Each is a copy until
// then.
//
//     players.Change([&](Changes& all) {
//         all.Of(anna, ties).friends.push_back(ben);
//         all.Of(ben, ties).friends.push_back(anna);
//     });
class Changes {
  public:
    // Whether he has an account. Others, such as sample players, forget what is changed.
    bool Has(int32_t id) const;
    Player& Of(int32_t id);
    template <class Record>
    Record& Of(int32_t id, const Kept<Record>& kept) {
        return Open<Record>(Of(id).kept, kept.name);
    }
    template <class Record>
    Record& Of(const Common<Record>& common) {
        return Open<Record>(OpenCommon(), common.name);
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

    explicit Changes(const Players& players) : players_(players) {}
    template <class T>
    T& Open(Texts& home, std::string_view name) {
        if (void* known = Known(home, name)) return *static_cast<T*>(known);
        const auto value = std::make_shared<T>();
        Read(home, name, tolvi::value_type<T>, value.get());
        records_.push_back({home, std::string(name), tolvi::value_type<T>, value});
        return *value;
    }
    void* Known(const Texts& home, std::string_view name) const;
    static void Read(const Texts& home, std::string_view name, const tolvi::ValueType& type, void* record);
    Texts& OpenCommon();
    // Puts the records back where they were read from.
    void Write();

    const Players& players_;
    std::map<int32_t, Player> changed_;
    std::optional<Texts> common_;
    std::vector<Record> records_;
};

// Keeps them in a file, so that the next run finds them. Several servers may share it: each has what the
// others have changed. From any thread.
class Players {
  public:
    // Without a file nothing is kept. Those of older files, who were numbered from 1, get a number of today,
    // and their passes go on being good.
    explicit Players(std::string file);

    // What new accounts begin with; without it they have nothing. Those of earlier runs get the heroes
    // and pets that they lack. Before the first request.
    void BeginWith(NewPlayer start, std::vector<PlayerLevel> levels = {});
    const NewPlayer& Start() const { return start_; }
    const std::vector<PlayerLevel>& Levels() const { return levels_; }

    // Nothing when the name is taken.
    std::optional<int32_t> Register(const std::string& account, std::string_view password);
    // The account with this name and password.
    std::optional<int32_t> SignIn(std::string_view account, std::string_view password) const;
    // Also for one that had none.
    void SetPassword(int32_t id, std::string_view password);
    // The one that belongs to a telephone number; a new one at first.
    int32_t ByPhone(const std::string& phone);
    // From now on he can also sign in by this telephone, unless somebody else does.
    bool BindPhone(int32_t id, const std::string& phone);

    // What a client shows to prove who it is. It stays the same, and says nothing about the password.
    std::string PassFor(int32_t id) const;
    std::optional<int32_t> Owner(std::string_view pass) const;
    // Deletes his account: nobody signs in with it any more, and nothing of him is kept. Others who know him
    // see that he has left. Answers whether it's gone, also for who has missed the first answer.
    bool Delete(std::string_view pass);

    // A copy. Also of sample players (people.h).
    std::optional<Player> Find(int32_t id) const;
    // All who have an account, for ranks and searches.
    std::vector<int32_t> Ids() const;
    // Changes a player, and saves it. What changes one asks nothing else of this class: that throws.
    void Change(int32_t id, const std::function<void(Player& player)>& change);
    void Change(const std::function<void(Changes& all)>& change);

    // The same for what a family keeps.
    template <class Record>
    Record Find(int32_t id, const Kept<Record>& kept) const {
        Record record;
        if (const std::optional<Player> player = Find(id))
            Changes::Read(player->kept, kept.name, tolvi::value_type<Record>, &record);
        return record;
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
        Record record;
        const Changes::Texts home = FindCommon(std::string(common.name));
        Changes::Read(home, common.name, tolvi::value_type<Record>, &record);
        return record;
    }

    // Adds to what the player has, of any kind. The messages tell the client, which shows what has come in.
    // Enough experience leads to the next level, with what that brings.
    // Within the change that takes it from somewhere else, so that nothing is lost or doubled when the server
    // ends just then:
    //
    //     players.Change(id, mailbox, [&](Mailbox& box, Player& player) {
    //         messages = Players::Give(player, box.mails[0].resources, box.mails[0].item_rewards);
    //         box.mails[0].state = MailState::taken;
    //     });
    static Messages Give(Player& player, std::span<const S2C_UserResourcesVO> resources,
                         std::span<const S2C_ItemReward> items);

    // Items that are no things. Whoever keeps how much the player has of one adds what he was given.
    static constexpr int32_t energy = 100822, story_stamina = 100853;
    static int32_t TakeRefill(Player& player, int32_t item);

  private:
    friend class Changes;
    struct Saved {
        std::string secret;  // that passes are signed with
        std::vector<Player> players;
        Changes::Texts common;  // JSON of each record, by its name

        static const tolvi::RecordType Type;
    };

    // While it lives, nobody else changes the file, and `saved_` is what it holds.
    class Turn;
    struct Close {
        void operator()(std::FILE* file) const { std::fclose(file); }
    };

    // With this record alone: the others may be long.
    Changes::Texts FindCommon(const std::string& name) const;

    std::unique_lock<std::mutex> Lock() const;
    // With the mutex held.
    void Load() const;
    void Save();
    Player* PlaceOf(int32_t id) const;
    // The same, but for those who are gone.
    Player* At(int32_t id) const;
    Player* WithPhone(const std::string& phone) const;
    std::string SignatureOf(int32_t id) const;
    // Whose pass it is, if it's no forgery; null for nobody's.
    Player* Signed(std::string_view pass) const;
    Player& Add(const std::string& account);
    Player Newcomer(int32_t id) const;

    const std::string file_;
    NewPlayer start_;
    std::vector<PlayerLevel> levels_;
    mutable std::mutex mutex_;
    std::atomic<std::thread::id> changing_;  // the thread of the change that is under way
    mutable Saved saved_;                    // players by id, without gaps
    // The file as it was read or written last. Whoever changes it puts another one in its place.
    mutable std::unique_ptr<std::FILE, Close> seen_;
};

}  // namespace game
