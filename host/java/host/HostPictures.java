package host;

import android.graphics.Bitmap;
import java.util.HashMap;
import java.util.Iterator;
import java.util.LinkedHashMap;
import java.util.Map;
import java.util.function.Supplier;

/**
 * The pictures that filters ask their host for: curves, frames, scratches. Each is drawn on first use, which can take
 * seconds, and kept until others need the space.
 */
public final class HostPictures {
  /** 64 MB: with less, a sheet of all filters would have frames drawn twice. */
  private static final int MOST_PIXELS = 1 << 24;

  private final Map<String, Supplier<Bitmap>> drawers = new HashMap<>();
  private final Map<String, Bitmap> drawn = new LinkedHashMap<>(16, 0.75f, true);  // the longest unused is first
  private int pixels;

  public HostPictures() {
    CurvePictures.addTo(this);
    LightPictures.addTo(this);
    ScratchPictures.addTo(this);
    FramePictures.addTo(this);
  }

  void add(String name, Supplier<Bitmap> drawer) { drawers.put(name, drawer); }

  /** A new bitmap each time, since the library recycles what it gets; null for an unknown name. */
  public Bitmap draw(String name) {
    Supplier<Bitmap> drawer = drawers.get(name);
    if (drawer == null) return null;
    Bitmap picture = find(name);
    if (picture == null) {
      picture = drawer.get();  // meanwhile other threads get theirs
      keep(name, picture);
    }
    return picture.copy(Bitmap.Config.ARGB_8888, true);
  }

  private synchronized Bitmap find(String name) { return drawn.get(name); }

  private synchronized void keep(String name, Bitmap picture) {
    if (drawn.putIfAbsent(name, picture) != null) return;
    pixels += picture.getWidth() * picture.getHeight();
    for (Iterator<Bitmap> kept = drawn.values().iterator(); pixels > MOST_PIXELS; kept.remove()) {
      Bitmap oldest = kept.next();
      pixels -= oldest.getWidth() * oldest.getHeight();
    }
  }
}
