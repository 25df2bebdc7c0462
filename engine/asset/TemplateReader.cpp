/*
 * Turns the markup of a template into a tree of objects in one recursive walk, then resolves the
 * links that had to wait for the whole tree. For an element, Build merges its styles with its own
 * attributes, adds the components, applies the attributes to them, fills references above it by
 * id, and then goes down into the parts of the style and the element's children. Surroundings
 * travel with the walk and are chained outwards, so that the parts of a style find their way back
 * to the styled element. Most mistakes are reported and building goes on, but elements nested too
 * deeply throw.
 */
#include "engine/asset/TemplateReader.h"

#include "engine/asset/Assets.h"
#include "engine/reflect/Letters.h"
#include "engine/reflect/Text.h"

namespace {

// Far deeper than any screen, far above what would exhaust the stack.
constexpr int deepestElement = 200;

// Apply accepts these names unseen, because other steps of the reader use them. Without this list
// they would be reported as unknown, or would land in a component field of the same name.
constexpr std::string_view spokenFor[] = {"id", "key", "style", "with", "template"};

void Fault(const std::string& place, const std::string& what) {
    Assets::I().Report(fmt::format("{}: {}", place, what));
}

// Whether a value of this type refers to objects, alone or in a list or map.
bool Refers(const Type& type) {
    if (type.kind == Type::Kind::Reference) return true;
    bool holds = type.kind == Type::Kind::List || type.kind == Type::Kind::Map || type.kind == Type::Kind::Holder;
    // Only the element type is followed, so a list of lists of references counts, while the key
    // type of a map isn't looked at.
    return holds && Refers(*type.element);
}

// Points a reference at the object, or adds one that does; false when the object or the key isn't of the right type.
bool Refer(const Type& type, void* value, Object& object, const std::string& key) {
    // The result is kept out here because fill hands its own to the type's function, which needn't
    // pass it on.
    bool done = false;
    auto fill = [&](void* element) { return done = Refer(*type.element, element, object, key); };
    switch (type.kind) {
        case Type::Kind::Reference:
            return type.refer(value, &object);
        case Type::Kind::Holder:
            type.hold(value, fill);
            // A holder whose element couldn't take the object is emptied again.
            if (!done) type.clear(value);
            return done;
        case Type::Kind::List:
            type.append(value, fill);
            return done;
        case Type::Kind::Map: {
            // The key text must be readable as the map's key type too. An element without a `key`
            // arrives here with an empty text.
            bool readable = false;
            type.insert(
                value, [&](void* k) { readable = ReadText(*type.key, k, key); }, fill);
            return done && readable;
        }
        default:
            return false;
    }
}

Object* FindBelow(Object& object, std::string_view name) {
    // The object itself comes first, then its children in order with all that is below them. Of
    // several objects with the same name, the first one met wins.
    if (object.name == name) return &object;
    for (auto& child : object.Children()) {
        if (auto* found = FindBelow(*child, name)) return found;
    }
    return nullptr;
}

// The object of this name that shares the lowest parent with this one.
Object* FindNear(Object& object, std::string_view name) {
    if (name == ".") return &object;
    // Each step up searches a larger subtree, so a match within the object's own subtree wins over
    // one beside it, and that one over a match further away.
    for (Object* above = &object; above; above = above->Parent()) {
        if (auto* found = FindBelow(*above, name)) return found;
    }
    return nullptr;
}

// One to three numbers; those that are missing stay.
bool ReadNumbers(std::string_view text, Vec3& value) {
    auto words = WordsOf(text);
    float* parts[] = {&value.x, &value.y, &value.z};
    if (words.empty() || words.size() > 3) return false;
    // The numbers go straight into the value, so after a failure some parts may have changed.
    // Callers therefore pass a copy and set it only on success. "5 7" turns (1, 2, 3) into (5, 7,
    // 3).
    for (size_t i = 0; i < words.size(); ++i) {
        if (!ReadText(words[i], *parts[i])) return false;
    }
    return true;
}

// What the object itself takes. Empty when it has nothing of this name, else whether it could read the value.
std::optional<bool> ApplyToObject(Object& object, std::string_view name, const std::string& text) {
    bool single = WordsOf(text).size() == 1;
    if (name == "name") {
        object.name = text;
    } else if (name == "tag") {
        object.tag = text;
    } else if (name == "active") {
        bool active = true;
        if (!ReadText(text, active)) return false;
        object.SetActive(active);
    } else if (name == "position") {
        Vec3 position = object.Position();
        // A position needs at least two numbers, while a single one has a meaning for turn and
        // scale.
        if (single || !ReadNumbers(text, position)) return false;
        object.SetPosition(position);
    } else if (name == "turn") {
        Vec3 angles = object.Angles();
        // One number is the turn about z and keeps x and y, so "90" changes only angles.z. Two or
        // three numbers start with x.
        if (single ? !ReadText(text, angles.z) : !ReadNumbers(text, angles)) return false;
        object.SetAngles(angles);
    } else if (name == "scale") {
        Vec3 scale = object.Scale();
        if (!ReadNumbers(text, scale)) return false;
        // ReadNumbers has filled only x here, so "2" makes (1, 1, 1) into (2, 2, 1).
        if (single) scale.y = scale.x;
        object.SetScale(scale);
    } else {
        // Differs from false: the name is unknown here, and Build decides whether that is a fault.
        return std::nullopt;
    }
    return true;
}

}  // namespace

