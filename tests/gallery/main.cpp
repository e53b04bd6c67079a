// Shows what the platform draws, page by page: Left and Right turn the pages.
//     gallery [PAGE]
//     gallery --capture FOLDER [PAGE]    writes a PNG of each page; needs no display
#include "gallery/Gallery.h"
#include "platform/app/Application.h"
#include "platform/app/TestApp.h"
#include "platform/app/Window.h"
#include "platform/display/Stage.h"

#include <cstdio>
#include <filesystem>

namespace {

// The list is created on first use because pages register themselves during static initialization,
// whose order across source files isn't fixed.
std::vector<GalleryPage>& pages()
{
    static std::vector<GalleryPage> list;
    return list;
}

Ref<Container> buildPage(const GalleryPage& page)
{
    const auto root = make<Container>();
    page.build(*root);
    return root;
}

// Shows one page at a time in a window. The index refers to the sorted list, so a Viewer may be
// made only after main() has sorted it.
class Viewer final : public Object {
public:
    explicit Viewer(int first)
        : m_shown(first)
    {
    }

    void start()
    {
        const Point size = Application::instance().windowSize();
        const auto stage = make<Stage>();
        stage->setViewport({ 0, 0, size.x, size.y });
        // The page sits inside an outer container, so turn() can replace the page while the stage
        // keeps its root.
        stage->setRootFactory([this] {
            const auto root = make<Container>();
            root->addChild(buildPage(pages()[m_shown]));
            return root;
        });
        Stage::setCurrent(stage);
        stage->start();
        Application::instance().on(Application::kKeyDown, this, &Viewer::turn);
    }

private:
    void turn(Event& event)
    {
        const int code = static_cast<KeyEvent&>(event).code;
        const int step = code == KeyCode::Left                 ? -1
            : code == KeyCode::Right || code == KeyCode::Space ? 1
                                                               : 0;
        Container* const root = Stage::current()->root();
        if (!step || !root)
            return;
        const int count = static_cast<int>(pages().size());
        // Adding the count keeps the left operand from going negative: with 5 pages, a step left
        // from 0 gives (0 - 1 + 5) % 5 = 4.
        m_shown = (m_shown + step + count) % count;
        // The old page is disposed before the next is built, so the two never stand on the stage
        // together.
        root->removeChildren(Disposal::Dispose);
        root->addChild(buildPage(pages()[m_shown]));
    }

    int m_shown;
};

// Each picture gets a TestApp of its own, which runs for the page's captureSeconds first so that
// loading and animation can get that far.
bool capture(const GalleryPage& page, const std::filesystem::path& folder)
{
    TestApp app;
    app.startStage([&] { return buildPage(page); });
    app.run(page.captureSeconds);
    const auto file = folder / (page.name + ".png");
    if (!app.capture(file)) {
        std::fprintf(stderr, "gallery: no picture of %s\n", page.name.c_str());
        return false;
    }
    std::puts(file.c_str());
    return true;
}

}

GalleryPage::GalleryPage(std::string name, Build build, double captureSeconds)
    : name(std::move(name))
    , build(std::move(build))
    , captureSeconds(captureSeconds)
{
    // The list holds a copy cut down to GalleryPage, so a derived page must hand everything it
    // needs to this constructor. The copy is taken in the body, once all fields are set.
    pages().push_back(*this);
}

int main(int count, char** arguments)
{
    // Sorting comes before the search below, because the chosen index must refer to the final
    // order.
    std::sort(pages().begin(), pages().end(),
        [](const GalleryPage& first, const GalleryPage& second) { return first.name < second.name; });
    std::vector<std::string> words(arguments + 1, arguments + count);
    std::filesystem::path folder;
    // A lone "--capture" without a folder is not taken as the option; it is looked up as a page
    // name.
    if (words.size() >= 2 && words[0] == "--capture") {
        folder = words[1];
        words.erase(words.begin(), words.begin() + 2);
    }
    // Here -1 means that no page was named: capturing then takes all pages, and the viewer starts
    // with the first.
    int chosen = -1;
    for (size_t index = 0; index < pages().size() && !words.empty(); ++index)
        if (pages()[index].name == words[0])
            chosen = static_cast<int>(index);
    if (pages().empty() || (!words.empty() && chosen < 0)) {
        std::fputs("gallery: no such page. There are:\n", stderr);
        for (const GalleryPage& page : pages())
            std::fprintf(stderr, "    %s\n", page.name.c_str());
        return 2;
    }

    if (!folder.empty()) {
        std::filesystem::create_directories(folder);
        bool isDone = true;
        // capture() stands before the && so that it still runs after an earlier failure; one
        // missing picture doesn't keep the others from being written.
        for (size_t index = 0; index < pages().size(); ++index)
            if (chosen < 0 || chosen == static_cast<int>(index))
                isDone = capture(pages()[index], folder) && isDone;
        return isDone ? 0 : 1;
    }
    const auto viewer = make<Viewer>(std::max(0, chosen));
    return runInWindow({ .title = "Gallery" }, [&] { viewer->start(); });
}
