/*
 * Keeps the local manifest, asks the server what is newer and downloads it. initLocalCfg settles
 * what earlier runs left, picks the manifest and sends the query; reService then opens the module
 * or offers an update. startUpdate loads the files one by one into a claimed folder, where
 * fileLoaded checks and saves them, and checkAssets completes the update and moves it in. A full
 * disk sets m_lacksSpace, which makes the next startUpdate go on instead of beginning anew. The
 * manifest maps full addresses to versions, so its prefix tells whether a file is shipped or
 * downloaded.
 */
#include "shell/MainShell.h"

#include "game/utils/FileUtil.h"
#include "platform/app/Log.h"
#include "platform/file/Files.h"
#include "platform/file/FolderLock.h"
#include "platform/value/Digest.h"
#include "platform/value/Json.h"
#include "shell/RemotingConnect.h"

namespace fs = std::filesystem;

namespace {

constexpr std::string_view kShipped = "app:/", kDownloaded = "app-storage:/";
// An update gathers its files aside. Its manifest comes last and makes it complete; only then do they move
// in. Of several copies of the game that update at once each has its folder: this one, with a number behind.
constexpr const char* kIncoming = "app-storage:/.incoming";
// The files lie one folder below the manifest, so an update can carry a manifest.json of its own
// without the two colliding.
constexpr const char* kIncomingFiles = "/files/";
constexpr const char* kIncomingManifest = "/manifest.json";
constexpr int kVersionOf = 0, kSizeOf = 1, kDigestOf = 2; // In an entry of the update list.

bool isDigestOf(const Value& digest, ByteView bytes)
{
    String expected = digest.toText();
    // The list may give the digest in capitals. The unsigned char matters because tolower is
    // undefined for negative values.
    std::ranges::transform(expected, expected.begin(), [](unsigned char c) { return std::tolower(c); });
    return expected == sha256(bytes);
}

// Moves a complete update to its place and drops an incomplete one. What cannot be moved leaves no manifest,
// so that the shipped version starts.
bool settleIncoming(const String& incoming, const String& manifestName)
{
    const fs::path manifest = Files::systemPath(String(kDownloaded) + manifestName);
    std::error_code error;
    if (Files::exists(incoming + kIncomingManifest)) {
        const fs::path files = Files::systemPath(incoming + "/files");
        // The paths are gathered before anything moves, because renaming entries during the walk
        // would change the folders being walked.
        std::vector<fs::path> paths;
        std::error_code none; // An update may have no files.
        for (const auto& entry : fs::recursive_directory_iterator(files, none))
            if (entry.is_regular_file(none))
                paths.push_back(entry.path());
        // Files go first and the manifest last. If the game is killed in between, the manifest
        // still lies in the incoming folder, and the next start moves the remaining files.
        for (size_t index = 0; index < paths.size() && !error; ++index) {
            // The path below "files" is kept: files/img/a.png goes to img/a.png in the storage
            // folder.
            const fs::path place = Files::folder(FileRoot::Storage) / paths[index].lexically_relative(files);
            fs::create_directories(place.parent_path(), error);
            fs::rename(paths[index], place, error);
        }
        if (!error)
            fs::rename(Files::systemPath(incoming + kIncomingManifest), manifest, error);
        if (error) {
            // Some files may be new by now and others old, so the manifest in place no longer
            // describes them and has to go.
            logLine("update", "its files could not be moved: " + error.message());
            fs::remove(manifest, none);
        }
    }
    // Taken before the clean-up below reuses the error. An incomplete update counts as settled
    // too, since nothing in place was touched.
    const bool isSettled = !error;
    // The manifest goes before the rest, so that a removal that stops halfway cannot leave a
    // folder that looks complete.
    Files::remove(incoming + kIncomingManifest);
    fs::remove_all(Files::systemPath(incoming), error);
    return isSettled;
}

// What copies of the game left behind that were killed. Those that still run keep theirs.
void settleLeftovers(const String& manifestName)
{
    // A folder that cannot be listed counts as having no leftovers. The prefix also matches the
    // numbered folders.
    const auto entries = Files::list(kDownloaded);
    for (const Files::Entry& entry : entries.value_or(std::vector<Files::Entry>()))
        if (entry.address.starts_with(kIncoming))
            if (const FolderLock lock(Files::systemPath(entry.address), FolderLock::Taken::GiveUp);
                lock.isOurs())
                settleIncoming(entry.address, manifestName);
}

// A cleaner or a bad disk may have taken some of the downloads that the manifest lists.
bool hasAllDownloads(const Value& manifest)
{
    const fs::path storage = Files::folder(FileRoot::Storage);
    std::error_code error;
    // Shipped files are not looked up. If a look-up itself fails, the file counts as missing,
    // which leads back to the shipped version.
    for (const auto& [address, version] : manifest.entries())
        if (const std::string_view text = address.textView();
            text.starts_with(kDownloaded) && !fs::exists(storage / text.substr(kDownloaded.size()), error))
            return false;
    return true;
}

}

