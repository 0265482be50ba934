import { heavyTurn } from '@main/services/heavy-turn';
import { slices } from '@shared/core/slices';
import { addDays, DAY_MS } from '@shared/days/civil-day';
import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import { sensorKeys } from '@shared/metrics/catalogue';
import { DAILY_MIRROR_SOURCES, isDailyMirrorKey } from '@shared/metrics/daily-mirror';
import type { HealthPanelModel, HealthPanelRequest } from '@shared/metrics/health-panel';
import { isHeartRateKey, METRIC_WINDOW_LIMITS } from '@shared/metrics/metric-window';
import { logger } from '../../logger';
import { metricDailyMirrorService } from '../metrics/daily-mirror-service';
import {
  type MetricWindowPage,
  type MetricWindowReader,
  metricWindowReader,
} from '../metrics/window-reader';
import { registerLocalReadCache } from '../persistence/query/read-caches';
import { type MirrorReader, mirrorReader } from '../persistence/reader/mirror-reader';
import { sdkStorage } from '../persistence/sdk-storage';
import { HealthPanelFold } from './health-panel-fold';
import { type ReadPremises, ReadScope, sessionPremises } from './read-scope';
import { RevisionResultCache } from './revision-result-cache';

/** Before today. The night's values are placed against a band that needs this much history. */
const PANEL_DAYS = 60;

/** What the mirror omits and the daily values don't carry. */
const WINDOW_KEYS = sensorKeys.filter((key) => !isDailyMirrorKey(key) && !isHeartRateKey(key));

/** A client's sensor values: the mirror's rows and daily values, and what only the server keeps. */
export class HealthPanelService {
  readonly #cache = new RevisionResultCache<HealthPanelModel>();
  #epoch = 0;

  constructor(
    private readonly reader: MirrorReader,
    private readonly premises: ReadPremises,
    /** Brings the daily values up to date. */
    private readonly ensureMirror: (clientId: string, days: number) => Promise<void>,
    /** The keys that the server withholds, as far as it has been asked. */
    private readonly withheldKeys: (clientId: string) => readonly string[],
    private readonly rawWindow: Pick<MetricWindowReader, 'pages'>,
  ) {
    registerLocalReadCache(this);
  }

  async read({ clientId, storedOnly = false }: HealthPanelRequest): Promise<HealthPanelModel> {
    const now = Date.now();
    // Wide enough for every zone, and for the night that ends on the first day.
    const from = new Date(now - (PANEL_DAYS + 2) * DAY_MS).toISOString();
    const fetchRaw = () =>
      storedOnly
        ? { pages: [], isComplete: false }
        : this.#fetchRawWindow(clientId, from, new Date(now + DAY_MS).toISOString());

    const scope = this.#scope();
    // The server takes its time for both, so they are fetched together unless nothing has changed.
    const isKnown = this.#cache.peek(clientId, this.#scope().watch(clientId)) !== null;
    const ahead = isKnown ? null : fetchRaw();
    if (!storedOnly) await this.ensureMirror(clientId, PANEL_DAYS).catch(() => {});
    scope.assertCurrent();
    // Only now, since installing the daily values has moved the client's revision.
    const revision = scope.watch(clientId);
    const cached = this.#cache.get(clientId, revision);
    if (cached) return cached;

    const { timezone } = resolveClientZone(this.reader.get('profiles', clientId)?.timezone);
    const fold = new HealthPanelFold(
      timezone,
      addDays(todayInZone(timezone, now), -PANEL_DAYS),
      now,
    );
    fold.withhold(this.withheldKeys(clientId));
    const where = {
      user_id: clientId,
      measured_at: { gte: from },
      source_type: { in: DAILY_MIRROR_SOURCES },
    };
    for await (const rows of this.reader.scan('metric_entries', { where })) {
      scope.assertCurrent();
      for (const row of rows) fold.consume(row);
    }
    const raw = await (ahead ?? fetchRaw());
    for (const page of raw.pages) {
      await heavyTurn();
      fold.withhold(page.withheld);
      for (const row of page.data) fold.consume(row);
    }
    scope.assertCurrent();

    const model = { ...fold.model(), incomplete: !storedOnly && !raw.isComplete };
    if (raw.isComplete) this.#cache.set(clientId, revision, model, timezone);
    return model;
  }

  clearCache(): void {
    this.#epoch += 1;
    this.#cache.clear();
  }

  #scope(): ReadScope {
    return new ReadScope(this.premises, () => this.#epoch);
  }

  /** Never fails: offline, the mirror's values still show. */
  async #fetchRawWindow(subject: string, from: string, to: string) {
    const pages: MetricWindowPage[] = [];
    try {
      for (const keys of slices(WINDOW_KEYS, METRIC_WINDOW_LIMITS.keys)) {
        for await (const page of this.rawWindow.pages({ subject, keys, from, to }))
          pages.push(page);
      }
      return { pages, isComplete: true };
    } catch (error) {
      logger.warn('[HealthPanel] Raw readings unavailable:', error);
      return { pages, isComplete: false };
    }
  }
}

export const healthPanelService = new HealthPanelService(
  mirrorReader,
  sessionPremises,
  (clientId, days) => metricDailyMirrorService.ensureRecent(clientId, days),
  (clientId) => sdkStorage.getMetricDailyMirrorDenials(clientId),
  metricWindowReader,
);
