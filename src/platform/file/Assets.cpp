/*
 * Loads queued asset files through workers and keeps the results by name. enqueue() gathers
 * addresses and loadQueue() hands them to a Load, which reads each file, fetches the pictures that
 * sheets and fonts still lack, and then files everything in State or Fonts. One Load runs at a
 * time; the callback of a further request waits in State::following. A lookup that finds nothing
 * notes the name and returns an empty value.
 */
#include "platform/file/Assets.h"

#include "platform/app/Log.h"
#include "platform/app/Work.h"
#include "platform/file/AssetFile.h"
#include "platform/file/Files.h"
#include "platform/text/Fonts.h"

#include <cstdlib>
#include <deque>
#include <fstream>

namespace {

// The open comparison lets a string_view be looked up without making a String, and the order keeps
// names with a common prefix together.
template <class Asset> using Named = std::map<String, Asset, std::less<>>;

template <class Asset>
Asset findAsset(const Named<Asset>& assets, std::string_view kind, std::string_view name)
{
    const auto found = assets.find(name);
    if (found != assets.end())
        return found->second;
    AssetManager::noteMissing(kind, name);
    return {};
}

// What was asked for in vain. The set keeps a lookup repeated in every frame from filling the log;
// with an empty file name the log is all that is written.
struct MissingNotes {
    std::set<String, std::less<>> names;
    String file;
};

MissingNotes& missingNotes()
{
    // Read once, at the first miss or when recordMissing() is called, which then replaces it.
    static const char* const path = std::getenv("LANTERNWARD_MISSING");
    static MissingNotes notes { {}, path ? path : "" };
    return notes;
}

// An update may have brought only the picture, or only what cuts it: the root does not count.
std::string_view withoutRoot(std::string_view address) { return address.substr(address.find('/') + 1); }

// "base/ui/sheet.xml" with "a.png" gives "base/ui/a.png". An address without a slash leaves just
// the file name.
String besideFile(std::string_view address, std::string_view fileName)
{
    return String(address.substr(0, address.rfind('/') + 1)) + String(fileName);
}

}

struct AssetManager::State {
    // Keeps the order of the requests, while the set beside it holds the same addresses to catch
    // duplicates.
    std::vector<String> queue;
    std::set<String, std::less<>> queued;
    std::unique_ptr<Load> load;
    std::deque<Callback<void(double)>> following; // Loads asked for during the present one.

    Named<Ref<Texture>> textures;
    Named<Ref<Sound>> sounds;
    Named<std::shared_ptr<const XmlNode>> xml;

    void cutSheet(const String& address, const XmlNode& sheet, const Texture& picture);
};

// One run through the queue. Files come from the workers in any order and are taken over together, in the
// order of the queue.
struct AssetManager::Load {
    struct File {
        String address;
        AssetFile read {};
        // For a sheet or a font the texture it is cut from, for a picture its own once textureOf()
        // has made it.
        Ref<Texture> picture {};
        bool isPart = false; // A picture that a sheet or a font is made of.
    };

    Load(AssetManager& manager, std::vector<String> queue, Callback<void(double)> progress)
        : m_manager(manager)
        , m_progress(std::move(progress))
        , m_queued(queue.size())
    {
        for (String& address : queue)
            m_files.push_back({ std::move(address) });
    }

    void start()
    {
        // finish() destroys this load, so it is not called from here, where the loop below still
        // needs the members. An empty queue thus reports its 1 through the work as well.
        if (m_files.empty())
            m_work.own(workThen<bool>([] { return true; }, [this](bool&) { finish(); }));
        for (size_t index = 0; index < m_files.size(); ++index)
            read(index);
    }

private:
    void read(size_t index)
    {
        const String& address = m_files[index].address;
        m_work.own(workThen<AssetFile>(
            [path = Files::systemPath(address), extension = fileExtension(address)] {
                return readAssetFile(path, extension);
            },
            [this, index](AssetFile& file) { came(index, file); }));
    }