// Manifest

double MainShell::versionFormate(const String& version)
{
    // Each part is worth a thousand times the next: "1.2.3" gives 1, then 1002, then 1002003. The
    // order is right only between versions with equally many parts, each below 1000. One part that
    // is no number makes the whole result NaN.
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
    // Our own lock goes first, so that a folder claimed earlier in this run can be settled like
    // any other leftover.
    m_incomingLock.reset();
    settleLeftovers(setting("json_base_assets"));
    m_manifest = FileUtil::readJSON(setting("json_base_assets"));
    const Value recorded = m_manifest[setting("version_curr_key")];
    // The shipped version takes over when no version is recorded, in test mode, when it is newer
    // than the recorded one, or when downloads are gone. A recorded version that gives NaN does
    // not count as older, since comparisons with NaN are false.
    if (!recorded || Value(setting("istest")).toInt() > 0
        || versionFormate(setting("review_version")) > versionFormate(recorded.toText())
        || !hasAllDownloads(m_manifest))
        setCfgFile();
    onCheckServerUpdateCfg();
}

void MainShell::setCfgFile()
{
    FileUtil::list = Value::record(); // The last manifest made of it may list downloads by now.
    FileUtil::enqueueAssets({ FileUtil::File { String(kShipped) + setting("assets_root_name") } });
    m_manifest = FileUtil::list;
    // Shipped files all start at version 0. The version of the whole is recorded under its own
    // key.
    for (const String& address : m_manifest.keys())
        m_manifest.set(address, 0);
    m_manifest.set(setting("version_curr_key"), setting("review_version"));
    m_manifest.set(String(kShipped) + setting("code_main"), 0);
    onSaveAndUpdateLockJSONCfg();
}

String MainShell::onSaveAndUpdateLockJSONCfg()
{
    // A failed write is logged and returned. setCfgFile goes on regardless with the manifest in
    // memory, so the next start may have to build it again.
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
    RpcStaticCall::connectNet(
        m_serverAddress + ConfigSys::S_GATEWAY + ConfigSys::S_TAG + setting("review_version"),
        ConfigSys::S_INTERFACE);
    // The connection and the call can both report the same failure. Both lead to queryFailed,
    // which closes the connection first.
    RpcStaticCall::$remoting->on(
        RemotingConnect::NET_ERROR, EventCallback(this, [this](Event&) { queryFailed(); }));
    const Value version = m_manifest[setting("version_curr_key")];
    RpcStaticCall::callService(
        Value::record({ { "method", "sys.get_update_config" }, { "actionid", "" },
            { "params", Value::record({ { "v", version } }) }, { "app_version", version } }),
        { this, &MainShell::reService }, { this, [this](const Value&) { queryFailed(); } });
}

void MainShell::queryFailed(const Value& reason)
{
    RpcStaticCall::closeNet(); // One failure, one notice.
    // The retry travels inside a Value because show_netError takes its texts and its action from
    // one record. It asks again with the manifest in memory and does not read the file anew.
    const Value retry = Value::function([this](std::span<const Value>) {
        onCheckServerUpdateCfg();
        return Value();
    });
    // An empty reason is passed as no value, so that show_netError falls back to the configured
    // text.
    show_netError(Value::record({ { "fun", retry }, { "content", reason.isEmpty() ? Value() : reason } }));
}

void MainShell::reService(const Value& reply)
{
    const Value data = reply["data"];
    if (!data["client_cfg"].isRecord()) {
        queryFailed(data["msg"]); // A refusal says why.
        return;
    }
    // Reset for each reply, because a retry may get a different answer. The order of the cases
    // below matters: review skips every update, and a full update goes before a list of files.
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
    // Only a missing list means there is nothing to do. A list without entries still goes on to
    // show_update and can bring a new version number.
    if (m_updateList.isNone()) {
        loadCodeModule();
        return;
    }
    m_paths.clear();
    m_addresses.clear();
    m_totalKb = 0;
    m_lacksSpace = false;
    // Paths and addresses are filled in the same order, so one loader index serves both. Sizes are
    // in KB: entries of 1000 and 536 give 1536, which the dialog shows as 1.5.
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
    // The dialog must exist before loading begins, since the callbacks below write to m_progress.
    show_updateProgress();
    LoaderNetAssets& loader = LoaderNetAssets::getInstance();
    loader.mComplete = { this, &MainShell::fileLoaded };
    loader.mProgress
        = { this, [this, &loader](double loaded, double total) {
               m_progress->changeTxt(formateProgressData(loader.mArrIndex, loader.mArrMax, loaded, total));
           } };
    loader.mIO_ERROR = { this, &MainShell::fileFailed };
    // The flag is cleared as it is read, so that it speaks only for the next failure. Going on
    // keeps the claimed folder and the files already in it.
    if (std::exchange(m_lacksSpace, false)) {
        loader.reLoad();
    } else {
        claimIncoming();
        loader.loadArray(m_addresses);
    }
    if (loader.mArrIndex == loader.mArrMax) // Nothing is left to load.
        checkAssets();
}

