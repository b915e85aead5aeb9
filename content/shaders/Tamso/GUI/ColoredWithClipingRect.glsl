// The same, seen only inside a rectangle: left, bottom, right and top in pixels of the screen. One without a
// size cuts nothing.
uniform vec4 _Color;
uniform vec4 _ClipRect;

void main() {
    bool clips = _ClipRect.z > _ClipRect.x && _ClipRect.w > _ClipRect.y;
    vec2 pixel = gl_FragCoord.xy;
    if (clips && (any(lessThan(pixel, _ClipRect.xy)) || any(greaterThan(pixel, _ClipRect.zw)))) discard;
    color = texture(picture, at, -0.5) * tint * vec4(_Color.rgb * _Color.a, _Color.a);
}
