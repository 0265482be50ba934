/*
 * Looks the mirror up again at every call, so the operations stay usable when a connection is
 * closed and another opened. A subclass supplies `openDailyMirror`. Calls that need an answer go
 * through `#mirror`, which throws while that is null; the two purges skip their work instead.
 */
import type { DailyMirror } from './daily-mirror';

/**
 * Parameters and result are taken from `DailyMirror` itself, so a changed signature there shows up
 * here at compile time; a member that isn't a function becomes `never`.
 */
type Operation<Name extends keyof DailyMirror> = DailyMirror[Name] extends (
  ...args: infer Args
) => infer Result
  ? (...args: Args) => Result
  : never;

/**
 * The daily metric mirror's operations as the store offers them: the same names, forwarded to the
 * mirror of whichever connection is open.
 */
export abstract class DailyMirrorOperations {
  /** Null while the store is closed. */
  protected abstract get openDailyMirror(): DailyMirror | null;

  get #mirror(): DailyMirror {
    if (!this.openDailyMirror) throw new Error('Storage not initialized');
    return this.openDailyMirror;
  }

  /**
   * Like its siblings an arrow function in a field, which keeps `this` when a caller detaches it
   * from the store.
   */
  readonly metricReadSql: Operation<'metricReadSql'> = (...args) =>
    this.#mirror.metricReadSql(...args);

  readonly getMetricDailyMirrorCoverage: Operation<'getMetricDailyMirrorCoverage'> = (...args) =>
    this.#mirror.getMetricDailyMirrorCoverage(...args);

  readonly hasMetricDailyMirrorCoverage: Operation<'hasMetricDailyMirrorCoverage'> = (...args) =>
    this.#mirror.hasMetricDailyMirrorCoverage(...args);

  readonly getMetricDailyMirrorDenials: Operation<'getMetricDailyMirrorDenials'> = (...args) =>
    this.#mirror.getMetricDailyMirrorDenials(...args);

  readonly invalidateMetricDailyReadViews: Operation<'invalidateMetricDailyReadViews'> = () =>
    this.#mirror.invalidateMetricDailyReadViews();

  readonly applyMetricDailyMirrorDenials: Operation<'applyMetricDailyMirrorDenials'> = (...args) =>
    this.#mirror.applyMetricDailyMirrorDenials(...args);

  readonly installMetricDailyMirror: Operation<'installMetricDailyMirror'> = (...args) =>
    this.#mirror.installMetricDailyMirror(...args);

  readonly installMetricDailyMirrorBatch: Operation<'installMetricDailyMirrorBatch'> = (...args) =>
    this.#mirror.installMetricDailyMirrorBatch(...args);

  /**
   * With the store closed this returns undefined without deleting anything, so callers can't take
   * a silent return as proof that the cache was purged.
   */
  readonly purgeMetricDailyMirror: Operation<'purgeMetricDailyMirror'> = (...args) =>
    this.openDailyMirror?.purgeMetricDailyMirror(...args);

  readonly purgeMetricDailyMirrorImport: Operation<'purgeMetricDailyMirrorImport'> = (...args) =>
    this.openDailyMirror?.purgeMetricDailyMirrorImport(...args);

  readonly applySensorMirrorPolicy: Operation<'applySensorMirrorPolicy'> = (...args) =>
    this.#mirror.applySensorMirrorPolicy(...args);

  readonly consumeSensorMirrorFallback: Operation<'consumeSensorMirrorFallback'> = (...args) =>
    this.#mirror.consumeSensorMirrorFallback(...args);
}
