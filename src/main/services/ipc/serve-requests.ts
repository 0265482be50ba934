import { desktop } from '../../platform/current';
import type { RequestHandler } from '../../platform/desktop';
import { measuredIpcHandle } from './measured-ipc-handle';

/** Serves a family of request channels, in place of whoever served them before. */
export function serveRequests(channels: Readonly<Record<string, RequestHandler>>): void {
  for (const [channel, handler] of Object.entries(channels)) {
    desktop().requests.removeHandler(channel);
    measuredIpcHandle(channel, handler);
  }
}
