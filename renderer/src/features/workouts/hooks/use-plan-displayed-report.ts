import type { TableRow } from '@shared/sdk/table-row';
import { useEffect, useRef } from 'react';
import { observeSync } from '@/lib/observe-sync';
import { useViewQuerying } from '@/lib/query/view-activity';

/** Tells the sync diagnosis, once per revision, that a plan has really been on screen. */
export function usePlanDisplayedReport(plan: TableRow<'workout_plans'> | null): void {
  const isShown = useViewQuerying();
  const reported = useRef<unknown>(null);
  const [id, revision] = [plan?.id, plan?.updated_at];
  useEffect(() => {
    if (!id || !isShown || reported.current === revision) return;
    // A hidden window gets no frames, and the second one follows the drawing of the first.
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(() => {
        reported.current = revision;
        void observeSync({
          resource: 'workout_plans',
          stage: 'displayed',
          object_id: id,
          revision,
        });
      });
    });
    return () => cancelAnimationFrame(frame);
  }, [id, revision, isShown]);
}
