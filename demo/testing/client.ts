/*
 * Speaks HTTP to the demo server on behalf of tests. Every call goes through send, which adds the
 * bearer token and returns the answer whatever its status, so tests can look at refusals as well.
 * A client never changes its tokens: signing in, or passing a refresh answer to with, makes a new
 * one and leaves the old usable.
 */
import { randomUUID } from 'node:crypto';
import { isRecord, type UnknownRecord } from '@shared/core/guards';
import type { DemoAccount, DemoServer } from '../server';
import type { MutationError } from '../sync/mutation';
import type { Row } from '../tables/stored-table';

export interface Answer {
  readonly status: number;
  readonly headers: Headers;
  readonly text: string;
  /** The JSON object of the response; empty when it has none. */
  readonly body: UnknownRecord;
}

export interface PulledPage {
  readonly data: readonly Row[];
  readonly cursor: string;
  readonly has_more: boolean;
}

export interface PushAnswer {
  readonly successes: readonly { readonly id: string }[];
  readonly failures: readonly { readonly id: string; readonly error: MutationError }[];
  readonly data: Row;
}

/**
 * Without an id, push makes one up; a test gives its own to recognise the mutation in the answer
 * or to send it twice.
 */
export type GivenMutation = Readonly<Record<'table' | 'operation', string>> & {
  readonly id?: string;
  readonly payload: UnknownRecord;
};

/** Calls the server as one signed-in person. */
export class TestClient {
  constructor(
    private readonly url: string,
    readonly token = '',
    readonly refreshToken = '',
  ) {}

  static async signIn(
    { url }: DemoServer,
    { email, password }: Pick<DemoAccount, 'email' | 'password'>,
  ): Promise<TestClient> {
    // A guest has an empty token, so the login goes out without an Authorization header.
    const guest = new TestClient(url);
    return guest.with(await guest.send('POST', '/api/v2/auth/login', { email, password }));
  }

  /** The same person with the tokens of a response. */
  with({ body }: Answer): TestClient {
    return new TestClient(this.url, String(body.token), String(body.refresh_token));
  }

  async send(
    method: string,
    path: string,
    body?: unknown,
    headers: Readonly<Record<string, string>> = {},
  ): Promise<Answer> {
    // The path is appended as it is and has to start with a slash. The given headers come last and
    // so replace the default ones of the same spelling.
    const response = await fetch(this.url + path, {
      method,
      headers: {
        ...(body !== undefined && { 'Content-Type': 'application/json' }),
        ...(this.token && { Authorization: `Bearer ${this.token}` }),
        ...headers,
      },
      ...(body !== undefined && { body: JSON.stringify(body) }),
    });
    const text = await response.text();
    const isJson = response.headers.get('content-type')?.startsWith('application/json');
    // Other content types are not parsed; they leave the body empty and can be read from the text.
    const value: unknown = isJson ? JSON.parse(text) : {};
    const { status, headers: answered } = response;
    return { status, headers: answered, text, body: isRecord(value) ? value : {} };
  }

  get(path: string): Promise<Answer> {
    return this.send('GET', path);
  }

  /**
   * Passing the same request id again repeats a refresh; the default makes each call a new one.
   * The answer's tokens are not taken over here.
   */
  refresh(requestId: string = randomUUID()): Promise<Answer> {
    const headers = { 'X-Refresh-Request-ID': requestId };
    return this.send('POST', '/api/v2/auth/refresh', { refresh_token: this.refreshToken }, headers);
  }

  /**
   * The query comes without its question mark. The text is parsed whatever the status, so a reply
   * that is not JSON throws.
   */
  async pull(table: string, query = ''): Promise<PulledPage> {
    return JSON.parse((await this.get(`/api/v1/sync/${table}?${query}`)).text);
  }

  async push(...mutations: readonly GivenMutation[]): Promise<PushAnswer> {
    // The mutation is spread last, so its own id wins over the random one.
    const named = mutations.map((mutation) => ({ id: randomUUID(), ...mutation }));
    return JSON.parse((await this.send('POST', '/api/v1/sync/batch', { mutations: named })).text);
  }
}
