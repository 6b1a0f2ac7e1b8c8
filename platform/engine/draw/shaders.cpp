/*
 * Holds the GLSL text of two programs, each a pair of a corner stage and a pixel stage. The flat
 * pair draws pictures, letters and lines whose look travels with each corner; the solid pair draws
 * bodies whose matrix and colours come as attributes, and whose kind is a constant set before the
 * text. What a corner stage writes must match the inputs of its pixel stage in name and type. Both
 * pixel stages put the fog on last but for the final alpha, and measure its distance the same way.
 */
#include "platform/engine/draw/shaders.h"

// All colours leave a program multiplied by their alpha, so that one way of blending serves every look: what glows has
// an alpha of 0 and only adds.
namespace engine::shaders {

// Corners are only multiplied by uToScreen, so they must already be in the space that matrix
// starts from. The look is made of integers, which GLSL cannot interpolate, hence 'flat' on both
// sides.
const char* const kFlatCorners = R"(
uniform mat4 uToScreen;
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 place;
layout(location = 2) in vec4 colour;
layout(location = 3) in uvec4 look;  // kind, outline's distance, softness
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

// For a letter the texture's alpha is a distance: 'pixel' is how much it changes across one screen
// pixel, and the edge is softened over at least 0.6 of that to each side. The added 0.0001 keeps
// the two limits of smoothstep apart. Derivatives are taken before any branch, where they are
// defined. Fog over a range of 48 to 90 is 0.5 at a distance of 69. It pulls colours towards the
// fog's colour times their own alpha, but additive ones towards black, so that a glow fades out
// instead of adding fog.
const char* const kFlatPixels = R"(
precision highp float;
precision highp int;
uniform highp sampler2D uPage;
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
  float levels = vLook.x == kLetter ? -8.0 : 0.0;
  vec4 texel = texture(uPage, vPlace, levels);
  vec2 size = vec2(textureSize(uPage, 0));
  float pixel = length(vec2(length(dFdx(vPlace) * size), length(dFdy(vPlace) * size))) * 0.7071 * uDistancePerTexel;
  if (vLook.x == kLetter) {
    float edge = float(vLook.y) / 255.0, soft = max(pixel * 0.6, float(vLook.z) / 255.0) + 0.0001;
    texel = vec4(smoothstep(edge - soft, edge + soft, texel.a));
  }
  result = texel * vec4(vColour.rgb * vColour.a, vColour.a);
  if (vLook.x == kGrey) result.rgb = vec3(dot(result.rgb, vec3(0.3, 0.59, 0.11)) * 0.85);
  if (uFog.a > 0.0) {
    float fog = clamp((1.0 / gl_FragCoord.w - uFogRange.x) / (uFogRange.y - uFogRange.x), 0.0, 1.0);
    result.rgb = mix(result.rgb, vLook.x == kAdditive ? vec3(0.0) : uFog.rgb * result.a, fog);
  }
  if (vLook.x == kAdditive) result.a = 0.0;
}
)";

// The matrix comes in rows but mat3 takes columns, so each column of 'turn' is one axis of the
// body and its length the scale along it. Dividing the normal by the squared scale before turning
// it gives the inverse scale that normals need: at a scale of 2, x is divided by 4, then doubled,
// and ends at half. This holds for turned and scaled bodies, not for sheared ones. The tiny
// constants keep a scale of 0 and a corner in the middle from dividing by zero. The hull's width
// is added after the scale, so it is in world units.
const char* const kSolidCorners = R"(
uniform mat4 uToScreen;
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
flat out vec4 vTint, vSkin, vNumberColour, vNumber, vOutline;

const int kHull = 4;

