import { randomUUID } from 'node:crypto';
import { StringDecoder } from 'node:string_decoder';
import { FNV_BASIS, fnv1a } from '@shared/core/fnv1a';
import { asRecord, parseJson, type UnknownRecord } from '@shared/core/guards';
import type { ConsentEpochs } from '@shared/health/health-consent';
import type { ServerRow } from '@shared/sdk/change-set';
import { heavyTurn } from '../heavy-turn';

/** What every call to the coaching server has in common: its errors, retry delays and mutations. */

export const MAX_SERVER_RETRY_AFTER_MS = 300_000;

/** A request that hangs would stall its table, and with it the whole background pass. */
const REQUEST_TIME_LIMIT_MS = 60_000;

/** A response outside 200 to 299. */
export class SyncHttpError extends Error {
  override readonly name = 'SyncHttpError';
  readonly status: number;
  /** The server's machine code, when it named one. */
  declare readonly code?: string;
  /** How long the server asks to wait, when it does. */
  declare readonly retryAfterMs?: number;

  constructor(message: string, status: number, code?: string, retryAfterMs?: number | null) {
    super(message);
    this.status = status;
    if (code !== undefined) this.code = code;
    if (typeof retryAfterMs === 'number') this.retryAfterMs = retryAfterMs;
  }
}

const firstText = (...values: readonly unknown[]): string | undefined =>
  values.find((value): value is string => typeof value === 'string' && value !== '');

export async function syncHttpError(
  response: Response,
  prefix: string,
  fallbackMessage: string,
): Promise<SyncHttpError> {
  const body = asRecord(await response.json().catch(() => null));
  const error = asRecord(body.error);
  return new SyncHttpError(
    prefix + (firstText(error.message, body.message) ?? fallbackMessage),
    response.status,
    firstText(asRecord(error.details).code, error.code, body.error_code),
    serverRetryAfterMs(response),
  );
}

/** Reads whole seconds or a date; anything else is ignored. */
export function parseRetryAfterMs(
  raw: string | null | undefined,
  now: number = Date.now(),
): number | null {
  const text = raw?.trim();
  if (!text) return null;
  if (/^\d+$/.test(text)) return Number(text) * 1000;
  // Date parsers take "1.5" or "-3" for dates.
  if (!/[a-z]/i.test(text)) return null;
  const at = Date.parse(text);
  return Number.isNaN(at) ? null : Math.max(0, at - now);
}

export function serverRetryAfterMs(
  response: Pick<Response, 'headers'>,
  now?: number,
): number | null {
  let raw: string | null;
  try {
    raw = response.headers.get('retry-after');
  } catch {
    return null;
  }
  const wait = parseRetryAfterMs(raw, now);
  return wait ? Math.min(wait, MAX_SERVER_RETRY_AFTER_MS) : null;
}

/** The server's hint lengthens a local wait, up to five minutes, and never shortens it. */
export function retryDelayWithServerFloor(
  localMs: number,
  serverMs: number | null | undefined,
): number {
  const usable = (ms: number | null | undefined): number =>
    typeof ms === 'number' && Number.isFinite(ms) && ms > 0 ? ms : 0;
  return Math.max(usable(localMs), Math.min(usable(serverMs), MAX_SERVER_RETRY_AFTER_MS));
}

export type MutationOperation = 'create' | 'update' | 'delete';

/** One change of one row, as the server's batch route takes it. */
export interface Mutation {
  readonly id: string;
  readonly table: string;
  readonly operation: MutationOperation;
  readonly payload: ServerRow;
}

const SALTS = [0, 0xdeadbeef, 0xcafebabe, 0x0badf00d] as const;

/**
 * The same id for the same change of a row at every retry, so that the server replays its result
 * for a repeated mutation instead of applying it twice. A row without a stamp gets a random id.
 */
export function stableMutationId(
  table: string,
  operation: MutationOperation,
  payload: ServerRow,
): string {
  const { id, updated_at: stamp } = payload;
  if (typeof id !== 'string' || !id || typeof stamp !== 'string' || !stamp) return randomUUID();
  const seed = [table, operation, id, stamp].join('|');
  const hash = SALTS.map((salt) => fnv1a(seed, FNV_BASIS ^ salt)).join('');
  return [
    hash.slice(0, 8),
    hash.slice(8, 12),
    `4${hash.slice(13, 16)}`,
    `a${hash.slice(17, 20)}`,
    hash.slice(20),
  ].join('-');
}

