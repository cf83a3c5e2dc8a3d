#pragma once

#include "Platform/Gui/IQVElement.h"

struct QVImageState;

// Shows a picture, stretched to its size. Without a size of its own, it takes the picture's.
struct IQVImage : ComExtension<IQVImage, IQVControl>
{
    static constexpr GUID iid = "{A280366E-B916-4930-9027-24D7F60134F3}"_guid;

    IQVImage();
    ~IQVImage() override;

    // An empty path takes the picture away.
    void SetPicture(std::u16string_view path);
    void SetImage(TexturePtr image);
    void SetGrey(bool grey);

    bool SetAttribute(std::string_view name, std::u16string_view value) override;

protected:
    SIZE CalcSize(int32_t width, int32_t height) override;
    void Draw(QVPainter& painter) override;

private:
    const std::unique_ptr<QVImageState> m_image;
};
