import { releaseAll } from '@shared/core/release';
import { logger } from '../../logger';
import { desktop } from '../../platform/current';
import { sdkOutboxDb } from '../persistence/outbox-db';
import { getMqttRealtimeService } from '../realtime/mqtt-realtime-service';
import { appOpenStatePath, recordAppOpen } from './app-open';
import { migrateLegacyEventQueues } from './legacy-queues';
import {
  armFlushTimers,
  ensureBuiltInEventKinds,
  flushEventOutboxForTrigger,
} from './outbox/event-outbox';
import { activeStore } from './outbox/store';
import { productUsage } from './usage/product-usage';
import { onWindowBlur } from './window-blur';

let started: Promise<void> | undefined;
let hasOpened = false;

function startEventOutbox(): void {
  const release = releaseAll([
    armFlushTimers(),
    onWindowBlur(() => flushEventOutboxForTrigger('window-blur')),
    getMqttRealtimeService().onConnected(() => flushEventOutboxForTrigger('reconnect')),
  ]);
  // Nothing waits for this flush. What it doesn't deliver goes with the next run.
  desktop().app.onQuitRequest(() => {
    release();
    flushEventOutboxForTrigger('quit');
    return undefined;
  });
}

async function start(): Promise<void> {
  ensureBuiltInEventKinds();
  const endUsage = productUsage.start();
  desktop().app.onQuitRequest(async () => endUsage());
  if (await activeStore.ready()) {
    const input = { db: sdkOutboxDb(), store: activeStore, appOpenStatePath: appOpenStatePath() };
    migrateLegacyEventQueues(input);
  } else {
    logger.warn('[event-outbox] storage not ready; legacy queues stay put for now');
  }
  startEventOutbox();
}

export function startTelemetryOutbox(): Promise<void> {
  started ??= start().catch((error) => logger.error('[event-outbox] could not start:', error));
  return started;
}

/** The first sign-in of a run counts as the opening of the application. */
export function noteAppOpened(): void {
  if (hasOpened) return;
  hasOpened = true;
  started
    ?.then(() => recordAppOpen())
    .catch((error) => logger.warn('[event-outbox] the opening could not be recorded:', error));
}
