/**
 * How values travel between a page and the main process: plain data as JSON, with a marked
 * record for the few values that JSON does not know (bytes, dates, `undefined` in a list,
 * numbers without a JSON form). What cannot be copied, such as a function, is refused.
 */
type Json = null | boolean | number | string | readonly Json[] | JsonRecord;
interface JsonRecord {
  readonly [key: string]: Json;
}

/** The first character tells the reader whether it has to look for marked records at all. */
const PLAIN = 'p';
const MARKED = 'm';

/** The key of a marked record. Data that holds this key itself is marked as `record`. */
const MARK = '$';

export function encodeValue(value: unknown): string {
  return isJson(value, 0) ? PLAIN + JSON.stringify(value) : MARKED + JSON.stringify(pack(value));
}

export function decodeValue(text: string): unknown {
  const parsed: Json = JSON.parse(text.slice(1));
  return text.startsWith(MARKED) ? unpack(parsed) : parsed;
}

/** The encoded value as ordinary JSON, unless it holds marked records. */
export const plainJsonOf = (text: string): string | null =>
  text.startsWith(PLAIN) ? text.slice(1) : null;

/** Deeper data takes the careful way, which also notices a value that holds itself. */
const QUICK_DEPTH = 50;

/** True for nearly everything that travels: rows and records that need no change. */
function isJson(value: unknown, depth: number): boolean {
  if (value === null || typeof value === 'string' || typeof value === 'boolean') return true;
  if (typeof value === 'number') return Number.isFinite(value);
  if (typeof value !== 'object' || depth > QUICK_DEPTH) return false;
  if (Array.isArray(value)) {
    for (const item of value) if (!isJson(item, depth + 1)) return false;
    return true;
  }
  if (!isPlainRecord(value) || MARK in value) return false;
  for (const item of Object.values(value)) {
    if (item !== undefined && !isJson(item, depth + 1)) return false;
  }
  return true;
}

function isPlainRecord(value: object): boolean {
  const prototype = Object.getPrototypeOf(value);
  // Records of another realm have an `Object.prototype` of their own.
  return prototype === null || Object.getPrototypeOf(prototype) === null;
}

const mark = (kind: string, value: Json): Json => ({ [MARK]: kind, value });

function pack(value: unknown, holders: readonly object[] = []): Json {
  if (value === null || typeof value === 'string' || typeof value === 'boolean') return value;
  if (value === undefined) return mark('undefined', null);
  if (typeof value === 'number') {
    return Number.isFinite(value) ? value : mark('number', String(value));
  }
  if (typeof value !== 'object') throw new TypeError(`A ${typeof value} cannot be sent`);
  if (value instanceof Date) return mark('date', value.getTime());
  if (value instanceof ArrayBuffer) return mark('bytes', toBase64(new Uint8Array(value)));
  if (ArrayBuffer.isView(value)) {
    const { buffer, byteOffset, byteLength } = value;
    return mark('bytes', toBase64(new Uint8Array(buffer, byteOffset, byteLength)));
  }
  if (holders.includes(value)) throw new TypeError('A value that holds itself cannot be sent');
  const inside = [...holders, value];
  if (Array.isArray(value)) return value.map((item) => pack(item, inside));
  if (!isPlainRecord(value)) throw new TypeError(`A ${value.constructor.name} cannot be sent`);
  const record = Object.fromEntries(
    Object.entries(value)
      .filter(([, item]) => item !== undefined)
      .map(([key, item]) => [key, pack(item, inside)]),
  );
  return MARK in record ? mark('record', record) : record;
}

function unpack(json: Json): unknown {
  if (json === null || typeof json !== 'object') return json;
  if (isList(json)) return json.map(unpack);
  const { [MARK]: kind, value } = json;
  switch (kind) {
    case undefined:
      return unpackRecord(json);
    case 'record':
      return unpackRecord(value);
    case 'undefined':
      return undefined;
    case 'number':
      return Number(value);
    case 'date':
      return new Date(Number(value));
    case 'bytes':
      return fromBase64(String(value));
    default:
      throw new TypeError(`Unknown mark "${String(kind)}"`);
  }
}

const isList = (json: Json): json is readonly Json[] => Array.isArray(json);

function unpackRecord(json: Json | undefined): Record<string, unknown> {
  return Object.fromEntries(Object.entries(json ?? {}).map(([key, item]) => [key, unpack(item)]));
}

const inNode = typeof Buffer !== 'undefined';

function toBase64(bytes: Uint8Array): string {
  if (inNode) {
    return Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength).toString('base64');
  }
  let text = '';
  // In slices: a call takes only so many arguments.
  for (let start = 0; start < bytes.length; start += 0x8000) {
    text += String.fromCharCode(...bytes.subarray(start, start + 0x8000));
  }
  return btoa(text);
}

export function fromBase64(text: string): Uint8Array<ArrayBuffer> {
  if (inNode) return new Uint8Array(Buffer.from(text, 'base64'));
  const characters = atob(text);
  const bytes = new Uint8Array(characters.length);
  // Some ten times as fast as `Uint8Array.from`.
  for (let at = 0; at < bytes.length; at += 1) bytes[at] = characters.charCodeAt(at);
  return bytes;
}
