package host;

import com.vendra.android.libraries.quillmark.core.NativeFilterParameter;
import java.util.LinkedHashMap;
import java.util.Locale;
import java.util.Map;

/** One filter with the values asked for, as in "drama:12=80,3=2". */
final class Edit {
  final Effect effect;
  private final Map<Integer, Float> values = new LinkedHashMap<>();

  Edit(Effect effect) { this.effect = effect; }

  static Edit parse(String text) {
    int colon = text.indexOf(':');
    Edit edit = new Edit(Effect.named(colon < 0 ? text : text.substring(0, colon)));
    if (colon < 0) return edit.withVisibleValues();
    for (String value : text.substring(colon + 1).split(",")) {
      String[] sides = value.split("=", 2);
      try {
        edit.with(Integer.parseInt(sides[0].trim()), Float.parseFloat(sides[1].trim()));
      } catch (NumberFormatException | ArrayIndexOutOfBoundsException e) {
        throw new Misuse("\"" + value + "\" should look like 12=80, a key and its value.");
      }
    }
    return edit;
  }

  /** Filters without styles begin neutral: the middle of their sliders shows what they do. */
  private Edit withVisibleValues() {
    switch (effect) {
      case TUNE: return with(10, 50).with(2, 20).with(20, 30);
      case DETAILS: return with(16, 50).with(15, 30);
      case CONTROL_POINTS: return with(501, 0.5f).with(502, 0.5f).with(0, 60).with(2, 50);
      default: return this;
    }
  }

  Edit with(int key, float value) {
    if (!effect.keys.containsKey(key)) {
      throw new Misuse(effect.title() + " has no key " + key + ". ./run --list shows its keys.");
    }
    values.put(key, value);
    return this;
  }

  /** The style first: it may set the other values. */
  NativeFilterParameter toParameter(Engine engine) {
    values.forEach((key, value) -> checkRange(engine, key, value));
    NativeFilterParameter parameter = NativeFilterParameter.create(effect.keyType());
    if (effect == Effect.AUTO_ENHANCE) parameter.setParameterFloat(12, 1);
    Float style = values.get(effect.styleKey);
    if (style != null) {
      parameter.activatePreset(effect.styleKey, style.intValue());
      parameter.setParameterFloat(effect.styleKey, style);
      if (effect == Effect.RETRO) engine.applyRetroStyle(parameter);
    }
    values.forEach(parameter::setParameterFloat);
    return parameter;
  }

  private void checkRange(Engine engine, int key, float value) {
    float least = engine.core.getMinValue(effect.keyType(), key);
    float most = engine.core.getMaxValue(effect.keyType(), key);
    if (value >= least && value <= most) return;
    throw new Misuse(String.format(Locale.ROOT, "%s's key %d, %s, goes from %.0f to %.0f.", effect.title(), key,
                                   effect.keys.get(key), least, most));
  }
}