void main() {
  mat3 turn = mat3(rowX.x, rowY.x, rowZ.x, rowX.y, rowY.y, rowZ.y, rowX.z, rowY.z, rowZ.z);
  vec3 size = vec3(length(turn[0]), length(turn[1]), length(turn[2]));
  vec3 world = vec3(dot(rowX, vec4(position, 1.0)), dot(rowY, vec4(position, 1.0)), dot(rowZ, vec4(position, 1.0)));
  vec3 facing = normal / max(size * size, vec3(0.000001));
  vNormal = normalize(turn * facing);
  // Corners where sides meet have several normals; the way from the middle keeps the hull closed there.
  if (kKind == kHull) world += normalize(vNormal + normalize(turn * position + vec3(0.00001))) * outline.w;
  gl_Position = uToScreen * vec4(world, 1.0);
  vPlace = place;
  vPaint = paint;
  vGround = position.xz * size.xz;
  vTint = tint;
  vSkin = skin;
  vNumberColour = numberColour;
  vNumber = number;
  vOutline = outline;
}
)";

// Number() takes its gradients from vPlace, because fract and floor jump at the seams and would
// make the texture pick a wrong level there. Each digit fills a tenth of the texture, and vNumber
// holds the left edges: with two digits, at.x = 0.75 falls in cell 1 and reads vNumber.x + 0.05,
// the middle of the units digit. A tens digit of 0 means that one digit is shown, in half the
// width. Floodlight runs from 1.16 in the middle to 0.685 in the corners. The tint's alpha
// multiplies everything at the end, so colours stay multiplied by alpha while a body fades.
const char* const kSolidPixels = R"(
precision highp float;
precision highp int;
uniform sampler2D uMain, uDigits;
uniform vec3 uSun;  // the way to it
uniform vec4 uFog;
uniform vec2 uFogRange;
in vec3 vNormal;
in vec2 vPlace;
in vec2 vGround;
in vec3 vPaint;
flat in vec4 vTint, vSkin, vNumberColour, vNumber, vOutline;
out vec4 result;

const int kGround = 0, kUnlit = 1, kLit = 2, kUnit = 3, kHull = 4, kAdditive = 5;
const float kAmbient = 0.45;

// Tufts of grass, finer than a picture of the whole field could hold them.
float Grain() {
  vec2 cell = fract(floor(vGround * vec2(34.0, 22.0)) * vec2(0.1031, 0.0973));
  cell += dot(cell, cell.yx + 33.33);
  return 0.965 + 0.07 * fract((cell.x + cell.y) * cell.x);
}

// Floodlights meet in the middle and leave the corners darker.
float Floodlight() {
  vec2 fromMiddle = vPlace - 0.5;
  return 1.16 - 0.95 * dot(fromMiddle, fromMiddle);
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
  vec4 texel = kTextured ? texture(uMain, vPlace) : vec4(1.0);
  vec4 colour = vec4(texel.rgb * vPaint, texel.a) * vec4(vTint.rgb, 1.0);
  if (kKind == kGround) {
    colour = vec4(colour.rgb * Grain() * Floodlight(), 1.0);
  } else if (kKind == kUnit) {
    // Where the clothes are transparent the skin shows.
    colour = vec4(colour.rgb + vSkin.rgb * (1.0 - texel.a), 1.0);
    if (kNumbered) {
      vec4 number = Number();
      colour.rgb = colour.rgb * (1.0 - number.a) + number.rgb;
    }
  } else if (kKind == kHull) {
    colour = vec4(vOutline.rgb, 1.0);
  } else if (kTextured) {
    if (colour.a < 0.02) discard;
  }
  if (kKind == kLit || kKind == kUnit) {
    float sun = max(dot(normalize(vNormal), uSun), 0.0);
    // Players stand in the light of all four masts, so that their colours can be told from afar.
    colour.rgb *= kKind == kUnit ? 0.72 + 0.5 * sun : kAmbient + (1.0 - kAmbient) * sun;
  }
  if (uFog.a > 0.0) {
    float fog = clamp((1.0 / gl_FragCoord.w - uFogRange.x) / (uFogRange.y - uFogRange.x), 0.0, 1.0);
    colour.rgb = mix(colour.rgb, kKind == kAdditive ? vec3(0.0) : uFog.rgb * colour.a, fog);
  }
  result = colour * vTint.a;
  if (kKind == kAdditive) result.a = 0.0;
}
)";

}  // namespace engine::shaders
