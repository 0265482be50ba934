import { isLiveSetNewPr } from '@shared/training/personal-records';
import { sessionSetNotesUpdate } from '@shared/training/session-sets';
import { resolveItemDisplayStatus } from '@shared/training/session-status';
import { toSessionSetView } from '@shared/training/session-views';
import type { SetPrescription } from '@shared/training/set-prescription';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { withoutTargets } from '../lib/replaced-targets';
import {
  changeSet,
  isOpenSet,
  type SetChange,
  type SetRow,
  type SetUpdates,
} from '../lib/session-writes';
import { completionUpdate, fieldUpdate, readField, setFields } from '../lib/set-fields';
import type { SessionWriter } from './use-session-tracker';
import { type UnstoredTexts, useSetDraft } from './use-set-draft';

/** The note's key in the draft; no metric key holds a colon. */
export const NOTE = ':note';

/** What the page hands to every set row. */
export interface SetRowContext {
  sessionId: string;
  baseline: number | undefined;
  /** What the exercise or activity tracks. */
  metricsSchema: unknown;
  isActivity: boolean;
  isFinished: boolean;
  isUnderWay: () => boolean;
  write: SessionWriter;
  onRest: (seconds: number) => void;
  /** Shows the next exercise that is still to be done, and returns the way back; null without one. */
  goOn: () => (() => void) | null;
  unstored: UnstoredTexts;
  /** Null while the recorder is open for some set. */
  onRecord: ((set: SetRow) => void) | null;
}

interface SessionSetOptions extends Omit<SetRowContext, 'onRecord' | 'goOn'> {
  row: SetRow;
  planSet: SetPrescription | null;
  /** Targets that don't hold for the exercise. */
  outdated: SetUpdates;
}

export type SessionSet = ReturnType<typeof useSessionSet>;

/** One set of a running session: what is stored of it, what is being typed, and its writes. */
export function useSessionSet({
  sessionId,
  row,
  planSet,
  outdated,
  baseline,
  metricsSchema,
  isActivity,
  isFinished,
  isUnderWay,
  write,
  onRest,
  unstored,
}: SessionSetOptions) {
  const set = toSessionSetView({
    ...row,
    is_amrap: row.is_amrap ?? planSet?.isAmrap ?? false,
    is_rest_pause: row.is_rest_pause ?? planSet?.isRestPause ?? false,
  });
  const fields = setFields(row, metricsSchema, isActivity, useUnitSystem());
  const change = (how: SetChange) =>
    write((show) => changeSet(sessionId, row.id, withoutTargets(outdated, how), show));

  function parse(key: string, text: string | undefined) {
    const field = fields.find((each) => each.key === key);
    return field && text !== undefined ? readField(field, text) : undefined;
  }
  const draft = useSetDraft(
    (key, text) => {
      if (key === NOTE) return () => sessionSetNotesUpdate(text);
      const value = parse(key, text);
      return value === undefined ? null : (stored) => fieldUpdate(stored, key, value);
    },
    change,
    row.id,
    unstored,
  );

  /** A record shows while it is being typed. */
  const live = (key: string, stored: number | null) =>
    key in draft.typed ? (parse(key, draft.typed[key]) ?? null) : stored;
  const actualReps = live('reps', set.actualReps);
  const actualWeightKg = live('weight', set.actualWeightKg);

  async function log(): Promise<boolean> {
    const isNow = isUnderWay();
    const isLogged =
      (await draft.commitAll()) && (await change((stored) => completionUpdate(stored, isNow)));
    if (isLogged && isNow) onRest(set.plannedRestSeconds ?? 0);
    return isLogged;
  }

  const status = resolveItemDisplayStatus(set.status, isFinished);
  const isOpen = isOpenSet(row);
  return {
    set,
    fields,
    draft,
    status,
    isOpen,
    /** Of a session that is over, only what was entered afterwards: the rest is how it went. */
    canReopen: !isOpen && !(isFinished && row.completed_at),
    isRecord: isLiveSetNewPr({ ...set, actualReps, actualWeightKg }, baseline),
    change,
    log,
  };
}