    void came(size_t index, AssetFile& content)
    {
        File& file = m_files[index];
        file.read = std::move(content);
        if (std::holds_alternative<std::monostate>(file.read.content))
            logLine("assets", file.address + " " + file.read.problem);
        // A file that cannot be used counts too, or the load would not end.
        ++m_done;
        // Four queued files report 0.25, 0.5 and 0.75 here. The 1 comes from finish(), when the
        // assets can be looked up.
        if (m_done < m_queued) {
            m_progress(static_cast<double>(m_done) / static_cast<double>(m_queued));
            return; // The handler may have ended this load.
        }
        // Added pictures raise the size, so this is reached again when they have come. By then
        // their addresses are listed, nothing more is added, and the load finishes.
        if (m_done == m_files.size() && !readMissingPictures())
            finish();
    }

    static String pictureName(const File& user)
    {
        if (const auto sheet = std::get_if<AssetFile::Sheet>(&user.read.content))
            return sheet->cuts.attribute("image");
        if (const auto font = std::get_if<BitmapFontData>(&user.read.content))
            return font->image;
        return {};
    }

    // The picture of the same folder, else any of that name.
    File* findPicture(const File& user, std::string_view image)
    {
        const String beside = besideFile(user.address, image);
        File* sameName = nullptr;
        for (File& file : m_files) {
            // A picture that has become a texture holds no DecodedImage any more, so a set texture
            // counts as well.
            if (!file.picture && !std::holds_alternative<DecodedImage>(file.read.content))
                continue;
            // The same folder under another root matches: "update/ui/a.png" serves a sheet in
            // "base/ui". Failing that, the last file with the right name is taken.
            if (withoutRoot(file.address) == withoutRoot(beside))
                return &file;
            if (assetName(file.address) == assetName(image))
                sameName = &file;
        }
        return sameName;
    }

    // Sheets and fonts whose picture was not queued still get it. Answers whether there is more to wait for.
    bool readMissingPictures()
    {
        // Fixed before the loop, which appends to m_files; what stands behind it is new and still
        // to be read.
        const size_t before = m_files.size();
        for (size_t index = 0; index < before; ++index) {
            const String image = pictureName(m_files[index]);
            if (image.empty() || findPicture(m_files[index], image))
                continue;
            const String address = besideFile(m_files[index].address, image);
            // Two sheets of one picture add it once, and a picture that failed to decode is not
            // asked for again.
            if (std::none_of(m_files.begin(), m_files.end(),
                    [&](const File& file) { return file.address == address; }))
                m_files.push_back({ address });
        }
        for (size_t index = before; index < m_files.size(); ++index)
            read(index);
        return m_files.size() > before;
    }

    void finish()
    {
        // All users find their pictures before anything is taken over: a picture may stand ahead
        // of its sheet in the queue, and isPart has to be known when its turn comes.
        for (File& file : m_files) {
            const String image = pictureName(file);
            if (File* const picture = image.empty() ? nullptr : findPicture(file, image)) {
                picture->isPart = true;
                file.picture = textureOf(*picture);
            }
        }
        for (File& file : m_files)
            takeOver(file);

        const Ref<AssetManager> manager(&m_manager); // The handler may drop it.
        // With the load out of the state isLoading() is false, so the handler can start another
        // one at once. This pointer keeps the members alive until the end of the method and goes
        // before the manager does.
        const std::unique_ptr<Load> self = std::move(manager->m_state->load);
        m_progress(1);
        auto& following = manager->m_state->following;
        // If the handler has started a load, the waiting ones stay until that one finishes.
        if (!following.empty() && !manager->isLoading()) {
            const auto next = std::move(following.front());
            following.pop_front();
            manager->loadQueue(next);
        }
    }

