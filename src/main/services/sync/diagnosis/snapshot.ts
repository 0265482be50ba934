/*
 * Describes the installation at one moment: its version and system, its last contacts with the
 * server and what its queues hold. The signature is the same data without the parts that move by
 * themselves, as JSON.stringify drops keys that are undefined. The automatic upload compares
 * signatures to tell whether a new snapshot says anything new.
 */
import { release } from 'node:os';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { DiagnosticSnapshot } from '@shared/mirror/sync-diagnosis';
import { desktop } from '../../../platform/current';
import { getSyncDiagnosticPerformance } from '../../performance/telemetry';
import { queueSnapshot } from './queue-snapshot';
import type { Trail } from './trail';

const REACHABLE_FOR_MS = 5 * 60_000;
/**
 * Any platform not listed here is reported as linux.
 */
const PLATFORMS: Partial<Record<NodeJS.Platform, DiagnosticSnapshot['platform']>> = {
  win32: 'windows',
  darwin: 'macos',
};

/**
 * The queues are counted anew at each call. A last contact four minutes ago makes the connection
 * `reachable`; one six minutes ago, or none, makes it `unknown`, since silence doesn't prove that
 * the server is out of reach.
 */
export function snapshotOf({ actor, store }: Trail): DiagnosticSnapshot {
  const { version, platform } = desktop().app;
  const { api, upload, download } = actor.exchanges;
  const performance = getSyncDiagnosticPerformance();
  return {
    schema_version: 1,
    installation_id: store.installation(),
    captured_at: new Date().toISOString(),
    app: 'desktop',
    flavor: BRAND_CONFIG.flavorId,
    version,
    build: '',
    platform: PLATFORMS[platform] ?? 'linux',
    os_version: release()
      .replace(/[^\w.+() -]/g, '')
      .slice(0, 48),
    connection: api && Date.now() - Date.parse(api) < REACHABLE_FOR_MS ? 'reachable' : 'unknown',
    ...(api && { last_api_at: api }),
    ...(upload && { last_upload_at: upload }),
    ...(download && { last_download_at: download }),
    queues: queueSnapshot(actor.userId),
    omitted_events: actor.omittedEvents,
    ...(performance && { performance }),
  };
}

/** Equal for two snapshots that differ only in what changes by itself. */
export const signatureOf = (snapshot: DiagnosticSnapshot): string =>
  JSON.stringify({
    ...snapshot,
    captured_at: undefined,
    last_api_at: undefined,
    last_upload_at: undefined,
    last_download_at: undefined,
    performance: undefined,
  });
