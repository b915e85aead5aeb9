/*
 * Turns text with tags into plain letters, spans that hold their looks, and the values of links.
 * Read copies what stands between the tags and hands each possible tag to Reader::Apply, which
 * closes the current span before the look changes; what is no tag stays in the text. A span stores
 * only its end and begins where the one before it ends. Shortened cuts such a result and puts dots
 * at its end.
 */
#include "engine/ui/rich_text.h"
#include <algorithm>
#include <charconv>
#include <cstdint>
#include "base/log.h"
#include "base/reflect/value_reader.h"
#include "engine/draw/sprite.h"
#include "engine/scenes/resources.h"
#include "engine/ui/text.h"

namespace {
// "12", and "1.5" too; none when more or less than a number stands there.
std::optional<float> ToNumber(std::string_view text) {
    float number;
    if (text.empty() || !ParseText(text, TypeOf<float>(), &number)) return {};
    return number;
}

std::optional<Color> ToColor(std::string_view name) {
    struct Named {
        std::string_view name;
        Color color;
    };
    static constexpr Named known[] = {{"white", {1, 1, 1}},     {"black", {0, 0, 0}},
                                      {"red", {1, 0, 0}},       {"green", {0.53f, 0.9f, 0.3f}},
                                      {"blue", {0, 0, 1}},      {"yellow", {1, 0.92f, 0.02f}},
                                      {"orange", {1, 0.5f, 0}}, {"grey", {0.5f, 0.5f, 0.5f}}};
    for (const Named& named : known)
        if (named.name == name) return named.color;
    if (!name.starts_with('#') || (name.size() != 7 && name.size() != 9)) return {};
    float parts[4] = {0, 0, 0, 1};
    // Two digits a part, with i / 2 running from 0 to 3: "#80ff00" gives 128 / 255, 1 and 0, and
    // the alpha stays 1.
    for (size_t i = 1; i < name.size(); i += 2) {
        unsigned part;
        auto [end, problem] = std::from_chars(&name[i], &name[i] + 2, part, 16);
        // The second check turns down pairs like "4g", where only the first digit is read.
        if (problem != std::errc() || end != &name[i] + 2) return {};
        parts[i / 2] = float(part) / 255;
    }
    return Color{parts[0], parts[1], parts[2], parts[3]};
}

const Sprite* FindIcon(size_t number) {
    auto* icons = Resources::FindAsset<TextIcons>("TextIcons");
    if (icons && number < icons->sprites.size()) return icons->sprites[number];
    LogError("There is no text icon ", number);
    return Sprite::StandIn();
}

std::string_view WithoutQuotes(std::string_view value) {
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"')
        return value.substr(1, value.size() - 2);
    return value;
}

struct Reader {
    RichText& to;
    float size;
    TextSpan now{};
    // Tags may stand inside each other.
    int bold = 0;
    std::vector<float> sizes{};
    std::vector<std::optional<Color>> colors{};

    // Ends the span of the letters added since the last one, with the look they had. It has to run
    // before `now` changes. Without new letters it adds nothing, so tags in a row leave no empty
    // spans.
    void Close() {
        size_t begin = to.spans.empty() ? 0 : to.spans.back().end;
        now.end = to.plain.size();
        if (now.end > begin) to.spans.push_back(now);
    }

    template <class T>
    static T Back(std::vector<T>& outer) {
        // A closing tag without an opening one falls back to the default value.
        if (outer.empty()) return T{};
        T value = outer.back();
        outer.pop_back();
        return value;
    }

    // False when this is no tag.
    bool Apply(std::string_view tag) {
        size_t equals = tag.find('=');
        std::string_view name = tag.substr(0, equals);
        std::string_view value = equals == tag.npos ? "" : WithoutQuotes(tag.substr(equals + 1));
        if (name == "b" || name == "/b") {
            Close();
            // Counted, so that in "<b><b>x</b>y</b>" the y is still bold; a surplus "</b>" stays
            // at 0.
            bold = name == "b" ? bold + 1 : std::max(bold - 1, 0);
            now.isBold = bold > 0;
        } else if (name == "color") {
            auto color = ToColor(value);
            // Checked before anything is changed, so a tag with a bad value can stay in the text
            // without effect.
            if (!color) return false;
            Close();
            colors.push_back(now.color);
            now.color = color;
        } else if (name == "/color") {
            Close();
            now.color = Back(colors);
        } else if (name == "size") {
            bool isShare = value.ends_with('%');
            auto number = ToNumber(value.substr(0, value.size() - size_t(isShare)));
            if (!number || *number <= 0) return false;
            Close();
            sizes.push_back(now.size);
            // A share counts from the size given to Read, not from the tag around it: at 40, "50%"
            // is 20 even inside another size.
            now.size = isShare ? size * *number / 100 : *number;
        } else if (name == "/size") {
            Close();
            now.size = Back(sizes);
        } else if (name == "link") {
            Close();
            // The index the value gets in the next line. Links don't nest: any "/link" ends the
            // current one.
            now.link = int(to.links.size());
            to.links.emplace_back(value);
        } else if (name == "/link") {
            Close();
            now.link = -1;
        } else if (name == "sprite" || name == "sprite index") {
            size_t number;
            auto [end, problem] = std::from_chars(value.data(), value.data() + value.size(), number);
            if (problem != std::errc() || end != value.data() + value.size()) return false;
            Close();
            now.icon = FindIcon(number);
            // One letter holds the place of the icon, and closing before and after it gives it a
            // span of its own.
            to.plain += '*';
            Close();
            now.icon = nullptr;
        } else if (name == "br") {
            to.plain += '\n';
        } else if (name == "lt") {
            to.plain += '<';
        } else {
            return false;
        }
        return true;
    }
};
}  // namespace

void RichText::Read(std::string_view text, float size) {
    plain.clear();
    spans.clear();
    links.clear();
    Reader reader{*this, size};
    for (size_t at = 0; at < text.size();) {
        size_t begin = std::min(text.find('<', at), text.size());
        plain += text.substr(at, begin - at);
        at = begin;
        if (begin == text.size()) break;
        size_t end = text.find('>', begin);
        if (end != text.npos && reader.Apply(text.substr(begin + 1, end - begin - 1))) {
            at = end + 1;
        } else {
            // Takes over just the '<' and searches on right behind it. In "a < b <b>c</b>" the
            // first try reads " b <b" and fails, but the real tag after it is still found.
            plain += '<';
            ++at;
        }
    }
    // The letters after the last tag have no span yet.
    reader.Close();
}

RichText RichText::Shortened(size_t length) const {
    // Bytes of the form 10xxxxxx continue a UTF-8 letter, so a cut before one would split it. The
    // length may be at most that of `plain`. A cut of "abc def" at 4 moves back to 3, so that no
    // space stands before the dots.
    auto isInsideLetter = [&](size_t at) { return (uint8_t(plain[at]) & 0xc0) == 0x80; };
    while (length > 0 && (isInsideLetter(length) || plain[length - 1] == ' ' || plain[length - 1] == '\n'))
        --length;
    RichText shortened{plain.substr(0, length) + "…", {}, links};
    TextSpan last;
    for (const TextSpan& span : spans) {
        // The first span is taken even at a length of 0, so that the dots have a look to follow.
        if (last.end >= length && !shortened.spans.empty()) break;
        last = span;
        last.end = std::min(span.end, length);
        shortened.spans.push_back(last);
    }
    last.end = shortened.plain.size();  // the dots look like the letter before them
    // Otherwise dots right after an icon would carry that icon, too.
    last.icon = nullptr;
    shortened.spans.push_back(last);
    return shortened;
}
