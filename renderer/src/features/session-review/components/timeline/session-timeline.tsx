/*
 * Builds the timeline of a session and decides how much of it to show in the room there is.
 * SessionTimeline measures the height and builds the model, or prints the reason when the model is
 * unavailable. DrawnTimeline then reads the pulse, derives its lane and turns shape and pixel
 * budget into a density plan that steers the parts below. The plot reports the inspected element
 * upwards through state held here, and the inspector reads it from there.
 */
import type { SessionDetailExercise, SessionDetailSummary } from '@shared/activity/activity-detail';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAvailableHeight } from '../../hooks/use-available-height';
import { useSessionHeartRate, useSessionHeartRatePoint } from '../../hooks/use-session-heart-rate';
import type { Inspected } from '../../hooks/use-timeline-texts';
import { buildSessionHrLane } from '../../lib/hr-lane';
import { planTimelineDensity, timelineBudgetPx, timelineShape } from '../../lib/timeline-layout';
import { buildSessionTimeline, type SessionTimelineModel } from '../../lib/timeline-model';
import { HrLaneTrack, HrNote } from './pulse';
import { TimelineHeader, TimelineToggle } from './timeline-header';
import { TimelineInspector } from './timeline-inspector';
import { TimelinePlot } from './timeline-plot';

interface SessionIds {
  /** Without both, no pulse is read. */
  sessionId: string | undefined;
  clientUserId: string | undefined;
}

export interface SessionTimelineProps extends SessionIds {
  exercises: readonly SessionDetailExercise[];
  summary: SessionDetailSummary | null | undefined;
}

/** Measures its own room, so that no caller has to choose a density. */
export function SessionTimeline({ exercises, summary, ...ids }: SessionTimelineProps) {
  const { t } = useTranslation();
  const [holder, height] = useAvailableHeight();
  // DrawnTimeline uses the model as a memo dependency for the pulse lane, so a new object on each
  // render would rebuild the lane each time.
  const model = useMemo(() => buildSessionTimeline(exercises, summary), [exercises, summary]);
  return (
    <section
      ref={holder}
      aria-label={t('clients.sessionDetail.timeline.title')}
      className="text-2xs text-foreground-muted"
    >
      {'unavailable' in model ? (
        t(`clients.sessionDetail.timeline.unavailable.${model.unavailable}`)
      ) : (
        <DrawnTimeline model={model} budgetPx={timelineBudgetPx(height)} {...ids} />
      )}
    </section>
  );
}

function DrawnTimeline({
  model,
  budgetPx,
  sessionId,
  clientUserId,
}: SessionIds & { model: SessionTimelineModel; budgetPx: number }) {
  const { t } = useTranslation();
  const [expanded, setExpanded] = useState(false);
  const [inspected, setInspected] = useState<Inspected | null>(null);
  // Converts seconds on the axis to a whole-millisecond instant: with t0Ms at 1,000,000, second
  // 90.5 becomes 1,090,500.
  const instantAt = (seconds: number) => Math.round(model.t0Ms + seconds * 1000);
  const axis = { fromMs: model.t0Ms, toMs: instantAt(model.totalSec) };
  const { track, error } = useSessionHeartRate(clientUserId, sessionId, axis);
  const lane = useMemo(
    () => (track?.availability === 'present' ? buildSessionHrLane(track.readings, model) : null),
    [track, model],
  );
  // Null for a rest, a transition or a missing lane, in which case the point hook below receives
  // null instead of an instant.
  const mark = lane && inspected?.kind === 'set' ? inspected.target : null;
  const point = useSessionHeartRatePoint(
    clientUserId,
    sessionId,
    axis,
    mark && instantAt(mark.atSec),
  );

  // Asks for a track, not a lane, because HrNote also prints a line when the pulse is withheld or
  // otherwise not present.
  const shape = { ...timelineShape(model), hasHrNote: track !== undefined };
  const measured = planTimelineDensity(shape, budgetPx);
  // Expanding replaces the measured budget with 0. The measured plan is kept beside it because the
  // toggle depends on it: testing the expanded plan instead would remove the collapse button as
  // soon as that plan reached 'full'.
  const plan = expanded ? planTimelineDensity(shape, 0) : measured;
  const toggle = measured.tier !== 'full' && (
    <TimelineToggle expanded={expanded} onToggle={() => setExpanded(!expanded)} />
  );
  // Comes after all hooks, so their order doesn't change with the room. The toggle is shown here
  // too, which lets the user expand from this state.
  if (plan.tier === 'none') {
    return (
      <p className="flex justify-between gap-3">
        {t('clients.sessionDetail.timeline.unavailable.noRoom')}
        {toggle}
      </p>
    );
  }
  // For the inspector, the separately read point takes precedence. Until it has data, the bpm of
  // the lane's mark with the same key stands in.
  return (
    <>
      <TimelineHeader model={model} plan={plan} toggle={toggle} />
      <TimelinePlot
        model={model}
        plan={plan}
        inspected={inspected}
        onInspect={setInspected}
        pulse={lane && plan.showHrCurve && <HrLaneTrack lane={lane} totalSec={model.totalSec} />}
      />
      {track && <HrNote track={track} lane={lane} isDrawn={plan.showHrCurve} />}
      {!track && error && <p className="italic">{t('clients.sessionDetail.timeline.hr.failed')}</p>}
      {plan.showInspector && (
        <TimelineInspector
          inspected={inspected}
          bpm={point.data?.bpm ?? lane?.setMarks.find(({ key }) => key === mark?.key)?.bpm}
        />
      )}
    </>
  );
}
