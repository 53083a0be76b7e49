// What the fragment programs of all that draw a ball begin with: its skin, and the lamp's light on it.
#pragma once

// Places on a ball count in radii from its middle: to the right, upwards, and towards the player.
constexpr char ballLight[] = R"(
const float PI = 3.14159265;

vec3 placeOn(vec2 p) {
    return vec3(p, sqrt(max(0.0, 1.0 - dot(p, p))));
}

vec3 turned(vec4 turn, vec3 n) {
    vec3 t = 2.0 * cross(turn.yzw, n);
    return n + turn.x * t + cross(turn.yzw, t);
}

// Skins are maps: once around the equator, pole to pole, wider at the poles than a globe's.
vec2 onSkin(vec3 s) {
    float b = asin(clamp(-s.y, -1.0, 1.0)) / PI + 0.5;
    return vec2(atan(s.x, s.z) / (2.0 * PI) + 0.5, b * b * (3.0 - 2.0 * b));
}

vec3 underLamp(vec3 colour, vec2 p, vec2 light) {
    float r = length(p);
    vec3 n = placeOn(p);
    float lit = max(dot(n, normalize(vec3(light, 1.0))), 0.0);
    colour *= 0.46 + 0.62 * lit;
    colour += vec3(0.02, 0.16, 0.15) * smoothstep(0.55, 1.0, r) * (1.0 - lit); // what the cloth sends back
    // The lamp's image, above the number, which has to be read.
    vec3 mirror = normalize(vec3(0.6 * light.x, 0.62 + 0.4 * (light.y - 0.35), 1.0));
    float gleam = max(dot(n, mirror), 0.0);
    colour += vec3(1.0, 0.97, 0.88) * (0.8 * smoothstep(0.978, 0.993, gleam) + 0.14 * pow(gleam, 10.0));
    colour = mix(colour, vec3(0.02, 0.045, 0.09), 0.85 * smoothstep(0.86, 0.97, r)); // the outline of all art
    return min(colour, 1.0);
}
)";
