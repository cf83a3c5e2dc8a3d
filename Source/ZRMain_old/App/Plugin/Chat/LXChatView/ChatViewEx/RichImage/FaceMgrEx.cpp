#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichImage/FaceMgrEx.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/StringTable.h"

std::u16string TFACE::PathOf(int32_t number) { return Format(u"platformRes:Face\\%d.png", number); }

void CFaceMgrEx::LoadFaces()
{
    const std::u16string names = KZLoadString(u"IDS_FACE_NAME") + u',';
    int32_t number = 0;
    for (size_t start = 0, end; (end = names.find(u',', start)) != names.npos; start = end + 1, ++number)
        AddFace(number, names.substr(start, end - start), TFACE::PathOf(number));
}

void CFaceMgrEx::AddFace(int32_t number, std::u16string_view name, std::u16string_view path)
{
    m_faces[std::u16string(name)] = {std::u16string(name), std::u16string(path), number};
}

const TFACE* CFaceMgrEx::FindFace(int32_t number) const
{
    for (const auto& [name, face] : m_faces)
        if (face.number == number)
            return &face;
    return nullptr;
}
