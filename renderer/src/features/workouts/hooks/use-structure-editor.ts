/*
 * Keeps a workout template or a client's plan as one editable structure in memory and saves it
 * after a pause. Each editor hook reads the stored rows, shapes them into a `WorkoutStructure` and
 * passes it to the shared draft hook, along with the function that turns a structure back into
 * rows. Edits enter the draft through `operations`; a save hands the edited rows and the stored
 * rows to `writeChangedRows`. Until the reads it needs are in, the stored structure is undefined.
 */
import { useMemo } from 'react';
import { useAutosavedDraft } from '@/hooks/use-autosaved-draft';
import { usePlanEditorUsageContext } from '@/hooks/use-plan-editor-usage';
import { unreadableDocument } from '@/lib/editors/unreadable-document';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQueryClient } from '@/lib/query/view-query';
import { measureSave } from '@/lib/usage/plan-editor-usage';
import { planDays } from '../lib/plan-rows';
import { noticeRemovedEntry } from '../lib/removed-entry';
import { structureOperations, type WorkoutStructure } from '../lib/structure-operations';
import {
  planRows,
  type StructureRows,
  templateRows,
  templateStructure,
  writeChangedRows,
} from '../lib/structure-writers';
import { useTemplateDetail, useWorkoutEntries } from './use-template-detail';

const AUTOSAVE_MS = 600;

export const STRUCTURE_READS = (
  ['workoutTemplates', 'workoutPlans', 'workouts', 'workoutExercises'] as const
).map(queryKeys.entity.all);

function useStructureDraft(
  id: string,
  value: WorkoutStructure | undefined,
  readAt: number,
  rowsOf: typeof planRows,
) {
  const cache = useQueryClient();
  const usage = usePlanEditorUsageContext();
  const {
    draft,
    value: structure,
    ...state
  } = useAutosavedDraft(id, { value, readAt }, () => {
    // What a failed save has written already.
    const progress = new WeakMap<WorkoutStructure, StructureRows>();
    return {
      delayMs: AUTOSAVE_MS,
      // Two structures count as equal when they would be stored as the same rows, whatever else
      // differs in memory.
      fingerprint: (each) => JSON.stringify([...rowsOf(id, each)]),
      refresh: () => refreshReads(cache, STRUCTURE_READS),
      overtaken: noticeRemovedEntry,
      async write(edited, saved) {
        // A retry against the same `saved` object goes on from the rows remembered by the failed
        // attempt. The map goes by object identity, so a rebuilt structure starts again from its
        // own rows.
        const stored = progress.get(saved) ?? rowsOf(id, saved);
        progress.set(saved, stored);
        await measureSave(usage, () => writeChangedRows(rowsOf(id, edited), stored));
      },
    };
  });
  const operations = useMemo(() => structureOperations((change) => draft.edit(change)), [draft]);
  return { ...state, structure, operations, flush: draft.flush };
}

/** Edits a template in memory; a pause, closing or assigning saves it. Key the caller by the id. */
export function useTemplateStructureEditor(templateId: string) {
  const detail = useTemplateDetail(templateId, 'workoutTemplates');
  const { template } = detail;
  // Parsed out here: the query cache's structural sharing would drop the remembered stored objects.
  const unreadable = unreadableDocument(template?.data);
  // The memo keeps one object per read template, which the progress map above relies on. A
  // document that can't be read yields undefined, not an empty structure.
  const stored = useMemo(
    () => (template && !unreadable ? templateStructure(template) : undefined),
    [template, unreadable],
  );
  return {
    ...detail,
    error: detail.error ?? unreadable,
    ...useStructureDraft(templateId, stored, detail.readAt, templateRows),
  };
}

/** The same for a client's plan, whose days and entries are rows. */
export function usePlanStructureEditor(planId: string) {
  const detail = useTemplateDetail(planId, 'workoutPlans');
  const { template: plan, workouts, readBlocked } = detail;
  const entries = useWorkoutEntries(workouts.map(({ id }) => id));
  const hasDays = workouts.length > 0;
  const stored = useMemo(() => {
    // Days without their entries would look like emptied days, so the plan waits for both. A plan
    // without days has no entries to wait for.
    if (!plan || readBlocked || (hasDays && !entries.data)) return undefined;
    const days = planDays(workouts, entries.data?.items ?? []);
    return {
      name: plan.name ?? '',
      description: plan.description ?? null,
      days,
      rules: [],
      root: null,
    };
  }, [plan, readBlocked, hasDays, workouts, entries.data]);
  // The older read dates the whole structure: days read at 100 and entries at 80 give 80.
  const readAt = hasDays ? Math.min(detail.readAt, entries.dataUpdatedAt) : detail.readAt;
  return {
    ...detail,
    readBlocked: readBlocked || entries.isError,
    error: detail.error ?? entries.error,
    refetch: () => Promise.all([detail.refetch(), hasDays && entries.refetch()]),
    ...useStructureDraft(planId, stored, readAt, planRows),
  };
}

export type TemplateStructureEditor = ReturnType<typeof useTemplateStructureEditor>;
export type PlanStructureEditor = ReturnType<typeof usePlanStructureEditor>;