std::shared_ptr<const Object> AssetForm<Object>::Read(const AssetFile& file) {
    // The object is named after the last part of the path: "ui/MailPopup" gives "MailPopup".
    // Without a slash, rfind gives npos, and npos + 1 is 0, so the whole name stays.
    return TemplateReader::Read(file.place, file.name.substr(file.name.rfind('/') + 1), file.bytes);
}

std::unique_ptr<Object> TemplateReader::Read(const std::string& place, const std::string& name, std::string text) {
    // The reader keeps only a reference to the markup, so the markup must outlive it.
    Markup file(place, std::move(text));
    return TemplateReader(file).ReadRoot(name);
}

TemplateReader::TemplateReader(const Markup& file) : mTheme(Assets::I().GetTheme()), mFile(file) {}

std::unique_ptr<Object> TemplateReader::ReadRoot(const std::string& name) {
    // With only the file set, no placeholders are filled and references may be sought up to the
    // root. ReadAttributes can't fail in this case, so its result isn't needed.
    Surroundings around{&mFile};
    Attributes own;
    ReadAttributes(mFile.Root(), around, own);
    auto other = Included(own);
    // A root whose included template is missing still becomes a new object, whereas ReadElement
    // leaves such an element out.
    auto root = other ? other->CloneTemplate() : Object::NewTemplate(name);
    Assets::Reading here(Assets::Reading::CurrentBundle(),
                         [this] { return mCurrent ? mCurrent->Place() : mFile.Place(mFile.Root()); });
    Build(*root, mFile.Root(), own, around);
    // An attribute may name an element that stands further down in the text, so links are joined
    // only when the tree is complete. Inspection comes after that and sees the references filled.
    for (auto& link : mLinks) Join(link);
    for (auto& [object, place] : mInspected) Assets::I().inspect(*object, place);
    return root;
}

// Where the template's author finds it: for the parts of a style, the element that has the style.
std::string TemplateReader::PlaceOf(pugi::xml_node element, const Surroundings& around) const {
    // Climbs from a part to the element that has the style, and on through nested styles, until it
    // reaches an element of the template itself.
    return around.outer ? PlaceOf(around.content, *around.outer) : around.file->Place(element);
}

void TemplateReader::ReadChildren(pugi::xml_node element, Object& parent, const Surroundings& around) {
    // This one throws, since going on would exhaust the stack. Calls for <Content/> count as a
    // level too.
    if (mDepth == deepestElement) throw std::runtime_error(PlaceOf(element, around) + ": elements stand too deep");
    ++mDepth;
    for (auto child : element.children()) {
        // Text between the elements is skipped here; ReadAttributes takes it as `text`.
        if (child.type() != pugi::node_element) continue;
        if (around.outer && std::string_view(child.name()) == "Content") {
            *around.contentPlaced = true;
            // The children are read with the outer surroundings, so their placeholders, references
            // and faults are treated as if no style stood between. A second <Content/> would build
            // them again.
            ReadChildren(around.content, parent, *around.outer);
        } else {
            ReadElement(child, parent, around);
        }
    }
    --mDepth;
}

// False when a part of a style asks for something that the styled element doesn't say.
bool TemplateReader::ReadAttributes(pugi::xml_node element, const Surroundings& around, Attributes& own) const {
    auto take = [&](std::string_view name, std::string value) {
        // Braces are filled only inside a style; in a template they stay as written.
        if (around.given && !FillWords(value, *around.given)) return false;
        // File and element are kept with the value, so a later fault can name its origin even
        // after styles have been merged.
        own.Set({name, std::move(value), around.file, element});
        return true;
    };
    for (auto attribute : element.attributes()) {
        if (!take(attribute.name(), attribute.value())) return false;
    }
    // The indentation between child elements is trimmed to nothing and so doesn't count as text.
    std::string_view text = Trimmed(element.child_value());
    return text.empty() || take("text", std::string(text));
}

