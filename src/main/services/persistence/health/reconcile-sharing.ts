import { redactSharedHealthRow } from '@shared/health/health-redaction';
import { subjectOf } from '@shared/health/health-scopes';
import { healthMirrorTables } from '@shared/health/health-tables';
import type { SdkStorageService } from '../sdk-storage';
import type { MirrorRow } from '../store/rows';
import type { HealthState } from './health-state';
import { changesRows, lostMedia, redactRows, type TableRedaction } from './redaction';
import {
  bySubject,
  concerns,
  type SharingNews,
  scopeOfKey,
  subjectOfKey,
  withSharing,
  withSharingMedia,
} from './sharing';
import { sharingCandidates } from './sharing-candidates';

export interface SharingPlan {
  readonly state: HealthState;
  readonly redactions: readonly TableRedaction[];
  /**
   * Tables that lose something to a consent withdrawn just now. The others only lose what the
   * server sent again since: it withholds less than is hidden here, so one more download would
   * bring the same rows, time after time.
   */
  readonly newlyWithheld: readonly string[];
}

/**
 * What the consents of the company's clients make of the state and of the mirror. All denied
 * keys are looked at, also older ones: their rows may have come back with a pull.
 */
export function planSharing(
  store: SdkStorageService,
  state: HealthState,
  actor: string,
  news: SharingNews,
): SharingPlan {
  const next = withSharing(state, news);
  const denied = bySubject(
    next.sharingDenied.filter((key) => concerns(news, key) && subjectOfKey(key) !== actor),
  );
  const known = new Set(state.sharingDenied);
  const newlyWithheld = new Set<string>();
  const lost = new Map<string, string[]>();
  const redactions = healthMirrorTables.map((table) =>
    redactRows(table, sharingCandidates(store, table, denied), (row) => {
      let left: MirrorRow = row;
      for (const key of denied.get(subjectOf(table, row)) ?? []) {
        const redacted = redactSharedHealthRow(table, left, scopeOfKey(key));
        if (redacted === left) continue;
        if (!known.has(key)) newlyWithheld.add(table);
        const media = lostMedia(left, redacted);
        if (media.length > 0) lost.set(key, [...(lost.get(key) ?? []), ...media]);
        if (!redacted) return null;
        left = redacted;
      }
      return left;
    }),
  );
  return {
    state: withSharingMedia(next, lost),
    redactions: redactions.filter(changesRows),
    newlyWithheld: [...newlyWithheld],
  };
}
