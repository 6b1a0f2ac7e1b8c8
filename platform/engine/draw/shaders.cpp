#include "platform/engine/draw/shaders.h"

// All colours leave a program multiplied by their alpha, so that one way of blending serves every look: what glows has
// an alpha of 0 and only adds.
namespace engine::shaders {

const char* const kFlatCorners = R"(#version 300 es
uniform mat4 uToScreen;
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 place;
layout(location = 2) in vec4 colour;
layout(location = 3) in uvec4 look;  // layer of the page, kind, outline's distance, softness
out vec2 vPlace;
out vec4 vColour;
flat out uvec4 vLook;

void main() {
  gl_Position = uToScreen * vec4(position, 1.0);
  vPlace = place;
  vColour = colour;
  vLook = look;
}
)";

const char* const kFlatPixels = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2DArray;
uniform sampler2DArray uPage;
uniform vec4 uFog;       // colour, and whether there is any
uniform vec2 uFogRange;  // distances at which it begins and is complete
uniform float uDistancePerTexel;  // of letters
in vec2 vPlace;
in vec4 vColour;
flat in uvec4 vLook;
out vec4 result;

const uint kAdditive = 1u, kGrey = 2u, kLetter = 3u;

void main() {
  // A letter's distances are smooth, so its largest form serves every size, and stays sharp.
  float levels = vLook.y == kLetter ? -8.0 : 0.0;
  vec4 texel = texture(uPage, vec3(vPlace, float(vLook.x)), levels);
  vec2 size = vec2(textureSize(uPage, 0).xy);
  float pixel = length(vec2(length(dFdx(vPlace) * size), length(dFdy(vPlace) * size))) * 0.7071 * uDistancePerTexel;
  if (vLook.y == kLetter) {
    float edge = float(vLook.z) / 255.0, soft = max(pixel * 0.6, float(vLook.w) / 255.0) + 0.0001;
    texel = vec4(smoothstep(edge - soft, edge + soft, texel.a));
  }
  result = texel * vec4(vColour.rgb * vColour.a, vColour.a);
  if (vLook.y == kGrey) result.rgb = vec3(dot(result.rgb, vec3(0.3, 0.59, 0.11)) * 0.85);
  if (uFog.a > 0.0) {
    float fog = clamp((1.0 / gl_FragCoord.w - uFogRange.x) / (uFogRange.y - uFogRange.x), 0.0, 1.0);
    result.rgb = mix(result.rgb, vLook.y == kAdditive ? vec3(0.0) : uFog.rgb * result.a, fog);
  }
  if (vLook.y == kAdditive) result.a = 0.0;
}
)";

const char* const kSolidCorners = R"(#version 300 es
uniform mat4 uToScreen;
uniform int uKind;
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 place;
layout(location = 3) in vec3 paint;
layout(location = 4) in vec4 rowX;  // of the body's matrix
layout(location = 5) in vec4 rowY;
layout(location = 6) in vec4 rowZ;
layout(location = 7) in vec4 tint;
layout(location = 8) in vec4 skin;
layout(location = 9) in vec4 numberColour;
layout(location = 10) in vec4 number;   // units digit, tens digit, its shift in the texture
layout(location = 11) in vec4 outline;  // colour, width
out vec3 vNormal;
out vec2 vPlace;
out vec2 vGround;
out vec3 vPaint;
flat out vec2 vGroundSize;
flat out vec4 vTint, vSkin, vNumberColour, vNumber, vOutline;

const int kHull = 4;

void main() {
  mat3 turn = mat3(rowX.x, rowY.x, rowZ.x, rowX.y, rowY.y, rowZ.y, rowX.z, rowY.z, rowZ.z);
  vec3 size = vec3(length(turn[0]), length(turn[1]), length(turn[2]));
  vec3 world = vec3(dot(rowX, vec4(position, 1.0)), dot(rowY, vec4(position, 1.0)), dot(rowZ, vec4(position, 1.0)));
  vec3 facing = normal / max(size * size, vec3(0.000001));
  vNormal = normalize(turn * facing);
  // Corners where sides meet have several normals; the way from the middle keeps the hull closed there.
  if (uKind == kHull) world += normalize(vNormal + normalize(turn * position + vec3(0.00001))) * outline.w;
  gl_Position = uToScreen * vec4(world, 1.0);
  vPlace = place;
  vPaint = paint;
  vGroundSize = size.xz;
  vGround = position.xz * size.xz;
  vTint = tint;
  vSkin = skin;
  vNumberColour = numberColour;
  vNumber = number;
  vOutline = outline;
}
)";

const char* const kSolidPixels = R"(#version 300 es
precision highp float;
precision highp int;
uniform int uKind;
uniform bool uTextured, uNumbered;
uniform sampler2D uMain, uDigits;
uniform vec3 uSun;  // the way to it
uniform vec4 uFog;
uniform vec2 uFogRange;
in vec3 vNormal;
in vec2 vPlace;
in vec2 vGround;
in vec3 vPaint;
flat in vec2 vGroundSize;
flat in vec4 vTint, vSkin, vNumberColour, vNumber, vOutline;
out vec4 result;

const int kGround = 0, kUnlit = 1, kLit = 2, kUnit = 3, kHull = 4, kAdditive = 5;
const float kAmbient = 0.45;

