import type { Release } from '../../desktop';
import type { DevToolsSession } from '../browser/devtools-connection';

const INTERVAL_MS = 5000;
const PATIENCE_MS = 15_000;

/**
 * Notices a page whose script has stopped answering. Pages are asked one question at a time,
 * so a hanging one is reported once, and once more when it answers again.
 */
export function watchResponsiveness(
  session: DevToolsSession,
  report: (state: 'unresponsive' | 'responsive') => void,
): Release {
  let patience: NodeJS.Timeout | undefined;
  let asking = false;
  let hanging = false;

  async function ask(): Promise<void> {
    if (asking) return;
    asking = true;
    patience = setTimeout(() => {
      hanging = true;
      report('unresponsive');
    }, PATIENCE_MS);
    patience.unref();
    const answered = await session.send('Runtime.evaluate', { expression: '0' }).then(
      () => true,
      () => false,
    );
    clearTimeout(patience);
    asking = false;
    if (answered && hanging) {
      hanging = false;
      report('responsive');
    }
  }

  const rhythm = setInterval(() => void ask(), INTERVAL_MS);
  rhythm.unref();
  return () => {
    clearInterval(rhythm);
    clearTimeout(patience);
  };
}
