import type { BridgeShell } from './shell';

/** The bridge script's own failures would be seen by nobody; the main process reports them. */
export function relayFailures(shell: BridgeShell): void {
  shell.onFailure(({ message, stack }, kind) => {
    console.error(`[Bridge] ${kind}:`, message);
    try {
      shell.send('renderer:error', [{ message, stack, handler: `bridge:${kind}` }]);
    } catch {
      // Without a connection to the main process the line above is all there is.
    }
  });
}
