#include <SDL.h>

#include <bit>

#include "engine/draw/Placement.h"
#include "engine/draw/Reductions.h"
#include "engine/draw/SoftwareRenderer.h"

namespace {

[[noreturn]] void Fail(const char* what) {
    throw std::runtime_error(fmt::format("{}: {}", what, SDL_GetError()));
}

// Without a card SDL still offers an "accelerated" OpenGL, which the processor computes at many times our own cost.
bool IsComputedByProcessor(SDL_Renderer* renderer) {
    SDL_RendererInfo info;
    if (SDL_GetRendererInfo(renderer, &info) != 0 || !std::string_view(info.name).starts_with("opengl")) return false;
    constexpr unsigned kGlRenderer = 0x1F01;
    auto getString = reinterpret_cast<const char* (*)(unsigned)>(SDL_GL_GetProcAddress("glGetString"));
    const char* name = getString ? getString(kGlRenderer) : nullptr;
    constexpr const char* kKnown[] = {"llvmpipe", "softpipe", "SwiftShader", "Software", "GDI Generic", "Basic Render"};
    return name && std::ranges::any_of(kKnown, [&](const char* known) { return SDL_strstr(name, known); });
}

// Searching for a card loads the OpenGL that the processor computes, 60 MB that closing it doesn't free.
bool MayHaveGraphicsCard() {
#if defined(__linux__) && !defined(__ANDROID__)
    std::error_code unreadable;
    for (auto& device : std::filesystem::directory_iterator("/dev", unreadable)) {
        std::string name = device.path().filename().string();
        if (name == "dri" || name == "dxg" || name.starts_with("nvidia")) return true;
    }
    return bool(unreadable);
#else
    return true;
#endif
}

// Where there is no display, SDL by itself takes a screen that nobody sees.
void OpenDisplay() {
    const char* wanted = SDL_GetHint(SDL_HINT_VIDEODRIVER);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) {
        std::string_view screen = SDL_GetCurrentVideoDriver();
        if (screen != "offscreen" || (wanted && screen == wanted)) return;
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    throw std::runtime_error("there is no display for a window; see --help for playing without one");
}

// SDL's window, hidden at first, and what draws into it. Textures hold it too, so it goes last.
struct Window {
    SDL_Window* window = nullptr;
    // Empty where there is no graphics card.
    SDL_Renderer* renderer = nullptr;

    Window(const std::string& title, int width, int height, bool withCard) {
        // Else SDL would show even a finished frame through OpenGL.
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
        // Else the click that brings the window back to the front would do nothing in the game.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
        OpenDisplay();
        uint32_t flags = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN;
        // A window as large as the screen would reach beyond it with its frame. A maximised one fits.
        constexpr int kTitleBar = 40;
        SDL_Rect room;
        if (SDL_GetDisplayUsableBounds(0, &room) == 0 && (width > room.w || height + kTitleBar > room.h)) {
            flags |= SDL_WINDOW_MAXIMIZED;
            width = std::min(width, room.w), height = std::min(height, room.h);
        }
        window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
        if (!window) {
            SDL_QuitSubSystem(SDL_INIT_VIDEO);
            Fail("can't open a window");
        }
        if (!withCard) return;
        renderer = SDL_CreateRenderer(
            window, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC | SDL_RENDERER_TARGETTEXTURE);
    }
    ~Window() {
        if (renderer) SDL_DestroyRenderer(renderer);
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    Window(const Window&) = delete;

    bool IsOutOfSight() const { return SDL_GetWindowFlags(window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN); }
};

using Handle = std::unique_ptr<SDL_Texture, decltype(&SDL_DestroyTexture)>;

// For colours that are multiplied by their alpha.
SDL_BlendMode Over() {
    return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                      SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
}

// What a copy of a picture on the card shows: its colours, their brightness, or the light that a white flash adds, which is
// as strong as its alpha and covers nothing.
enum class Shows { colors, grey, light };

uint32_t Converted(uint32_t texel, Shows shows) {
    if (shows == Shows::light) return (texel >> 24) * 0x010101;
    Color grey = Greyed({float(texel & 255), float(texel >> 8 & 255), float(texel >> 16 & 255)});
    return uint32_t(grey.r) * 0x010101 | (texel & 0xff000000);
}

// A picture on the graphics card, with those of its halved copies that were needed so far.
class CardTexture : public Texture {
public:
    CardTexture(std::shared_ptr<Window> window, const Pixels& pixels) : mWindow(std::move(window)), mPicture(pixels) {
        Get(0, Shows::colors);
    }

