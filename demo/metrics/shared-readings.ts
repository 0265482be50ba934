/*
 * Reads a client's measurements on behalf of a caller, after permission, reach and consent have
 * been applied in turn. Consent is judged for each key, and a withheld key is reported next to the
 * rows rather than raised as an error, so callers can show what is missing. Rows come back oldest
 * first.
 */
import { textOrNull } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { resolveClientZone } from '@shared/days/client-day';
import { consentCategoryOf } from '@shared/metrics/catalogue';
import { resolveMetricConsent } from '@shared/metrics/consent';
import { mostPermissiveRole } from '@shared/sdk/permission-checker';
import type { Caller } from '../people/caller';
import type { ServerParts } from '../route-family';
import type { Row } from '../tables/stored-table';

export const sampleOf = (row: Row) => ({
  timestamp: String(row.measured_at),
  value: finiteOrNull(row.value_number),
  sourceId: textOrNull(row.source_id),
  sourceType: textOrNull(row.source_type),
});

/** Whether the client withholds a metric from the caller. */
export function withheldFrom({ database }: ServerParts, caller: Caller, clientId: string) {
  // Read once here, so that the returned function can be asked about many keys without another
  // query.
  const consents = database
    .find('health_data_consent', (row) => row.user_id === clientId)
    .map((row) => ({
      category: String(row.category),
      granted_at: textOrNull(row.granted_at),
      revoked_at: textOrNull(row.revoked_at),
    }));
  return (metricKey: string, category = consentCategoryOf(metricKey) ?? null): boolean =>
    !resolveMetricConsent({
      metricKey,
      category,
      viewerIsSubject: caller.userId === clientId,
      viewerRole: mostPermissiveRole(caller.roles),
      companyId: caller.companyId,
      rows: consents,
    }).entitled;
}

/** A client's readings of some keys, without those that the client doesn't share with the caller. */
export function sharedReadings(
  parts: ServerParts,
  caller: Caller,
  clientId: string | undefined,
  keys: readonly string[],
) {
  const { access, database, reach } = parts;
  reach.assert(caller, 'view', 'metric_entries');
  const profile = reach.row(caller, 'profiles', clientId);
  const isWithheld = withheldFrom(parts, caller, String(profile.id));
  const withheld = keys.filter((key) => isWithheld(key));
  // Rows are matched by the exact key, so a caller who also wants the related keys of a metric has
  // to list them.
  const shared = new Set<unknown>(keys.filter((key) => !withheld.includes(key)));
  // Each time is parsed once, not in every comparison. The order must hold, as `sourceDays` takes
  // the last row of a group as the newest.
  return {
    zone: resolveClientZone(profile.timezone).timezone,
    withheld,
    rows: database
      .findOfUser('metric_entries', profile.id, (row) => shared.has(row.metric_key))
      .filter(access.reader(caller, 'metric_entries'))
      .map((row) => ({ row, at: Date.parse(String(row.measured_at)) }))
      .sort((a, b) => a.at - b.at)
      .map(({ row }) => row),
  };
}
