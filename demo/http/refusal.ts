import { json, type Reply } from './reply';

export interface RefusalDetails {
  readonly retry_after_seconds?: number;
  readonly [name: string]: unknown;
}

/**
 * A request that the server rejects: thrown anywhere below a route, turned into a response by the
 * listener.
 */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
    readonly details: RefusalDetails = {},
  ) {
    super(message);
  }

  /** The one body of every refusal; its repetitions serve readers that look in different places. */
  reply(): Reply {
    const { code, message, details } = this;
    const wait = details.retry_after_seconds;
    return json(
      {
        message,
        error: { code, message, details: { code, error_code: code, ...details } },
      },
      this.status,
      wait === undefined ? {} : { 'Retry-After': String(wait) },
    );
  }
}

export const badRequest = (message: string, details?: RefusalDetails) =>
  new Refusal(400, 'VAL_INVALID_REQUEST', message, details);

export const unauthorized = (message = 'A valid access token is needed') =>
  new Refusal(401, 'AUTH_REQUIRED', message);

export const forbidden = (message: string) => new Refusal(403, 'AUTH_FORBIDDEN', message);

export const notFound = (what: string) => new Refusal(404, 'NOT_FOUND', `${what} not found`);
