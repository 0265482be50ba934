import { StringDecoder } from 'node:string_decoder';
import { parseJson } from '@shared/core/guards';
import { slices } from '@shared/core/slices';
import { heavyTurn } from '../heavy-turn';
import { chunksOf, type PersistentRequest, persistentFetch } from './persistent-fetch';

/** A request that hangs would stall its table, and with it the whole background pass. */
const REQUEST_TIME_LIMIT_MS = 60_000;

export function requestHeaders(token: string): Record<string, string> {
  return { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' };
}

/**
 * No response in time: to the user and to the reports the same as a lost connection, which some of
 * them recognise by its message alone.
 */
class ServerTimeoutError extends Error {
  override readonly name = 'ServerTimeoutError';
  readonly code = 'ETIMEDOUT';

  constructor() {
    super('The server did not answer in time (ETIMEDOUT)');
  }
}

export const isTimeout = (error: unknown): boolean => error instanceof ServerTimeoutError;

/** One request to the server, its response's body included, within a minute or the given time. */
export function callServer(
  url: string,
  init: PersistentRequest,
  limitMs = REQUEST_TIME_LIMIT_MS,
): Promise<Response> {
  const limit = new AbortController();
  const giveUp = () => limit.abort(new ServerTimeoutError());
  setTimeout(giveUp, limitMs).unref();
  return persistentFetch(url, { ...init, signal: limit.signal });
}

const LARGE_BODY_BYTES = 100_000;
/** A report on thousands of clients. */
const HUGE_BODY_BYTES = 1_000_000;
const CHUNKS_A_TURN = 32;

/** Not `response.text()`: that decodes a page several times slower, and the moment it arrives. */
async function textOf({ body }: Response): Promise<string> {
  const chunks = await chunksOf(body);
  const size = chunks.reduce((sum, { length }) => sum + length, 0);
  // Chunk by chunk: a single umlaut slows the decoding of the whole text down.
  const decoder = new StringDecoder();
  const pieces: string[] = [];
  for (const some of slices(chunks, CHUNKS_A_TURN)) {
    if (size > LARGE_BODY_BYTES) await heavyTurn();
    pieces.push(...some.map((chunk) => decoder.write(chunk)));
  }
  const text = [...pieces, decoder.end()].join('');
  // Joining takes as long as the parsing that follows.
  if (size > HUGE_BODY_BYTES) await heavyTurn();
  return text.startsWith('\uFEFF') ? text.slice(1) : text;
}

/** A response's content. The parser's own message would quote it, and messages reach the log. */
export async function jsonOf(response: Response): Promise<unknown> {
  const content = parseJson(await textOf(response));
  if (content === undefined) throw new Error("The server's response is not JSON");
  return content;
}
