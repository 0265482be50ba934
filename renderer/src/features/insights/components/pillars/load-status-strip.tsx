/*
 * Draws one column per day, scaled to the highest load in the pack, with a caption that counts the
 * days outside their band and those without one. Columns are laid out in a fixed coordinate space
 * that is stretched to the available width.
 */
import type { InsightsBelastungPayload } from '@shared/analytics/belastung';
import { Drawing } from '@/components/charts/drawing/drawing';
import { INK } from '@/components/charts/drawing/ink';
import { useTranslate } from '../../hooks/use-translate';
import { Caption } from '../insights-chrome';

const WIDTH = 100;
const HEIGHT = 24;

/** A column for each day's load. The accent marks the days outside their own band. */
export function LoadStatusStrip({
  pack: { days },
  ariaLabel,
}: {
  pack: Pick<InsightsBelastungPayload, 'days'>;
  ariaLabel: string;
}) {
  const t = useTranslate();
  // The zero keeps an empty list from giving minus infinity.
  const highest = Math.max(0, ...days.map(({ au }) => au));
  const slot = WIDTH / Math.max(1, days.length);
  // A column takes 70 percent of its slot but at least 0.4 units, so long windows stay visible.
  // With 25 days the slot is 4 and the column 2.8; with 200 days the slot is 0.5 and the floor
  // applies.
  const width = Math.max(0.7 * slot, 0.4);
  // False means outside the band and null means there is no band to judge by, so a plain falsy
  // test would mix the two. Load isn't considered, so a day without a column can still count.
  const countOf = (placement: false | null) =>
    days.filter(({ insideBand }) => insideBand === placement).length;
  return (
    <div className="flex flex-col gap-2">
      <Drawing
        width={WIDTH}
        height={HEIGHT}
        preserveAspectRatio="none"
        label={ariaLabel}
        className="h-[4rem] w-full"
      >
        <rect width={WIDTH} height={HEIGHT} fill={INK.track} opacity={0.35} />
        {days.map(({ day, au, insideBand }, index) => {
          // If every load is zero this divides zero by zero, but the check on au below keeps that
          // result from being drawn. A load of 300 under a highest of 600 gives 12 of the 24
          // units.
          const height = (au / highest) * HEIGHT;
          return (
            au > 0 && (
              <rect
                key={day}
                data-mark="load-day"
                x={index * slot + (slot - width) / 2}
                y={HEIGHT - height}
                width={width}
                height={height}
                fill={insideBand === false ? INK.accent : INK.past}
              />
            )
          );
        })}
      </Drawing>
      <Caption>
        <span aria-hidden className="mr-1.5 inline-block size-1.5 bg-accent align-middle" />
        {t('belastung.strip.outside', { count: countOf(false) })}
        {countOf(null) > 0 && ` · ${t('belastung.strip.noBasis', { count: countOf(null) })}`}
      </Caption>
    </div>
  );
}
