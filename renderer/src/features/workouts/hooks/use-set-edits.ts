import {
  applyRestPauseConfig,
  isRestPauseConfig,
  type RestPauseConfig,
  withSetType,
} from '@shared/training/rest-pause';
import { type SetPrescription, serializeSetPrescription } from '@shared/training/set-prescription';
import type { SetType } from '@shared/training/set-types';
import { useState } from 'react';
import { usePlanEditorUsageContext } from '@/hooks/use-plan-editor-usage';
import type { TargetField } from '@/lib/usage/plan-editor-usage';
import type { SetDraftRecoveryScope } from './use-raw-field-recovery';

export type Sets = readonly SetPrescription[];

interface SetEditsOptions {
  sets: Sets;
  readOnly: boolean;
  draftRecovery: SetDraftRecoveryScope | undefined;
  onChange: (sets: Sets) => void;
}

/** Of the stored form, since a host may hand the rows back read from there. */
const signatureOf = (sets: Sets) => JSON.stringify(sets.map(serializeSetPrescription));

/** Changes of single sets, and the one set whose rest-pause form is open. */
export function useSetEdits({ sets, readOnly, draftRecovery, onChange }: SetEditsOptions) {
  const usage = usePlanEditorUsageContext();
  const [expansion, setExpansion] = useState<{
    index: number;
    sourceId?: string;
    signature: string;
  } | null>(null);

  const expand = (index: number, rows = sets) =>
    setExpansion({ index, sourceId: draftRecovery?.sourceId, signature: signatureOf(rows) });
  /** Only this table has changed the rows since the form was opened. */
  const isFollowed = () => expansion?.signature === signatureOf(sets);

  function commit(index: number, set: SetPrescription, edited: TargetField | undefined): Sets {
    const next = sets.with(index, set);
    if (readOnly) return sets;
    onChange(next);
    if (expansion && isFollowed()) setExpansion({ ...expansion, signature: signatureOf(next) });
    usage.targetEdited(edited);
    return next;
  }

  return {
    expandedIndex: expansion?.index,
    expand,
    fold: () => setExpansion(null),
    commit,
    changeType(index: number, type: SetType): void {
      const next = commit(index, withSetType(sets[index] ?? {}, type), 'set_type');
      if (type === 'rest_pause') expand(index, next);
    },
    /** Returns false when the set may be another one than the form was opened for. */
    applyRestPause(index: number, config: RestPauseConfig): boolean {
      const set = sets[index];
      const isUnchanged =
        expansion?.index === index &&
        isFollowed() &&
        expansion.sourceId === draftRecovery?.sourceId;
      const isWritable =
        !readOnly && (!draftRecovery || (!draftRecovery.unavailable && draftRecovery.isCurrent()));
      if (!set || !isUnchanged || !isWritable || !isRestPauseConfig(config)) return false;
      commit(index, applyRestPauseConfig(set, config), 'rest_pause');
      return true;
    },
  };
}
