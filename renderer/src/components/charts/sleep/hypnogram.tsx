/*
 * Draws one night as rows of coloured bands, one row for each sleep stage, above a rule with a dot
 * at each full hour. The measured width fixes a gutter and a single time scale, and every segment
 * and dot gets its place through that scale. Segments of the same stage are joined into one path.
 * The clock and stage texts come from the caller.
 */
import { clamp } from '@shared/core/numbers';
import { HOUR_MS } from '@shared/days/civil-day';
import { useMeasuredWidth } from '@/hooks/use-measured-width';
import { GutterLabel, gutterFor, X_LABELS_HEIGHT } from '../drawing/axes';
import { linearScale } from '../drawing/coordinates';
import { Drawing, MEASURED_BOX } from '../drawing/drawing';
import { INK, STROKE } from '../drawing/ink';
import { Label, TEXT_MIDDLE } from '../drawing/label';
import { SLEEP_STAGE_COLOR, type SleepStage } from './sleep-stages';

/** From the top: the deeper the sleep, the lower its level. */
const LEVELS: readonly SleepStage[] = ['awake', 'rem', 'light', 'deep'];
const LEVEL_H = 20;
/**
 * With four levels of 20 the rule lies at 4 * 20 + 4 = 84, so 4 units stay free under the lowest
 * band.
 */
const RULE_Y = LEVELS.length * LEVEL_H + 4;
const HEIGHT = RULE_Y + X_LABELS_HEIGHT;
const PAD_RIGHT = 4;

export interface HypnogramSegment {
  readonly stage: SleepStage;
  readonly fromMs: number;
  readonly toMs: number;
}

export interface HypnogramProps {
  segments: readonly HypnogramSegment[];
  startMs: number;
  endMs: number;
  formatClock: (ms: number) => string;
  stageLabel: (stage: SleepStage) => string;
  ariaLabel: string;
}

/** On the viewer's clock, which in some zones is half an hour off the others. */
function fullHoursBetween(startMs: number, endMs: number): number[] {
  // Going back to the full hour and adding one means the start itself never gets a dot: 22:30 and
  // 22:00 both give 23:00.
  const first = new Date(startMs).setMinutes(0, 0, 0) + HOUR_MS;
  // The end is left out as well: from 23:00 to 01:00 the length is 2, for 23:00 and 00:00. A night
  // that ends before its first full hour has none.
  const length = Math.max(0, Math.ceil((endMs - first) / HOUR_MS));
  return Array.from({ length }, (_, index) => first + index * HOUR_MS);
}

/** One night's stages over the clock. Bands, not a line: nothing is between two stages. */
export function Hypnogram(props: HypnogramProps) {
  const { segments, startMs, endMs, formatClock, stageLabel, ariaLabel } = props;
  const [ref, width] = useMeasuredWidth();
  // This return has to stay below the hook, since React needs the same hooks in each render, also
  // when the segments run out.
  if (segments.length === 0) return null;

  // Long stage names may take at most a third of the width, so the bands keep room in a narrow
  // chart.
  const left = Math.min(gutterFor(LEVELS.map((stage) => stageLabel(stage))), width / 3);
  const right = width - PAD_RIGHT;
  const scale = linearScale({ min: startMs, max: endMs }, left, right);
  // Cuts off what a segment has before the start or after the end of the night.
  const x = (ms: number) => clamp(scale(ms), left, right);
  const band = ({ fromMs, toMs }: HypnogramSegment, top: number) => {
    // A very short segment still gets a width of 1, or it would vanish.
    const length = Math.max(1, x(toMs) - x(fromMs)).toFixed(1);
    return `M${x(fromMs).toFixed(1)},${top}h${length}v${LEVEL_H}h-${length}z`;
  };

  return (
    <div ref={ref} className={MEASURED_BOX}>
      <Drawing width={width} height={HEIGHT} label={ariaLabel}>
        {LEVELS.map((stage, level) => {
          const top = level * LEVEL_H;
          const own = segments.filter((segment) => segment.stage === stage);
          return (
            <g key={stage}>
              <GutterLabel left={left} y={top + LEVEL_H / 2} text={stageLabel(stage)} />
              {own.length > 0 && (
                <path
                  data-mark={`hypnogram-${stage}`}
                  d={own.map((segment) => band(segment, top)).join('')}
                  fill={SLEEP_STAGE_COLOR[stage]}
                />
              )}
            </g>
          );
        })}
        <line x1={left} x2={right} y1={RULE_Y} y2={RULE_Y} {...STROKE.grid} />
        {fullHoursBetween(startMs, endMs).map((ms) => (
          <circle key={ms} data-mark="hour-dot" cx={x(ms)} cy={RULE_Y} r={1.5} fill={INK.subtle} />
        ))}
        <Label x={left} y={HEIGHT - TEXT_MIDDLE} textAnchor="start">
          {formatClock(startMs)}
        </Label>
        <Label x={right} y={HEIGHT - TEXT_MIDDLE} textAnchor="end">
          {formatClock(endMs)}
        </Label>
      </Drawing>
    </div>
  );
}
