/** The parts that every card of the pack is made of. */
import { Fragment, type ReactNode, useId } from 'react';
import { TrackBar } from '@/components/charts';
import { Badge, UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';
import { useTranslate } from '../hooks/use-translate';
import { percent } from '../lib/pack-format';

/** Cards in reading order, in as many columns as fit. `narrow` is for cards without wide tables. */
export function CardGrid({ narrow, children }: { narrow?: boolean; children: ReactNode }) {
  return (
    <div
      className={cn(
        // A card that follows a wide one may stand beside the card before it.
        'grid grid-flow-dense items-start gap-8',
        narrow
          ? 'grid-cols-[repeat(auto-fit,minmax(min(270px,100%),1fr))] *:only:max-w-80'
          : 'grid-cols-[repeat(auto-fill,minmax(min(490px,100%),1fr))]',
      )}
    >
      {children}
    </div>
  );
}

interface CardProps {
  title: string;
  hint?: string | false | undefined;
  /** Marks figures that the server computes once a night. */
  source?: 'rollup';
  /** Takes the whole row, for a table of many columns. */
  wide?: boolean;
  children: ReactNode;
}

export function Card({ title, hint, source, wide, children }: CardProps) {
  const t = useTranslate();
  const titleId = useId();
  return (
    <section
      aria-labelledby={titleId}
      className={cn('flex min-w-0 flex-col gap-3', wide && 'col-span-full max-w-rows')}
    >
      <header className="flex flex-wrap items-baseline gap-x-2">
        <h3 id={titleId} className="font-semibold">
          {title}
        </h3>
        {hint && <Caption>{hint}</Caption>}
        {source && (
          <span title={t('rollupHint')}>
            <Badge variant="secondary">{t(source)}</Badge>
          </span>
        )}
      </header>
      {children}
    </section>
  );
}

export function Caption({ children }: { children: ReactNode }) {
  return <p className="text-2xs text-foreground-subtle empty:hidden">{children}</p>;
}

/** Gauges and stats side by side. */
export function Figures({ children }: { children: ReactNode }) {
  return <div className="flex flex-wrap items-start gap-x-8 gap-y-3">{children}</div>;
}

interface StatProps {
  label: string;
  value: string;
  /** What the figure is based on. */
  basis?: string | null | undefined;
}

export function Stat({ label, value, basis }: StatProps) {
  return (
    <dl>
      <dt className="text-2xs text-foreground-muted">{label}</dt>
      <dd className="figures font-semibold text-base">{value}</dd>
      {basis && <dd className="text-2xs text-foreground-subtle">{basis}</dd>}
    </dl>
  );
}

interface BarListProps {
  caption?: string;
  bars: readonly {
    readonly id: string | number;
    readonly label: string;
    readonly value: number | null;
  }[];
  /** The value of a full bar. */
  max?: number;
  format?: (value: number | null) => string;
}

/** A bar between the label and the figure of each value; nothing without any. */
export function BarList({ caption, bars, max = 100, format = percent }: BarListProps) {
  if (bars.length === 0) return null;
  return (
    <div className="min-w-56 grow">
      {caption && <Caption>{caption}</Caption>}
      <div className="grid grid-cols-[fit-content(40%)_1fr_auto] items-center gap-x-3 gap-y-1">
        {bars.map(({ id, label, value }) => (
          <Fragment key={id}>
            <span title={label} className="truncate text-foreground-muted">
              {label}
            </span>
            <TrackBar
              height={4}
              fraction={value === null ? null : Math.abs(value) / max}
              ariaLabel={`${label}: ${format(value)}`}
            />
            <span className="figures whitespace-nowrap text-right">{format(value)}</span>
          </Fragment>
        ))}
      </div>
    </div>
  );
}

export function ConsentNotice({ title, description }: { title: string; description: string }) {
  return (
    <div className="flex gap-2">
      <UIcon name="shield" className="mt-0.5 shrink-0 text-foreground-subtle" />
      <div>
        <p className="font-medium">{title}</p>
        <p className="text-foreground-muted">{description}</p>
      </div>
    </div>
  );
}
