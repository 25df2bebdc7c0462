/*
 * Moves a note to where it covers the least text and the fewest controls. OnShow puts it at its
 * home and numbers it; OnArranged then looks every few frames, collects the occupied rectangles
 * with Search, rates places on a grid with Covered and moves the note if that helps. Rectangles
 * and ways are in screen pixels, while element positions are in canvas units, so PixelsPerUnit
 * converts between them.
 */
#include "engine/ui/FreePlace.h"

#include "engine/Common.h"
#include "engine/draw/TextLayout.h"
#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Text.h"

namespace {

Rect OnDisplay(const Canvas& canvas, const Object& object, Rect area) {
    Vec2 corner = canvas.ToScreen(object.WorldPlace() * Vec2{area.x, area.y});
    Vec2 opposite = canvas.ToScreen(object.WorldPlace() * Vec2{area.x + area.w, area.y + area.h});
    // A mirrored element swaps its corners, so the lower values are picked and the size is made
    // positive.
    Vec2 low{std::min(corner.x, opposite.x), std::min(corner.y, opposite.y)};
    return {low.x, low.y, std::abs(opposite.x - corner.x), std::abs(opposite.y - corner.y)};
}

// The part of its element that a text fills.
Rect Written(Text& text) {
    Rect area = text.Element().Area();
    auto& lines = text.Layout().Lines();
    if (lines.empty()) return {};
    float left = area.w, right = 0;
    for (auto& line : lines) {
        left = std::min(left, line.left);
        right = std::max(right, line.left + line.width);
    }
    // Heights count upwards: baselines at 40 and 16 with ascent 20 and descent 5 give a top of 60
    // and a bottom of 11.
    float top = lines.front().baseline + lines.front().ascent, bottom = lines.back().baseline - lines.back().descent;
    return {area.x + left, area.y + bottom, std::max(0.f, right - left), std::max(0.f, top - bottom)};
}

// Looks through all canvases, from back to front.
class Search {
public:
    // Finds texts and controls outside of this and of later notes, or all texts if there is no note.
    explicit Search(const FreePlace* note) : mNote(note) {
        for (Canvas* canvas : Canvas::Shown()) {
            mCanvas = canvas;
            for (auto& screen : canvas->Host().Children()) {
                mBehind = std::ssize(found);
                In(*screen, {0, 0, canvas->Screen().x, canvas->Screen().y}, false);
            }
        }
    }
    std::vector<Rect> found;

private:
    // Visits an object before its children. The visible part is passed by value, so a mask crops
    // what is below it but not its siblings.
    void In(const Object& object, Rect visible, bool isInOtherNote) {
        if (mIsNoteHidden || !object.IsActiveSelf()) return;
        bool isHitArea = false;
        Text* text = nullptr;
        RectTransform* element = nullptr;
        for (auto& component : object.Components()) {
            if (auto* group = dynamic_cast<CanvasGroup*>(component.get()); group && group->alpha < 0.1f) return;
            if (auto* rect = dynamic_cast<RectTransform*>(component.get())) element = rect;
            if (auto* label = dynamic_cast<Text*>(component.get())) text = label;
            if (auto* other = dynamic_cast<FreePlace*>(component.get()); other && mNote) {
                // A note numbered 3 avoids what is in notes 1 and 2 but skips itself and note 4.
                // So of two notes only the later one gives way, and they don't chase each other.
                mIsNotePassed |= other == mNote;
                if (other->Number() >= mNote->Number()) return;
                isInOtherNote = true;
            }
            auto* graphic = dynamic_cast<Graphic*>(component.get());
            auto* target = dynamic_cast<PointerTarget*>(component.get());
            isHitArea |= (graphic && graphic->hittable) || (target && target->IsHitArea());
        }
        if (element) {
            Rect area = OnDisplay(*mCanvas, object, element->Area());
            if (object.Get<Mask>()) visible = visible.Overlap(area);
            bool fills = area.w > mCanvas->Screen().x - 1 && area.h > mCanvas->Screen().y - 1;
            // A screen that takes all presses has opened in front of the others.
            if (fills && isHitArea) {
                // If the note was already passed, this screen covers it and the search stops.
                // Otherwise the screen covers what was found before it: with 5 found, 3 of them on
                // earlier screens, the first 3 go. The count is then 0, so a second such element
                // on the same screen removes nothing more.
                mIsNoteHidden = mIsNotePassed;
                if (mIsNoteHidden) return;
                found.erase(found.begin(), found.begin() + std::exchange(mBehind, 0));
            }
            // Behind the note everything counts; after it, only what is in earlier notes.
            if (!mIsNotePassed || isInOtherNote) {
                // A control that fills the screen is left out, or no place would ever be free.
                if (mNote && !fills && object.Get<Control>()) Add(area.Overlap(visible));
                if (text && !text->text.empty()) Add(OnDisplay(*mCanvas, object, Written(*text)).Overlap(visible));
            }
        }
        for (auto& child : object.Children()) In(*child, visible, isInOtherNote);
    }
    void Add(Rect area) {
        if (area.w > 0 && area.h > 0) found.push_back(area);
    }

