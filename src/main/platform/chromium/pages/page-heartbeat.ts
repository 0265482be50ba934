import type { Release } from '@shared/core/release';
import type { DevToolsSession } from '../browser/devtools-connection';

const BEAT_MS = 5000;
/** Counted in beats, not seconds: a machine that slept has lost one beat, however long it slept. */
const PATIENCE = 4;

/** Detects a page whose script has stopped responding, and when it recovers. */
export function watchResponsiveness(
  session: DevToolsSession,
  report: (state: 'unresponsive' | 'responsive') => void,
): Release {
  /** Beats since the unanswered ping was sent; 0 when none is pending. */
  let waiting = 0;
  /** A script that is blocked on a native dialog isn't hung. */
  let noticeOpen = false;
  session.on('Page.javascriptDialogOpening', () => {
    noticeOpen = true;
  });
  session.on('Page.javascriptDialogClosed', () => {
    noticeOpen = false;
  });

  async function ask(): Promise<void> {
    waiting = 1;
    await session.send('Runtime.evaluate', { expression: '0' }).catch(() => undefined);
    const late = waiting > PATIENCE;
    waiting = 0;
    if (late) report('responsive');
  }

  const rhythm = setInterval(() => {
    if (noticeOpen) return;
    if (waiting === 0) return void ask();
    waiting += 1;
    if (waiting === PATIENCE + 1) report('unresponsive');
  }, BEAT_MS);
  rhythm.unref();
  return () => clearInterval(rhythm);
}