void TemplateReader::ReadElement(pugi::xml_node element, Object& parent, const Surroundings& around) {
    Attributes own;
    // A part with an unfilled placeholder is left out together with everything inside it.
    if (!ReadAttributes(element, around, own)) return;
    const std::string* id = own.Find("id");
    auto other = Included(own);
    // Included has reported the missing template already.
    if (!other && own.Find("template")) return;
    Object& object = other ? other->Clone(&parent) : Object::New(element.name(), &parent);
    // Set before Build, so a `name` attribute can still rename the object. FillReferences goes by
    // the id all the same.
    if (id) object.name = *id;
    Build(object, element, own, around);
}

std::shared_ptr<const Object> TemplateReader::Included(const Attributes& own) const {
    // Goes through the attributes instead of using Find, because a fault needs the place of the
    // attribute and not just its value.
    for (auto& attribute : own) {
        if (attribute.name != "template") continue;
        if (auto other = Assets::I().Find<Object>(attribute.value)) return other;
        Fault(attribute.Place(), fmt::format("there is no template \"{}\"", attribute.value));
    }
    return nullptr;
}

void TemplateReader::Build(Object& object, pugi::xml_node element, const Attributes& own, const Surroundings& around) {
    std::string_view name = element.name();
    const ComponentClass* type = Component::FindClass(name);
    bool isKnown = type || name == "Object" || name == "Scene";
    // The object stays and its parts and children are still built; only its attributes are
    // skipped.
    if (!isKnown) Fault(around.file->Place(element), fmt::format("there is no class {}", name));

    // Another template has its looks already.
    Style style = StyleOf(own.Find("template") ? nullptr : type, own);
    // The element's own attributes are merged in last, after those of its class and its named
    // styles.
    style.attributes.Add(own);
    // Must come before the loop, since Apply looks for the fields in the components that are
    // there.
    AddComponents(object, type, style.attributes);
    for (auto& attribute : style.attributes) {
        // Without its class an element has hardly any of its attributes.
        if (!isKnown) break;
        mCurrent = &attribute;
        // An attribute that only feeds a placeholder is no fault: `title` on a window may have no
        // field, as long as a part uses {title}. If there is such a field, it is filled as well.
        if (Apply(object, attribute) || style.asked.contains(attribute.name)) continue;
        std::string what = fmt::format("{} has no \"{}\"", name, attribute.name);
        if (attribute.element != element) what += fmt::format(", which its style sets in {}", attribute.Place());
        Fault(attribute.element == element ? attribute.Place() : PlaceOf(element, around), what);
    }
    // It points into the local style, so it must be cleared before this call ends, and before the
    // children are built.
    mCurrent = nullptr;
    FillReferences(object, own, around.styled);
    // What another template brought is looked at there.
    if (Assets::I().inspect && !own.Find("template")) mInspected.push_back({&object, PlaceOf(element, around)});

    bool contentPlaced = false, endless = false;
    // Looks outwards for the same parts already being built, such as a Button among the parts of
    // the style Button, which would never end. A window in the content of another window is fine,
    // because <Content/> goes back to the outer surroundings.
    for (auto* outer = &around; outer; outer = outer->outer) endless |= style.parts && outer->parts == style.parts;
    if (endless) {
        Fault(around.file->Place(element), "the parts of its style contain that style again");
    } else if (style.parts) {
        // The placeholders see the merged attributes, so a style can give defaults for its own
        // parts. The pointers to locals hold because ReadChildren returns before they go.
        ReadChildren(style.parts, object,
                     {mTheme.Source(), style.parts, &style.attributes, &object, element, &around, &contentPlaced});
    }
    // Also reached when the part around <Content/> was left out, so the children aren't lost with
    // it.
    if (!contentPlaced) ReadChildren(element, object, around);
}

Style TemplateReader::StyleOf(const ComponentClass* type, const Attributes& own) const {
    Style style;
    // A copy, since Build adds the element's own attributes to it.
    if (type) style = mTheme.Of(*type);
    // Only the element's own `style` is followed; one that a style sets has no effect here.
    for (auto& attribute : own) {
        if (attribute.name != "style") continue;
        for (auto name : WordsOf(attribute.value)) {
            auto* named = mTheme.Find(name);
            named ? style.Add(*named) : Fault(attribute.Place(), fmt::format("there is no style \"{}\"", name));
        }
    }
    return style;
}

