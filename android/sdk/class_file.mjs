// Writes the basic parts of a Java class file: numbers, lists and the constant pool.

export function u2(number) {
  const bytes = Buffer.alloc(2);
  bytes.writeUInt16BE(number);
  return bytes;
}

export function u4(number) {
  const bytes = Buffer.alloc(4);
  bytes.writeUInt32BE(number);
  return bytes;
}

export const many = (parts) => Buffer.concat([u2(parts.length), ...parts]);

/** The constant pool of a class file: names, types and constants. The rest of the file refers to them by number. */
export class Pool {
  #numbers = new Map();
  #entries = [];
  #next = 1;

  text(text) {
    // Java's modified UTF-8: zero takes two bytes, and each half of a surrogate pair is encoded separately.
    const bytes = Buffer.concat(
      Array.from({ length: text.length }, (_, i) => {
        const unit = text.charCodeAt(i);
        if (unit > 0 && unit < 0x80) return Buffer.from([unit]);
        const last = 0x80 | (unit & 63);
        if (unit < 0x800) return Buffer.from([0xc0 | (unit >> 6), last]);
        return Buffer.from([0xe0 | (unit >> 12), 0x80 | ((unit >> 6) & 63), last]);
      }),
    );
    return this.#add(1, Buffer.concat([u2(bytes.length), bytes]));
  }

  type(binary) {
    return this.#add(7, u2(this.text(binary)));
  }

  /** Adds a constant. `value` is written as in Java source code. */
  constant(type, value) {
    if (type === 'String') return this.#add(8, u2(this.text(JSON.parse(value))));
    const bytes = Buffer.alloc(type === 'long' || type === 'double' ? 8 : 4);
    if (type === 'long') bytes.writeBigInt64BE(BigInt(value.replace('L', '')));
    else if (type === 'double') bytes.writeDoubleBE(Number(value));
    else if (type === 'float') bytes.writeFloatBE(parseFloat(value));
    else bytes.writeInt32BE(value === 'true' ? 1 : Number(value === 'false' ? 0 : value));
    return this.#add({ long: 5, double: 6, float: 4 }[type] ?? 3, bytes);
  }

  #add(tag, content) {
    const entry = Buffer.concat([Buffer.from([tag]), content]);
    const key = entry.toString('latin1');
    const known = this.#numbers.get(key);
    if (known) return known;
    const number = this.#next;
    this.#numbers.set(key, number);
    this.#entries.push(entry);
    this.#next += tag === 5 || tag === 6 ? 2 : 1;
    return number;
  }

  bytes() {
    return Buffer.concat([u2(this.#next), ...this.#entries]);
  }
}
