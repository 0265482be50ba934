import type { Release } from '@shared/core/release';
import type { DevToolsSession } from '../browser/devtools-connection';

const BEAT_MS = 5000;
/** Beats and not seconds: a machine that slept has lost one beat, however long it slept. */
const PATIENCE = 4;

/** Notices a page whose script has stopped answering, and when it answers again. */
export function watchResponsiveness(
  session: DevToolsSession,
  report: (state: 'unresponsive' | 'responsive') => void,
): Release {
  /** Beats since the question that is still open; 0 when none is. */
  let waiting = 0;
  /** A script waits for the user's answer to a native notice; that is no fault. */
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