// Soft over one pixel; lines thinner than that fade instead of breaking up.
float Line(float distance, float halfWidth, float pixel) {
  float covered = clamp((halfWidth - abs(distance)) / pixel + 0.5, 0.0, 1.0);
  return min(covered, 2.0 * halfWidth / pixel);
}

float Random(vec2 at) {
  return fract(sin(dot(at, vec2(12.9898, 78.233))) * 43758.5453);
}

float Noise(vec2 at) {
  vec2 cell = floor(at), share = smoothstep(0.0, 1.0, at - cell);
  return mix(mix(Random(cell), Random(cell + vec2(1.0, 0.0)), share.x),
             mix(Random(cell + vec2(0.0, 1.0)), Random(cell + vec2(1.0, 1.0)), share.x), share.y);
}

// Mown grass in stripes one unit wide, with a line on each, a border and end zones two units deep.
vec3 Field() {
  vec2 rim = vGroundSize * 0.5, at = vGround, pixel = fwidth(at) + 0.0001;
  float goal = rim.y - 2.0, inside = step(abs(at.x), rim.x - 0.2);
  bool ending = abs(at.y) > goal;

  float blades = 0.6 * Noise(at * 9.0) + 0.4 * Noise(at * 31.0);
  float wave = ending ? sin((at.x + at.y) * 6.2831853) : sin(at.y * 3.14159265);
  float stripe = smoothstep(-0.05, 0.05, wave);
  vec3 grass = ending ? mix(vec3(0.09, 0.25, 0.19), vec3(0.105, 0.285, 0.215), stripe)
                      : mix(vec3(0.165, 0.42, 0.2), vec3(0.19, 0.475, 0.225), stripe);
  grass *= 0.94 + 0.12 * blades;

  float white = 0.0;
  if (!ending) {
    white = Line(at.y - floor(at.y + 0.5), 0.018, pixel.y) * 0.55 * inside;
    float fifth = at.y - floor(at.y * 5.0 + 0.5) / 5.0;
    float columns = max(Line(abs(at.x) - rim.x * 0.26, 0.1, pixel.x), Line(abs(at.x) - rim.x + 0.34, 0.1, pixel.x));
    white = max(white, Line(fifth, 0.014, pixel.y) * 0.6 * columns);
  }
  white = max(white, Line(abs(at.y) - goal, 0.05, pixel.y) * inside);
  vec2 border = clamp((abs(at) - rim + 0.11) / pixel + 0.5, 0.0, 1.0);
  white = max(white, max(border.x, border.y) * 0.9);
  return mix(grass, vec3(0.93, 0.96, 0.94), white);
}

// The number stands in the middle of the chest and of the back, each half of the texture.
vec4 Number() {
  bool two = vNumber.y > 0.01;
  vec2 box = vec2(two ? 0.44 : 0.22, 0.5);
  vec2 at = (vec2(fract(vPlace.x * 2.0), vPlace.y) - vec2(0.5, 0.52) - vNumber.zw) / box + 0.5;
  vec2 alongX = dFdx(vPlace) * vec2(2.0, 1.0) / box, alongY = dFdy(vPlace) * vec2(2.0, 1.0) / box;
  if (at.x < 0.0 || at.x > 1.0 || at.y < 0.0 || at.y > 1.0) return vec4(0.0);
  float digits = two ? 2.0 : 1.0, cell = min(floor(at.x * digits), digits - 1.0);
  float digit = two && cell < 0.5 ? vNumber.y : vNumber.x;
  vec2 place = vec2(digit + (at.x * digits - cell) * 0.1, at.y);
  vec2 scale = vec2(digits * 0.1, 1.0);
  vec4 texel = textureGrad(uDigits, place, alongX * scale, alongY * scale);
  return vec4(texel.rgb * vNumberColour.rgb, texel.a) * vNumberColour.a;
}

void main() {
  vec4 texel = uTextured ? texture(uMain, vPlace) : vec4(1.0);
  vec4 colour = vec4(texel.rgb * vPaint, texel.a) * vec4(vTint.rgb, 1.0);
  if (uKind == kGround) {
    if (!uTextured) colour.rgb = Field() * vTint.rgb;
    colour.a = 1.0;
  } else if (uKind == kUnit) {
    // Where the clothes are transparent the skin shows.
    colour = vec4(colour.rgb + vSkin.rgb * (1.0 - texel.a), 1.0);
    if (uNumbered) {
      vec4 number = Number();
      colour.rgb = colour.rgb * (1.0 - number.a) + number.rgb;
    }
  } else if (uKind == kHull) {
    colour = vec4(vOutline.rgb, 1.0);
  } else {
    if (colour.a < 0.02) discard;
  }
  if (uKind == kLit || uKind == kUnit) {
    float sun = max(dot(normalize(vNormal), uSun), 0.0);
    colour.rgb *= kAmbient + (1.0 - kAmbient) * sun;
  }
  if (uFog.a > 0.0) {
    float fog = clamp((1.0 / gl_FragCoord.w - uFogRange.x) / (uFogRange.y - uFogRange.x), 0.0, 1.0);
    colour.rgb = mix(colour.rgb, uKind == kAdditive ? vec3(0.0) : uFog.rgb * colour.a, fog);
  }
  result = colour * vTint.a;
  if (uKind == kAdditive) result.a = 0.0;
}
)";

}  // namespace engine::shaders
