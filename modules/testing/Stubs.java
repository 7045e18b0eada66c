import java.io.File;
import java.io.FileOutputStream;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.HashMap;
import java.util.HashSet;
import java.util.LinkedHashMap;
import java.util.List;
import java.util.Map;
import java.util.Set;
import java.util.regex.Matcher;
import java.util.regex.Pattern;
import java.util.zip.ZipEntry;
import java.util.zip.ZipOutputStream;
import org.jetbrains.org.objectweb.asm.ClassWriter;
import org.jetbrains.org.objectweb.asm.MethodVisitor;
import org.jetbrains.org.objectweb.asm.Opcodes;
import org.jetbrains.org.objectweb.asm.Type;

/**
 * Makes a class for each one that the lists of signatures name:
 *   java Stubs <folder> <list>...
 * "stubs.jar" is to compile against. In "run.jar", for tests, abstract classes can be made too.
 */
public class Stubs implements Opcodes {
  /** Members begin with their name and arguments, by which a later list can correct them. */
  record Body(String head, Map<String, String> members) {}

  static final Pattern HEAD = Pattern.compile("^(.*?)(?:class|interface) ([\\w/$]+)(?: : (.*?))? \\{$");
  static final Pattern MEMBER = Pattern.compile("field \\S+ |fun \\S+ \\([^)]*\\)");

  static final Map<String, Body> classes = new LinkedHashMap<>();
  static final Map<String, List<String>> nested = new HashMap<>();
  static final Set<String> interfaces = new HashSet<>();
  static boolean isConcrete;

  public static void main(String[] arguments) throws IOException {
    for (String list : Arrays.asList(arguments).subList(1, arguments.length)) read(Path.of(list));
    for (String name : classes.keySet()) {
      int dollar = name.lastIndexOf('$');
      if (dollar < 0) continue;
      nested.computeIfAbsent(name, key -> new ArrayList<>()).add(name);
      nested.computeIfAbsent(name.substring(0, dollar), key -> new ArrayList<>()).add(name);
    }
    writeAll(new File(arguments[0], "stubs.jar"));
    isConcrete = true;
    writeAll(new File(arguments[0], "run.jar"));
  }

  static void read(Path list) throws IOException {
    var before = Set.copyOf(classes.keySet());
    String name = null;
    for (String line : Files.readAllLines(list)) {
      if (line.startsWith("\t")) {
        Matcher member = MEMBER.matcher(line);
        if (!member.find()) continue;
        var members = classes.get(name).members();
        if (before.contains(name)) members.keySet().removeIf(key -> key.startsWith(member.group()));
        members.put(line.substring(member.start()), line.trim());
      } else if (line.endsWith("{")) {
        Matcher head = HEAD.matcher(line);
        if (!head.matches()) throw new IOException("Unknown line: " + line);
        name = head.group(2);
        Body known = classes.get(name);
        // Also the parents can be corrected.
        if (known == null) classes.put(name, new Body(line, new LinkedHashMap<>()));
        else if (head.group(3) != null) classes.put(name, new Body(line, known.members()));
        if (line.contains("interface ")) interfaces.add(name);
      }
    }
  }

  static void writeAll(File jar) throws IOException {
    try (var out = new ZipOutputStream(new FileOutputStream(jar))) {
      out.setLevel(1);
      for (var entry : classes.entrySet()) {
        out.putNextEntry(new ZipEntry(entry.getKey() + ".class"));
        out.write(write(entry.getKey(), entry.getValue()));
      }
    }
  }

