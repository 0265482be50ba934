import type { BridgeApi } from './bridge-api';
import type { DesktopApi } from './bridge-members';

declare global {
  /** What the bridge script puts into every page of ours; a plain browser has none of it. */
  interface Window {
    readonly api?: BridgeApi;
    readonly desktopApi?: DesktopApi;
    readonly __APP_PACKAGED__?: boolean;
  }
}
