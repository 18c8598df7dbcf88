package host;

import java.util.LinkedHashMap;
import java.util.Locale;
import java.util.Map;

/** The filters by the names that people use, and what their keys mean. Ranges and defaults come from the library. */
enum Effect {
  AUTO_ENHANCE(18, -1, "12 level"),
  TUNE(4, -1, "0 brightness, 1 contrast, 2 saturation, 10 smart contrast, 20 shadows, 21 highlights, 11 white balance"),
  DETAILS(13, -1, "16 structure, 15 sharpening"),
  DRAMA(9, 3, "3 style, 12 strength, 2 saturation"),
  BLACK_AND_WHITE(7, 3, "3 style, 0 brightness, 1 contrast, 14 grain, 241 colour filter"),
  FILM(200, 3, "3 look, 9 strength, 0 brightness, 2 saturation, 19 glow, 6 vignette"),
  VINTAGE(202, 3, "3 look, 9 strength, 0 brightness, 2 saturation, 19 glow, 6 vignette"),
  RETRO(16, 3, "3 style, 9 strength, 0 brightness, 1 contrast, 2 saturation, 19 blur, 6 vignette, 233 scratches,"
      + " 232 light leak, 235 which scratches, 234 which light leak, 102 scratches flipped, 105 light leak flipped"),
  FRAMES(17, 223, "223 frame, 221 width, 224 keeps its own format, 103 shift right, 113 shift down, 105 mirrored,"
      + " 9 toned"),
  CENTER_FOCUS(11, 3, "3 preset, 24 centre x, 25 centre y, 4 size, 19 blur, 22 inner brightness, 23 outer brightness,"
      + " 12 strong"),
  TILT_SHIFT(14, 3, "3 shape, 24 centre x, 25 centre y, 18 angle, 201 inner width, 202 inner height, 17 transition,"
      + " 19 blur, 0 brightness, 1 contrast, 2 saturation"),
  GRADED_EDIT(100, 3, "3 preset, 12 strength, 0 brightness, 2 saturation, 650 attenuation, 651 attenuation of edges,"
      + " 652 black point, 653 white point, 654 smoothing"),
  CONTROL_POINTS(3, -1, "501 x, 502 y, 4 size, 0 brightness, 1 contrast, 2 saturation, 11 warmth");

  /** Filter type of one control point. */
  static final int CONTROL_POINT = 300;

  final int type;
  final int styleKey;  // -1: it has no styles
  final Map<Integer, String> keys = new LinkedHashMap<>();

  Effect(int type, int styleKey, String keys) {
    this.type = type;
    this.styleKey = styleKey;
    for (String key : keys.split(", *")) {
      int blank = key.indexOf(' ');
      this.keys.put(Integer.valueOf(key.substring(0, blank)), key.substring(blank + 1));
    }
  }

  String title() { return name().toLowerCase(Locale.ROOT).replace('_', '-'); }

  /** The type that the keys belong to. */
  int keyType() { return this == CONTROL_POINTS ? CONTROL_POINT : type; }

  static Effect named(String name) {
    for (Effect effect : values()) {
      if (effect.title().equals(name)) return effect;
    }
    throw new Misuse("There is no filter \"" + name + "\". ./run --list shows them all.");
  }

  static Effect ofType(int type) {
    for (Effect effect : values()) {
      if (effect.type == type) return effect;
    }
    return null;
  }
}