    int Width() const override { return mPicture.Width(); }
    int Height() const override { return mPicture.Height(); }
    void Update(int x, int y, const Pixels& part) override {
        mPicture.Update(x, y, part);
        for (auto& [key, texture] : mTextures)
            Upload(texture.get(), key, mPicture.AreaAt(key.first, {x, y, x + part.width, y + part.height}));
    }

    int LevelFor(float shrink) const { return mPicture.LevelFor(shrink); }
    // The copy halved `level` times.
    SDL_Texture* Get(int level, Shows shows) const {
        Key key{level, shows};
        auto found = mTextures.find(key);
        if (found != mTextures.end()) return found->second.get();

        const Reductions::Level& copy = mPicture.At(level);
        Handle texture(SDL_CreateTexture(mWindow->renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC,
                                         copy.width, copy.height),
                       SDL_DestroyTexture);
        if (!texture) Fail("can't create a texture");
        SDL_SetTextureScaleMode(texture.get(), SDL_ScaleModeLinear);
        SDL_SetTextureBlendMode(texture.get(), Over());
        Upload(texture.get(), key, {0, 0, copy.width, copy.height});
        return mTextures.emplace(key, std::move(texture)).first->second.get();
    }

private:
    using Key = std::pair<int, Shows>;

    void Upload(SDL_Texture* texture, Key key, Reductions::Area area) const {
        const Reductions::Level& copy = mPicture.At(key.first);
        SDL_Rect rect{area.left, area.top, area.right - area.left, area.bottom - area.top};
        if (rect.w <= 0 || rect.h <= 0) return;
        if (key.second == Shows::colors) {
            SDL_UpdateTexture(texture, &rect, copy.Row(area.top) + area.left, copy.stride * 4);
            return;
        }
        std::vector<uint32_t> texels;
        texels.reserve(size_t(rect.w) * rect.h);
        for (int y = area.top; y < area.bottom; ++y)
            for (int x = area.left; x < area.right; ++x) texels.push_back(Converted(copy.Row(y)[x], key.second));
        SDL_UpdateTexture(texture, &rect, texels.data(), rect.w * 4);
    }

    std::shared_ptr<Window> mWindow;
    mutable Reductions mPicture;
    mutable std::map<Key, Handle> mTextures;
};

// Draws with the graphics card. The frame grows in a texture of its own, because the window's pixels can't be read once
// they are shown.
class WindowRenderer : public Renderer {
public:
    explicit WindowRenderer(std::shared_ptr<Window> window) : mWindow(std::move(window)), mRenderer(mWindow->renderer) {
        FitFrame();
    }

    std::shared_ptr<Texture> CreateTexture(const Pixels& pixels) override {
        return std::make_shared<CardTexture>(mWindow, pixels);
    }
    Vec2 Size() const override { return {float(mWidth), float(mHeight)}; }

