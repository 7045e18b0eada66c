package stand;

import java.lang.reflect.InvocationTargetException;
import java.lang.reflect.Modifier;
import java.lang.reflect.Proxy;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.HashMap;
import java.util.List;
import java.util.Map;
import java.util.function.Function;

/** Answers for Android in tests, and remembers what the code under test has asked. */
public final class Phone {
  public record Call(Object on, String owner, String method, List<Object> arguments, Object answer) {
    @Override public String toString() { return owner + "." + method + arguments; }
  }

  public static final List<Call> calls = new ArrayList<>();
  /** The object that is asked, for answers that depend on it. */
  public static Object on;
  private static final Map<String, Function<List<Object>, Object>> answers = new HashMap<>();

  public static void clear() {
    calls.clear();
    answers.clear();
  }

  /** For "AudioManager.getMode", or for a method of any class: "getMode". */
  public static void answer(String method, Function<List<Object>, Object> answer) {
    answers.put(method, answer);
  }

  /** What was asked of "AudioManager.getMode", or of any class's "getMode". */
  public static List<Call> of(String method) {
    return calls.stream()
        .filter(call -> method.equals(call.method()) || method.equals(call.owner() + "." + call.method()))
        .toList();
  }

  /** Every method of Android's classes does only this. */
  public static Object call(Object on, Class<?> owner, String method, Class<?> type, Object[] arguments) {
    String name = owner.getSimpleName();
    var answer = answers.getOrDefault(name + "." + method, answers.get(method));
    var given = Arrays.asList(arguments == null ? new Object[0] : arguments.clone());
    Phone.on = on;
    Object value = answer != null ? answer.apply(given)
        : method.equals("equals") ? Boolean.valueOf(on == given.get(0))
        : method.equals("hashCode") ? Integer.valueOf(System.identityHashCode(on))
        : plain(on, type);
    calls.add(new Call(on, name, method, given, value));
    return value;
  }

  /** Builders go on with themselves, other objects are made, and the rest is 0, false or null. */
  private static Object plain(Object on, Class<?> type) {
    if (type == boolean.class) return false;
    if (type == int.class) return 0;
    if (type == long.class) return 0L;
    if (type == float.class) return 0f;
    if (type == double.class) return 0d;
    if (type == short.class) return (short) 0;
    if (type == byte.class) return (byte) 0;
    if (type == char.class) return (char) 0;
    if (type == void.class || type == Object.class || type.getName().startsWith("java.") || type.isArray()) return null;
    return type.isInstance(on) ? on : make(type);
  }

  /** An object of one of Android's classes or interfaces. */
  public static <T> T make(Class<T> type) {
    if (type.isInterface()) {
      return type.cast(Proxy.newProxyInstance(type.getClassLoader(), new Class<?>[] {type}, (proxy, method, arguments) ->
          switch (method.getName()) {
            case "hashCode" -> System.identityHashCode(proxy);
            case "equals" -> proxy == arguments[0];
            case "toString" -> type.getSimpleName();
            default -> call(proxy, type, method.getName(), method.getReturnType(), arguments);
          }));
    }
    if (Modifier.isAbstract(type.getModifiers())) return null;
    try {
      var maker = type.getDeclaredConstructor();
      maker.setAccessible(true);
      return maker.newInstance();
    } catch (InvocationTargetException | InstantiationException | NoSuchMethodException | IllegalAccessException error) {
      return null;
    }
  }
}
