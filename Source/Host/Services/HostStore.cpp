#include "Host/Services/HostStore.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Paths.h"

#include <QSqlError>
#include <QSqlQuery>

class HostStore::Domain final : public ComClass<IZRKeyValueDomain>
{
public:
    Domain(HostStore* store, std::u16string_view name)
        : m_store(store),
          m_name(QString::fromStdU16String({name.begin(), name.end()}))
    {
    }

    bool SetInt(std::string_view name, int32_t value) override { return Set(name, value); }
    bool SetText(std::string_view name, std::u16string_view value) override
    {
        return Set(name, QStringView(value).toString());
    }
    int32_t GetInt(std::string_view name, int32_t missing) override
    {
        const QVariant value = Get(name);
        return value.typeId() == QMetaType::LongLong ? int32_t(value.toLongLong()) : missing;
    }
    std::u16string GetText(std::string_view name) override
    {
        const QVariant value = Get(name);
        return value.typeId() == QMetaType::QString ? value.toString().toStdU16String() : std::u16string();
    }

private:
    bool Set(std::string_view name, const QVariant& value)
    {
        return m_store->Run("INSERT OR REPLACE INTO entries VALUES (?, ?, ?)", {m_name, Key(name), value});
    }
    QVariant Get(std::string_view name)
    {
        QVariant value;
        m_store->Run("SELECT value FROM entries WHERE domain = ? AND name = ?", {m_name, Key(name)}, &value);
        return value;
    }
    static QString Key(std::string_view name)
    {
        return QString::fromUtf8(name.data(), qsizetype(name.size()));
    }

    const ComPtr<HostStore> m_store;
    const QString m_name;
};

ComPtr<IZRKeyValueDomain> HostStore::OpenDomain(std::u16string_view name)
{
    if (!m_database.isValid())
        Open();
    if (!m_database.isOpen())
        return nullptr;
    return Make<Domain>(this, name);
}

void HostStore::Open()
{
    static int lastNumber = 0;
    const std::u16string folder = FS::GetAppDataFolder() + u"/Corvane/ZR";
    FS::CreateDirectory(folder);
    m_database = QSqlDatabase::addDatabase("QSQLITE", "store" + QString::number(++lastNumber));
    m_database.setDatabaseName(QString::fromStdU16String(folder + u"/Values.db"));
    if (!m_database.open())
        return;
    // Each value is written at once, and what is written survives the process; only a power failure may take
    // the last ones.
    const bool isReady = Run("PRAGMA journal_mode = WAL", {}) && Run("PRAGMA synchronous = NORMAL", {}) &&
                         Run("CREATE TABLE IF NOT EXISTS entries "
                             "(domain, name, value, PRIMARY KEY (domain, name)) WITHOUT ROWID",
                             {});
    if (!isReady)
        m_database.close();
}

HostStore::~HostStore()
{
    const QString name = m_database.connectionName();
    m_database = {};
    QSqlDatabase::removeDatabase(name);
}

bool HostStore::Run(const QString& statement, const QVariantList& values, QVariant* found)
{
    QSqlQuery query(m_database);
    query.setForwardOnly(true);
    query.prepare(statement);
    for (const QVariant& value : values)
        query.addBindValue(value);
    if (!query.exec())
    {
        Util::Log::Write(Util::Log::Failure, u"HostStore", u"%s: %s", statement.toStdU16String(),
                         query.lastError().text().toStdU16String());
        return false;
    }
    if (found && query.next())
        *found = query.value(0);
    return true;
}
