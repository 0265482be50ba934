import { daysBetween } from '@shared/days/civil-day';
import { movedSchedule } from '@shared/training/moved-schedule';
import { useRef } from 'react';
import { clientDay } from '@/hooks/use-client-day';
import { useEntityWrites } from '@/hooks/use-entity';
import { finishBeforeClosing } from '@/lib/editors/finish-before-closing';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { fetchAllEntityRows } from '@/lib/query/fetch-all-entity-rows';
import { childrenOf } from '../lib/children-of';
import { type PlanListEntry, planStartDay } from '../lib/plan-list';

const PLAN_COLUMNS = { workouts: 'workout_plan_id', supplementPlanItems: 'plan_id' } as const;

interface SavedPlan {
  readonly start_date?: string | null;
  readonly created_at?: string | null;
}

/**
 * Until a plan begins, the fixed dates and last days of what is in it go along with its start, as in a
 * copy. Returns whether they do.
 */
export function useMoveAlong(entity: keyof typeof PLAN_COLUMNS, clientId: string) {
  const { update } = useEntityWrites(entity);
  /** The day on which this plan's start was put somewhere else: a mistyped one is corrected from there. */
  const movedOn = useRef('');

  async function move(planId: string, days: number): Promise<void> {
    await flushPendingEditorWrite(planId);
    const rows = await fetchAllEntityRows(entity, childrenOf(PLAN_COLUMNS[entity], planId));
    for (const row of rows) {
      const updates = movedSchedule(row, days);
      if (Object.keys(updates).length > 0) await update(row.id, updates);
    }
  }
  return async ({ id, listStartDate }: PlanListEntry, saved: SavedPlan | null) => {
    const { today, timezone } = clientDay(clientId);
    if (!listStartDate || (listStartDate <= today && movedOn.current !== today)) return false;
    const start = saved && planStartDay(saved.start_date, saved.created_at, timezone);
    const days = start ? daysBetween(listStartDate, start) : 0;
    if (days === 0) return true;
    movedOn.current = today;
    await finishBeforeClosing(move(id, days));
    return true;
  };
}
