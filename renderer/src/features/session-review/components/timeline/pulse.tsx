/*
 * Shows the heart rate twice: as a curve on the time axis and as a line of words. HrLaneTrack
 * converts time and bpm into percentages of one box, so the curve, the set marks and the peak
 * share a coordinate system. HrNote first checks availability and, only for a present track,
 * collects its facts through pulseFacts. The two are independent, so the words can stand where no
 * curve is drawn.
 */
import type { SessionHeartRateResult } from '@shared/activity/session-hr';
import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';
import { normalizeHrBpm, type SessionHrLane } from '../../lib/hr-lane';
import { markOffsetPct, TIMELINE_ROW_PX } from '../../lib/timeline-layout';

/**
 * Only coverage below this share is mentioned: 0.9 itself adds nothing, while 0.72 is reported as
 * 72 percent.
 */
const FULL_COVERAGE = 0.9;
/**
 * The negative translation centres a dot on its coordinates; otherwise its top left corner would
 * sit there.
 */
const DOT = 'absolute -translate-1/2 rounded-full';

export function HrLaneTrack({ lane, totalSec }: { lane: SessionHrLane; totalSec: number }) {
  const { t } = useTranslation();
  const x = (atSec: number) => markOffsetPct(atSec, totalSec);
  // Inverted because the vertical axis runs downwards on screen: a normalised value of 1 lands at
  // 0, the top, and 0.25 lands at 75.
  const y = (bpm: number) => 100 * (1 - normalizeHrBpm(lane, bpm));
  // Accepts anything with atSec and bpm, so single readings, set marks and the peak are all placed
  // the same way.
  const at = ({ atSec, bpm }: SessionHrLane['peak']) => ({
    left: `${x(atSec)}%`,
    top: `${y(bpm)}%`,
  });
  // The 100 by 100 viewBox, stretched without keeping its ratio, lets the percentages serve
  // directly as SVG coordinates. The stretch would distort the line width, which
  // non-scaling-stroke prevents. Each segment has its own polyline, so the gap between two
  // segments stays blank. If no curve can be drawn, the same readings appear as dots.
  return (
    <div
      data-pulse-lane
      className="relative mt-1 mb-0.5 text-info-ink"
      style={{ height: TIMELINE_ROW_PX.hrLane }}
    >
      {lane.canDrawCurve ? (
        <svg
          aria-hidden
          viewBox="0 0 100 100"
          preserveAspectRatio="none"
          className="size-full overflow-visible"
        >
          {lane.segments.map((run) => (
            <polyline
              key={run[0]?.atSec}
              points={run.map(({ atSec, bpm }) => `${x(atSec)},${y(bpm)}`).join(' ')}
              fill="none"
              stroke="currentColor"
              strokeWidth={1.25}
              strokeLinejoin="round"
              strokeLinecap="round"
              vectorEffect="non-scaling-stroke"
            />
          ))}
        </svg>
      ) : (
        lane.segments
          .flat()
          .map((point) => (
            <span key={point.atSec} className={cn(DOT, 'size-1 bg-current')} style={at(point)} />
          ))
      )}
      {lane.setMarks.map((mark) => (
        <span
          key={mark.key}
          title={t('clients.sessionDetail.timeline.hr.atSet', { bpm: Math.round(mark.bpm) })}
          className={cn(DOT, 'size-0.75 bg-foreground')}
          style={at(mark)}
        />
      ))}
      <span
        title={t('clients.sessionDetail.timeline.hr.peak', { bpm: Math.round(lane.peak.bpm) })}
        className={cn(DOT, 'size-1.5 border border-current bg-surface-1')}
        style={at(lane.peak)}
      />
    </div>
  );
}

interface HrNoteProps {
  track: SessionHeartRateResult;
  lane: SessionHrLane | null;
  isDrawn: boolean;
}

/**
 * Returns the facts in display order, mixed with falsy entries for those that don't apply. HrNote
 * filters these out before joining, so no stray separators appear.
 */
function pulseFacts({ track, lane, isDrawn }: HrNoteProps, t: TFunction) {
  const average = (bpm: number) =>
    t('clients.sessionDetail.timeline.hr.average', { bpm: Math.round(bpm) });
  const range = (min: number, max: number) =>
    t('clients.sessionDetail.timeline.hr.range', { min: Math.round(min), max: Math.round(max) });
  // Returns before lane is looked at, so a reduced track needs no lane and says nothing about
  // coverage or breaks. Without a summary, the fallback object leaves just the first text. The
  // range needs both of its ends.
  if (track.reduced) {
    // The drawn points are only a sample, so the figures are the server's.
    const { avg_hr, min_hr, max_hr } = track.summary ?? {};
    return [
      t('clients.sessionDetail.timeline.hr.reduced'),
      avg_hr && average(avg_hr),
      min_hr && max_hr && range(min_hr, max_hr),
    ];
  }
  if (!lane) return [];
  return [
    range(lane.loBpm, lane.hiBpm),
    average(lane.avgBpm),
    track.attribution &&
      t(`clients.sessionDetail.timeline.hr.attribution.${track.attribution}`, {
        exact: track.exactCount,
        total: track.readings.length,
      }),
    lane.isSmoothed && t('clients.sessionDetail.timeline.hr.smoothed'),
    lane.breakCount > 0 &&
      t('clients.sessionDetail.timeline.hr.breaks', { count: lane.breakCount }),
    lane.coverage < FULL_COVERAGE &&
      t('clients.sessionDetail.timeline.hr.coverage', { percent: Math.round(lane.coverage * 100) }),
    !isDrawn && t('clients.sessionDetail.timeline.hr.notDrawn'),
  ];
}

/** The pulse in words. It alone distinguishes a refusal of consent from a missing watch. */
export function HrNote(props: HrNoteProps) {
  const { t } = useTranslation();
  const { availability, truncated } = props.track;
  // Every state but 'present' ends here with a single sentence. Only 'withheld' gets the lock and
  // the warning colour, and 'no-window' is respelled to match its translation key.
  if (availability !== 'present') {
    const isWithheld = availability === 'withheld';
    const state = availability === 'no-window' ? 'noWindow' : availability;
    return (
      <p
        className={cn(
          'mt-1 flex items-center gap-1.5 italic',
          isWithheld ? 'text-warning-ink' : 'text-foreground-subtle',
        )}
      >
        <UIcon name={isWithheld ? 'lock' : 'heart'} size={12} />
        {t(`clients.sessionDetail.timeline.hr.state.${state}`)}
      </p>
    );
  }
  const facts = pulseFacts(props, t).filter(Boolean);
  // A present track that is not reduced and has no lane yields no facts, so nothing is rendered.
  // The truncation notice therefore appears only beside at least one fact.
  if (facts.length === 0) return null;
  return (
    <p className="mt-1">
      <span className="mr-2 text-info-ink">
        <UIcon name="heart" size={12} className="mr-1.5 align-[-1px]" />
        {t('clients.sessionDetail.timeline.hr.label')}
      </span>
      {facts.join(' · ')}
      {truncated && (
        <span className="text-warning-ink">
          {' '}
          · {t('clients.sessionDetail.timeline.hr.truncated')}
        </span>
      )}
    </p>
  );
}
