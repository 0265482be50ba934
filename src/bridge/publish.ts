/*
 * Builds the page's values from one shell, publishes them in turn and then installs the failure
 * relay. Errors in the last two steps are logged, while one in building the values reaches the
 * caller.
 */
import { readAppPackagedArg } from '@shared/bridge/packaged-flag';
import { createDesktopApi } from './desktop-api';
import { createEntityApi } from './entity-api';
import { relayFailures } from './failure-relay';
import type { BridgeShell } from './shell';

/** Gives the page its only access to the main process: three values and nothing else. */
export function publishBridge(shell: BridgeShell): void {
  const values = {
    api: createEntityApi(shell),
    desktopApi: createDesktopApi(shell),
    __APP_PACKAGED__: readAppPackagedArg(shell.startArguments),
  };
  for (const [name, value] of Object.entries(values)) {
    // Each value has its own `try`, so one failure doesn't hold back the rest.
    try {
      shell.publish(name, value);
    } catch (error) {
      console.error(`[Bridge] Failed to publish ${name}:`, error);
    }
  }
  try {
    relayFailures(shell);
    console.debug('[Bridge] Initialised');
  } catch (error) {
    console.error('[Bridge] Failed to install the failure relay:', error);
  }
}
