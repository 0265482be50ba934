/*
 * Requests an e-mailed code and, if the server demands it, puts a captcha in between. The steps
 * for sending and solving are passed in, so the sequence knows neither the network nor the
 * windows. Every expected end is returned as a result; an exception from a step goes through to
 * the caller.
 */
import type { CaptchaState } from '@shared/bridge/members/unexposed';
import type { AuthFailure, AuthResult, CaptchaCode, FailureSignal } from './auth-failure';

export type CaptchaSolution =
  | { readonly status: 'solved'; readonly token: string }
  | { readonly status: 'cancelled' }
  | { readonly status: 'failed' | 'unavailable'; readonly reason: string };

export type CodeRequestAttempt =
  | { readonly outcome: 'ok' }
  | { readonly outcome: 'captcha-required'; readonly captchaPath: string }
  | ({ readonly outcome: 'error'; readonly error: string } & FailureSignal);

interface ChallengeSteps {
  send(email: string, captchaToken?: string): Promise<CodeRequestAttempt>;
  solve(captchaPath: string): Promise<CaptchaSolution>;
  onState?(state: CaptchaState): void;
}

type FailedAttempt = Extract<CodeRequestAttempt, { readonly outcome: 'error' }>;

/**
 * Drops the outcome tag and keeps the rest, so the status, code and waiting time reach the caller
 * unchanged.
 */
const sendFailure = ({ outcome: _, ...failure }: FailedAttempt): AuthFailure => ({
  success: false,
  ...failure,
});

/** Asks for an e-mailed code, with at most one challenge in between and never a third try. */
export async function sendMagicLinkWithCaptcha(
  steps: ChallengeSteps,
  email: string,
): Promise<AuthResult> {
  // Reports the state before the result is returned, so an observer hears of the end first.
  const refuse = (state: CaptchaState, code: CaptchaCode, error: string): AuthFailure => {
    steps.onState?.(state);
    return { success: false, error, code };
  };

  const first = await steps.send(email);
  if (first.outcome === 'ok') return { success: true };
  if (first.outcome === 'error') return sendFailure(first);

  steps.onState?.('solving');
  const solution = await steps.solve(first.captchaPath);
  if (solution.status === 'cancelled')
    return refuse('cancelled', 'captcha_cancelled', 'Captcha cancelled');
  // Two statuses remain here, 'failed' and 'unavailable', so the template can yield just
  // 'captcha_failed' or 'captcha_unavailable', both valid codes.
  if (solution.status !== 'solved')
    return refuse(solution.status, `captcha_${solution.status}`, solution.reason);

  steps.onState?.('solved');
  const second = await steps.send(email, solution.token);
  if (second.outcome === 'ok') return { success: true };
  if (second.outcome === 'error') return sendFailure(second);
  // A second demand for a captcha ends the attempt, which keeps the user out of an endless round
  // of challenges.
  return refuse('failed', 'captcha_loop', 'The server asked for another captcha');
}
