#pragma once

#include "Platform/Core/Data.h"

// Reads an XML file as a record: attributes become texts, and the child elements of one name a list of
// records under that name, in the order of the file. Null when the file is missing or broken.
ComPtr<IKZData> LoadXmlRecord(std::u16string_view path);
