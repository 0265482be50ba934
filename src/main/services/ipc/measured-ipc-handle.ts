import { isRecord } from '@shared/core/guards';
import { desktop } from '../../platform/current';
import type { RequestHandler } from '../../platform/desktop';
import { beginDesktopPerformance } from '../performance/telemetry';

/** Registers a request handler whose responses are timed. An earlier one must be gone. */
export function measuredIpcHandle(channel: string, handler: RequestHandler): void {
  desktop().requests.handle(channel, async (sender, ...args) => {
    const finish = beginDesktopPerformance('ipc.request', { channel });
    try {
      const result = await handler(sender, ...args);
      finish(isRecord(result) && result.success === false ? 'error' : 'ok');
      return result;
    } catch (error) {
      finish('error');
      throw error;
    }
  });
}