void MainShell::claimIncoming()
{
    std::error_code error;
    for (int number = 1;; ++number) {
        m_incoming = kIncoming + (number > 1 ? std::to_string(number) : String());
        const fs::path folder = Files::systemPath(m_incoming);
        // False without an error means that the folder exists, so .incoming is followed by
        // .incoming2. A real error ends the search as well, or the loop would never stop where no
        // folder can be made; saving then fails later.
        if (!fs::create_directories(folder, error) && !error)
            continue; // Another copy's.
        m_incomingLock = std::make_unique<FolderLock>(folder);
        return;
    }
}

void MainShell::fileLoaded(LoaderNetAssets::Request& request)
{
    const LoaderNetAssets& loader = LoaderNetAssets::getInstance();
    // The loader's index already counts this file, so its path is one place before.
    const String& path = m_paths[static_cast<size_t>(loader.mArrIndex - 1)];
    // The digest is checked first, so that content that does not match is never written to disk.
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
    // The final place is checked although the file is written aside, because settleIncoming later
    // moves it there unchecked. The prefix test also covers the numbered folders of other copies.
    if (place.empty() || place == Files::systemPath(String(kDownloaded) + setting("json_base_assets"))
        || place.string().starts_with(Files::systemPath(kIncoming).string()))
        return false;
    const String error = FileUtil::save(content, m_incoming + kIncomingFiles + path);
    // fileFailed reads this to choose between the notice about space and the one about loading.
    m_lacksSpace = error == FileUtil::NO_SPACE;
    return error.empty();
}

void MainShell::fileFailed()
{
    if (m_lacksSpace) {
        m_totalKb = 0; // Room is needed for the rest only.
        for (const String& path : std::span(m_paths).subspan(LoaderNetAssets::getInstance().mArrIndex))
            m_totalKb += m_updateList[path][kSizeOf].toNumber(0);
        m_progress->closeSelf();
        show_spaceError();
    } else {
        show_updateError();
    }
}

void MainShell::checkAssets()
{
    // Each updated path changes its prefix: app:/img/a.png is dropped and app-storage:/img/a.png
    // gets the new version. Doing this twice changes nothing more, which a repeat after a full
    // disk relies on.
    for (const auto& [path, entry] : m_updateList.entries()) {
        m_manifest.erase(String(kShipped) + path.toText());
        m_manifest.set(String(kDownloaded) + path.toText(), entry[kVersionOf]);
    }
    m_manifest.set(setting("version_curr_key"), m_newVersion);
    const String manifest = writeJson(m_manifest);
    m_lacksSpace = !FileUtil::save(bytesOf(manifest), m_incoming + kIncomingManifest).empty();
    m_progress->closeSelf();
    // All files are there and only the manifest lacks room, so its own size is what is asked for.
    // The next startUpdate finds nothing left to load and comes straight back here.
    if (m_lacksSpace) {
        m_totalKb = static_cast<double>(manifest.size()) / 1024;
        show_spaceError();
        return;
    }
    m_hasUpdated = true;
    const bool isSettled = settleIncoming(m_incoming, setting("json_base_assets"));
    // Held until the folder is gone, so that no other copy takes it for a leftover while its files
    // move.
    m_incomingLock.reset();
    if (isSettled)
        show_updateEnd();
    else
        initLocalCfg();
}

// Cut, not rounded: 1.23456 gives 1.234.
String MainShell::formateSize(double megabytes) { return numberToText(std::trunc(megabytes * 1000) / 1000); }

String MainShell::formateProgressData(int finished, int count, double bytesLoaded, double bytesTotal) const
{
    constexpr double kMegabyte = 1024 * 1024;
    return text("downloadItem1") + std::to_string(finished) + " / " + std::to_string(count) + "\n\n"
        + text("downloadItem2") + formateSize(bytesLoaded / kMegabyte) + " MB / "
        + formateSize(bytesTotal / kMegabyte) + " MB";
}
