/*
 * Asks the store for its review dialog first and then shows it, logging the error code of either
 * step.
 */
#include "game/core/app/AppReview.h"

#include "engine/Engine.h"
#include "engine/device/Log.h"
#include "engine/device/Services.h"
#include "game/core/app/AppVersion.h"

Task<> AppReview::ShowInappReviewAsync() {
    // This store has no dialog for reviews.
    if (AppVersion::Vender() == VenderType::OneStore) co_return;
    auto& review = *Engine::I().services->review;
    // Any code but zero is a failure, and then nothing is launched.
    if (int error = co_await review.Request()) {
        Log::Error("AOS Review Req Error : {}", error);
        co_return;
    }
    if (int error = co_await review.Launch()) Log::Error("AOS Review Req Error2 : {}", error);
}
