/*
 * Offers plan dictation inside the workout editor and writes the reviewed result to a template or
 * to a saved plan. Whether the editor scope has a plan decides the path: a template takes the
 * steps through the editor's own operations, a plan is written through ports and its reads are
 * refreshed afterwards. Both paths pass the promotion gate first and report the ids of the added
 * entries to the caller.
 */
import type { TemplateDayData } from '@shared/training/template-data';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { usePromotionGate } from '@/features/exercises/hooks/use-promotion-gate';
import { childrenOf } from '@/features/plans/lib/children-of';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQueryClient } from '@/lib/query/view-query';
import { type PlanDictationHost, usePlanDictationEnabled } from '../../hooks/use-plan-dictation';
import { STRUCTURE_READS } from '../../hooks/use-structure-editor';
import { applyPlanExerciseIds } from '../../lib/dictation/apply-plan';
import {
  applyDictationToPlan,
  applyDictationToTemplateEditor,
  type DictationPlanPorts,
} from '../../lib/dictation/run-plan';
import { type EditedPlan, useEditorScope } from '../editor/editor-scope';
import { PlanDictationDialog } from './plan-dictation-dialog';

interface DictationButtonProps {
  days: readonly TemplateDayData[];
  /**
   * Awaited before a plan is written, so that pending edits of the editor are stored first.
   */
  flush: () => Promise<void>;
  onAdded: (entryIds: readonly string[]) => void;
}

/**
 * Gives the plan writer what it needs to number new rows: the day indexes come from the editor's
 * days, the entry indexes are fetched for each workout when asked.
 */
const portsOf = (plan: EditedPlan, days: readonly TemplateDayData[]): DictationPlanPorts => ({
  planId: plan.id,
  existingDayIndexes: days.map((day) => day.day_index),
  async listEntryOrderIndexes(workoutId) {
    const rows = await fetchAllEntityRows('workoutExercises', childrenOf('workout_id', workoutId));
    return rows.map((row) => row.order_index);
  },
});

/** Opens dictation, and writes its result into the editor that it is in. */
export function DictationButton({ days, flush, onAdded }: DictationButtonProps) {
  const { t } = useTranslation();
  const cache = useQueryClient();
  const { operations, plan } = useEditorScope();
  // Without a plan in scope the exercises are added by way of a template, and the gate is told so.
  const gate = usePromotionGate({ viaTemplate: !plan });
  const [open, setOpen] = useState(false);
  // This return must stay below the other hooks: React needs the same hooks in the same order on
  // each render.
  if (!usePlanDictationEnabled()) return null;

  // Resolves to false when the gate refuses, before anything is written, and to true once the
  // steps are in.
  const apply: PlanDictationHost['onApply'] = async (steps) => {
    if (!(await gate.admit(applyPlanExerciseIds(steps)))) return false;
    // The template path changes the editor's own state and returns its ids at once, so it needs
    // neither flush nor refresh.
    if (!plan) {
      onAdded(applyDictationToTemplateEditor(steps, operations));
      return true;
    }
    // A day that was added a moment ago needs its row before entries can point at it.
    await flush();
    onAdded(await applyDictationToPlan(steps, portsOf(plan, days)));
    // Runs after the writes; if they throw, neither this refresh nor the true result is reached.
    await refreshReads(cache, STRUCTURE_READS);
    return true;
  };

  return (
    <>
      <Button variant="secondary" onClick={() => setOpen(true)}>
        <UIcon name="microphone" size={14} />
        {t('workouts.dictation.title')}
      </Button>
      {open && (
        <PlanDictationDialog
          target={plan ? 'workout_plan' : 'workout_template'}
          existingDays={days}
          onApply={apply}
          onClose={() => setOpen(false)}
        />
      )}
      {gate.dialog}
    </>
  );
}
