#include "tools/TemplateChecks.h"

#include "engine/Common.h"
#include "engine/asset/Assets.h"
#include "engine/asset/Theme.h"
#include "engine/ui/Text.h"
#include "tools/BattleChecks.h"
#include "tools/SourceText.h"
#include "tools/Translations.h"

namespace {

// Fields that name an action of a component above.
constexpr std::string_view actionFields[] = {"click",  "press",  "repeat",    "release",      "change",
                                             "submit", "finish", "linkClick", "onEnableFunc", "onDisableFunc"};

// Fields with the path of a template that is loaded only once the player opens it, and the folder that they leave out.
constexpr std::pair<std::string_view, std::string_view> screenFields[] = {{"screen", "01_Contents/UI/"}, {"page", ""}};

// A bundle as it lies in the content folder, before anything is drawn.
class SourceFiles : public BundleFiles {
public:
    void Add(const ContentFile& file, const SourceText& palette) {
        std::string name = file.PackedName(), folder = name.substr(0, name.rfind('/') + 1);
        if (file.Extension() == ".png") mPictures.push_back(folder + file.Stem());
        if (file.Name() == "pictures.txt") {
            try {
                SourceText text(file.path, file.bytes, &palette);
                for (auto& picture : text.Definitions()) mPictures.push_back(folder + picture.name);
            } catch (const ContentError&) {
                // Told of when the pictures are drawn.
            }
        }
        mFiles[name] = &file;
    }

    std::vector<std::string> Names() const override {
        std::vector<std::string> names{Index};
        for (auto& [name, file] : mFiles) names.push_back(name);
        return names;
    }
    bool Has(const std::string& name) const override { return name == Index || mFiles.contains(name); }
    std::string Read(const std::string& name) const override {
        if (name != Index) return mFiles.at(name)->bytes;
        // Which pictures there are is all that counts.
        std::string sprites;
        for (auto& picture : mPictures) sprites += fmt::format("{}\"{}\":{{}}", sprites.empty() ? "" : ",", picture);
        return fmt::format(R"({{"pages":["none"],"sprites":{{{}}}}})", sprites);
    }
    std::string Place(const std::string& name) const override {
        auto found = mFiles.find(name);
        return found == mFiles.end() ? name : found->second->path;
    }

private:
    static constexpr const char* Index = "index.atlas";
    std::map<std::string, const ContentFile*> mFiles;
    std::vector<std::string> mPictures;
};

// The engine's own components do without parts that a template leaves out; the game's use what they name, unless they
// keep it in a std::optional.
bool NeedsPart(const ClassInfo& type, const Field& field) {
    if (field.type->kind != Type::Kind::Reference) return false;
    const ClassInfo* declaring = &type;
    while (declaring->base && declaring->base->Find(field.name)) declaring = declaring->base;
    return static_cast<const ComponentClass*>(declaring)->source.find("/engine/") == std::string_view::npos;
}

bool HasAction(const Object* object, std::string_view action) {
    for (; object; object = object->Parent()) {
        for (auto& component : object->Components())
            if (component->Class().FindAction(action)) return true;
    }
    return false;
}

// Whether the template has actions of its own. If not, it is a part of others, which may have what it calls.
bool StandsAlone(const Object& object) {
    const Object* root = &object;
    while (root->Parent()) root = root->Parent();
    return std::ranges::any_of(root->Components(), [](auto& part) { return !part->Class().actions.empty(); });
}

// What is wrong with the name of an action or a screen in this field, or nothing.
std::string FaultOfName(const Object& object, std::string_view field, const std::string& name,
                        const ContentTree& tree) {
    if (name.empty()) return "";
    bool isAction = std::ranges::count(actionFields, field) > 0;
    if (isAction && StandsAlone(object) && !HasAction(&object, name))
        return fmt::format("no class around has the action {}", name);
    for (auto& [screenField, folder] : screenFields) {
        std::string path = fmt::format("{}{}", folder, name);
        if (field == screenField && !tree.Find(path + ".xml")) return fmt::format("there is no template \"{}\"", path);
    }
    return "";
}

// Fields by these names hold what a widget shows later on: the forms of a countdown, the words of a tooltip.
bool IsWording(const Field& field) {
    return field.type->kind == Type::Kind::Text &&
           (field.name == "form" || field.name.ends_with("Form") || field.name.ends_with("Text"));
}

void Inspect(Object& object, const std::string& place, const ContentTree& tree, const Translations& translations) {
    auto fault = [&](const std::string& what) { Assets::I().Report(fmt::format("{}: {}", place, what)); };
    auto checkWords = [&](const std::string& words) {
        if (auto what = translations.FaultOf(words); !what.empty()) fault(what);
    };
    for (auto& what : BattleFaultsOf(object)) fault(what);
    auto* text = object.Get<Text>();
    if (text && text->localize && !text->asWritten) checkWords(text->text);
    for (auto& component : object.Components()) {
        const ComponentClass& type = component->Class();
        for (auto& field : type.fields) {
            const void* value = field.In(component.get());
            if (IsWording(field)) checkWords(*static_cast<const std::string*>(value));
            if (NeedsPart(type, field) && !field.type->referred(value))
                fault(fmt::format("{} needs an element with id=\"{}\"", type.name, field.name));
            if (field.type->kind != Type::Kind::Text) continue;
            auto what = FaultOfName(object, field.name, *static_cast<const std::string*>(value), tree);
            if (!what.empty()) fault(what);
        }
    }
}

}  // namespace

void CheckTemplates(const ContentTree& tree, std::vector<std::string>& errors) {
    SourceText palette("", "");
    try {
        if (auto* file = tree.Find("theme/palette.txt")) palette = SourceText(file->path, file->bytes);
    } catch (const ContentError&) {
    }
    std::map<std::string, std::shared_ptr<SourceFiles>> bundles;
    for (auto& file : tree.files) {
        auto& files = bundles[file.Bundle()];
        if (!files) files = std::make_shared<SourceFiles>();
        files->Add(file, palette);
    }

    Assets assets;
    assets.reporter = [&](const std::string& line) { errors.push_back(line); };
    assets.inspect = [&tree, translations = Translations(tree)](Object& object, const std::string& place) {
        Inspect(object, place, tree, translations);
    };
    std::map<std::string, std::shared_ptr<Bundle>> open;
    for (auto& [name, files] : bundles)
        name == "builtin" ? assets.OpenBuiltin(files) : void(open[name] = assets.Open(name, files));
    for (auto& file : tree.files) {
        if (file.path == Theme::file) continue;
        Bundle& bundle = file.IsBuiltin() ? assets.Builtin() : *open.at(file.Bundle());
        if (file.Extension() == ".xml" || file.Extension() == ".scene") bundle.Load<Object>(file.PackedName());
        if (file.Extension() == ".anim") bundle.Load<AnimationSet>(file.PackedName());
    }
}
