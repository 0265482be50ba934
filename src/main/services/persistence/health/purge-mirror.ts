import { redactHealthRow } from '@shared/health/health-redaction';
import { healthErasureTimestamp, metricKeysUnder } from '@shared/health/health-scopes';
import { ALL_HEALTH_SCOPES, type HealthScope, IMPORT_SCOPES } from '@shared/sdk/health-consent';
import type { SdkStorageService } from '../sdk-storage';
import { isLater } from '../store/instants';
import type { ErasureOrder } from './erasure-order';
import { lostMedia, redactRows, type TableRedaction } from './redaction';
import { selectStoredRows, subjectColumn } from './stored-rows';

/** Erases what was computed day by day from the scope's measurements of these people. */
export function purgeDailyValues(
  store: SdkStorageService,
  subjects: readonly string[],
  scope: HealthScope,
): void {
  const imported = Object.entries(IMPORT_SCOPES).find(([, importScope]) => importScope === scope);
  if (scope === ALL_HEALTH_SCOPES) {
    store.purgeMetricDailyMirror(subjects);
  } else if (imported) {
    for (const subject of subjects) store.purgeMetricDailyMirrorImport(subject, imported[0]);
  } else {
    store.purgeMetricDailyMirror(subjects, metricKeysUnder(scope));
  }
}

export interface TableErasure {
  readonly redaction: TableRedaction;
  /** Media deleted with the rows. */
  readonly media: readonly string[];
}

/** Deleted rows still hold their values. They are found by indexes of their own. */
const LIVE_AND_DELETED = ['deleted_at IS NULL', "deleted_at > ''"] as const;

/** What an erasure leaves of the actor's own rows in one table; later data is unaffected. */
export function planTableErasure(
  store: SdkStorageService,
  table: string,
  { actor, scope, cutoff }: ErasureOrder,
): TableErasure {
  const media: string[] = [];
  const rows = LIVE_AND_DELETED.flatMap((kind) =>
    selectStoredRows(store, table, `${kind} AND ${subjectColumn(table)} = ?`, [actor]),
  );
  const redaction = redactRows(table, rows, (row) => {
    if (cutoff && isLater(healthErasureTimestamp(table, row), cutoff)) return row;
    const redacted = redactHealthRow(table, row, actor, scope);
    if (redacted !== row) media.push(...lostMedia(row, redacted));
    return redacted;
  });
  return { redaction, media };
}
