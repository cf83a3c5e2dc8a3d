#include "Platform/Gui/IQVImage.h"

#include "Platform/Graphics/Private/TextureData.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/Painter.h"
#include "Platform/Gui/Private/Values.h"

struct QVImageState
{
    TexturePtr texture;
    bool grey = false;
};

IQVImage::IQVImage() : m_image(std::make_unique<QVImageState>()) { QVNode::Of(*this).solid = true; }
IQVImage::~IQVImage() = default;

void IQVImage::SetPicture(std::u16string_view path) { SetImage(MakeTexture(Picture::Load(path))); }
void IQVImage::SetImage(TexturePtr image)
{
    m_image->texture = std::move(image);
    QVNode& node = QVNode::Of(*this);
    node.Redraw(node.Box());
    node.ContentChanged();
}
void IQVImage::SetGrey(bool grey)
{
    m_image->grey = grey;
    Redraw();
}

bool IQVImage::SetAttribute(std::string_view name, std::u16string_view value)
{
    if (name != "picture")
        return IQVControl::SetAttribute(name, value);
    SetPicture(value);
    return true;
}

SIZE IQVImage::CalcSize(int32_t, int32_t) { return GetTextureSize(m_image->texture); }

void IQVImage::Draw(QVPainter& painter)
{
    if (m_image->texture)
        painter.DrawPicture(painter.Box(), *m_image->texture, m_image->grey);
}