  static byte[] write(String name, Body body) {
    Matcher head = HEAD.matcher(body.head());
    head.matches();
    boolean isInterface = interfaces.contains(name);
    boolean isAnnotation = body.head().contains("annotation class");
    String parent = "java/lang/Object";
    var implemented = new ArrayList<String>();
    for (String one : head.group(3) == null ? new String[0] : head.group(3).split(", ")) {
      if (isInterface || isInterface(one)) implemented.add(one);
      else parent = one;
    }

    var writer = new ClassWriter(0);
    int access = access(head.group(1), isInterface) & ~ACC_STATIC;
    int kind = (isInterface ? ACC_INTERFACE | ACC_ABSTRACT : ACC_SUPER) | (isAnnotation ? ACC_ANNOTATION : 0);
    writer.visit(V1_8, access | kind, name, null, parent, implemented.toArray(String[]::new));
    if (body.head().contains("opt-in")) writer.visitAnnotation("Lkotlin/RequiresOptIn;", true).visitEnd();
    // Java finds nested classes by this table.
    for (String other : nested.getOrDefault(name, List.of())) {
      int dollar = other.lastIndexOf('$');
      int otherKind = interfaces.contains(other) ? ACC_INTERFACE | ACC_ABSTRACT : 0;
      writer.visitInnerClass(other, other.substring(0, dollar), other.substring(dollar + 1), ACC_PUBLIC | ACC_STATIC | otherKind);
    }

    boolean hasPlainMaker = isInterface;
    for (String member : body.members().values()) {
      int function = member.indexOf("fun ");
      int field = member.indexOf("field ");
      if (field >= 0 && (function < 0 || field < function)) {
        writeField(writer, access(member.substring(0, field), isInterface), member.substring(field + 6).split(" ", 4));
      } else if (function >= 0) {
        hasPlainMaker |= member.contains("<init> ()V");
        int flags = access(member.substring(0, function), isInterface);
        writeMethod(writer, name, parent, flags, member.substring(function + 4), isAnnotation);
      }
    }
    if (!hasPlainMaker) writeMethod(writer, name, parent, ACC_PROTECTED | ACC_SYNTHETIC, "<init> ()V", false);
    writer.visitEnd();
    return writer.toByteArray();
  }

  static boolean isInterface(String name) {
    if (classes.containsKey(name)) return interfaces.contains(name);
    try {
      return Class.forName(name.replace('/', '.'), false, null).isInterface();
    } catch (ClassNotFoundException | LinkageError error) {
      return name.endsWith("Listener") || name.endsWith("Callback");
    }
  }

  static int access(String words, boolean isInInterface) {
    int access = 0;
    for (String word : words.trim().split(" ")) {
      access |= switch (word) {
        case "public" -> ACC_PUBLIC;
        case "protected" -> ACC_PROTECTED;
        case "static" -> ACC_STATIC;
        case "final" -> ACC_FINAL;
        case "abstract" -> isConcrete && !isInInterface ? 0 : ACC_ABSTRACT;
        case "synthetic" -> ACC_SYNTHETIC;
        case "varargs" -> ACC_VARARGS;
        default -> 0;
      };
    }
    return access;
  }

  /** The parts are the name, the type, "=" and the value. */
  static void writeField(ClassWriter writer, int access, String[] parts) {
    Object value = null;
    if (parts.length == 4 && parts[3].startsWith("\"")) value = parts[3].substring(1, parts[3].length() - 1);
    else if (parts.length == 4 && parts[1].equals("I") && parts[3].matches("-?\\d{1,10}")) value = (int) Long.parseLong(parts[3]);
    writer.visitField(access, parts[0], parts[1], null, value).visitEnd();
  }

  /** The line is a name, its types and perhaps "~" with the generic types; "?" marks an answer that can be null. */
  static void writeMethod(ClassWriter writer, String owner, String parent, int access, String line, boolean isInAnnotation) {
    boolean isNullable = line.endsWith(" ?");
    String[] parts = (isNullable ? line.substring(0, line.length() - 2) : line).split(" ");
    var method = writer.visitMethod(access, parts[0], parts[1], parts.length > 3 ? parts[3] : null, null);
    if (isNullable) method.visitAnnotation("Lorg/jetbrains/annotations/Nullable;", false).visitEnd();
    if ((access & ACC_ABSTRACT) == 0) writeCode(method, owner, parent, parts[0], parts[1], (access & ACC_STATIC) != 0);
    if (isInAnnotation) writeDefault(method, Type.getReturnType(parts[1]));
    method.visitEnd();
  }

