import type { IncomingHttpHeaders, IncomingMessage } from 'node:http';
import { isRecord, isText, type UnknownRecord } from '@shared/core/guards';
import { badRequest, Refusal } from './refusal';

const MAX_JSON_BYTES = 20 * 1024 * 1024;
export const MAX_UPLOAD_BYTES = 50 * 1024 * 1024;
/** Boundary lines and part headers around an uploaded file. */
const MULTIPART_ALLOWANCE = 16 * 1024;

/** A request whose body has been read whole. */
export class ServerRequest {
  readonly path: string;
  readonly query: URLSearchParams;

  constructor(
    readonly method: string,
    /** Path with query, as it came. */
    readonly target: string,
    readonly headers: IncomingHttpHeaders,
    readonly body: Buffer,
  ) {
    const url = new URL(target, 'http://server');
    this.path = url.pathname;
    this.query = url.searchParams;
  }

  header(name: string): string | undefined {
    const value = this.headers[name.toLowerCase()];
    return Array.isArray(value) ? value[0] : value;
  }

  get bearer(): string | undefined {
    return /^Bearer (\S+)$/.exec(this.header('authorization') ?? '')?.[1];
  }

  /** The body as a JSON object; an absent one is empty. */
  json(): UnknownRecord {
    if (this.body.length === 0) return {};
    if (!/^application\/json\b/i.test(this.header('content-type') ?? '')) {
      throw badRequest('The body must be sent as application/json');
    }
    const value = parseJson(this.body.toString('utf8'));
    if (!isRecord(value)) throw badRequest('The body must be a JSON object');
    return value;
  }
}

export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw badRequest('Malformed JSON');
  }
}

export async function readBody(incoming: IncomingMessage): Promise<Buffer> {
  const upload = /^multipart\//i.test(incoming.headers['content-type'] ?? '');
  const limit = upload ? MAX_UPLOAD_BYTES + MULTIPART_ALLOWANCE : MAX_JSON_BYTES;
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of incoming) {
    size += chunk.length;
    // The rest is still read, or the client would see a broken connection instead of the response.
    if (size <= limit) chunks.push(chunk);
  }
  if (size > limit) throw new Refusal(413, 'PAYLOAD_TOO_LARGE', 'The body is too large');
  return Buffer.concat(chunks);
}

const field = <T>(kind: string, accepts: (value: unknown) => value is T) => {
  const optional = (body: UnknownRecord, name: string): T | undefined => {
    const value = body[name];
    if (value === undefined) return undefined;
    if (!accepts(value)) throw badRequest(`"${name}" must be ${kind}`, { field: name });
    return value;
  };
  const required = (body: UnknownRecord, name: string): T => {
    const value = optional(body, name);
    if (value === undefined) throw badRequest(`"${name}" is missing`, { field: name });
    return value;
  };
  return Object.assign(required, { optional });
};

const isBoolean = (value: unknown): value is boolean => typeof value === 'boolean';
const isTextList = (value: unknown): value is readonly string[] =>
  Array.isArray(value) && value.every(isText);
const isNonEmptyText = (value: unknown): value is string => isText(value) && value !== '';

/** Readers of one member of a body; a member of another kind is refused with its name. */
export const text = field('a text', isText);
export const nonEmptyText = field('a non-empty text', isNonEmptyText);
export const boolean = field('true or false', isBoolean);
export const textList = field('a list of texts', isTextList);
export const record = field('an object', isRecord);
