#include "shell/MainShell.h"

#include "game/utils/FileUtil.h"
#include "platform/app/Log.h"
#include "platform/file/Files.h"
#include "platform/value/Digest.h"
#include "platform/value/Json.h"
#include "shell/RemotingConnect.h"

namespace {

constexpr std::string_view kShipped = "app:/", kDownloaded = "app-storage:/";
// An update gathers its files aside. Its manifest comes last and makes it complete; only then do they move
// in.
constexpr const char* kIncoming = "app-storage:/.incoming";
constexpr const char* kIncomingFiles = "app-storage:/.incoming/files/";
constexpr const char* kIncomingManifest = "app-storage:/.incoming/manifest.json";
constexpr int kVersionOf = 0, kSizeOf = 1, kDigestOf = 2; // In an entry of the update list.

bool isDigestOf(const Value& digest, ByteView bytes)
{
    String expected = digest.toText();
    std::ranges::transform(expected, expected.begin(), [](unsigned char c) { return std::tolower(c); });
    return expected == sha256(bytes);
}

// Moves a complete update to its place and drops an incomplete one. A killed process leaves the rest to the
// next start. What cannot be moved leaves no manifest, so that the shipped version starts.
bool settleIncoming(const String& manifestName)
{
    namespace fs = std::filesystem;
    const fs::path manifest = Files::systemPath(String(kDownloaded) + manifestName);
    std::error_code error;
    if (Files::exists(kIncomingManifest)) {
        const fs::path files = Files::systemPath(String(kIncoming) + "/files");
        std::vector<fs::path> paths;
        std::error_code none; // An update may have no files.
        for (const auto& entry : fs::recursive_directory_iterator(files, none))
            if (entry.is_regular_file(none))
                paths.push_back(entry.path());
        for (size_t index = 0; index < paths.size() && !error; ++index) {
            const fs::path place = Files::folder(FileRoot::Storage) / paths[index].lexically_relative(files);
            fs::create_directories(place.parent_path(), error);
            fs::rename(paths[index], place, error);
        }
        if (!error)
            fs::rename(Files::systemPath(kIncomingManifest), manifest, error);
        if (error) {
            logLine("update", "its files could not be moved: " + error.message());
            fs::remove(manifest, none);
        }
    }
    const bool isSettled = !error;
    Files::remove(kIncomingManifest);
    fs::remove_all(Files::systemPath(kIncoming), error);
    return isSettled;
}

}

// Manifest

double MainShell::versionFormate(const String& version)
{
    double value = 0;
    for (size_t start = 0; start <= version.size();) {
        const size_t end = std::min(version.find('.', start), version.size());
        value = value * 1000 + textToNumber(version.substr(start, end - start));
        start = end + 1;
    }
    return value;
}

void MainShell::initLocalCfg()
{
    settleIncoming(setting("json_base_assets"));
    m_manifest = FileUtil::readJSON(setting("json_base_assets"));
    const Value recorded = m_manifest[setting("version_curr_key")];
    if (!recorded || Value(setting("istest")).toInt() > 0
        || versionFormate(setting("review_version")) > versionFormate(recorded.toText()))
        setCfgFile();
    onCheckServerUpdateCfg();
}

void MainShell::setCfgFile()
{
    FileUtil::list = Value::record(); // The last manifest made of it may list downloads by now.
    FileUtil::enqueueAssets({ FileUtil::File { String(kShipped) + setting("assets_root_name") } });
    m_manifest = FileUtil::list;
    for (const String& address : m_manifest.keys())
        m_manifest.set(address, 0);
    m_manifest.set(setting("version_curr_key"), setting("review_version"));
    m_manifest.set(String(kShipped) + setting("code_main"), 0);
    onSaveAndUpdateLockJSONCfg();
}

String MainShell::onSaveAndUpdateLockJSONCfg()
{
    const String error = FileUtil::saveFileToString(writeJson(m_manifest), setting("json_base_assets"));
    if (!error.empty())
        logLine("update", "the manifest: " + error);
    return error;
}

// Update query

void MainShell::onCheckServerUpdateCfg()
{
    if (Value(setting("istest")).toInt() > 0) {
        loadCodeModule();
        return;
    }
    const String address = m_serverAddress + String(ConfigSys::S_GATEWAY) + String(ConfigSys::S_TAG)
        + setting("review_version");
    RpcStaticCall::connectNet(address, String(ConfigSys::S_INTERFACE));
    RpcStaticCall::$remoting->on(
        RemotingConnect::NET_ERROR, EventCallback(this, [this](Event&) { queryFailed(); }));
    const Value version = m_manifest[setting("version_curr_key")];
    RpcStaticCall::callService(
        Value::record({ { "method", "sys.get_update_config" }, { "actionid", "" },
            { "params", Value::record({ { "v", version } }) }, { "app_version", version } }),
        { this, &MainShell::reService }, { this, [this](const Value&) { queryFailed(); } });
}

