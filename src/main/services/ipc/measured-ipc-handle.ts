import { isRecord } from '@shared/core/guards';
import { desktop } from '../../platform/current';
import type { RequestHandler } from '../../platform/desktop';
import { beginDesktopPerformance } from '../performance/telemetry';
import { withTablesRead } from '../persistence/mirror/tables-read';

/** Lets a page find out that a change to one of the tables would not refresh what it shows. */
async function namingTables(answer: () => unknown): Promise<unknown> {
  if (desktop().app.packaged) return answer();
  const { result, tables } = await withTablesRead(answer);
  const isNamed = isRecord(result) && result.success === true && tables.length > 0;
  return isNamed ? { ...result, tablesRead: tables } : result;
}

/** Registers a request handler whose responses are timed. An earlier one must be gone. */
export function measuredIpcHandle(channel: string, handler: RequestHandler): void {
  desktop().requests.handle(channel, async (sender, ...args) => {
    const finish = beginDesktopPerformance('ipc.request', { channel });
    try {
      const result = await namingTables(() => handler(sender, ...args));
      finish(isRecord(result) && result.success === false ? 'error' : 'ok');
      return result;
    } catch (error) {
      finish('error');
      throw error;
    }
  });
}