    void Begin(Color background) override {
        FitFrame();
        SDL_SetRenderTarget(mRenderer, mFrame.get());
        mClips.assign(1, {0, 0, mWidth, mHeight});
        SDL_RenderSetClipRect(mRenderer, nullptr);
        SDL_Color color = Shade(background, {});
        SDL_SetRenderDrawColor(mRenderer, color.r, color.g, color.b, color.a);
        SDL_RenderClear(mRenderer);
        SDL_SetRenderDrawBlendMode(mRenderer, Over());
    }
    void Draw(const Texture& texture, Rect source, const Affine& place, Color tint, Effects effects) override {
        auto& picture = static_cast<const CardTexture&>(texture);
        Placement placement(source, place, mHeight);
        if (placement.IsEmpty()) return;
        int level = picture.LevelFor(placement.shrink);
        Rect part{source.x / picture.Width(), source.y / picture.Height(), source.w / picture.Width(),
                  source.h / picture.Height()};
        float flash = std::clamp(effects.flash, 0.f, 1.f);
        Paint(picture.Get(level, effects.grey ? Shows::grey : Shows::colors), part, placement, Shade(tint, effects));
        if (flash > 0) Paint(picture.Get(level, Shows::light), part, placement, Shade({1, 1, 1, tint.a * flash}, {}));
    }
    void Fill(const Affine& place, Color color, Effects effects) override {
        Placement placement({0, 0, 1, 1}, place, mHeight);
        color = Blended(color, {1, 1, 1, color.a}, std::clamp(std::exchange(effects.flash, 0), 0.f, 1.f));
        if (!placement.IsEmpty()) Paint(nullptr, {}, placement, Shade(color, effects));
    }
    void FillTriangles(std::span<const Corner> corners, Effects effects) override {
        effects.flash = 0;
        std::vector<SDL_Vertex> vertices;
        for (auto& [point, color] : corners) vertices.push_back({{point.x, mHeight - point.y}, Shade(color, effects)});
        SDL_RenderGeometry(mRenderer, nullptr, vertices.data(), int(vertices.size() / 3 * 3), nullptr, 0);
    }
    void PushClip(Rect area) override {
        area.y = mHeight - area.y - area.h;
        mClips.push_back(PixelArea::Inside(area, mClips.back()));
        Clip();
    }
    void PopClip() override {
        mClips.pop_back();
        Clip();
    }
    void End() override {
        SDL_SetRenderTarget(mRenderer, nullptr);
        SDL_RenderCopy(mRenderer, mFrame.get(), nullptr, nullptr);
        SDL_RenderPresent(mRenderer);
    }
    bool IsOutOfSight() const override { return mWindow->IsOutOfSight(); }
    bool IsAccelerated() const override { return true; }
    int VsyncRate() const override {
        SDL_RendererInfo info;
        SDL_DisplayMode mode;
        // Nobody waits for a window that can't be seen.
        bool waits =
            SDL_GetRendererInfo(mRenderer, &info) == 0 && (info.flags & SDL_RENDERER_PRESENTVSYNC) && !IsOutOfSight();
        if (!waits || SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(mWindow->window), &mode) != 0) return 0;
        return mode.refresh_rate;
    }

    Pixels Capture() override {
        Pixels pixels(mWidth, mHeight);
        SDL_Texture* target = SDL_GetRenderTarget(mRenderer);
        SDL_SetRenderTarget(mRenderer, mFrame.get());
        int failed = SDL_RenderReadPixels(mRenderer, nullptr, SDL_PIXELFORMAT_RGBA32, pixels.rgba.data(), mWidth * 4);
        SDL_SetRenderTarget(mRenderer, target);
        if (failed) Fail("can't read the frame");
        DivideByAlpha(pixels);
        return pixels;
    }

private:
    void FitFrame() {
        int width = 0, height = 0;
        SDL_GetRendererOutputSize(mRenderer, &width, &height);
        width = std::max(width, 1), height = std::max(height, 1);
        if (mFrame && width == mWidth && height == mHeight) return;
        mFrame.reset(SDL_CreateTexture(mRenderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, width, height));
        if (!mFrame) Fail("can't create a frame");
        SDL_SetTextureBlendMode(mFrame.get(), SDL_BLENDMODE_NONE);
        mWidth = width, mHeight = height;
    }
    void Clip() {
        const PixelArea& area = mClips.back();
        SDL_Rect rect{area.left, area.top, std::max(0, area.right - area.left), std::max(0, area.bottom - area.top)};
        SDL_RenderSetClipRect(mRenderer, &rect);
    }

    // The colour multiplied by its alpha, less what a flash takes of it.
    static SDL_Color Shade(Color color, Effects effects) {
        if (effects.grey) color = Greyed(color);
        float strength = color.a * (1 - std::clamp(effects.flash, 0.f, 1.f)), alpha = effects.additive ? 0 : color.a;
        auto channel = [](float value) {
            return value > 0 ? uint8_t(std::lround(std::min(value, 1.f) * 255)) : uint8_t(0);
        };
        return {channel(color.r * strength), channel(color.g * strength), channel(color.b * strength), channel(alpha)};
    }

