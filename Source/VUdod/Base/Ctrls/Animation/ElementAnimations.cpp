/*
 * Translates the value of an animation into a property of an element, by interpolating between a
 * start and an end. Rotation instead scales its angles, and passes them on through a transform
 * that it keeps.
 */
#include "VUdod/Base/Ctrls/Animation/ElementAnimations.h"

static int32_t Between(int32_t start, int32_t end, float value)
{
    // The value may lie outside 0 to 1, as some curves swing past their end: from 100 to 200, a
    // value of 1.25 gives 225.
    return int32_t(float(start) + float(end - start) * value);
}

void QVAlphaAnimationDelegate::Apply(IQVElement& element, float value)
{
    element.SetAlpha(uint8_t(Between(0, m_alpha, value)));
}

void QVAlphaSpanAnimationDelegate::Apply(IQVElement& element, float value)
{
    element.SetAlpha(uint8_t(Between(m_start, m_end, value)));
}

void QVMoveAnimationDelegate::Apply(IQVElement& element, float value)
{
    element.SetPos(Between(m_start.x, m_end.x, value), Between(m_start.y, m_end.y, value));
}

void QVRectChangeAnimationDelegate::Apply(IQVElement& element, float value)
{
    // The edges move independently, so the rectangle can travel and change its size at once.
    element.SetRect({Between(m_start.left, m_end.left, value), Between(m_start.top, m_end.top, value),
                     Between(m_start.right, m_end.right, value),
                     Between(m_start.bottom, m_end.bottom, value)});
}

void QVRotationAnimationDelegate::Reset()
{
    // Emptying the transform is not all: the element is given it again, as after each change in
    // Apply.
    m_transform->Reset();
    if (GetElement())
        GetElement()->SetTransform(m_transform);
}

void QVRotationAnimationDelegate::Apply(IQVElement& element, float value)
{
    // A negative turn about the z axis shows only from this angle on, so it begins there.
    constexpr float least = -4.2f;
    // With an angle of -10, a value of 0.2 gives -2, which becomes -4.2; a value of 0.5 gives -5,
    // which stays. Zero and positive angles pass unchanged.
    const float z = m_angles.z * value;
    m_transform->SetAngles(m_angles.x * value, m_angles.y * value, z < 0 && z > least ? least : z);
    element.SetTransform(m_transform);
}
