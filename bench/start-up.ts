/** What the start costs the main process before its first window, and the count that windows poll. */

import { registerSdkEntityHandlers } from '@main/services/ipc/entity-handlers';
import { registerIpcHandlers } from '@main/services/ipc/register-handlers';
import { sdkStorage } from '@main/services/persistence/sdk-storage';
import { mainSdkService } from '@main/services/sdk/main-sdk-service';
import { countPendingWork } from '@main/session/pending-work';
import { type Figure, withinStall } from './measuring/figure';
import { onStandInDesktop } from './measuring/on-stand-in-desktop';
import { median, milliseconds } from './measuring/times';

const COUNTS = 200;

export const run = (): Promise<readonly Figure[]> =>
  onStandInDesktop(async () => {
    // Without a token, as before anybody has signed in. The second call below brings the token and
    // the role that the count is measured with.
    await mainSdkService.initialize({});
    // Both registrations share one timed call, so the figure is their sum.
    const registration = await milliseconds(() => {
      registerSdkEntityHandlers();
      registerIpcHandlers();
    });
    // Fresh random ids for every run, so no pending work of an earlier user can belong to this
    // one.
    mainSdkService.setUserId(crypto.randomUUID());
    mainSdkService.setCompanyId(crypto.randomUUID());
    await mainSdkService.initialize({ authToken: 'token', userRoles: ['owner'] });
    const counts: number[] = [];
    // Each count is awaited before the next starts, so the calls don't overlap and the median of
    // 200 stands for a single poll.
    for (let round = 0; round < COUNTS; round += 1)
      counts.push(await milliseconds(countPendingWork));
    mainSdkService.clear();
    sdkStorage.close();
    return [
      withinStall('registering every channel at the start', registration),
      withinStall('the count of pending work, with empty queues', median(counts)),
    ];
  });
