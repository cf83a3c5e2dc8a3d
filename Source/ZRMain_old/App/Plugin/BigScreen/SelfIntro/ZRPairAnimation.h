#pragma once

// Fades two guests in, and then keeps something moving between them.
class ZRPairAnimation
{
public:
    virtual ~ZRPairAnimation() = default;

    virtual void Start() = 0;
    // Everything is back where a start expects it, and no timer runs.
    virtual void Stop() = 0;
};
