#pragma once

#include "Platform/Com/ComClass.h"

// How an element is turned about its middle, in degrees about each axis. A new one turns nothing.
class IQVTransform final : public ComSelf<IQVTransform>
{
public:
    static constexpr GUID iid = "{160F3D68-DBCF-445A-9404-ACC8632CDA56}"_guid;

    struct Angles
    {
        float x = 0;
        float y = 0;
        float z = 0;

        bool operator==(const Angles&) const = default;
    };

    void Reset() { m_angles = {}; }
    void SetAngles(float x, float y, float z) { m_angles = {x, y, z}; }
    const Angles& GetAngles() const { return m_angles; }

private:
    Angles m_angles;
};
