import static org.junit.Assert.*;

import com.vendra.android.libraries.quillmark.core.*;
import host.HostGl;
import java.util.ArrayList;
import java.util.List;
import org.junit.Test;

/** What ends the process, tried in one of its own. */
public class FatalTest {
  @Test
  public void anExceptionOfTheHostEndsTheProcessWithItsText() throws Exception {
    List<String> command = new ArrayList<>(List.of(ProcessHandle.current().info().command().orElseThrow()));
    for (String property : new String[] {"java.class.path", "quillmark.library", "quillmark.hostgl"}) {
      command.add("-D" + property + "=" + System.getProperty(property));
    }
    command.add(FatalTest.class.getName());
    Process child = new ProcessBuilder(command).redirectErrorStream(true).start();
    String output = new String(child.getInputStream().readAllBytes());
    assertEquals(output, 128 + 6, child.waitFor());
    assertTrue(output, output.contains("java.lang.IllegalStateException: no pictures filename: "));
  }

  public static void main(String[] arguments) {
    HostGl.makeCurrent(HostGl.createContext());
    NativeCore core = new NativeCore();
    core.pictures = name -> { throw new IllegalStateException("no pictures"); };
    FilterChain film = new FilterChain().add(FilterFactory.createFilterParameter(200));
    core.renderFilterChainWithoutSource(8, 8, film, 3);
  }
}
