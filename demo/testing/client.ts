import { randomUUID } from 'node:crypto';
import type { DemoAccount, DemoServer } from '../server';

interface Answer {
  readonly status: number;
  readonly headers: Headers;
  // biome-ignore lint/suspicious/noExplicitAny: answers of every route pass through here
  readonly body: any;
}

/** Speaks to the server as one signed-in person. */
export class TestClient {
  constructor(
    private readonly url: string,
    public token: string,
    public refreshToken: string,
  ) {}

  static async signIn({ url }: DemoServer, { email, password }: DemoAccount): Promise<TestClient> {
    const guest = new TestClient(url, '', '');
    const { body } = await guest.send('POST', '/api/v2/auth/login', { email, password });
    return new TestClient(url, body.token, body.refresh_token);
  }

  async send(
    method: string,
    path: string,
    body?: unknown,
    headers: Readonly<Record<string, string>> = {},
  ): Promise<Answer> {
    const response = await fetch(this.url + path, {
      method,
      headers: {
        'Content-Type': 'application/json',
        ...(this.token && { Authorization: `Bearer ${this.token}` }),
        ...headers,
      },
      ...(body !== undefined && { body: JSON.stringify(body) }),
    });
    const text = await response.text();
    const isJson = response.headers.get('content-type')?.startsWith('application/json');
    return {
      status: response.status,
      headers: response.headers,
      body: isJson ? JSON.parse(text) : text,
    };
  }

  get(path: string): Promise<Answer> {
    return this.send('GET', path);
  }

  refresh(requestId = randomUUID(), refreshToken = this.refreshToken): Promise<Answer> {
    const headers = { 'X-Refresh-Request-ID': requestId };
    return this.send('POST', '/api/v2/auth/refresh', { refresh_token: refreshToken }, headers);
  }

  push(...mutations: readonly Record<string, unknown>[]): Promise<Answer> {
    const whole = mutations.map((mutation) => ({ id: randomUUID(), ...mutation }));
    return this.send('POST', '/api/v1/sync/batch', { mutations: whole });
  }
}
