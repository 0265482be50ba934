import { vi } from 'vitest';
import { StandInCredentials } from '../../src/main/platform/testing/stand-in-credentials';
import { openApplication, type RunningApplication } from './running-application';

/** The computer of another person of the same company. */
export function runBeside({ server }: RunningApplication): Promise<RunningApplication> {
  // Those of the first application hold its session, as does the only keyring of this process.
  vi.resetModules();
  return openApplication(server, { credentials: new StandInCredentials() });
}