    const FreePlace* mNote;
    const Canvas* mCanvas = nullptr;
    // How many of the found ones stand on screens behind this one.
    ptrdiff_t mBehind = 0;
    bool mIsNotePassed = false, mIsNoteHidden = false;
};

}  // namespace

std::vector<Rect> ReadableLines() {
    return Search(nullptr).found;
}

// The covered area in square pixels. Where two rectangles overlap, the shared part counts twice.
float Covered(const std::vector<Rect>& occupied, Rect area) {
    float sum = 0;
    for (Rect other : occupied) {
        Rect both = other.Overlap(area);
        sum += both.w * both.h;
    }
    return sum;
}

std::vector<Rect> FreePlace::Occupied() const {
    return Search(this).found;
}

void FreePlace::OnShow() {
    auto& element = *Host().Get<RectTransform>();
    // Kept from the first showing only, because later the position may be one that OnArranged
    // chose.
    if (!mHome) mHome = element.position;
    element.position = *mHome;
    mFramesToLook = 0;
    static int latest = 0;
    // A new number each time it shows, so the note shown last is the one that gives way.
    mNumber = ++latest;
    for (auto& other : Host().Parent()->Children()) {
        auto* earlier = other.get() != &Host() && other->IsActive() ? other->Get<FreePlace>() : nullptr;
        // A note with the same home and anchor is replaced by this one instead of being dodged.
        if (earlier && earlier->mHome == mHome && other->Get<RectTransform>()->anchor == element.anchor)
            other->SetActive(false);
    }
}

// The player may open a screen while the note shows, so it looks again from time to time.
bool FreePlace::OnArranged() {
    constexpr int pause = 3;
    constexpr float step = 12, gap = 4;  // units of the canvas
    // Seconds in which a note doesn't return to its own place, so that it never jumps to and fro.
    constexpr double patience = 3;
    // Looks at the first call after it is shown, then skips three calls between looks.
    if (mFramesToLook-- > 0) return false;
    mFramesToLook = pause;

    auto& element = *Host().Get<RectTransform>();
    const Canvas& canvas = *Host().GetAbove<Canvas>();
    float unit = canvas.PixelsPerUnit();
    // Its full size, though it may be growing into it.
    Rect area = element.Area();
    Vec2 corner = canvas.ToScreen(Host().WorldPosition()) + Vec2{area.x - gap, area.y - gap} * unit;
    Rect note{corner.x, corner.y, (area.w + 2 * gap) * unit, (area.h + 2 * gap) * unit};
    if (area.w <= 0 || area.h <= 0) {
        element.position = *mHome;
        return false;
    }
    auto occupied = Occupied();
    // The way home in pixels: home at 100, now at 160 and 2 pixels per unit make -120. Home is the
    // first candidate, at distance 0.
    Vec2 home = (*mHome - element.position) * unit, best = home;
    float coveredNow = Covered(occupied, note),
          covered = Covered(occupied, {note.x + home.x, note.y + home.y, note.w, note.h}), distance = 0;
    // It goes back only if home is entirely free and its last move is long enough ago.
    bool mayReturn = home != Vec2{} && covered <= 0 && Clock::I().Now() - mMovedAt >= patience;
    if (coveredNow <= 0 && !mayReturn) return false;

    Vec2 screen = canvas.Screen();
    for (float y = 0; y + note.h <= screen.y; y += step * unit) {
        for (float x = 0; x + note.w <= screen.x; x += step * unit) {
            Vec2 way{x - note.x, y - note.y};
            float far = (way - home).Length();
            // Once a free place is known, farther ones can't win, so their cover isn't computed.
            // When the note may return, this skips the whole grid and home stays the best.
            if (covered <= 0 && far >= distance) continue;
            float here = Covered(occupied, {x, y, note.w, note.h});
            // Less cover wins; at equal cover, the place nearer to home.
            if (here > covered || (here == covered && far >= distance)) continue;
            covered = here, distance = far, best = way;
        }
    }
    // A place that is just as covered isn't worth a move.
    if (covered >= coveredNow && !mayReturn) return false;
    // Home is set exactly rather than by adding the way, so that rounding doesn't leave the note
    // slightly off and the next look finds it at home.
    element.position = best == home ? *mHome : element.position + best / unit;
    mMovedAt = Clock::I().Now();
    return true;
}
