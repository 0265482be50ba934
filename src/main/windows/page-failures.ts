/*
 * Reports crashes and hangs of a window's page and asks the user how to go on. Each failure event
 * starts a report and a dialog that don't wait for each other. Both dialogs go through `ask`,
 * which withdraws the question when a page event makes it pointless and then returns null, so that
 * neither reload nor quit follows.
 */
import { releaseAll } from '@shared/core/release';
import { logger } from '../logger';
import { desktop } from '../platform/current';
import type { DesktopWindow, MessageBox, PageEvents } from '../platform/desktop';
import { reportEvent, reportMessage } from '../services/performance/telemetry';
import { shownLanguage } from '../services/shown-language';
import { crashDialogText } from './crash-dialog-text';
import { captureRendererHangStack } from './hang-stack';

const HANG_MESSAGE = 'The main window is unresponsive';

/** Offers the user a way to recover when a window's page crashes or hangs. */
export function watchPageFailures(window: DesktopWindow): void {
  // Stays null until the first focus event, and the hang report then carries null instead of a
  // duration.
  let lastWindowFocus: number | null = null;
  window.on('focus', () => {
    lastWindowFocus = Date.now();
  });
  window.page.on('process-gone', (details) => {
    logger.error('[MainError] Renderer process gone:', details);
    reportMessage('Renderer process gone', { level: 'fatal', extra: { ...details } });
    void letUserAct(offerAfterCrash(window, details.reason));
  });
  window.page.on('unresponsive', () => {
    logger.warn(`[MainError] ${HANG_MESSAGE}`);
    // The time is taken before the stack is captured, so the capture doesn't add to it: a focus at
    // 10,000 and a hang at 12,500 give 2500.
    void reportHang(window, lastWindowFocus === null ? null : Date.now() - lastWindowFocus);
    void letUserAct(offerWhileHanging(window));
  });
}

async function offerAfterCrash(window: DesktopWindow, reason: string): Promise<void> {
  const text = crashDialogText();
  const answer = await ask(window, ['replaced'], {
    type: 'error',
    title: text.rendererCrashedTitle,
    message: text.rendererCrashedMessage,
    detail: reason,
    buttons: [text.rendererCrashedReload, text.rendererCrashedQuit],
    defaultIndex: 0,
    cancelIndex: 1,
  });
  if (answer === 0) await window.page.reload();
  if (answer === 1) await desktop().app.quit();
}

async function offerWhileHanging(window: DesktopWindow): Promise<void> {
  const text = crashDialogText();
  // A page that recovers needs no answer, and one whose process goes gets the crash dialog instead
  // of a second one beside this.
  const answer = await ask(window, ['responsive', 'process-gone'], {
    type: 'warning',
    title: text.unresponsiveTitle,
    message: text.unresponsiveMessage,
    buttons: [text.unresponsiveWait, text.unresponsiveReload],
    defaultIndex: 0,
    cancelIndex: 0,
  });
  if (answer === 1) await window.page.reload();
}

/** Null once there is nothing left to ask: the page or its window has gone on without an answer. */
async function ask(
  window: DesktopWindow,
  ends: readonly (keyof PageEvents)[],
  box: Omit<MessageBox, 'language'>,
): Promise<number | null> {
  // The caller may come here after the window has gone, when the dialog would have no parent.
  if (window.destroyed) return null;
  const end = new AbortController();
  // Subscribed before the dialog opens, so that an event during it aborts the signal.
  const release = releaseAll(ends.map((event) => window.page.on(event, () => end.abort())));
  const asking = desktop().dialogs.message({
    ...box,
    language: shownLanguage(),
    parent: window,
    settled: end.signal,
  });
  // Runs on failure too; otherwise every dialog would leave its listeners on the page.
  const answer = await asking.finally(release);
  // The signal outranks the answer: a button index that arrives after the page has recovered must
  // not reload it.
  return window.destroyed || end.signal.aborted ? null : answer;
}

async function reportHang(window: DesktopWindow, sinceFocus: number | null): Promise<void> {
  const frames = await captureRendererHangStack(window.page);
  // Without frames the spread adds nothing, and the event goes out without an `exception`.
  reportEvent({
    message: HANG_MESSAGE,
    level: 'warning',
    contexts: { window_hang: { since_focus_ms: sinceFocus } },
    ...(frames.length > 0 && {
      exception: { type: 'RendererUnresponsive', value: HANG_MESSAGE, frames },
    }),
  });
}

/** A dialog that can't be shown must not take the application with it. */
const letUserAct = (offer: Promise<void>): Promise<void> =>
  offer.catch((error) => logger.warn('[MainError] The user could not be asked:', error));
