// Converts lists of Android's public signatures to class files without code. Java code can be compiled against them.
// usage: node signatures.mjs LIST... JAVA_TYPES FOLDER
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { many, Pool, u2, u4 } from './class_file.mjs';

const PRIMITIVE = {
  void: 'V',
  boolean: 'Z',
  byte: 'B',
  char: 'C',
  short: 'S',
  int: 'I',
  long: 'J',
  float: 'F',
  double: 'D',
};
const FLAG = {
  public: 1,
  private: 2,
  protected: 4,
  static: 8,
  final: 16,
  volatile: 64,
  transient: 128,
  abstract: 0x400,
  enum: 0x4000,
  varargs: 128,
};
const KIND = { class: 0, interface: 0x600, annotation: 0x2600, enum: 0x4000 };
const SUPER = 32;
const JAVA_8 = 52;

const [lists, java, folder] = [process.argv.slice(2, -2), ...process.argv.slice(-2)];
/** The types from the lists, by their full names with dots. */
const types = new Map();
/** Maps the full name of a type to the types that are declared directly inside it. */
const within = new Map();

function readList(text) {
  let place = '';
  let type;
  for (const line of text.split('\n')) {
    const plain = withoutAnnotations(line).trim();
    if (line.startsWith('package ')) place = plain.split(' ')[1];
    else if (/^ {2}[^ }]/.test(line)) {
      type = readHead(plain, place);
      type.retention = /RetentionPolicy\.(\w+)/.exec(line)?.[1];
      types.set(type.full, type);
    } else if (/^ {4}/.test(line)) type.members.push(plain.replace(/;( \/\/.*)?$/, ''));
  }
}

function withoutAnnotations(line) {
  let text = line.replace(/@interface/, 'annotation');
  for (let found = /@[\w.]+/.exec(text); found; found = /@[\w.]+/.exec(text)) {
    let end = found.index + found[0].length;
    if (text[end] === '(') {
      let depth = 0;
      do {
        if (text[end] === '(') depth++;
        if (text[end] === ')') depth--;
        end++;
      } while (depth > 0);
    }
    // After a quotation mark, an "@" belongs to a text constant and doesn't begin an annotation.
    if (text.slice(0, found.index).includes('"')) break;
    text = text.slice(0, found.index) + text.slice(end);
  }
  return text;
}

