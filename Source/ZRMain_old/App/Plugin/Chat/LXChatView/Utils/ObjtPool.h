#pragma once

#include "Platform/Core/Log.h"

#include <deque>
#include <memory>

// Objects that have been given back, to be used again as they are.
template <class Object>
class CObjtPool
{
public:
    // The one that has waited longest, else a new one.
    std::unique_ptr<Object> GetObject()
    {
        m_isClear = false;
        if (m_free.empty())
            return std::make_unique<Object>();
        std::unique_ptr<Object> object = std::move(m_free.front());
        m_free.pop_front();
        return object;
    }
    void FreeObject(std::unique_ptr<Object> object)
    {
        if (object && m_isClear)
            Util::Log::Write(Util::Log::Failure, u"CObjtPool", u"Free object, but already clear.");
        else if (object)
            m_free.push_back(std::move(object));
    }
    void Clear()
    {
        m_free.clear();
        m_isClear = true;
    }

private:
    std::deque<std::unique_ptr<Object>> m_free;
    bool m_isClear = true;
};
