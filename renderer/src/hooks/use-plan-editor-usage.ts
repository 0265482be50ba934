import { createContext, use, useEffect, useMemo, useRef } from 'react';
import {
  type PlanDomain,
  type PlanEditorMode,
  type PlanEditorUsage,
  takePlanEditorSource,
} from '@/lib/usage/plan-editor-usage';
import { beginUsageFlow, trackUsage, type UsageFlowHandle } from '@/lib/usage/reporting';
import { useOncePerMount } from './use-once-per-mount';

/** Hands an editor's reporter to its set tables. Outside a plan editor nothing is reported. */
export const PlanEditorUsageContext = createContext<PlanEditorUsage>({
  saved() {},
  targetEdited() {},
});

export const usePlanEditorUsageContext = (): PlanEditorUsage => use(PlanEditorUsageContext);

/** Reports that an editor opened. For a new record a flow runs from there to its first save. */
export function usePlanEditorUsage(
  domain: PlanDomain,
  mode: PlanEditorMode,
  id: string | null | undefined,
): PlanEditorUsage {
  const once = useOncePerMount();
  const creation = useRef<UsageFlowHandle>(undefined);

  useEffect(() => {
    if (!id) return;
    const source = takePlanEditorSource(id);
    trackUsage('plan_editor_opened', { domain, mode, source });
    if (source === 'existing') return;
    const flow = beginUsageFlow('plan_create', { domain });
    creation.current = flow;
    return flow.abandon;
  }, [domain, mode, id]);

  return useMemo(
    () => ({
      saved(outcome) {
        once(`${id} saved ${outcome}`, () => trackUsage('plan_saved', { domain, mode, outcome }));
        if (outcome === 'ok') creation.current?.complete();
      },
      targetEdited: (field) =>
        once(`${id} edited ${field}`, () =>
          trackUsage('exercise_target_edited', field && { field }),
        ),
    }),
    [once, domain, mode, id],
  );
}
