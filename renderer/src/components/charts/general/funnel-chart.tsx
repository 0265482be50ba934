/*
 * Stacks stages from top to bottom, each with its count and label over a tinted shape that narrows
 * towards the width of the following stage. FunnelChart scales the widths to the largest value and
 * looks one stage ahead, both for the lower edge of the shape and for the percentage that
 * Conversion prints between two stages.
 */
import { Fragment } from 'react';
import { formatNumber } from '@/lib/format';
import { keyedBy } from '@/lib/keyed-by';
import { Drawing } from '../drawing/drawing';

/**
 * Matches the 1rem height of Conversion at a root font size of 16 pixels; change the two together.
 */
const CONVERSION_ROOM = 16;

export interface FunnelStage {
  readonly label: string;
  readonly value: number;
  readonly color: string;
}

export interface FunnelChartProps {
  /** The top one first. */
  stages: readonly FunnelStage[];
  height?: number;
  showConversion?: boolean;
  className?: string;
}

/** Widths in percent, centred. */
const trapezoid = (top: number, bottom: number): string =>
  `polygon(${50 - top / 2}% 0, ${50 + top / 2}% 0, ${50 + bottom / 2}% 100%, ${50 - bottom / 2}% 100%)`;

/** Stages that narrow to the next one, with the share that gets there. */
export function FunnelChart(props: FunnelChartProps) {
  const { stages, height = 280, showConversion = true, className } = props;
  if (stages.length === 0) return null;
  // The largest need not be the first stage. The floor of 1 keeps the division valid when no stage
  // holds anything.
  const largest = Math.max(1, ...stages.map(({ value }) => value));
  const widthOf = (value: number) => Math.max(0, (value / largest) * 100);

  return (
    <div className={className}>
      {keyedBy(stages, (stage) => stage.label).map(({ key, label, value, color }, index) => {
        // Undefined for the last stage, which then uses its own value for both edges and becomes a
        // rectangle.
        const next = stages[index + 1];
        // Room for the conversion line comes out of the stage above it. At height 280, three
        // stages get 77.33, 77.33 and 93.33 pixels, and two lines of 16 make up the rest.
        const leadsOn = showConversion && next !== undefined;
        // Values 100, 50 and 0 give widths of 100, 50 and 0 percent: a trapezoid, then a triangle,
        // then no shape. A stage of 0 also gets no percentage below it, as that would divide by
        // zero.
        return (
          <Fragment key={key}>
            <div
              className="relative flex flex-col items-center justify-center"
              style={{ height: height / stages.length - (leadsOn ? CONVERSION_ROOM : 0) }}
            >
              {value > 0 && (
                <div
                  data-mark="funnel-shape"
                  className="absolute inset-0 opacity-18 transition-[clip-path] duration-500"
                  style={{
                    background: color,
                    clipPath: trapezoid(widthOf(value), widthOf(next?.value ?? value)),
                  }}
                />
              )}
              <span className="figures relative font-semibold">{formatNumber(value, 0)}</span>
              <span className="relative text-2xs text-foreground-muted">{label}</span>
            </div>
            {leadsOn && value > 0 && <Conversion percent={(next.value / value) * 100} />}
          </Fragment>
        );
      })}
    </div>
  );
}

/**
 * The percentage is relative to the stage directly above, not to the first one, and is rounded to
 * a whole number.
 */
function Conversion({ percent }: { percent: number }) {
  return (
    <div
      data-mark="funnel-conversion"
      className="figures flex h-[1rem] items-center justify-center gap-1 text-4xs text-foreground-muted"
    >
      <Drawing width={10} height={8}>
        <polygon points="5,0 10,8 0,8" fill="currentColor" opacity={0.3} />
      </Drawing>
      {formatNumber(percent, 0)}%
    </div>
  );
}
