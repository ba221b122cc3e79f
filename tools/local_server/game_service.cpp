#include "tools/local_server/game_service.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <utility>

#include "base/serialization/byte_buf.h"
#include "base/utils.h"
#include "engine/core/deferred_free.h"
#include "engine/core/error.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "net/messages/account.h"
#include "net/messages/message_catalogue.h"

namespace game {

namespace {

Said PlaysElsewhere() {
    constexpr int32_t signed_in_elsewhere = 2;
    return Say(S2C_MESSAGE_TYPE::KICK_ERROR, {.error_code = signed_in_elsewhere});
}

std::string NameOf(int32_t request) {
    const MessageType* type = MessageCatalogue::requests.Find(request);
    return engine::Concat(request, ' ', type ? type->name : "(unknown)");
}

}  // namespace

GameService::GameService(Players& players, Push push, std::span<const ServerFeature* const> features)
    : rooms(*this), players_(players), push_(std::move(push)), features_(features) {
    for (const ServerFeature* feature : features_) {
        for (const ServerAnswer& row : feature->answers) {
            if (!answers_.emplace(row.request, &row).second) {
                engine::Throw(engine::ErrorKind::Argument,
                              engine::Concat("two rows answer the request ", NameOf(row.request)));
            }
        }
    }
    static constexpr ServerAnswer by_default = {
        0, Who::Players, [](const Asked& asked) -> Messages { return {SayDefault(asked.message.type)}; }};
    for (const ServerFeature* feature : features_) {
        for (const int32_t request : feature->defaults) answers_.emplace(request, &by_default);
    }
}

int32_t GameService::NextSeed() {
    constexpr int32_t highest = 99'999;
    return std::exchange(seed, seed % highest + 1);
}

Messages GameService::Answer(const far_end::GameServer::Message& message) {
    asking_ = message.connection;
    Messages messages;
    // An answer that throws must not end the server.
    engine::Guard("an answer", [&] { messages = AnswerOne(message); });
    asking_ = 0;
    for (Said& told : std::exchange(told_asker_, {})) messages.push_back(std::move(told));
    return messages;
}

Messages GameService::AnswerOne(const far_end::GameServer::Message& message) {
    try {
        tolvi::ByteBuf buffer(message.content, tolvi::ByteBuf::Content::Borrowed);
        C2S_Message_VO request;
        request.read(buffer);
        Account& account = accounts_[message.connection];
        const int32_t& player = account.player;
        // On the start screen he may just have set a new password, or still have the token of a session that
        // has ended: he signs in next.
        const bool may_sign_in =
            request.type == C2S_MESSAGE_TYPE::PING || request.type == C2S_MESSAGE_TYPE::LOGIN;
        const bool is_valid = player > 0 ? account.session.pass == players_.PassFor(player)
                                         : player < 0 || ComeBack(message.connection, request.token);
        if (!is_valid && !(may_sign_in && (player == 0 || account.is_at_door))) {
            account = {sent_away};
            return {PlaysElsewhere()};
        }
        if (player > 0) HearOf(account);
        const auto row = answers_.find(request.type);
        if (row == answers_.end()) {
            engine::LogInfo("nobody answers the request ", NameOf(request.type));
        } else if (player <= 0 && row->second->who != Who::Anybody) {
            engine::LogWarning("somebody who hasn't signed in sends ", NameOf(request.type));
        } else if (row->second->who == Who::Developers && !for_developers) {
            engine::LogWarning("only developers may send ", NameOf(request.type));
        } else {
            return row->second->answer({*this, players_, message.connection, std::max(player, 0), request});
        }
    } catch (const engine::Error& error) {
        engine::LogWarning("a request that makes no sense: ", error.what());
    }
    return {};
}

void GameService::Tick(Clock::time_point now, Clock::duration longest) {
    // If the server itself was suspended, that time doesn't count as silence of the players.
    constexpr std::chrono::seconds longest_step(1);
    if (const Clock::duration step = now - now_; step > longest_step) {
        for (auto& [player, heard] : heard_) heard += step - longest_step;
    }
    now_ = now;
    rooms.relay.Tick(now);
    engine::DeferredFree::Rest();  // else the battles that the server fights keep their memory
    for (const auto& [connection, hear] : inner_) {
        if (const auto account = accounts_.find(connection);
            account != accounts_.end() && account->second.player > 0 && !account->second.is_at_door)
            heard_[account->second.player] = now_;
    }
    for (const ServerFeature* feature : features_) {
        if (feature->tick) engine::Guard("what is due", [&] { feature->tick(*this); });
    }
    if (soon_.empty() && now_ >= next_look_) {
        next_look_ = now_ + std::chrono::seconds(2);
        for (const int32_t player : Online()) DoSoon([this, player] { LookAfter(player); });
    }
    const auto begin = Clock::now();
    while (!soon_.empty()) {
        const std::function<void()> piece = std::move(soon_.front());
        soon_.pop_front();
        engine::Guard("what was put off", piece);
        if (Clock::now() - begin >= longest) break;
    }
}

void GameService::LookAfter(int32_t player) {
    if (!IsOnline(player)) return;
    const Asked asked = For(player);
    for (const ServerFeature* feature : features_) {
        if (feature->look_after) engine::Guard("looking after a player", [&] { feature->look_after(asked); });
    }
}

std::chrono::milliseconds GameService::Pause() const {
    return soon_.empty() ? rooms.relay.Pause() : std::chrono::milliseconds(0);
}

int GameService::Connect(std::function<void(const Said& message)> hear) {
    inner_[--last_inner_] = std::move(hear);
    return last_inner_;
}

void GameService::Part(int connection) {
    accounts_.erase(connection);
    inner_.erase(connection);
}

int32_t GameService::OwnerOf(int connection, std::span<const uint8_t> next) const {
    const auto account = accounts_.find(connection);
    if (account != accounts_.end()) return account->second.player;
    if (next.empty()) return 0;
    try {
        tolvi::ByteBuf buffer({next.data(), next.size()}, tolvi::ByteBuf::Content::Borrowed);
        std::string token;
        buffer.Read(token);
        return players_.Owner(Session::Of(token).pass).value_or(0);
    } catch (const engine::Error&) {
        return 0;  // its answer tells why
    }
}

void GameService::AnswerUnasked(int32_t player, int32_t request) {
    const auto row = answers_.find(request);
    if (row == answers_.end()) return;
    for (const Said& message : row->second->answer(For(player))) Tell(player, message);
}

void GameService::SaveTogether(const std::function<void()>& changes) {
    if (when_saved_) return changes();  // part of more
    when_saved_.emplace();
    try {
        players_.Together(changes);
    } catch (...) {
        when_saved_.reset();
        throw;
    }
    const std::vector<std::function<void()>> deeds = std::move(*when_saved_);
    when_saved_.reset();
    for (const std::function<void()>& deed : deeds) engine::Guard("what follows a change", deed);
}

void GameService::WhenSaved(std::function<void()> deed) {
    if (!when_saved_) return deed();
    when_saved_->push_back(std::move(deed));
}

void GameService::DoOnceIn(int64_t period, std::string_view deed, const std::function<void()>& work) {
    auto last = done_.find(deed);
    if (last == done_.end()) last = done_.try_emplace(std::string(deed)).first;
    if (last->second.period == period || now_ < last->second.next_try) return;
    last->second.next_try = now_ + std::chrono::minutes(1);
    work();
    last->second = {.period = period};
}

void GameService::Tell(int32_t player, const Said& message) {
    if (when_saved_) return WhenSaved([this, player, message] { Tell(player, message); });
    for (const auto& [connection, account] : accounts_) {
        if (account.player != player || player <= 0 || account.is_at_door) continue;
        if (connection == asking_) {
            told_asker_.push_back(message);
        } else if (const auto inner = inner_.find(connection); inner != inner_.end()) {
            inner->second(message);
        } else if (push_) {
            push_(connection, message);
        }
    }
}

GameService::Clock::duration GameService::SilenceOf(int32_t player) const {
    const auto heard = heard_.find(player);
    return heard == heard_.end() ? Clock::duration::max() : now_ - heard->second;
}

bool GameService::IsHeard(int32_t player) const {
    constexpr std::chrono::seconds longest_silence(5);
    return SilenceOf(player) < longest_silence;
}

GameService::Clock::duration GameService::TimeAtDoor(int32_t player) const {
    const auto since = at_door_.find(player);
    return since == at_door_.end() ? Clock::duration::zero() : now_ - since->second;
}

bool GameService::IsOnline(int32_t player) const {
    return IsHeard(player) && !at_door_.contains(player);
}

bool GameService::Allows(std::string_view deed, int32_t player, int most, Clock::duration pause) {
    auto paces = paces_.find(deed);
    if (paces == paces_.end()) paces = paces_.try_emplace(std::string(deed), most, pause).first;
    return paces->second.Take(player, now_);
}

std::vector<int32_t> GameService::Online() const {
    std::vector<int32_t> players;
    for (const auto& [player, heard] : heard_) {
        if (IsOnline(player)) players.push_back(player);
    }
    return players;
}

Asked GameService::For(int32_t player) {
    static const C2S_Message_VO nothing;
    return {*this, players_, 0, player, nothing};
}

GameService::Session GameService::Session::Of(std::string_view token) {
    const size_t end = std::min(token.find(mark), token.size());
    Session session{std::string(token.substr(0, end))};
    if (end < token.size()) engine::ParseNumber(token.substr(end + 1), session.number);
    return session;
}

int64_t GameService::NextSession() {
    // Later ones have higher numbers, also when the server has been started anew.
    return last_session_ = std::max(last_session_ + 1, tolvi::Utils::GetCurrentMillisecond());
}

std::string GameService::StartOn(int connection) {
    Account& account = accounts_.at(connection);
    // He has started on another device since he has signed in here.
    if (account.session.number < sessions_[account.player]) account.session.number = NextSession();
    return engine::Concat(account.session.pass, Session::mark, account.session.number);
}

void GameService::SignIn(int connection, int32_t player) {
    Account& account = accounts_[connection];
    // A client that signs in once more, as its connection broke on the way into the hall, may keep its token.
    const int64_t session = account.player == player ? account.session.number : NextSession();
    account = {player, {players_.PassFor(player), session}, now_, true};
    HearOf(account);
}

bool GameService::ComeBack(int connection, std::string_view token) {
    const Session session = Session::Of(token);
    const std::optional<int32_t> player = players_.Owner(session.pass);
    if (!player) return session.number == 0;  // hasn't signed in yet; else there is a new password
    const int64_t latest = sessions_[*player];
    if (session.number < latest) return false;
    accounts_[connection] = {*player, session, now_, session.number > latest};
    LetIn(connection);
    return true;
}

void GameService::LetIn(int connection) {
    Account& own = accounts_.at(connection);
    if (!own.is_at_door) return;
    // What comes late over a connection that this client has lost doesn't end its new one.
    if (std::exchange(sessions_[own.player], own.session.number) != own.session.number) {
        Tell(own.player, PlaysElsewhere());
        for (auto& [other, account] : accounts_) {
            if (account.player == own.player && !account.is_at_door) account = {sent_away};
        }
    }
    own.is_at_door = false;
    HearOf(own);
    rooms.SignIn(own.player);
}

void GameService::HearOf(const Account& account) {
    const int32_t player = account.player;
    if (!account.is_at_door) {
        at_door_.erase(player);
    } else if (!at_door_.contains(player)) {
        // The end of a connection may be known late: has he said anything on another one since he is here?
        const bool plays_elsewhere =
            heard_[player] > account.since || std::ranges::any_of(accounts_, [player](const auto& other) {
                return other.second.player == player && !other.second.is_at_door;
            });
        if (plays_elsewhere) return;
        at_door_[player] = now_;
        rooms.SignIn(player);
    }
    heard_[player] = now_;
}

bool GameService::IsLatest(int connection) const {
    const auto own = accounts_.find(connection);
    // Those inside the server count down.
    return own == accounts_.end() || std::ranges::none_of(accounts_, [&](const auto& other) {
               return other.second.player == own->second.player && !other.second.is_at_door &&
                      std::abs(other.first) > std::abs(connection);
           });
}

Messages GameService::Collect(Messages (*ServerFeature::*what)(const Asked&), const Asked& asked) const {
    Messages all;
    for (const ServerFeature* feature : features_) {
        if (!(feature->*what)) continue;
        // A feature that throws must not keep the player out of the game.
        engine::Guard("a welcome", [&] {
            Messages messages = (feature->*what)(asked);
            std::move(messages.begin(), messages.end(), std::back_inserter(all));
        });
        send_frames();
    }
    return all;
}

}  // namespace game
