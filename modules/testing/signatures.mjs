// Turns TypeScript's declarations of Android into lines of the form of React Native's own list of
// signatures, ReactAndroid.api:
//   node signatures.mjs <output> <declarations>...
import { readFileSync, writeFileSync } from 'node:fs';
import ts from 'typescript';

const [output, ...inputs] = process.argv.slice(2);
const { SyntaxKind } = ts;

/**
 * Applied only when lines are written. Classes of other packages stay in the map, since javaName
 * needs them to recognise nested classes.
 */
const wantedPackages = /^(android|androidx|org\.json|org\.xmlpull|dalvik)\b/;

/** Declarations know only "number". These names tell what Java has there; the rest is an Int. */
const longNames =
  /millis|nanos|timeus|timeoutms|^when$|duration|timestamp|timeInMs|^pattern$|^timings$|^delay$/i;
const floatNames = /volume|speechRate|pitch|alpha|density|^rate$|brightness/i;
/** Android mostly takes a CharSequence for these. */
const charSequenceNames = /^(title|text|label|message|subText)$/;
/**
 * A class file describes varargs and a plain array alike, so the methods that take varargs have to
 * be named here.
 */
const varargMethods = new Set([
  'setDigests',
  'getString',
  'setBlockModes',
  'setEncryptionPaddings',
]);

const anyObject = 'Ljava/lang/Object;';

/** By their names with dots, such as "android.app.Notification.Builder". */
const classes = new Map();

/**
 * Walks nested modules and gathers the names on the way, so that a class is stored under its full
 * dotted name. Only classes are kept.
 */
function collect(node, path) {
  if (ts.isModuleDeclaration(node) && node.body) {
    const inner = [...path, node.name.text];
    // TypeScript parses "module android.app" as one module inside another, where the body is
    // itself a module and has no list of statements.
    const parts = ts.isModuleDeclaration(node.body) ? [node.body] : node.body.statements;
    for (const part of parts) collect(part, inner);
  } else if (ts.isClassDeclaration(node) && node.name) {
    const name = [...path, node.name.text].join('.');
    // The first declaration of a name wins, so the order of the input files matters where two
    // declare the same class.
    if (!classes.has(name)) classes.set(name, node);
  }
}

/** "android.app.Notification.Builder" becomes "android/app/Notification$Builder". */
function javaName(name) {
  // A dot becomes "$" only if what stands before it is a collected class. Here
  // "android.app.Notification" is one and "android.app" isn't, so only the last dot does. All
  // inputs must be collected before this is called.
  const dot = name.lastIndexOf('.');
  const owner = name.slice(0, dot);
  if (dot < 0) return name;
  return classes.has(owner)
    ? `${javaName(owner)}$${name.slice(dot + 1)}`
    : name.replaceAll('.', '/');
}

const withoutAlias = (text) => text.replace('globalAndroid', 'android');

/**
 * Qualified names nest to the left, so the recursion ends at the first identifier, the only place
 * where the alias can stand.
 */
const nameOfType = (name) =>
  ts.isIdentifier(name) ? withoutAlias(name.text) : `${nameOfType(name.left)}.${name.right.text}`;

const nameOfParent = (expression) =>
  ts.isPropertyAccessExpression(expression)
    ? `${nameOfParent(expression.expression)}.${expression.name.text}`
    : withoutAlias(expression.text);

const isNull = (type) => ts.isLiteralTypeNode(type) && type.literal.kind === SyntaxKind.NullKeyword;

const isNullable = (type) => Boolean(type && ts.isUnionTypeNode(type) && type.types.some(isNull));

/** The declarations give interfaces a constructor that takes their implementation. */
const isInterface = (node) =>
  node.members.some(
    (member) =>
      ts.isConstructorDeclaration(member) &&
      member.parameters.length === 1 &&
      member.parameters[0].name.text === 'implementation',
  );