    static Ref<Texture> textureOf(File& file)
    {
        // The pixels are moved out at the first call; later users of the picture get the same
        // texture. Null for a file that is no picture.
        if (const auto image = std::get_if<DecodedImage>(&file.read.content)) {
            file.picture = Texture::fromBitmap(
                make<Bitmap>(image->width, image->height, std::move(image->premultipliedPixels)));
            file.read.content = {};
        }
        return file.picture;
    }

    // Files come here in the order of the queue, so of two textures, sounds or XML files with one
    // name the later one stays.
    void takeOver(File& file)
    {
        State& state = *m_manager.m_state;
        const String name = assetName(file.address);
        auto& content = file.read.content;
        if (const auto sheet = std::get_if<AssetFile::Sheet>(&content)) {
            // Without its picture a sheet adds nothing; the failed read has been logged in came().
            if (file.picture)
                state.cutSheet(file.address, sheet->cuts, *file.picture);
        } else if (const auto glyphs = std::get_if<BitmapFontData>(&content)) {
            // Taken before the font data is moved away below.
            const String alias = glyphs->name.empty() ? name : glyphs->name;
            if (file.picture)
                Fonts::add(alias, make<BitmapFont>(std::move(*glyphs), file.picture));
        } else if (const auto font = std::get_if<AssetFile::Font>(&content)) {
            if (!Fonts::add(name, std::move(font->content)))
                logLine("assets", file.address + " is no font");
        } else if (const auto sound = std::get_if<std::shared_ptr<const SoundFile>>(&content)) {
            m_manager.addSound(name, make<Sound>(name, std::move(*sound)));
        } else if (const auto xml = std::get_if<XmlNode>(&content)) {
            state.xml.insert_or_assign(name, std::make_shared<const XmlNode>(std::move(*xml)));
        } else if (!file.isPart) {
            if (const auto texture = textureOf(file))
                m_manager.addTexture(name, texture);
        }
    }

    AssetManager& m_manager;
    Callback<void(double)> m_progress;
    std::vector<File> m_files;
    size_t m_queued; // Pictures that come to light on the way stand behind these.
    size_t m_done = 0;
    Scope m_work;
};

void AssetManager::State::cutSheet(const String& address, const XmlNode& sheet, const Texture& picture)
{
    const double stated = textToNumber(sheet.attribute("density"));
    // A NaN fails both comparisons, so a missing or odd density counts as 1.
    const double density = stated >= 1 && stated <= 8 ? stated : 1;
    for (const XmlNode* cut : sheet.childrenNamed("cut")) {
        const auto number = [cut](std::string_view name, double fallback) {
            const double value = textToNumber(cut->attribute(name));
            return std::isfinite(value) ? value : fallback;
        };
        const Rect region { number("x", 0), number("y", 0), number("w", 0), number("h", 0) };
        const String& name = cut->attribute("name");
        // Checked in the picture's pixels: in one 256 wide, a cut at x 200 with width 60 would
        // reach 260 and is skipped, while the other cuts go on.
        const bool fits = region.x >= 0 && region.y >= 0 && region.width > 0 && region.height > 0
            && region.x + region.width <= picture.storedWidth()
            && region.y + region.height <= picture.storedHeight();
        if (!fits) {
            logLine("assets", address + ": " + name + " lies outside the picture");
            continue;
        }
        // Without trim attributes the cut is its own full picture: 100 pixels at density 2 measure
        // 50 units.
        const Rect frame { number("trimX", 0), number("trimY", 0), number("fullW", region.width / density),
            number("fullH", region.height / density) };
        const auto texture = Texture::part(picture, region, frame, density);
        texture->name = name;
        textures.insert_or_assign(name, texture);
    }
}

AssetManager::AssetManager()
    : m_state(std::make_unique<State>())
{
}

// Defined here because State and Load are complete types only in this file.
AssetManager::~AssetManager() = default;

