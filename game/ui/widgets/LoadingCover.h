// Shows a loading cover for as long as it lives. In a task of a shown screen it also goes when the screen is closed:
//
//     LoadingCover cover(LoadingUIChecker::ActiveLoadingBlurUIEvent);
//     auto call = co_await Network::SendGetSeasonPassInfo();
//     cover.Remove();
#pragma once

#include "game/core/ui/LoadingUIChecker.h"

class LoadingCover {
public:
    explicit LoadingCover(Event<void(bool)>& cover) : mCover(&cover) { cover(true); }
    LoadingCover(const LoadingCover&) = delete;
    LoadingCover& operator=(const LoadingCover&) = delete;
    ~LoadingCover() { Remove(); }

    void Remove() {
        if (auto* cover = std::exchange(mCover, nullptr)) (*cover)(false);
    }
    // Leaves the screen covered. The code that goes on from here must uncover it.
    void Keep() { mCover = nullptr; }

private:
    Event<void(bool)>* mCover;
};
