import type { Release } from '@shared/core/release';
import type { Desktop } from './desktop';

let installed: Desktop | null = null;

/** Called once by the start-up, and by tests with a stand-in. */
export function installDesktop(desktop: Desktop): Release {
  installed = desktop;
  return () => {
    if (installed === desktop) installed = null;
  };
}

/** The desktop this process runs on. Services look it up on use, never on import. */
export function desktop(): Desktop {
  if (!installed) throw new Error('No desktop installed');
  return installed;
}
