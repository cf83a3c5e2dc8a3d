#pragma once

#include "ZRMain_old/App/Include/IZRUinGetter.h"

#include <vector>

// Adds users of the room as contacts in the messenger, which knows people by their account numbers.
class ZRAddFriend
{
public:
    ZRAddFriend();
    ~ZRAddFriend();

    // Opens the messenger as soon as both account numbers are known, the user's and the own.
    void AddFriend(uint64_t uid);

private:
    void OnUin(uint64_t uid, uint32_t uin);
    void AddContact(uint32_t uin);

    uint32_t m_selfUin = 0;
    std::vector<uint32_t> m_waiting; // contacts to add once the own number is known
    SinkPtr<IKZZRUinGetterSink> m_uins;
};