void AssetManager::enqueue(std::string_view address)
{
    // What follows a question mark is cut off, so "a.png?1" and "a.png?2" are one file, queued
    // once.
    const auto [plain, isNew] = m_state->queued.emplace(address.substr(0, address.find('?')));
    if (isNew)
        m_state->queue.push_back(*plain);
}

void AssetManager::loadQueue(Callback<void(double)> progress)
{
    // Just the callback waits. The addresses stay in the common queue, and the next load to start
    // takes all of them; one after it may find none and simply report 1.
    if (isLoading()) {
        m_state->following.push_back(std::move(progress));
        return;
    }
    // Emptied together with the queue, so that a file can be queued again from now on, even while
    // this load runs.
    m_state->queued.clear();
    m_state->load = std::make_unique<Load>(*this, std::exchange(m_state->queue, {}), std::move(progress));
    m_state->load->start();
}

bool AssetManager::isLoading() const { return m_state->load != nullptr; }

Ref<Texture> AssetManager::texture(std::string_view name) const
{
    return findAsset(m_state->textures, "texture", name);
}

Ref<Sound> AssetManager::sound(std::string_view name) const
{
    return findAsset(m_state->sounds, "sound", name);
}

const XmlNode* AssetManager::xml(std::string_view name) const
{
    // The map goes on owning the tree: the pointer holds until XML of the same name is loaded
    // again or the manager goes. Null when there is none.
    return findAsset(m_state->xml, "xml", name).get();
}

std::vector<Ref<Texture>> AssetManager::textures(std::string_view prefix) const
{
    std::vector<Ref<Texture>> found;
    const auto& all = m_state->textures;
    // Starts at the first name not below the prefix and stops at the first that lacks it, so the
    // other textures are not visited.
    for (auto each = all.lower_bound(prefix); each != all.end() && each->first.starts_with(prefix); ++each)
        found.push_back(each->second);
    return found;
}

std::vector<String> AssetManager::textureNames(std::string_view prefix) const
{
    std::vector<String> found;
    const auto& all = m_state->textures;
    for (auto each = all.lower_bound(prefix); each != all.end() && each->first.starts_with(prefix); ++each)
        found.push_back(each->first);
    return found;
}

// Asking this way notes nothing as missing.
bool AssetManager::hasTexture(std::string_view name) const { return m_state->textures.contains(name); }
bool AssetManager::hasSound(std::string_view name) const { return m_state->sounds.contains(name); }

void AssetManager::addTexture(std::string_view name, Ref<Texture> texture)
{
    // The texture carries the name too, so one added under two names shows the later.
    texture->name = name;
    m_state->textures.insert_or_assign(String(name), std::move(texture));
}

void AssetManager::removeTexture(std::string_view name)
{
    // A name that is not there is passed over; nodes that hold the texture keep it.
    if (const auto found = m_state->textures.find(name); found != m_state->textures.end())
        m_state->textures.erase(found);
}

void AssetManager::addSound(std::string_view name, Ref<Sound> sound)
{
    m_state->sounds.insert_or_assign(String(name), std::move(sound));
}

void AssetManager::removeSound(std::string_view name)
{
    if (const auto found = m_state->sounds.find(name); found != m_state->sounds.end())
        m_state->sounds.erase(found);
}

void AssetManager::noteMissing(std::string_view kind, std::string_view name)
{
    // The kind is part of the key, so a texture and a sound of the same name are noted separately.
    const String line = String(kind) + " " + String(name);
    if (!missingNotes().names.insert(line).second)
        return;
    logLine("assets", "missing " + line);
    // Opened and closed for each line, so what is noted does not wait in a buffer of the program.
    if (!missingNotes().file.empty())
        std::ofstream(missingNotes().file, std::ios::app) << line << '\n';
}

// Also forgets the names noted so far, so each can be written once more to the new file.
void AssetManager::recordMissing(const String& systemPath) { missingNotes() = { {}, systemPath }; }
