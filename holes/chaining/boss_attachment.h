#pragma once

#include "holes/chaining/chainer.h"

/// Puts that feature first which the chain leads to across a boss at the first one's end.
/// 0 without bosses or features.
int ReorderAcrossEndBoss(FRHoleChain& chain, const HoleFeatures& bosses);
/// Lets the bosses join the chain and orders it so that every feature touches the next. What
/// no contact reaches goes to `freed`.
int ChainByContact(FRHoleChain& chain, const HoleFeatures& bosses, HoleFeatures& freed);
