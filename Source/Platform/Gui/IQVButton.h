#pragma once

#include "Platform/Gui/IQVText.h"

// A picture, a text or both, to be clicked. Its looks follow its state.
struct IQVButton : ComExtension<IQVButton, IQVText>
{
    static constexpr GUID iid = "{70551436-19C4-4F25-BFC8-322D86AE1A9C}"_guid;

    // Bits of the state.
    static constexpr uint32_t Hovered = 1;
    static constexpr uint32_t Pressed = 2;
    static constexpr uint32_t Chosen = 4;

    IQVButton();

    // An empty path takes the picture away.
    void SetPicture(std::u16string_view path);
    void SetImage(TexturePtr image);
    void SetContentOffset(int32_t x, int32_t y);
    void SetState(uint32_t state);
    uint32_t GetState() const;
    // A careful button takes no second click of a double click: the first one may have changed what the
    // button does.
    bool IsCareful() const { return m_isCareful; }

    bool SetAttribute(std::string_view name, std::u16string_view value) override;

protected:
    bool Act(QVMessage& message) override;
    // By pointer or key.
    virtual void OnClick();

private:
    bool m_isCareful = false;
};

// Stays down when it is pushed, until it is released by the next push or by code.
struct IQVPushButton : ComExtension<IQVPushButton, IQVButton>
{
    static constexpr GUID iid = "{ADB2C5FF-9780-4A49-BEC7-BA0C082FD5EF}"_guid;

    bool IsPushed() const;
    // Raises no event.
    void SetPushed(bool pushed);

protected:
    void OnClick() override;
};

// Check boxes of one group exclude each other.
struct IQVCheckBox : ComExtension<IQVCheckBox, IQVButton>
{
    static constexpr GUID iid = "{A51E769A-A00A-4164-93C4-E4042A97B3ED}"_guid;

    IQVCheckBox();

    bool IsChecked() const;
    // Raises no event.
    void SetChecked(bool checked);

    bool SetAttribute(std::string_view name, std::u16string_view value) override;

protected:
    void OnClick() override;

private:
    std::u16string m_group;
};

// A button with a second area that opens a list.
struct IQVComboButton : ComExtension<IQVComboButton, IQVButton>
{
    static constexpr GUID iid = "{43A46F88-100E-47B9-A23E-9CD5D2D59069}"_guid;

protected:
    bool Act(QVMessage& message) override;
    void Draw(QVPainter& painter) override;

private:
    bool IsDropDown(POINT screen) const;
};
