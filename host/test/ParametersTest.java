import static com.vendra.android.libraries.quillmark.core.NativeFilterParameter.create;
import static org.junit.Assert.*;

import com.vendra.android.libraries.quillmark.core.*;
import com.vendra.android.libraries.quillmark.filterparameters.FilterParameter;
import java.nio.ByteBuffer;
import java.nio.ByteOrder;
import org.junit.Test;

public class ParametersTest {
  @Test
  public void valuesAreStoredByKey() {
    NativeFilterParameter parameter = create(999);
    assertEquals(999, parameter.getFilterType());
    assertEquals(1000, parameter.getActiveKey());
    assertEquals(0, parameter.getFloatKeys().length);

    assertTrue(parameter.setParameterFloat(5, 0));
    assertFalse(parameter.setParameterFloat(5, 0));
    assertTrue(parameter.setParameterString(850, "grüße"));
    assertFalse(parameter.setParameterString(850, "grüße"));
    assertEquals("grüße", parameter.getParameterString(850));
    assertTrue(parameter.setParameterBuffer(201, new byte[] {1, 2}));
    assertArrayEquals(new byte[] {1, 2}, parameter.getParameterBuffer(201));
    parameter.appendPoint(7, 1.5f, -2);
    parameter.appendPoint(7, 3, 4);
    ByteBuffer points = ByteBuffer.wrap(parameter.getParameterBuffer(7)).order(ByteOrder.LITTLE_ENDIAN);
    assertEquals(16, points.capacity());
    assertEquals(-2, points.getFloat(4), 0);
    assertArrayEquals(new int[] {7, 201}, parameter.getBufferKeys());
    parameter.dispose();
  }

  @Test
  public void setsNestAndComeOutAgain() {
    NativeFilterParameter parameter = create(3);
    for (int i = 0; i < 3; ++i) {
      NativeFilterParameter point = create(300);
      point.setParameterFloat(501, i);
      parameter.addSubParameters(point);
      point.dispose();  // refused, since the other set goes on using it
    }
    FilterParameter second = parameter.getSubParameters().get(1);
    assertEquals(1, ((NativeFilterParameter) second).getParameterFloat(501), 0);

    // A set must not end up inside itself, nor twice in another.
    parameter.addSubParameters(parameter);
    parameter.addSubParameters(second);
    NativeFilterParameter other = create(3);
    other.addSubParameters(second);
    assertEquals(3, parameter.getSubParameters().size());
    assertEquals(0, other.getSubParameters().size());

    NativeFilterParameter released = parameter.release(second);
    assertEquals(2, parameter.getSubParameters().size());
    parameter.dispose();
    assertEquals(1, released.getParameterFloat(501), 0);
    other.addSubParameters(released);
    assertEquals(1, other.getSubParameters().size());
    other.dispose();
  }

  @Test
  public void chainsOnlyBorrowTheirSets() {
    NativeFilterParameter parameter = create(1);
    long chain = NativeFilterChain.nativeCreateFilterChain(new long[] {parameter.getHandle()});
    assertArrayEquals(new long[] {parameter.getHandle()}, NativeFilterChain.nativeGetFilterList(chain));
    assertEquals(1, parameter.getParameterFloat(612), 0);
    NativeFilterChain.nativeDispose(chain);
    assertEquals(1, parameter.getFilterType());
    parameter.dispose();
    assertEquals(0, NativeFilterChain.nativeGetFilterList(0).length);
  }

  @Test
  public void aDisposedSetAnswersNothing() {
    NativeFilterParameter parameter = create(1);
    parameter.dispose();
    assertEquals(0, parameter.getFilterType());
    assertFalse(parameter.setParameterFloat(1, 1));
    assertEquals("", parameter.getParameterString(1));
    new NativeCore().transformFilterParameterToImageSpace(new FilterChain().add(parameter), parameter);
    parameter.dispose();
  }
}
