/**
 * Walks through a protobuf message with a single position that every read moves forward. For each
 * field the key is split into number and wire type, the callback reads the value with the method
 * that fits, and an unread value is skipped by its wire type. Nested messages get a reader of
 * their own over the same memory.
 */
const utf8 = new TextDecoder()

/** Reads the fields of one protobuf message, one after another. It copies nothing. */
export class ProtobufReader {
  readonly #bytes: Uint8Array
  readonly #view: DataView
  #at = 0
  #wireType = 0

  constructor(bytes: Uint8Array) {
    this.#bytes = bytes
    this.#view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  }

  /** Calls back with the number of each field. What the callback doesn't read is skipped. */
  readFields(read: (field: number) => void): void {
    while (this.#at < this.#bytes.length) {
      const key = this.integer()
      // A key of 18 is field 2 with wire type 2, a value that starts with its length.
      this.#wireType = key & 7
      const start = this.#at
      read(key >>> 3)
      // Even an empty text has a length byte, so an unmoved position means that nothing was read.
      if (this.#at === start) this.#skip()
    }
  }

  /** A 32-bit integer. */
  integer(): number {
    let value = 0
    for (let shift = 0; ; shift += 7) {
      const byte = this.#view.getUint8(this.#at++)
      // Bytes 172 and 2 give 44 + (2 << 7) = 300. Bits beyond 32 are dropped, but their bytes are
      // still consumed.
      if (shift < 32) value |= (byte & 127) << shift
      if (byte < 128) return value
    }
  }

  float(): number {
    this.#at += 4
    return this.#view.getFloat32(this.#at - 4, true)
  }

  bytes(): Uint8Array {
    const length = this.integer()
    const start = this.#at
    this.#at += length
    // A length with its top bit set comes out negative and would move the position backwards.
    if (length < 0 || this.#at > this.#bytes.length) throw new RangeError('the message is cut off')
    return this.#bytes.subarray(start, this.#at)
  }

  text(): string {
    return utf8.decode(this.bytes())
  }

  message(): ProtobufReader {
    return new ProtobufReader(this.bytes())
  }

  #skip(): void {
    if (this.#wireType === 0) this.integer()
    else if (this.#wireType === 1) this.#at += 8
    else if (this.#wireType === 2) this.bytes()
    else if (this.#wireType === 5) this.#at += 4
    else throw new Error(`unknown wire type ${this.#wireType}`)
  }
}
