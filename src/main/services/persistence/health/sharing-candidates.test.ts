/*
 * Checks the candidate search against the redaction itself. Two people get the same full rows in
 * every health table, then one of them denies one scope at a time. The search must return at least
 * the rows that `redactSharedHealthRow` changes for that scope, and none of the other person's.
 */
import { captureLog } from '@main/testing/captured-log';
import { redactableFields, redactSharedHealthRow } from '@shared/health/health-redaction';
import { healthMirrorTables } from '@shared/health/health-tables';
import { HEALTH_CONSENT_MAP } from '@shared/metrics/catalogue';
import { HEALTH_CONSENT_CATEGORIES } from '@shared/sdk/health-consent';
import { expect, it } from 'vitest';
import type { MirrorRow } from '../store/rows';
import { openTestStore } from '../testing/open-test-store';
import { bySubject, sharingKey } from './sharing';
import { sharingCandidates } from './sharing-candidates';

const CLIENT = 'client';

/** Rows of one person that hold something under every scope that the table knows. */
function fullRows(table: string, subject: string): MirrorRow[] {
  const everything = Object.fromEntries(redactableFields.map((field) => [field, 'value']));
  // The id is the subject, because `profiles` is searched by `id` and the other tables by
  // `user_id`. It comes after the spread so that no placeholder value can replace it.
  const row = { ...everything, id: subject, user_id: subject, company_id: 'company' };
  if (table !== 'metric_entries') return [row];
  const sources = ['device', 'formula', 'manual'].map((source) => ({ source_type: source }));
  // Each key gets three rows, one per source, since formula rows are also searched for apart from
  // their key.
  const keys = Object.keys(HEALTH_CONSENT_MAP).concat('recovery_score', 'unknown');
  return keys.flatMap((key) =>
    sources.map((source) => ({
      ...row,
      ...source,
      metric_key: key,
      id: `${subject} ${key} ${source.source_type}`,
    })),
  );
}

captureLog();

it('finds every row that a denial affects, and nobody else’s', async () => {
  const store = await openTestStore();
  for (const table of healthMirrorTables) {
    store.storeRows(table, [...fullRows(table, CLIENT), ...fullRows(table, 'other')]);
  }
  const otherScopes = ['media_body', 'media_activity', 'import_device'];
  for (const table of healthMirrorTables) {
    for (const scope of [...HEALTH_CONSENT_CATEGORIES, ...otherScopes]) {
      const denied = bySubject([sharingKey(CLIENT, scope)]);
      const found = [...sharingCandidates(store, table, denied, 50)].flat();
      // Redaction returns the same object when it takes nothing, so a different one marks an
      // affected row.
      const touched = fullRows(table, CLIENT).filter(
        (row) => redactSharedHealthRow(table, row, scope) !== row,
      );
      const ids = found.map(({ id }) => id);
      // Extra candidates are allowed here, as the search may return more than redaction changes; a
      // missing one fails.
      expect(ids, `${table} under ${scope}`).toEqual(
        expect.arrayContaining(touched.map(({ id }) => id)),
      );
      expect(found.every(({ user_id: subject }) => subject === CLIENT)).toBe(true);
      // A category reads no more than it needs; the other scopes are too rare to matter.
      if (touched.length === 0 && !otherScopes.includes(scope)) expect(ids).toEqual([]);
    }
  }
  store.close();
});