void MainShell::queryFailed()
{
    RpcStaticCall::closeNet(); // One failure, one notice.
    const Value retry = Value::function([this](std::span<const Value>) {
        onCheckServerUpdateCfg();
        return Value();
    });
    show_netError(Value::record({ { "fun", retry } }));
}

void MainShell::reService(const Value& reply)
{
    const Value data = reply["data"];
    if (!data["client_cfg"].isRecord()) {
        queryFailed();
        return;
    }
    m_isUpdateApp = false;
    m_clientSettings = data["client_cfg"];
    m_newVersion = data["v"].toText(m_manifest[setting("version_curr_key")].toText());
    if (m_clientSettings["review"].toNumber(0) > 0) {
        loadCodeModule();
        return;
    }
    if (data["full"].toInt() > 0) {
        m_isUpdateApp = true;
        show_updateFull(m_clientSettings["app_update_download"][setting("pf")].toText());
        return;
    }
    m_updateList = data["cfg"];
    if (m_updateList.isNone()) {
        loadCodeModule();
        return;
    }
    m_paths.clear();
    m_addresses.clear();
    m_totalKb = 0;
    m_lacksSpace = false;
    for (const auto& [path, entry] : m_updateList.entries()) {
        m_paths.push_back(path.toText());
        m_addresses.push_back(m_clientSettings["cnd_url"].toText() + path.toText());
        m_totalKb += entry[kSizeOf].toNumber(0);
    }
    show_update();
}

// Download

void MainShell::checkStartUpdateSpace()
{
    if (FileUtil::checkAppSDIsEnough(m_totalKb))
        startUpdate();
    else
        show_spaceError();
}

void MainShell::startUpdate()
{
    show_updateProgress();
    LoaderNetAssets& loader = LoaderNetAssets::getInstance();
    loader.mComplete = { this, &MainShell::fileLoaded };
    loader.mProgress
        = { this, [this, &loader](double loaded, double total) {
               m_progress->changeTxt(formateProgressData(loader.mArrIndex, loader.mArrMax, loaded, total));
           } };
    loader.mIO_ERROR = { this, &MainShell::fileFailed };
    if (!std::exchange(m_lacksSpace, false))
        loader.loadArray(m_addresses);
    else
        loader.reLoad();
    if (loader.mArrIndex == loader.mArrMax) // Nothing is left to load.
        checkAssets();
}

void MainShell::fileLoaded(LoaderNetAssets::Request& request)
{
    const LoaderNetAssets& loader = LoaderNetAssets::getInstance();
    const String& path = m_paths[static_cast<size_t>(loader.mArrIndex - 1)];
    if (!isDigestOf(m_updateList[path][kDigestOf], request.bytes) || !saveFile(path, request.bytes)) {
        request.isRefused = true;
        return;
    }
    const double size = static_cast<double>(request.bytes.size());
    m_progress->changeTxt(formateProgressData(loader.mArrIndex, loader.mArrMax, size, size));
    if (loader.mArrIndex == loader.mArrMax)
        checkAssets();
}

// Below the storage folder only, and not over the manifest. Files without content or extension count too.
bool MainShell::saveFile(const String& path, const Bytes& content)
{
    const auto place = Files::systemPath(String(kDownloaded) + path);
    if (place.empty() || place == Files::systemPath(String(kDownloaded) + setting("json_base_assets"))
        || place.string().starts_with(Files::systemPath(kIncoming).string()))
        return false;
    const String error = FileUtil::save(content, kIncomingFiles + path);
    m_lacksSpace = error == FileUtil::NO_SPACE;
    return error.empty();
}

void MainShell::fileFailed()
{
    if (m_lacksSpace) {
        m_progress->closeSelf();
        show_spaceError();
    } else {
        show_updateError();
    }
}

void MainShell::checkAssets()
{
    for (const auto& [path, entry] : m_updateList.entries()) {
        m_manifest.erase(String(kShipped) + path.toText());
        m_manifest.set(String(kDownloaded) + path.toText(), entry[kVersionOf]);
    }
    m_manifest.set(setting("version_curr_key"), m_newVersion);
    m_lacksSpace = !FileUtil::save(bytesOf(writeJson(m_manifest)), kIncomingManifest).empty();
    m_progress->closeSelf();
    if (m_lacksSpace)
        show_spaceError();
    else if (settleIncoming(setting("json_base_assets")))
        show_updateEnd();
    else
        initLocalCfg();
}

String MainShell::formateSize(double megabytes) { return numberToText(std::trunc(megabytes * 1000) / 1000); }

String MainShell::formateProgressData(int finished, int count, double bytesLoaded, double bytesTotal) const
{
    constexpr double kMegabyte = 1024 * 1024;
    return text("downloadItem1") + std::to_string(finished) + " / " + std::to_string(count) + "\n\n"
        + text("downloadItem2") + formateSize(bytesLoaded / kMegabyte) + " MB / "
        + formateSize(bytesTotal / kMegabyte) + " MB";
}