/** A type as class files write it: "I" for an Int. The name of the value helps to guess numbers. */
function descriptor(type, valueName, generics) {
  // A missing type counts as Object, as does a type that none of the cases below knows.
  if (!type) return anyObject;
  if (ts.isParenthesizedTypeNode(type)) return descriptor(type.type, valueName, generics);
  // Null has no place in a descriptor: "string | null" gives the same as "string". methodLines
  // marks such results with "?" instead.
  if (ts.isUnionTypeNode(type)) {
    return descriptor(
      type.types.find((part) => !isNull(part)),
      valueName,
      generics,
    );
  }
  const literal = ts.isLiteralTypeNode(type) ? type.literal.kind : null;
  switch (literal ?? type.kind) {
    case SyntaxKind.NumberKeyword:
      // The Long names are tested first and win if both patterns match. So "durationMillis" gives
      // J, "volume" F and "count" I. For a method's result, the method's own name is tested.
      return longNames.test(valueName) ? 'J' : floatNames.test(valueName) ? 'F' : 'I';
    case SyntaxKind.StringKeyword:
      return charSequenceNames.test(valueName) ? 'Ljava/lang/CharSequence;' : 'Ljava/lang/String;';
    case SyntaxKind.StringLiteral:
      return 'Ljava/lang/String;';
    case SyntaxKind.BooleanKeyword:
    case SyntaxKind.TrueKeyword:
    case SyntaxKind.FalseKeyword:
      return 'Z';
    case SyntaxKind.VoidKeyword:
      return 'V';
  }
  // Number constants end up here, also negative ones, and are Ints whatever their names.
  if (literal !== null) return 'I';
  if (!ts.isTypeReferenceNode(type)) return anyObject;
  const name = nameOfType(type.typeName);
  // Elements are guessed by the array's name: an array of numbers called "pattern" becomes "[J".
  if (name === 'androidNative.Array') {
    return `[${descriptor(type.typeArguments?.[0], valueName, generics)}`;
  }
  // Type parameters such as T are erased to Object. A name without a dot has no package to build a
  // path from, so it is treated likewise.
  return generics.has(name) || !name.includes('.') ? anyObject : `L${javaName(name)};`;
}

/**
 * Type arguments can't be primitives in Java, so they take these classes instead.
 */
const boxes = {
  I: 'Ljava/lang/Integer;',
  J: 'Ljava/lang/Long;',
  F: 'Ljava/lang/Float;',
  Z: 'Ljava/lang/Boolean;',
};

/** The same with type arguments, where collections have them. */
function signature(type, valueName, generics) {
  const plain = descriptor(type, valueName, generics);
  const only = type && ts.isUnionTypeNode(type) ? type.types[0] : type;
  const types = only && ts.isTypeReferenceNode(only) ? only.typeArguments : undefined;
  if (!types || !plain.startsWith('L') || plain === anyObject) return plain;
  // Arguments have no name to guess by, so a number among them is an Integer. Other types go
  // through signature again, which keeps nested arguments.
  const inner = types.map(
    (part) => boxes[descriptor(part, '', generics)] ?? signature(part, '', generics),
  );
  // The arguments go in before the closing semicolon: a List of strings becomes
  // "Ljava/util/List<Ljava/lang/String;>;".
  return `${plain.slice(0, -1)}<${inner.join('')}>;`;
}

const typeParameters = (node) => (node.typeParameters ?? []).map(({ name }) => name.text);

function headOf(name, node) {
  const parents = [];
  for (const { token, types } of node.heritageClauses ?? []) {
    for (const { expression } of types) {
      const parent = nameOfParent(expression);
      // The superclass goes to the front, before the interfaces, whatever the order of the
      // clauses. Object is left out, as every class extends it anyway.
      if (token !== SyntaxKind.ExtendsKeyword) parents.push(parent);
      else if (parent !== 'java.lang.Object') parents.unshift(parent);
    }
  }
  const kind = isInterface(node) ? 'abstract interface class' : 'class';
  const after = parents.length ? ` : ${parents.map(javaName).join(', ')}` : '';
  return `public ${kind} ${javaName(name)}${after} {`;
}

function fieldLine(member, generics) {
  const name = member.name.text;
  // A constant has its value as its type: "static X: 4" ends in " = 4". Negative numbers are a
  // prefix expression in the syntax tree and need their own case.
  const literal = ts.isLiteralTypeNode(member.type ?? {}) ? member.type.literal : null;
  let value = '';
  if (literal && ts.isStringLiteral(literal)) value = ` = ${JSON.stringify(literal.text)}`;
  else if (literal && ts.isNumericLiteral(literal)) value = ` = ${literal.text}`;
  else if (literal && ts.isPrefixUnaryExpression(literal)) value = ` = -${literal.operand.text}`;
  const isStatic = member.modifiers?.some(({ kind }) => kind === SyntaxKind.StaticKeyword);
  const type = descriptor(member.type, name, generics);
  return `public ${isStatic ? 'static final ' : ''}field ${name} ${type}${value}`;
}

