#pragma once

#include "game/manager/DispatchManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/ViewManager.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/layer/ui/BottomMenu.h"
#include "game/view/layer/ui/UiLayer.h"
#include "platform/display/Stage.h"
#include "tests/game/GameTest.h"

// A player in the main city, with every function unlocked. Panels open and close as in the game; those that a
// test names but that don't matter to it can be plain(). The city is made of plain parts too.
class PanelTest : public GameTest {
protected:
    struct Root final : RootLayer {
        Node* barrageLayer() const override { return comments.get(); }
        Ref<Container> comments = make<Container>();
    };

    struct Plain : PanelBase {
        Plain(std::string_view type, const Value& args)
            : args(args)
        {
            setType(type);
        }
        void init() override { initPop({ .isClose = hasCloseButton }); }
        Value args;
        bool hasCloseButton = true;
    };

    struct Menu final : BottomMenu {
        bool isShow() const override { return isUnfolded; }
        bool isTag() const override { return false; }
        C_Button* menu() const override { return nullptr; }
        void showEffect(int type, bool) override { isUnfolded = type == kUnfold; }
        bool isUnfolded = false;
    };

    PanelTest()
    {
        model<ModelGuide>();
        user.lv = 100;
        for (const char* part : { "PanelTop", "PanelCenter", "PanelMask" })
            plain(part, {});
        PanelRegistry::instance().add("PanelBottom", [](const Value&) { return make<Menu>(); });
        app.startStage([this] { return root; });
        app.step();
        views.registerLayers(nullptr, root.get());
        root->addChild(city);
    }
    ~PanelTest() override
    {
        root->removeFromParent(Disposal::Dispose); // While the models still stand.
        views.clear();
    }

    static void plain(std::string_view name, std::string_view type)
    {
        PanelRegistry::instance().add(
            name, [type = String(type)](const Value& args) { return make<Plain>(type, args); });
    }

    // What stands in the city's layer, from the bottom.
    String layers() const
    {
        String names;
        for (const auto& child : city->children()) {
            if (child->visible())
                names += (names.empty() ? "" : " ") + String(child->typeName());
        }
        return names;
    }

    const Ref<Root> root = make<Root>();
    const Ref<UiLayer> city = make<UiLayer>();
    ViewManager& views = ViewManager::instance();
};