export const deleteMutation = (table: string, id: string): Mutation => ({
  id: randomUUID(),
  table,
  operation: 'delete',
  payload: { id },
});

const rowMutation = (
  table: string,
  operation: MutationOperation,
  payload: ServerRow,
): Mutation => ({ id: stableMutationId(table, operation, payload), table, operation, payload });

/** Rows to write and ids to delete; members beside these are never sent. */
export interface OutgoingChanges {
  readonly inserts?: readonly ServerRow[];
  readonly updates?: readonly ServerRow[];
  readonly deletes?: readonly string[];
}

export function mutationsOf(table: string, changes: OutgoingChanges): Mutation[] {
  return [
    ...(changes.inserts ?? []).map((row) => rowMutation(table, 'create', row)),
    ...(changes.updates ?? []).map((row) => rowMutation(table, 'update', row)),
    ...(changes.deletes ?? []).map((id) => deleteMutation(table, id)),
  ];
}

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

/** One request to the server, its response's body included, within a minute or the given time. */
export function callServer(
  url: string,
  init: RequestInit,
  limitMs = REQUEST_TIME_LIMIT_MS,
): Promise<Response> {
  const limit = new AbortController();
  const giveUp = () => limit.abort(new ServerTimeoutError());
  setTimeout(giveUp, limitMs).unref();
  return fetch(url, { ...init, signal: limit.signal });
}

const LARGE_BODY_BYTES = 100_000;
/** A report on thousands of clients. */
const HUGE_BODY_BYTES = 1_000_000;

/** Not `response.text()`: that decodes a page several times slower, and the moment it arrives. */
async function textOf({ body }: Response): Promise<string> {
  const chunks: Uint8Array[] = [];
  for await (const chunk of body ?? []) chunks.push(chunk);
  const size = chunks.reduce((sum, { length }) => sum + length, 0);
  if (size > LARGE_BODY_BYTES) await heavyTurn();
  // Chunk by chunk: a single umlaut slows the decoding of the whole text down.
  const decoder = new StringDecoder();
  const pieces = chunks.map((chunk) => decoder.write(chunk));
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

/** The batch route's results, as far as their readers rely on them. */
export interface BatchResponse {
  readonly successes?: readonly unknown[];
  readonly failures?: readonly unknown[];
  readonly [member: string]: unknown;
}

function batchResponseFrom({ successes, failures, ...others }: UnknownRecord): BatchResponse {
  return {
    ...others,
    ...(Array.isArray(successes) && { successes }),
    ...(Array.isArray(failures) && { failures }),
  };
}

export interface BatchRequest {
  readonly apiBaseUrl: string;
  readonly token: string;
  readonly mutations: readonly Mutation[];
  /** The consents under which health data were entered; only the outbox knows them. */
  readonly healthEpochs?: ConsentEpochs;
  /**
   * Names the caller in an error: a prefix, and a fallback for when the server sends no message.
   */
  readonly refusal: readonly [prefix: string, action: string];
}

/** Sends mutations in one request and returns the server's results. */
export async function sendBatch(request: BatchRequest): Promise<BatchResponse> {
  const { apiBaseUrl, token, mutations, healthEpochs, refusal } = request;
  const headers = requestHeaders(token);
  if (healthEpochs) headers['X-Health-Consent-Epochs'] = JSON.stringify(healthEpochs);
  const body = JSON.stringify({
    mutations: mutations.map(({ id, table, operation, payload }) => ({
      id,
      table,
      operation,
      payload,
    })),
  });
  const response = await callServer(`${apiBaseUrl}/sync/batch`, { method: 'POST', headers, body });
  if (!response.ok) {
    const [prefix, action] = refusal;
    throw await syncHttpError(response, prefix, `${action} failed (status ${response.status})`);
  }
  return batchResponseFrom(asRecord(await jsonOf(response)));
}
