#include "tests/journeys/Journey.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/view/panel/main/center/PanelCenter.h"
#include "game/view/panel/main/center/RoleScene.h"

class CityJourney : public Journey { };

TEST_F(CityJourney, looks)
{
    startGrown();
    app.run(10);
    see("city");
    tapName("menu");
    app.run(1);
    see("menu");
    tapName("menu");
    for (int x : { 200, 1600 }) {
        app.findAll<RoleScene>()[0]->setRolePosition(x, 100);
        app.run(1);
        see("side");
    }
}
