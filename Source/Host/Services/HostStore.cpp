#include "Host/Services/HostStore.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Paths.h"

#include <QSqlQuery>

namespace
{
// SQLite's codes for a file that is no database, and for a database that is broken. A full disk or another
// process is no reason to give up what is stored.
bool IsDamage(const QSqlError& error)
{
    return error.nativeErrorCode() == "26" || error.nativeErrorCode() == "11";
}

std::u16string StoreFile() { return FS::GetAppDataFolder() + u"/Corvane/ZR/Values.db"; }
} // namespace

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
    // A disk that was full may have room again.
    if (!m_database.isOpen())
        Open();
    if (!m_database.isOpen())
        return nullptr;
    return Make<Domain>(this, name);
}

void HostStore::Open()
{
    static int lastNumber = 0;
    FS::CreateDirectory(FS::GetAppDataFolder() + u"/Corvane/ZR");
    if (!m_database.isValid())
    {
        m_database = QSqlDatabase::addDatabase("QSQLITE", "store" + QString::number(++lastNumber));
        m_database.setDatabaseName(QString::fromStdU16String(StoreFile()));
    }
    if (!m_database.open())
        return;
    // Each value is written at once, and what is written survives the process; only a power failure may take
    // the last ones.
    const bool isReady = Run("PRAGMA journal_mode = WAL", {}) && Run("PRAGMA synchronous = NORMAL", {}) &&
                         Run("CREATE TABLE IF NOT EXISTS entries "
                             "(domain, name, value, PRIMARY KEY (domain, name)) WITHOUT ROWID",
                             {});
    if (!isReady)
        return m_database.close();
    // A file that was cut can lose values again and again, and report no error by itself.
    QVariant finding;
    if (!m_isNew && Run("PRAGMA quick_check(1)", {}, &finding) && finding != "ok")
    {
        Util::Log::Write(Util::Log::Failure, u"HostStore", u"damaged: %s",
                         finding.toString().toStdU16String());
        BeginAnew();
    }
}

void HostStore::BeginAnew()
{
    m_isNew = true;
    m_database.close();
    for (const char16_t* part : {u"", u"-wal", u"-shm"})
        FS::MoveFile(StoreFile() + part, StoreFile() + u".damaged" + part);
    Open();
}

HostStore::~HostStore()
{
    const QString name = m_database.connectionName();
    m_database = {};
    QSqlDatabase::removeDatabase(name);
}

bool HostStore::Run(const QString& statement, const QVariantList& values, QVariant* found)
{
    QSqlError error = Try(statement, values, found);
    if (IsDamage(error) && !m_isNew)
    {
        BeginAnew();
        error = Try(statement, values, found);
    }
    return !error.isValid();
}

QSqlError HostStore::Try(const QString& statement, const QVariantList& values, QVariant* found)
{
    QSqlQuery query(m_database);
    query.setForwardOnly(true);
    const bool isPrepared = query.prepare(statement);
    for (const QVariant& value : values)
        query.addBindValue(value);
    if (isPrepared && query.exec() && found && query.next())
        *found = query.value(0);
    const QSqlError error = query.lastError();
    if (error.isValid())
        Util::Log::Write(Util::Log::Failure, u"HostStore", u"%s: %s", statement.toStdU16String(),
                         error.text().toStdU16String());
    return error;
}
