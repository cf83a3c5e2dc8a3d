#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

// A page of the people in a room: those with a role first, then the others. Pushes keep the page current.
struct ZRVisitorPage
{
    // An empty page takes the uids as the server lists them, without 0 and each once.
    void Fill(std::span<const uint64_t> listed, size_t listedRoleCount);
    // A uid is on the page only once. Somebody without a role is added only while there is room.
    void Add(uint64_t uid, bool hasRole);
    bool Remove(uint64_t uid);
    // Call this when the record of somebody on the page has changed.
    void Change(uint64_t uid, bool hasRole);

    bool Contains(uint64_t uid) const;
    std::span<uint64_t> RoleHolders() { return std::span(uids).first(roleCount); }
    std::span<uint64_t> Others() { return std::span(uids).subspan(roleCount); }

    // How many pages the room has.
    uint32_t Count() const { return totalCount && pageSize ? (totalCount - 1) / pageSize + 1 : 0; }

    uint32_t no = 0; // from 1; 0 while none is held
    uint32_t totalCount = 0;
    uint32_t pageSize = 0;
    uint32_t refreshInterval = 0; // seconds
    uint32_t stamp = 0;           // the server raises it with every change of the room's members
    uint64_t arrived = 0;         // milliseconds of the clock
    uint32_t recordsError = 0;    // why records of people on it could not be had
    bool isShown = false;         // not before the first records have come
    size_t roleCount = 0;
    std::vector<uint64_t> uids;
};
