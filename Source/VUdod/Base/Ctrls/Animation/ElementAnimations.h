/*
 * Connects animations to elements. On a step, the base class fetches the current value and hands
 * it to Apply of the derived class, which sets the alpha, position, rectangle or transform. The
 * end points are read anew on each step, so they must be set before the first one, and a change
 * during the run takes effect at the next. The delegate holds a reference to its element.
 */
#pragma once

#include "Platform/Graphics/IQVTransform.h"
#include "Platform/Gui/IQVElement.h"
#include "VUdod/Base/Ctrls/Animation/Animation.h"

// Each of these delegates animates one property of an element. Fractions are cut off, never rounded.
class QVAnimationDelegate : public AnimationDelegate
{
public:
    explicit QVAnimationDelegate(IQVElement* element) : m_element(element) {}
    void SetElement(IQVElement* element) { m_element = element; }

    void OnAnimationStep(Animation* animation) final
    {
        // The local reference keeps the element alive until Apply returns, even if SetElement is
        // called in the meantime. Without an element, the step does nothing.
        const ComPtr<IQVElement> held = m_element;
        if (held)
            Apply(*held, animation->GetCurrentValue());
    }

protected:
    // The value is 0 to 1 for plain curves, but swinging ones go beyond both or either of these.
    virtual void Apply(IQVElement& element, float value) = 0;
    IQVElement* GetElement() const { return m_element; }

private:
    ComPtr<IQVElement> m_element;
};

// Fades the element in, from transparent to the given alpha.
class QVAlphaAnimationDelegate final : public QVAnimationDelegate
{
public:
    using QVAnimationDelegate::QVAnimationDelegate;
    void SetAlpha(uint8_t alpha) { m_alpha = alpha; }

protected:
    void Apply(IQVElement& element, float value) override;

private:
    uint8_t m_alpha = 0;
};

// Unlike QVAlphaAnimationDelegate, this can begin at any alpha, and so fade out as well: from 255
// to 0, a value of 0.5 gives 127.
class QVAlphaSpanAnimationDelegate final : public QVAnimationDelegate
{
public:
    using QVAnimationDelegate::QVAnimationDelegate;
    void SetStartAlpha(uint8_t alpha) { m_start = alpha; }
    void SetEndAlpha(uint8_t alpha) { m_end = alpha; }

protected:
    void Apply(IQVElement& element, float value) override;

private:
    uint8_t m_start = 0;
    uint8_t m_end = 0;
};

class QVMoveAnimationDelegate final : public QVAnimationDelegate
{
public:
    using QVAnimationDelegate::QVAnimationDelegate;
    // Start and end are positions as SetPos takes them, not distances from where the element is.
    void SetStartPos(POINT pos) { m_start = pos; }
    void SetEndPos(POINT pos) { m_end = pos; }

protected:
    void Apply(IQVElement& element, float value) override;

private:
    POINT m_start;
    POINT m_end;
};

class QVRectChangeAnimationDelegate final : public QVAnimationDelegate
{
public:
    using QVAnimationDelegate::QVAnimationDelegate;
    void SetStartRect(const RECT& rect) { m_start = rect; }
    void SetEndRect(const RECT& rect) { m_end = rect; }

protected:
    void Apply(IQVElement& element, float value) override;

private:
    RECT m_start;
    RECT m_end;
};

// Turns the element from no rotation, at a value of 0, to the given angles, at 1.
class QVRotationAnimationDelegate final : public QVAnimationDelegate
{
public:
    using QVAnimationDelegate::QVAnimationDelegate;
    void SetAngles(float x, float y, float z) { m_angles = {x, y, z}; }
    // Turns the element back to where it was before the animation.
    void Reset();

protected:
    void Apply(IQVElement& element, float value) override;

private:
    IQVTransform::Angles m_angles;
    // One transform serves all steps: Apply overwrites its angles instead of making a new one.
    ComPtr<IQVTransform> m_transform = Make<IQVTransform>();
};