/** One line, or two where a guessed Long or Float may as well be an Int. */
function methodLines(className, node, member, ownGenerics) {
  const isMaker = ts.isConstructorDeclaration(member);
  const isAbstract = isInterface(node);
  // The constructor of an interface exists only in the declarations, so it gets no line.
  if (isMaker && isAbstract) return [];
  const name = isMaker ? '<init>' : member.name.text;
  // Every object has these, and no class may change them.
  if (['notify', 'notifyAll', 'getClass'].includes(name) && !member.parameters.length) return [];
  // A method may add type parameters to those of its class. Both have to be known, or descriptor
  // could take one for a class.
  const generics = new Set([...ownGenerics, ...typeParameters(member)]);
  const parameters = member.parameters
    .map((parameter) => descriptor(parameter.type, parameter.name.text, generics))
    .join('');

  // The declarations leave out the types of some builders, which return themselves.
  const isUntyped = !isMaker && (!member.type || member.type.kind === SyntaxKind.AnyKeyword);
  const isBuilder = isUntyped && className.endsWith('.Builder');
  let result = isMaker ? 'V' : descriptor(member.type, name, generics);
  if (isBuilder && /^(set|add)/.test(name)) result = `L${javaName(className)};`;
  // Cuts off ".Builder", which is eight characters, so that build() of
  // "android.app.Notification.Builder" returns a Notification.
  if (isBuilder && name === 'build') result = `L${javaName(className.slice(0, -8))};`;

  const isStatic = member.modifiers?.some(({ kind }) => kind === SyntaxKind.StaticKeyword);
  const lines = [];
  // Class names are matched whole, so that a capital J or F within them stays.
  // "JLjava/lang/String;F" becomes "ILjava/lang/String;I".
  const guessed = /L[^;]*;|[JF]/g;
  const plain = parameters.replace(guessed, (part) => (part.length > 1 ? part : 'I'));
  if (!isAbstract && plain !== parameters) {
    lines.push(`public ${isStatic ? 'static ' : ''}fun ${name} (${plain})${result}`);
  }
  const isVararg = varargMethods.has(name) && /\[L[^;]*;$/.test(parameters);
  const words = `${isStatic ? 'static ' : isAbstract ? 'abstract ' : ''}${isVararg ? 'varargs ' : ''}`;
  // Type arguments are added only for the result, after "~", and only if they say more than the
  // plain descriptor. Parameters are repeated there without theirs.
  const generic = isMaker || isBuilder ? result : signature(member.type, name, generics);
  const more = generic === result ? '' : ` ~ (${parameters})${generic}`;
  const mark = isNullable(member.type) ? ' ?' : '';
  lines.push(`public ${words}fun ${name} (${parameters})${result}${more}${mark}`);
  return lines;
}

function linesOf([name, node]) {
  const generics = new Set(typeParameters(node));
  const members = new Map();
  for (const member of node.members) {
    let lines = [];
    if (ts.isPropertyDeclaration(member)) {
      // "class" is a reserved word in Java, so no field can have that name.
      if (member.name.text !== 'class') lines = [fieldLine(member, generics)];
    } else if (ts.isMethodDeclaration(member) || ts.isConstructorDeclaration(member)) {
      lines = methodLines(name, node, member, generics);
    }
    for (const line of lines) {
      // The key has the name and parameters but not the result. Overloads that differ only in
      // kinds of numbers may come out alike, and then the first line stays.
      const [key] = /field \S+|fun \S+ \([^)]*\)/.exec(line);
      if (!members.has(key)) members.set(key, `\t${line}`);
    }
  }
  return [headOf(name, node), ...members.values(), '}'];
}

// Collects from every input before the first line is made, since a class in one file may be nested
// in, or refer to, a class in another.
for (const input of inputs) {
  const text = readFileSync(input, 'utf8');
  const source = ts.createSourceFile(input, text, ts.ScriptTarget.Latest, false);
  for (const part of source.statements) collect(part, []);
}
const wanted = [...classes].filter(([name]) => wantedPackages.test(name));
writeFileSync(output, `${wanted.flatMap(linesOf).join('\n')}\n`);
