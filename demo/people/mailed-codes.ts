import { randomInt } from 'node:crypto';
import type { ServerClock } from '../clock';
import { Refusal } from '../http/refusal';
import { Throttle } from './throttle';
import { sameText } from './tokens';

const LIFETIME_MS = 10 * 60_000;
const MOST_GUESSES = 5;

interface MailedCode {
  readonly code: string;
  readonly expiresAt: number;
  guessesLeft: number;
}

/** Six-digit sign-in codes that go out by mail. Each address has one valid code at most. */
export class MailedCodes {
  readonly #codes = new Map<string, MailedCode>();
  /** Limits how often an address is sent a code. */
  readonly resend: Throttle;

  constructor(
    private readonly clock: ServerClock,
    private readonly mail: (email: string, code: string) => void,
  ) {
    this.resend = new Throttle(
      clock,
      'AUTH_OTP_RESEND_COOLDOWN',
      'A code has just been sent',
      3,
      60,
    );
  }

  send(email: string): void {
    this.resend.check(email);
    this.resend.count(email);
    const code = String(randomInt(1_000_000)).padStart(6, '0');
    const expiresAt = this.clock.now() + LIFETIME_MS;
    this.#codes.set(email, { code, expiresAt, guessesLeft: MOST_GUESSES });
    this.mail(email, code);
  }

  /** The code in the last mail to this address. */
  sentTo(email: string): string | undefined {
    return this.#codes.get(email)?.code;
  }

  /** Spends the code, or refuses. */
  redeem(email: string, given: string): void {
    const mailed = this.#codes.get(email);
    const good = mailed && mailed.expiresAt > this.clock.now() && mailed.guessesLeft > 0;
    if (mailed) mailed.guessesLeft -= 1;
    if (!good || !sameText(mailed.code, given)) {
      throw new Refusal(401, 'AUTH_OTP_INVALID', 'The code is wrong or has expired');
    }
    this.#codes.delete(email);
  }
}
