#include "game/view/layer/barrage/BarrageLayer.h"

BarrageLayer::BarrageLayer()
    : _barrageContainer(make<Container>())
{
    _barrageContainer->setTouchable(false);
}

void BarrageLayer::init() { addChild(_barrageContainer); }
