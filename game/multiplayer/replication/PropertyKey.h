#pragma once

#include <optional>
#include <string>
#include <type_traits>

#include "game/multiplayer/replication/NetUtils.h"

/// The name of a shared property together with its type; Properties.h has them all. Enumerations travel by
/// their names, flags as 0 and 1. What is missing or of another kind reads as none: any player can write
/// anything.
template <class T>
class PropertyKey {
public:
    using Entry = ValueTable::value_type;

    constexpr PropertyKey(const char* name) : name(name) {}

    const char* const name;

    std::optional<T> In(const ValueTable& properties) const { return ReadAs(properties, name); }
    /// A table of changes has it, also as taken away.
    bool IsIn(const ValueTable& changes) const { return changes.contains(name); }

    // For tables that write several at once.
    Entry Is(const T& value) const { return {name, Packed(value)}; }
    Entry IsGone() const { return {name, {}}; }

    static std::optional<T> ReadAs(const ValueTable& properties, const std::string& key) {
        if constexpr (std::is_same_v<T, bool>) {
            const std::optional<int> flag = NetUtils::Read<int>(properties, key);
            return flag == 0 || flag == 1 ? std::optional(flag == 1) : std::nullopt;
        } else if constexpr (std::is_enum_v<T>) {
            return NetUtils::Read<std::string>(properties, key) ? NetUtils::Read<T>(properties, key)
                                                                : std::nullopt;
        } else {
            return NetUtils::Read<T>(properties, key);
        }
    }
    static Value Packed(const T& value) {
        if constexpr (std::is_same_v<T, bool>)
            return value ? 1 : 0;
        else if constexpr (std::is_enum_v<T>)
            return std::string(NameOf(value));
        else
            return value;
    }
};

/// Of the room that this player is in.
template <class T>
class RoomKey : public PropertyKey<T> {
public:
    using PropertyKey<T>::PropertyKey;

    std::optional<T> Read() const { return this->In(NetUtils::RoomProperties()); }
    void Write(const T& value) const { NetUtils::SetRoomCustomProperty(this->name, this->Packed(value)); }
    void Clear() const { NetUtils::SetRoomCustomProperty(this->name, {}); }
};

/// Players write their own, the master anybody's.
template <class T>
class PlayerKey : public PropertyKey<T> {
public:
    using PropertyKey<T>::PropertyKey;

    std::optional<T> Of(const RoomPlayer& player) const { return this->In(player.properties); }
    void Write(const RoomPlayer& player, const T& value) const {
        NetUtils::SetPlayerCustomProperty(player, this->name, this->Packed(value));
    }
    void Clear(const RoomPlayer& player) const { NetUtils::SetPlayerCustomProperty(player, this->name, {}); }
};

/// A part of a bot's record, which the room holds: "Team" of bot 2 is "Bot2Team".
template <class T>
class BotKey {
public:
    constexpr BotKey(const char* part) : part(part) {}

    std::string Name(int botId) const { return "Bot" + std::to_string(botId) + part; }
    std::optional<T> In(const ValueTable& room, int botId) const {
        return PropertyKey<T>::ReadAs(room, Name(botId));
    }
    std::optional<T> Of(int botId) const { return In(NetUtils::RoomProperties(), botId); }
    void Write(int botId, const T& value) const {
        NetUtils::SetRoomCustomProperty(Name(botId), PropertyKey<T>::Packed(value));
    }
    ValueTable::value_type Is(int botId, const T& value) const {
        return {Name(botId), PropertyKey<T>::Packed(value)};
    }

private:
    const char* const part;
};
