import { APP_PACKAGED_ARG } from '@shared/bridge/packaged-flag';
import { desktop } from '../platform/current';
import type { WindowOptions } from '../platform/desktop';

/** What all windows with a page of our own have in common. */
export function appWindowDefaults(): Pick<WindowOptions, 'bridge' | 'startArguments'> {
  return {
    bridge: true,
    startArguments: [`${APP_PACKAGED_ARG}=${desktop().app.packaged ? 1 : 0}`],
  };
}
