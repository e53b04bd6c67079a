/*
 * Pictures what the application shows at the moment, as a bitmap or, building on that, as a PNG
 * file.
 */
#include "platform/app/TestApp.h"

#include "platform/display/ImageFile.h"
#include "platform/display/Renderer.h"

#include <fstream>

Ref<Bitmap> TestApp::capture() const
{
    Stage* const stage = Stage::current();
    TopLayer* const layer = Application::instance().topLayer();
    // A node in the top layer needs the whole window's picture; without one the stage alone is
    // enough.
    if (Node* const above = layer ? layer->node() : nullptr)
        return captureWindow(stage, above, static_cast<int>(system.windowSize.x),
            static_cast<int>(system.windowSize.y), layer->background());
    return stage ? captureStage(*stage) : nullptr;
}

bool TestApp::capture(const std::filesystem::path& pngFile) const
{
    const Ref<Bitmap> picture = capture();
    if (!picture)
        return false;
    const auto bytes = encodePng(*picture);
    std::ofstream file(pngFile, std::ios::binary);
    file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    // A file that could not be opened also answers false here.
    return file.good();
}
