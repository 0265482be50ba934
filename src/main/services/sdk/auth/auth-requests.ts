/*
 * Sends the sign-in and session requests and reads their answers into typed values. Each request
 * goes through one function that adds the common headers, and the readers take a parsed body or a
 * response and put null, or no key, where the server sent nothing usable. Judging the status is
 * left to the callers.
 */
import { asRecord, isText, textOrNull } from '@shared/core/guards';
import { API_BASE_URL } from '../../server-address';
import { callServer } from '../server-call';
import {
  type AuthUser,
  errorMessageFrom,
  errorSignalFrom,
  type FailureSignal,
} from './auth-failure';

const JSON_HEADERS = { 'Content-Type': 'application/json', 'X-App-Platform': 'desktop' };
/**
 * A sign-out awaits the revocation before it removes the stored secrets, so a silent server must
 * not hold it up for long.
 */
const REVOKE_TIMEOUT_MS = 5_000;

export interface AuthRequest {
  readonly method: 'POST' | 'PUT';
  readonly path: string;
  readonly body: Readonly<Record<string, unknown>>;
  readonly token?: string | null;
  readonly headers?: Readonly<Record<string, string>>;
  readonly timeoutMs?: number;
  readonly isRepeatable?: boolean;
}

/** One request to the sign-in and session routes. An error response is returned, not thrown. */
export function authRequest(request: AuthRequest): Promise<Response> {
  // Later entries win, so a request's own headers can replace the common ones. A null or empty
  // token sends no Authorization header.
  const headers = {
    ...JSON_HEADERS,
    ...(request.token && { Authorization: `Bearer ${request.token}` }),
    ...request.headers,
  };
  const body = JSON.stringify(request.body);
  return callServer(
    `${API_BASE_URL}${request.path}`,
    { method: request.method, headers, body, isRepeatable: request.isRepeatable },
    request.timeoutMs,
  );
}

export async function jsonBody(response: Response): Promise<Readonly<Record<string, unknown>>> {
  // A body that is not JSON, such as a proxy's error page, becomes null here instead of throwing,
  // so callers still get a record.
  return asRecord(await response.json().catch(() => null));
}

export async function refusal(
  response: Response,
  label: string,
): Promise<{ success: false; error: string } & FailureSignal> {
  // A response body can be read once, so it is parsed here and shared by both readers. Without a
  // message in it, the label 'Login failed' and status 502 would give 'Login failed: 502'.
  const body = await jsonBody(response);
  return {
    success: false,
    error: errorMessageFrom(body, `${label}: ${response.status}`),
    ...errorSignalFrom(response, body),
  };
}

/** What the server did not name is absent: the callers fill it in differently. */
export type SessionUser = Pick<AuthUser, 'id'> & Partial<AuthUser>;

export interface SessionResponse {
  readonly token: string | null;
  readonly refreshToken: string | null;
  readonly user: SessionUser | null;
}

export function sessionResponse(body: Readonly<Record<string, unknown>>): SessionResponse {
  const user = asRecord(body.user);
  const id = textOrNull(user.id);
  const email = textOrNull(user.email);
  // Without an id there is no user at all, whatever else was sent. An empty roles list is kept,
  // which differs from no roles key: the server then named none.
  return {
    token: textOrNull(body.token),
    refreshToken: textOrNull(body.refresh_token),
    user: id
      ? {
          id,
          ...(email && { email }),
          ...(Array.isArray(user.roles) && {
            roles: user.roles.filter(isText),
          }),
        }
      : null,
  };
}

/** Ends a session on the server. The response is not examined; a failure is the caller's. */
export async function revokeOnServer(access: string | null, refresh: string | null): Promise<void> {
  await authRequest({
    method: 'POST',
    path: '/api/v2/auth/logout',
    token: access,
    body: refresh ? { refresh_token: refresh } : {},
    timeoutMs: REVOKE_TIMEOUT_MS,
  });
}
