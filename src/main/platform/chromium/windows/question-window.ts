import type { Release } from '@shared/core/release';
import type { MessageBox, Rectangle } from '../../desktop';
import { askQuestion, neededHeight } from '../page-scripts/question';
import { QUESTION_ADDRESS } from '../pages/question-page';
import type { ChromiumWindow } from './chromium-window';
import type { ChromiumWindows } from './chromium-windows';

const WIDTH = 460;
/** Enough for most: one that grew after it was placed could have its buttons below the screen. */
const FIRST_HEIGHT = 360;
const INSISTING_MS = 3000;

/** Asks in a small window of our own: the same on every system, with the buttons' own labels. */
export async function askInWindow(windows: ChromiumWindows, box: MessageBox): Promise<number> {
  const { parent, settled, ...question } = box;
  const window = windows.createAside({
    title: box.title,
    size: { width: WIDTH, height: FIRST_HEIGHT },
    position: parent && !parent.destroyed ? over(parent.bounds) : null,
    bridge: true,
  });
  // Closing the window is a choice, too.
  const closed = new Promise<number>((resolve) => {
    window.on('closed', () => resolve(box.cancelIndex));
  });
  settled?.addEventListener('abort', () => window.destroy());
  const owner = windows.all().find((live) => live === parent);
  const releases = owner ? keepInFront(window, owner) : [];
  try {
    await window.load({ kind: 'remote', url: QUESTION_ADDRESS });
    await window.setTitle(box.title);
    const answer = window.page
      .run(askQuestion, question, windows.colorScheme)
      .then(Number, () => closed);
    const height = Number(await window.page.run(neededHeight));
    await window.setSize({ width: WIDTH, height });
    await window.focus();
    return await Promise.race([answer, closed]);
  } catch (error) {
    if (window.destroyed) return box.cancelIndex;
    throw error;
  } finally {
    for (const release of releases) release();
    window.destroy();
  }
}

/** The browser has no child windows, so the question takes the focus back. */
function keepInFront(question: ChromiumWindow, owner: ChromiumWindow): Release[] {
  const raise = () => void question.focus().catch(() => undefined);
  let guessedAt = Number.NEGATIVE_INFINITY;
  return [
    owner.on('focus', raise),
    owner.on('closed', () => question.destroy()),
    // With an unresponsive owner we can only guess where the focus went; a user who insists may
    // leave.
    question.on('blur', () => {
      if (!owner.page.silent || performance.now() - guessedAt < INSISTING_MS) return;
      guessedAt = performance.now();
      raise();
    }),
  ];
}

const over = ({ x, y, width, height }: Rectangle) => ({
  x: Math.round(x + (width - WIDTH) / 2),
  y: Math.round(y + (height - FIRST_HEIGHT) / 3),
});
