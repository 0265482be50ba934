/*
 * Publishes an `api` to the test pages that passes calls, messages and events straight through,
 * with extra calls that fail on purpose. Failures that nobody catches go to the desktop as
 * `failure` messages.
 */
import { connectBridgeShell } from '../../../src/bridge/transport';

/** A bridge script that forwards everything, so that a test sees the desktop alone. */
const shell = connectBridgeShell();
const { startArguments, platform } = shell;

shell.publish('api', {
  ask: (channel: string, ...args: unknown[]) => shell.invoke(channel, args),
  tell: (channel: string, ...args: unknown[]) => shell.send(channel, args),
  on: (event: string, listener: (payload: unknown) => void) => shell.on(event, listener),
  entity: (name: string) => ({ get: (id: string) => shell.invoke('get', [name, id]) }),
  refuse: () => {
    throw new TypeError('Refused at the bridge');
  },
  failLater: () => {
    // Both happen after the call has returned, so the caller cannot catch them and they are left
    // to `onFailure`.
    setTimeout(() => {
      throw new Error('thrown later');
    });
    setTimeout(() => void Promise.reject('rejected later'));
  },
  heap: () => shell.heap(),
  start: { startArguments, platform },
});
shell.onFailure((error, kind) => shell.send('failure', [error.message, kind]));