function readHead(line, place) {
  const [, words, kind, name, rest] = /^(.*?)(class|interface|enum|annotation) ([\w.]+)(.*) \{$/.exec(line);
  const generic = rest.startsWith('<') ? rest.slice(0, closing(rest, 0) + 1) : '';
  const after = rest.slice(generic.length);
  const named = (word) =>
    split(new RegExp(` ${word} (.*?)(?= (?:extends|implements) |$)`).exec(after)?.[1] ?? '', ' ');
  return {
    name,
    full: `${place}.${name}`,
    kind,
    flags: words.trim().split(' '),
    generic,
    above: named('extends'),
    interfaces: named('implements'),
    binary: `${place}.${name.replaceAll('.', '$')}`.replaceAll('.', '/'),
    members: [],
  };
}

function closing(text, from) {
  let depth = 0;
  for (let at = from; ; at++) {
    if (text[at] === '<') depth++;
    if (text[at] === '>' && --depth === 0) return at;
  }
}

/** Splits a text at a separator, but not inside angle brackets. */
function split(text, separator) {
  const parts = [''];
  let depth = 0;
  for (const char of text) {
    if (char === '<') depth++;
    if (char === '>') depth--;
    if (char === separator && depth === 0) parts.push('');
    else parts[parts.length - 1] += char;
  }
  return parts.map((part) => part.trim()).filter(Boolean);
}

function binaryOf(name) {
  const listed = types.get(name);
  if (listed) return listed.binary;
  const full = /^[A-Z]/.test(name) ? `java.lang.${name}` : name;
  const [, place, own] = /^((?:[a-z]\w*\.)*)(.*)$/.exec(full);
  return place.replaceAll('.', '/') + own.replaceAll('.', '$');
}

/**
 * Returns a map from the name of each type variable to its bounds, such as `T` to `Number`. Also contains the type
 * variables of the surrounding type, `outer`.
 */
function variablesOf(generic, outer) {
  const variables = new Map(outer);
  for (const part of split(generic.slice(1, -1), ',')) {
    const [name, bounds = 'Object'] = part.split(' extends ');
    variables.set(name, split(bounds, '&'));
  }
  return variables;
}

const genericSignature = (generic, variables) =>
  generic &&
  `<${split(generic.slice(1, -1), ',')
    .map((part) => {
      const name = part.split(' ')[0];
      const bounds = variables.get(name).map((bound) => signature(bound, variables));
      const first = types.get(variables.get(name)[0])?.kind === 'interface' ? ':' : '';
      return `${name}:${first}${bounds.join(':')}`;
    })
    .join('')}>`;

/** Returns a type in the format of the attribute `Signature`, which includes generics. */
function signature(type, variables) {
  if (type.endsWith('...')) return `[${signature(type.slice(0, -3), variables)}`;
  if (type.endsWith('[]')) return `[${signature(type.slice(0, -2), variables)}`;
  if (type === '?') return '*';
  if (type.startsWith('? '))
    return (
      (type.startsWith('? super ') ? '-' : '+') + signature(type.split(' ').slice(2).join(' '), variables)
    );
  if (PRIMITIVE[type]) return PRIMITIVE[type];
  if (variables.has(type)) return `T${type};`;
  const [name, ...rest] = type.split('<');
  if (rest.length === 0) return `L${binaryOf(name)};`;
  const inner = split(type.slice(name.length + 1, -1), ',').map((part) => signature(part, variables));
  return `L${binaryOf(name)}<${inner.join('')}>;`;
}

/** Returns a type as a descriptor, which has no generics. The Java virtual machine uses this format. */
function descriptor(type, variables) {
  if (type.endsWith('...')) return `[${descriptor(type.slice(0, -3), variables)}`;
  if (type.endsWith('[]')) return `[${descriptor(type.slice(0, -2), variables)}`;
  if (variables.has(type)) return descriptor(variables.get(type)[0], variables);
  return PRIMITIVE[type] ?? `L${binaryOf(type.split('<')[0])};`;
}

function classFile(type) {
  const pool = new Pool();
  const variables = variablesOf(type.generic, []);
  const isInterface = type.kind === 'interface' || type.kind === 'annotation';
  const above =
    isInterface || type.above.length === 0 ? [type.kind === 'enum' ? 'Enum' : 'Object'] : type.above;
  const interfaces = isInterface ? type.above : type.interfaces;
  if (type.kind === 'annotation') interfaces.push('java.lang.annotation.Annotation');
  const fields = [];
  const methods = [];
  for (const member of type.members) {
    const [what, line] = [member.slice(0, member.indexOf(' ')), member.slice(member.indexOf(' ') + 1)];
    if (what === 'method' || what === 'ctor') methods.push(method(pool, type, what, line, variables));
    else fields.push(field(pool, what, line, variables));
  }

  const flags = (flagsOf(type.flags) & ~(FLAG.static | FLAG.protected)) | FLAG.public | KIND[type.kind];
  const whole = [above[0], ...interfaces].map((name) => signature(name, variables)).join('');
  const attributes = [
    generics(pool, genericSignature(type.generic, variables) + whole),
    innerClasses(pool, type),
    type.retention && attribute(pool, 'RuntimeVisibleAnnotations', retention(pool, type.retention)),
  ];
  const body = [
    u2(isInterface ? flags : flags | SUPER),
    u2(pool.type(type.binary)),
    u2(pool.type(binaryOf(above[0].split('<')[0]))),
    many(interfaces.map((name) => u2(pool.type(binaryOf(name.split('<')[0]))))),
    many(fields),
    many(methods),
    many(attributes.filter(Boolean)),
  ];
  return Buffer.concat([u4(0xcafebabe), u2(0), u2(JAVA_8), pool.bytes(), ...body]);
}

/**
 * Returns the annotation `@Retention`. With the policy `RUNTIME`, the compiler keeps an annotation visible for the
 * running app. The web view needs this to find `@JavascriptInterface`.
 */
const retention = (pool, policy) =>
  many([
    Buffer.concat([
      u2(pool.text('Ljava/lang/annotation/Retention;')),
      u2(1),
      u2(pool.text('value')),
      Buffer.from('e'),
      u2(pool.text('Ljava/lang/annotation/RetentionPolicy;')),
      u2(pool.text(policy)),
    ]),
  ]);

const flagsOf = (words) => words.reduce((flags, word) => flags | (FLAG[word] ?? 0), 0);

function field(pool, what, line, variables) {
  const [declared, value] = line.split(/ = (.*)/s);
  const words = split(declared, ' ');
  const [type, name] = words.slice(-2);
  const flags = flagsOf(words.slice(0, -2)) | (what === 'enum_constant' ? FLAG.enum : 0);
  const attributes = [generics(pool, signature(type, variables))];
  if (value) attributes.push(attribute(pool, 'ConstantValue', u2(pool.constant(type, value))));
  return Buffer.concat([
    u2(flags),
    u2(pool.text(name)),
    u2(pool.text(descriptor(type, variables))),
    many(attributes.filter(Boolean)),
  ]);
}

function method(pool, type, what, line, outer) {
  const open = line.indexOf('(');
  const close = line.indexOf(')', open);
  const words = split(line.slice(0, open), ' ');
  const name = what === 'ctor' ? '<init>' : words.pop();
  const result = what === 'ctor' ? 'void' : words.pop();
  if (what === 'ctor') words.pop();
  const generic = words.at(-1)?.startsWith('<') ? words.pop() : '';
  const variables = variablesOf(generic, outer);
  const inputs = split(line.slice(open + 1, close), ',');
  const isAbstract =
    (type.kind === 'interface' || type.kind === 'annotation') &&
    !words.includes('default') &&
    !words.includes('static');
  const flags =
    flagsOf(words) | (isAbstract ? FLAG.abstract : 0) | (inputs.at(-1)?.endsWith('...') ? FLAG.varargs : 0);
  const full = (of) => `(${inputs.map((input) => of(input, variables)).join('')})${of(result, variables)}`;
  const thrown = split(/ throws ([^=]*?)( default .*)?$/.exec(line.slice(close))?.[1] ?? '', ',');
  const attributes = [
    generics(pool, genericSignature(generic, variables) + full(signature)),
    thrown.length > 0 &&
      attribute(pool, 'Exceptions', many(thrown.map((one) => u2(pool.type(binaryOf(one)))))),
  ];
  return Buffer.concat([
    u2(flags),
    u2(pool.text(name)),
    u2(pool.text(full(descriptor))),
    many(attributes.filter(Boolean)),
  ]);
}

/**
 * Returns the attribute `InnerClasses`. It lists the type itself and its outer types if they are nested, and the types
 * that are declared directly inside the type.
 */
function innerClasses(pool, type) {
  const chain = [];
  let name = type.full;
  for (let one = type; one.name.includes('.'); one = types.get(name)) {
    chain.unshift(one);
    name = name.replace(/\.\w+$/, '');
  }
  const rows = [...chain, ...(within.get(type.full) ?? [])].map((one) =>
    Buffer.concat([
      u2(pool.type(one.binary)),
      u2(pool.type(one.binary.replace(/\$\w+$/, ''))),
      u2(pool.text(one.name.split('.').at(-1))),
      u2(flagsOf(one.flags) | KIND[one.kind]),
    ]),
  );
  return rows.length > 0 && attribute(pool, 'InnerClasses', many(rows));
}

/** Returns the attribute `Signature`, or false if the text contains no generics: then the descriptor is enough. */
const generics = (pool, text) => /<|T\w+;/.test(text) && attribute(pool, 'Signature', u2(pool.text(text)));

function attribute(pool, name, content) {
  return Buffer.concat([u2(pool.text(name)), u4(content.length), content]);
}

/** Copies the basic types of Java 8, such as `java.lang.String`, from the signature files that a JDK contains. */
function copyJava() {
  for (const entry of readdirSync(java, { recursive: true })) {
    if (!entry.endsWith('.sig')) continue;
    const bytes = readFileSync(join(java, entry));
    bytes.writeUInt16BE(JAVA_8, 6);
    save(entry.replace(/^\w+\/java\.base\//, '').replace(/\.sig$/, ''), bytes);
  }
}

function save(binary, bytes) {
  const place = join(folder, `${binary}.class`);
  mkdirSync(dirname(place), { recursive: true });
  writeFileSync(place, bytes);
}

for (const list of lists) readList(readFileSync(list, 'utf8'));
for (const [name, type] of types) {
  if (!type.name.includes('.')) continue;
  const around = name.replace(/\.\w+$/, '');
  within.set(around, [...(within.get(around) ?? []), type]);
}
for (const type of types.values()) save(type.binary, classFile(type));
copyJava();
