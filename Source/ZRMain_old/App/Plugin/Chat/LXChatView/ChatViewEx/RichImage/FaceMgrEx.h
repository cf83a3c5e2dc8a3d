#pragma once

#include "Platform/Core/Geometry.h"

#include <map>
#include <string>

struct TFACE
{
    // The size of faces in units. The files are larger, to be sharp at every density.
    static constexpr SIZE size{24, 24};
    static std::u16string PathOf(int32_t number);

    std::u16string name;
    std::u16string path;
    int32_t number;
};

// The faces that the program brings along, numbered from 0.
class CFaceMgrEx
{
public:
    void LoadFaces();
    // A face with the same name is replaced.
    void AddFace(int32_t number, std::u16string_view name, std::u16string_view path);
    // Null when there is none.
    const TFACE* FindFace(int32_t number) const;
    size_t GetCount() const { return m_faces.size(); }

private:
    std::map<std::u16string, TFACE> m_faces;
};
