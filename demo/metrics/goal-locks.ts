/*
 * Reacts to consent that is withdrawn or given back by hiding or restoring the values of the
 * client's goals. The real values move to a document under the goal's id while the row shows
 * zeros, and come back from there.
 */
import { consentCategoryOf } from '@shared/metrics/catalogue';
import type { Documents } from '../company/documents';
import type { Commit, Database } from '../tables/database';
import { linkedKeysOf } from './goal-rollup';

const SET_ASIDE = 'locked-goal-values';
const LOCKED = { consent_state: 'consent_missing', start_value: 0, current_value: 0 };

/** A goal that follows a metric repeats its readings, so it is locked while they are withheld. */
export function lockGoals(
  database: Database,
  documents: Documents,
  commits: readonly Commit[],
): void {
  for (const { table, row: consent, before } of commits) {
    // Only a change between revoked and not revoked counts; a new consent that is not revoked
    // changes nothing.
    if (table !== 'health_data_consent' || !consent.revoked_at === !before?.revoked_at) continue;
    const withdrawn = database
      .find('health_data_consent', (row) => row.user_id === consent.user_id && !!row.revoked_at)
      .map(({ category }) => category);
    for (const goal of database.find('client_goals', (row) => row.user_id === consent.user_id)) {
      const { start_value, current_value } = goal;
      const id = String(goal.id);
      const isWithheld = linkedKeysOf(goal).some((key) =>
        withdrawn.includes(consentCategoryOf(key)),
      );
      // A goal already in the right state is left alone, or a second withdrawal would set aside
      // the zeros in place of the real values.
      if (isWithheld === (goal.consent_state === LOCKED.consent_state)) continue;
      if (isWithheld) {
        documents.replace(SET_ASIDE, id, { start_value, current_value });
        database.write('client_goals', { id, ...LOCKED });
      } else {
        const values = documents.read(SET_ASIDE, id);
        // One that was created locked has no values to get back.
        if ('start_value' in values)
          database.write('client_goals', { id, ...values, consent_state: null });
      }
    }
  }
}
