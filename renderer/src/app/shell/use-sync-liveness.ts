import { useConnectivityProbe } from './use-connectivity-probe';
import { useDroppedWriteNotice } from './use-dropped-write-notice';

/** What the shell of each window keeps alive about synchronisation, once. */
export function useSyncLiveness(): void {
  useConnectivityProbe();
  useDroppedWriteNotice();
}
