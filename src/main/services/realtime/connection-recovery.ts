import { type Release, releaseAll } from '@shared/core/release';
import type { Desktop } from '../../platform/desktop';
import { repeatHungRequests } from '../sdk/persistent-fetch';
import { sdkSyncService } from '../sync/sdk-sync-service';
import { getMqttRealtimeService } from './mqtt-realtime-service';

/**
 * The server responds again, or is reached by another way: nothing waits for a connection from
 * before to time out, or for the end of a pause that the outage has built up.
 */
export function recoverConnections({ isNewNetwork = false } = {}): void {
  repeatHungRequests({ isNewNetwork });
  getMqttRealtimeService().resume();
  // Hints came through if only the broker stayed up, but their pulls have failed.
  sdkSyncService.catchUp();
}

/** After sleep, too, the machine may be elsewhere, and its old connections only look alive. */
export function followNetwork(desktop: Desktop): Release {
  const recover = () => recoverConnections({ isNewNetwork: true });
  return releaseAll([desktop.onNetworkChange(recover), desktop.power.on('resume', recover)]);
}
