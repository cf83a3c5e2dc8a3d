#pragma once

#include "Platform/Com/ComClass.h"
#include "VUdod/Include/ZR/Core/IZRKeyValueDB.h"

#include <QSqlDatabase>
#include <QSqlError>
#include <QVariant>

// Stored values, in one database below the user's data folder. A damaged one is put aside, and a new one
// begun.
class HostStore final : public ComClass<IZRKeyValueDB>
{
public:
    ~HostStore() override;

    ComPtr<IZRKeyValueDomain> OpenDomain(std::u16string_view name) override;

private:
    class Domain;

    void Open();
    void BeginAnew();
    bool Run(const QString& statement, const QVariantList& values, QVariant* found = nullptr);
    QSqlError Try(const QString& statement, const QVariantList& values, QVariant* found);

    QSqlDatabase m_database;
    bool m_isNew = false; // begun in place of a damaged one
};
