import { desktop } from '../platform/current';
import type { DesktopWindow } from '../platform/desktop';
import { isAppPageAddress } from '../platform/page-address';

/** Windows that show the application's shell; the sign-in and captcha windows don't. */
export const shellWindows = (): readonly DesktopWindow[] =>
  desktop()
    .windows.all()
    .filter(({ page }) => isAppPageAddress(page.url, 'window'));
