/*
 * Lays the city's picture against the lower edge of the stage and puts the walking area over it,
 * sized by the model's scene size, which must be set first.
 */
#include "game/view/panel/main/center/MapScene.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"

namespace {

constexpr double kShortStage = 960;
constexpr double kShortCut = 50; // A short stage loses so much of the square.
constexpr double kSquareTop = 580; // In the picture.

}

bool MapScene::isTallStage() { return gameModel().stageHeight > kShortStage; }

MapScene::MapScene()
{
    const ModelGame& game = gameModel();
    const auto ground = Tools::getImage(Config::UI_MAIN_BG);
    // On a stage 960 high, a picture of 1200 sits at -190, so its lowest 50 are cut off.
    ground->setY(game.stageHeight - ground->height() + (isTallStage() ? 0 : kShortCut));
    addChild(ground);
    m_grids = make<Quad>(game.sceneWidth, game.sceneHeight, 0, 0);
    m_grids->setY(ground->y() + kSquareTop);
    addChild(m_grids);
}
