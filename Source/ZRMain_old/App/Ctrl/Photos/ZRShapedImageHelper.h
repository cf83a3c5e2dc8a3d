#pragma once

#include "ZRMain_old/App/Ctrl/NetImageCtrlHelper.h"

// A picture from the network that fills its element without being distorted, cut to the outline of another.
class ZRShapedImageHelper : public NetImageCtrlHelper
{
public:
    explicit ZRShapedImageHelper(std::u16string_view shape) : m_shape(shape) {}

protected:
    TexturePtr Compose(const TexturePtr& picture) override;

private:
    const std::u16string m_shape;
};
