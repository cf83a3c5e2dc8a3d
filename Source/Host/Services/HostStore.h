#pragma once

#include "Platform/Com/ComClass.h"
#include "VUdod/Include/ZR/Core/IZRKeyValueDB.h"

#include <QSqlDatabase>
#include <QVariant>

// Stored values, in one database below the user's data folder.
class HostStore final : public ComClass<IZRKeyValueDB>
{
public:
    ~HostStore() override;

    ComPtr<IZRKeyValueDomain> OpenDomain(std::u16string_view name) override;

private:
    class Domain;

    void Open();
    bool Run(const QString& statement, const QVariantList& values, QVariant* found = nullptr);

    QSqlDatabase m_database;
};