  static void writeDefault(MethodVisitor method, Type type) {
    var value = method.visitAnnotationDefault();
    if (type.getSort() == Type.BOOLEAN) value.visit(null, false);
    else if (type.getSort() == Type.INT) value.visit(null, 0);
    else if (type.getClassName().equals("java.lang.String")) value.visit(null, "");
    value.visitEnd();
  }

  /** Tells `stand.Phone` of the call, and returns its answer. */
  static void writeCode(MethodVisitor to, String owner, String parent, String method, String types, boolean isStatic) {
    to.visitCode();
    if (method.equals("<init>")) {
      to.visitVarInsn(ALOAD, 0);
      to.visitMethodInsn(INVOKESPECIAL, parent, "<init>", "()V", false);
    }
    Type result = Type.getReturnType(types);
    if (isStatic) to.visitInsn(ACONST_NULL);
    else to.visitVarInsn(ALOAD, 0);
    to.visitLdcInsn(Type.getObjectType(owner));
    to.visitLdcInsn(method);
    pushClass(to, result);
    int end = pushArguments(to, Type.getArgumentTypes(types), isStatic ? 0 : 1);
    to.visitMethodInsn(INVOKESTATIC, "stand/Phone", "call",
        "(Ljava/lang/Object;Ljava/lang/Class;Ljava/lang/String;Ljava/lang/Class;[Ljava/lang/Object;)Ljava/lang/Object;", false);
    String box = box(result);
    if (result.getSort() == Type.VOID) {
      to.visitInsn(POP);
    } else if (box == null) {
      to.visitTypeInsn(CHECKCAST, result.getInternalName());
    } else {
      to.visitTypeInsn(CHECKCAST, box);
      to.visitMethodInsn(INVOKEVIRTUAL, box, result.getClassName() + "Value", "()" + result.getDescriptor(), false);
    }
    to.visitInsn(result.getOpcode(IRETURN));
    to.visitMaxs(12, end + 1);
  }

  /** Puts them into an array. Returns where the variables after them begin. */
  static int pushArguments(MethodVisitor to, Type[] arguments, int first) {
    to.visitIntInsn(SIPUSH, arguments.length);
    to.visitTypeInsn(ANEWARRAY, "java/lang/Object");
    int at = first;
    for (int i = 0; i < arguments.length; i++) {
      to.visitInsn(DUP);
      to.visitIntInsn(SIPUSH, i);
      to.visitVarInsn(arguments[i].getOpcode(ILOAD), at);
      at += arguments[i].getSize();
      String box = box(arguments[i]);
      if (box != null) to.visitMethodInsn(INVOKESTATIC, box, "valueOf", "(" + arguments[i].getDescriptor() + ")L" + box + ";", false);
      to.visitInsn(AASTORE);
    }
    return at;
  }

  static void pushClass(MethodVisitor to, Type type) {
    String box = type.getSort() == Type.VOID ? "java/lang/Void" : box(type);
    if (box == null) to.visitLdcInsn(type);
    else to.visitFieldInsn(GETSTATIC, box, "TYPE", "Ljava/lang/Class;");
  }

  /** The class of the objects that hold such a value, or null for what is an object itself. */
  static String box(Type type) {
    return switch (type.getSort()) {
      case Type.BOOLEAN -> "java/lang/Boolean";
      case Type.INT -> "java/lang/Integer";
      case Type.LONG -> "java/lang/Long";
      case Type.FLOAT -> "java/lang/Float";
      case Type.DOUBLE -> "java/lang/Double";
      case Type.SHORT -> "java/lang/Short";
      case Type.BYTE -> "java/lang/Byte";
      case Type.CHAR -> "java/lang/Character";
      default -> null;
    };
  }
}