void TemplateReader::AddComponents(Object& object, const ComponentClass* type, const Attributes& attributes) {
    // Finding a place counts the lines of its file, so only a fault asks for it.
    auto add = [&](const ComponentClass& added, const Attribute* named = nullptr) {
        // A clone, a parent or `with` may ask for a class that is already there, and it is added
        // only once.
        if (object.Has(added)) return;
        if (added.create) return void(object.Add(added));
        Fault(named ? named->Place() : mFile.Place(mFile.Root()), fmt::format("{} only serves as a base", added.name));
    };
    // The parent got its components before its children are built, so a passed-on class travels
    // down level by level. The root has no parent and takes none.
    for (auto* passed : mTheme.PassedOn()) {
        if (object.Parent() && object.Parent()->Has(*passed)) add(*passed);
    }
    if (type) add(*type);
    for (auto& attribute : attributes) {
        if (attribute.name != "with") continue;
        for (auto name : WordsOf(attribute.value)) {
            auto* further = Component::FindClass(name);
            further ? add(*further, &attribute) : Fault(attribute.Place(), fmt::format("there is no class {}", name));
        }
    }
}

bool TemplateReader::Apply(Object& object, const Attribute& attribute) {
    if (std::ranges::find(spokenFor, attribute.name) != std::end(spokenFor)) return true;
    // Components come first, so a field called `tag` or `scale` hides the object's own.
    if (ApplyToComponent(object, attribute)) return true;
    auto read = ApplyToObject(object, attribute.name, attribute.value);
    // True only for a value that couldn't be read; an empty optional doesn't equal false. The name
    // was known then, so the result is still true and Build adds no second fault.
    if (read == false) Fault(attribute.Place(), fmt::format("{} can't be \"{}\"", attribute.name, attribute.value));
    return read.has_value();
}

// False when no component has such a field.
bool TemplateReader::ApplyToComponent(Object& object, const Attribute& attribute) {
    // "Image.sprite" gives the owner "Image" and the name "sprite"; without a dot the owner is
    // empty and any component will do. The owner must be the component's exact class, not a base
    // of it.
    size_t dot = attribute.name.find('.');
    std::string_view name = attribute.name.substr(dot == std::string_view::npos ? 0 : dot + 1);
    std::string_view owner = attribute.name.substr(0, dot == std::string_view::npos ? 0 : dot);
    for (auto& component : object.Components()) {
        const Field* field = component->Class().Find(name);
        if (!field || (!owner.empty() && component->Class().name != owner)) continue;
        if (Refers(*field->type)) {
            // The link takes a copy of the attribute, because the merged style it stands in is
            // gone when Join runs.
            mLinks.push_back({component.get(), field, attribute});
        } else if (!ReadText(*field->type, field->In(component.get()), attribute.value)) {
            Fault(attribute.Place(), fmt::format("{} can't be \"{}\"", attribute.name, attribute.value));
        }
        return true;
    }
    return false;
}

// The parts of a style fill nothing beyond the element that has it.
void TemplateReader::FillReferences(Object& object, const Attributes& own, const Object* top) {
    const std::string* id = own.Find("id");
    const std::string* key = own.Find("key");
    if (!id) return;
    // Starts at the parent, so an object never fills a reference of its own this way. An id that
    // no component above asks for is no fault.
    for (Object* above = object.Parent(); above; above = above->Parent()) {
        for (auto& component : above->Components()) {
            const Field* field = component->Class().Find(*id);
            if (!field || !Refers(*field->type)) continue;
            if (!Refer(*field->type, field->In(component.get()), object, key ? *key : ""))
                Fault(own.begin()->Place(), fmt::format("{}.{} can't refer to this {}", component->Class().name, *id,
                                                        own.begin()->element.name()));
            // The nearest fitting field decides, even if it couldn't take the object; nothing
            // further up is tried.
            return;
        }
        // Compared after the components were searched, so parts can still fill references of the
        // styled element itself. For elements of the template top is null and the climb ends at
        // the root.
        if (above == top) return;
    }
}

void TemplateReader::Join(const Link& link) {
    // Several names are separated by semicolons: "a; b" links a, then b, each trimmed.
    std::string_view names = link.attribute.value;
    while (!names.empty()) {
        std::string_view name = names.substr(0, names.find(';'));
        // Takes the semicolon along, and the minimum keeps the last name, which has none, from
        // reaching past the end.
        names.remove_prefix(std::min(name.size() + 1, names.size()));
        Object* target = FindNear(link.component->Host(), Trimmed(name));
        if (!target)
            Fault(link.attribute.Place(), fmt::format("there is no \"{}\" here", name));
        else if (!Refer(*link.field->type, link.field->In(link.component), *target, ""))
            Fault(link.attribute.Place(), fmt::format("{} can't refer to \"{}\"", link.field->name, name));
    }
}
