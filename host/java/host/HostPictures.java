package host;

import android.graphics.Bitmap;
import java.util.Map;
import java.util.concurrent.ConcurrentHashMap;
import java.util.function.Supplier;

/** The pictures that filters ask their host for: curves, frames, scratches. Each is drawn on first use. */
final class HostPictures {
  private static final Map<String, Supplier<Bitmap>> DRAWERS = new ConcurrentHashMap<>();
  private static final Map<String, Bitmap> DRAWN = new ConcurrentHashMap<>();

  static {
    // One line a group of pictures.
  }

  private HostPictures() {}

  static void add(String name, Supplier<Bitmap> drawer) { DRAWERS.put(name, drawer); }

  /** A new bitmap each time, since the library recycles what it gets; null for an unknown name. */
  static Bitmap draw(String name) {
    Supplier<Bitmap> drawer = DRAWERS.get(name);
    if (drawer == null) return null;
    Bitmap drawn = DRAWN.get(name);
    if (drawn == null) DRAWN.put(name, drawn = drawer.get());
    return drawn.copy();
  }
}