    // `part` counts in widths and heights of the texture.
    void Paint(SDL_Texture* texture, Rect part, const Placement& placement, SDL_Color color) {
        // The inner square, then a rim around it, half a pixel to both sides of the edge, that fades out.
        SDL_Vertex vertices[8];
        Vec2 rim = placement.upright ? Vec2{} : placement.PixelInSquare() * 0.5f;
        Vec2 inset{std::min(rim.x, 0.5f), std::min(rim.y, 0.5f)};
        for (int i = 0; i < 8; ++i) {
            Vec2 corner{float(i % 4 == 1 || i % 4 == 2), float(i % 4 >= 2)};
            Vec2 outwards = corner * 2 - Vec2{1, 1};
            Vec2 at = corner + (i < 4 ? -(outwards * inset) : outwards * rim);
            Vec2 point = placement.quad * at;
            float u = std::clamp(at.x, 0.f, 1.f), v = std::clamp(at.y, 0.f, 1.f);
            vertices[i] = {{point.x, point.y}, i < 4 ? color : SDL_Color{}, {part.x + u * part.w, part.y + v * part.h}};
        }
        constexpr int kIndices[] = {0, 1, 2, 0, 2, 3, 0, 4, 5, 0, 5, 1, 1, 5, 6,
                                    1, 6, 2, 2, 6, 7, 2, 7, 3, 3, 7, 4, 3, 4, 0};
        SDL_RenderGeometry(mRenderer, texture, vertices, placement.upright ? 4 : 8, kIndices,
                           placement.upright ? 6 : 30);
    }

    std::shared_ptr<Window> mWindow;
    SDL_Renderer* mRenderer;
    Handle mFrame{nullptr, SDL_DestroyTexture};
    int mWidth = 0, mHeight = 0;
    std::vector<PixelArea> mClips;
};

// Without a graphics card the frame is drawn in memory and copied into the window.
class PlainWindowRenderer : public SoftwareRenderer {
public:
    explicit PlainWindowRenderer(std::shared_ptr<Window> window) : SoftwareRenderer(1, 1), mWindow(std::move(window)) {
        Fit();
    }
    void Begin(Color background) override {
        Fit();
        SoftwareRenderer::Begin(background);
    }
    void End() override {
        SoftwareRenderer::End();
        SDL_Surface* surface = SDL_GetWindowSurface(mWindow->window);
        // A window that changed its size meanwhile shows the next frame.
        if (!surface || Size() != Vec2{float(surface->w), float(surface->h)}) return;
        CopyTo(*surface);
        SDL_UpdateWindowSurface(mWindow->window);
    }
    bool IsOutOfSight() const override { return mWindow->IsOutOfSight(); }

private:
    void CopyTo(SDL_Surface& surface) const {
        const int width = surface.w;
        if (surface.format->format != SDL_PIXELFORMAT_XRGB8888) {
            SDL_ConvertPixels(width, surface.h, SDL_PIXELFORMAT_RGBA32, Row(0), width * 4, surface.format->format,
                              surface.pixels, surface.pitch);
            return;
        }
        // Nearly all screens are like this, and SDL would convert for them pixel by pixel.
        for (int y = 0; y < surface.h; ++y) {
            auto* to = reinterpret_cast<uint32_t*>(static_cast<char*>(surface.pixels) + size_t(y) * surface.pitch);
            std::transform(Row(y), Row(y) + width, to,
                           [](uint32_t pixel) { return (pixel & 0xff00ff00) | std::rotl(pixel & 0x00ff00ff, 16); });
        }
    }
    void Fit() {
        SDL_Surface* surface = SDL_GetWindowSurface(mWindow->window);
        if (!surface) Fail("can't draw into the window");
        if (Size() != Vec2{float(surface->w), float(surface->h)}) Resize(surface->w, surface->h);
    }

    std::shared_ptr<Window> mWindow;
};

}  // namespace

std::unique_ptr<Renderer> Renderer::OpenWindow(const std::string& title, int width, int height) {
    auto open = [&](bool withCard) { return std::make_shared<Window>(title, width, height, withCard); };
    const bool isDriverNamed = SDL_GetHint(SDL_HINT_RENDER_DRIVER) != nullptr;
    auto window = isDriverNamed || MayHaveGraphicsCard() ? open(true) : nullptr;
    if (!window || !window->renderer || (IsComputedByProcessor(window->renderer) && !isDriverNamed)) {
        // Some screens take pictures only through OpenGL.
        if (auto plain = open(false); SDL_GetWindowSurface(plain->window)) window = plain;
    }
    if (!window) window = open(true);
    SDL_ShowWindow(window->window);
    if (window->renderer) return std::make_unique<WindowRenderer>(std::move(window));
    return std::make_unique<PlainWindowRenderer>(std::move(window));
}
