/*
 * Opens the server's captcha page in an isolated window and turns whatever happens there into one
 * `CaptchaSolution`. The address is checked before a window exists; after that, navigations, load
 * results, closing and a timeout all compete to call `finish`, and the first one decides. Expected
 * failures come back as a status, not as a rejection.
 */
import { failureText } from '@shared/core/failure-text';
import type { Language } from '@shared/text/language';
import { desktop } from '../platform/current';
import type { DesktopWindow, NavigationRequest } from '../platform/desktop';
import type { CaptchaSolution } from '../services/sdk/auth/captcha-challenge';
import { bringForward } from './bring-forward';

const DONE_PATH = '/auth/captcha-page/done';
const CANCEL_PATH = '/auth/captcha-page/cancel';
const TOKEN_KEY = 'cf_turnstile_token';
const SOLVE_TIMEOUT_MS = 300_000;
const NOT_CONFIGURED_STATUS = 503;
/**
 * A main-frame load that fails with this code doesn't end the captcha; the window goes on waiting.
 */
const ABORTED = -3;

interface CaptchaOptions {
  readonly apiBaseUrl: string;
  readonly captchaPath: string;
  readonly lang: Language;
  readonly parent: DesktopWindow | null;
}

const failed = (reason: string): CaptchaSolution => ({ status: 'failed', reason });
const unavailable = (reason: string): CaptchaSolution => ({ status: 'unavailable', reason });

function captchaAddress({ apiBaseUrl, captchaPath, lang }: CaptchaOptions): URL | CaptchaSolution {
  const base = apiBaseUrl.replace(/\/+$/, '');
  const path = `${captchaPath}?lang=${encodeURIComponent(lang)}`;
  if (!URL.canParse(path, `${base}/`)) return failed('invalid captcha page url');
  const address = new URL(path, `${base}/`);
  return address.origin === new URL(base).origin ? address : failed('captcha page origin mismatch');
}

/** What a navigation of the page means; null lets it go ahead, `stopped` only refuses it. */
function navigationOutcome(
  { url, kind }: NavigationRequest,
  origin: string,
): CaptchaSolution | 'stopped' | null {
  // The order matters: the origin is checked before the paths, so a done or cancel path on another
  // server means nothing.
  if (kind === 'new-window' || !URL.canParse(url)) return 'stopped';
  const target = new URL(url);
  if (target.origin !== origin) return 'stopped';
  // The hand-back comes from the page, never from the server.
  if (kind === 'redirect') return null;
  if (target.pathname === CANCEL_PATH) return { status: 'cancelled' };
  if (target.pathname !== DONE_PATH) return null;
  // The token is in the fragment, which browsers don't send to the server. `slice(1)` drops the
  // `#`; a missing or empty token counts as failed.
  const token = new URLSearchParams(target.hash.slice(1)).get(TOKEN_KEY);
  return token ? { status: 'solved', token } : failed('no token in the hand-back');
}

/**
 * Shows the server's captcha in a window of its own. The page is an outside party's script: no
 * bridge, nothing kept, and no navigation away from the server's origin.
 */
export async function solveCaptchaInWindow(options: CaptchaOptions): Promise<CaptchaSolution> {
  const address = captchaAddress(options);
  if (!(address instanceof URL)) return address;

  const window = await desktop()
    .windows.create({
      title: 'Captcha',
      size: { width: 460, height: 520 },
      resizable: false,
      bridge: false,
      storage: 'isolated',
    })
    .catch((error: unknown) => String(error));
  // A window that couldn't be created arrives here as text, which tells it apart from a real one.
  if (typeof window === 'string') return unavailable(window);

  return new Promise((resolve) => {
    // May be called again, for instance by the 'closed' event of the window it destroys; the
    // promise keeps its first value. It reads `timer` and `unfollow`, declared below, so it must
    // not run before both are set.
    const finish = (solution: CaptchaSolution) => {
      clearTimeout(timer);
      unfollow?.();
      // Resolved first: closing the window would read as a cancel.
      resolve(solution);
      if (!window.destroyed) window.destroy();
    };
    const timer = setTimeout(() => finish(failed('timed out')), SOLVE_TIMEOUT_MS);
    // A waiting captcha must not keep the process alive for up to five minutes.
    timer.unref();
    // Without a parent there is nothing to follow. `finish` removes this listener, or the parent
    // would gather one per captcha.
    const unfollow = options.parent?.on('closed', () => finish({ status: 'cancelled' }));

    window.page.guardNavigation((request) => {
      const outcome = navigationOutcome(request, address.origin);
      if (outcome !== null && outcome !== 'stopped') finish(outcome);
      // Only null lets the page move on, so the done and cancel addresses are read but never
      // loaded.
      return outcome === null;
    });
    window.page.on('loaded', ({ status }) => {
      if (status === NOT_CONFIGURED_STATUS)
        finish(unavailable('no Turnstile keys configured on this server'));
    });
    window.page.on('load-failed', ({ code, description, mainFrame }) => {
      if (mainFrame && code !== ABORTED) finish(unavailable(`${description} (${code})`));
    });
    // The window is brought forward only once it has something to show.
    window.on('ready-to-show', () => void bringForward(window));
    window.on('closed', () => finish({ status: 'cancelled' }));
    window
      .load({ kind: 'remote', url: address.href })
      .catch((error: unknown) => finish(unavailable(failureText(error))));
  });
}
