/*
 * Lets the user choose a timeframe from rolling presets, a menu of phases or a calendar for a
 * custom range. All three controls read the same `selection` and report a complete new one through
 * `onChange`, so the choice itself is owned by the caller. Local state covers only the open menu
 * and a range that is still being picked. The caption shows the resolved days passed in as
 * `window` and does not work them out from the selection.
 */
import type { PhaseOption } from '@shared/activity/comparison-rail';
import type { TimeframePreset, TimeframeSelection } from '@shared/days/timeframe';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { ContextMenu } from '@/components/ui/context-menu';
import { DateRangeCalendar } from '@/components/ui/date-range-calendar';
import type { DayRange } from '@/components/ui/date-range-calendar-logic';
import { PopoverCard } from '@/components/ui/popover-card';
import { Segments } from '@/components/ui/segments';
import { cn } from '@/lib/cn';
import { formatPastDay } from '@/lib/format/dates';
import { formatDayRange } from '@/lib/period-captions';
import { emptyWindowText } from '../lib/timeframe-window';

/**
 * Only these presets get a segment. With 'phase' or 'custom' selected no option has the
 * selection's value, and the matching button beside them takes the secondary variant.
 */
const ROLLING_PRESETS = ['7d', '4w', '3m'] as const;

export interface TimeframeScoperProps {
  selection: TimeframeSelection;
  onChange: (next: TimeframeSelection) => void;
  phases: readonly PhaseOption[];
  /** The days that the main process resolved the selection to; null until they arrive. */
  window: { readonly start: string; readonly end: string } | null;
  className?: string;
}

/**
 * The `window` prop hides the browser's global of that name throughout this component, in `typeof
 * window` too.
 */
export function TimeframeScoper({
  selection,
  onChange,
  phases,
  window,
  className,
}: TimeframeScoperProps) {
  const { t, i18n } = useTranslation();
  // An empty window arrives with its start after its end, such as 2026-08-10 to 2026-08-09. It
  // gets a text that depends on its start, as a range would run backwards. Comparing the strings
  // works because ISO days sort in date order.
  const caption = ({ start, end }: NonNullable<typeof window>) =>
    start > end ? t(emptyWindowText({ start })) : formatDayRange(start, end, i18n.language);
  return (
    <div className={cn('flex flex-col items-end gap-1', className)}>
      <div className="flex items-center gap-1">
        <Segments<TimeframePreset>
          aria-label={t('common.period')}
          options={ROLLING_PRESETS.map((value) => ({
            value,
            label: t(`clients.cockpit.timeframe.${value}`),
          }))}
          value={selection.preset}
          onChange={(preset) => onChange({ preset })}
          className="whitespace-nowrap"
        />
        <PhaseMenu selection={selection} onChange={onChange} phases={phases} />
        <CustomRange selection={selection} onChange={onChange} />
      </div>
      <p data-timeframe-caption className="figures h-4 text-2xs text-foreground-subtle">
        {window && caption(window)}
      </p>
    </div>
  );
}

type ChoiceProps = Pick<TimeframeScoperProps, 'selection' | 'onChange'>;

/**
 * Shows the chosen phase's name on the button. The general label stands in when no phase is
 * chosen, when its id is not among `phases`, or when its name is empty, which is why `||` is used
 * and not `??`. Without phases the button is disabled, so the menu is not opened with an empty
 * group.
 */
function PhaseMenu({
  selection,
  onChange,
  phases,
}: ChoiceProps & Pick<TimeframeScoperProps, 'phases'>) {
  const { t } = useTranslation();
  // Serves as open state and position in one: undefined means closed.
  const [at, setAt] = useState<{ x: number; y: number }>();
  const label = t('clients.cockpit.timeframe.phase');
  // A phase without an end date is open-ended and reads "from" its start day.
  const daysOf = ({ start_date, end_date }: PhaseOption) =>
    end_date
      ? `${formatPastDay(start_date)} – ${formatPastDay(end_date)}`
      : t('clients.cockpit.timeframe.from', { day: formatPastDay(start_date) });
  return (
    <>
      <Button
        type="button"
        variant={selection.preset === 'phase' ? 'secondary' : 'ghost'}
        disabled={phases.length === 0}
        aria-haspopup="menu"
        aria-expanded={at !== undefined}
        onClick={({ currentTarget }) => {
          // `currentTarget` is the button even if the click lands on the text or the icon inside
          // it, so the menu lines up with the button's lower left corner. The coordinates are
          // relative to the viewport.
          const { left, bottom } = currentTarget.getBoundingClientRect();
          setAt({ x: left, y: bottom });
        }}
      >
        <span className="max-w-36 truncate">
          {phases.find(({ id }) => id === selection.phaseId)?.name || label}
        </span>
        <UIcon name="chevron-down" size={14} />
      </Button>
      {at && (
        <ContextMenu
          at={at}
          aria-label={label}
          onClose={() => setAt(undefined)}
          groups={[
            phases.map((phase) => ({
              label: `${phase.name || label} · ${daysOf(phase)}`,
              // Passes on the phase's id without its days, which come back resolved through
              // `window`.
              onSelect: () => onChange({ preset: 'phase', phaseId: phase.id }),
            })),
          ]}
        />
      )}
    </>
  );
}

/**
 * Keeps a draft apart from the selection, so that a range with one end missing does not reach
 * `onChange`.
 */
function CustomRange({ selection, onChange }: ChoiceProps) {
  const { t, i18n } = useTranslation();
  const anchorRef = useRef<HTMLButtonElement>(null);
  // Null means closed. An open calendar with nothing picked is an object whose two ends are null,
  // so the two states stay distinct. Opening copies the ends from the selection, and closing drops
  // whatever was half picked.
  const [draft, setDraft] = useState<DayRange | null>(null);
  const isOpen = draft !== null;
  const close = () => setDraft(null);

  // Runs on each change in the calendar. A draft such as from 2026-08-03 with `to` still null is
  // only stored, and the popover stays open for the other end. Once both ends are there, the range
  // goes to the caller and the popover closes.
  const pick = ({ from, to }: DayRange) => {
    if (!from || !to) return setDraft({ from, to });
    onChange({ preset: 'custom', from, to });
    close();
  };
  return (
    <>
      <Button
        ref={anchorRef}
        type="button"
        variant={selection.preset === 'custom' ? 'secondary' : 'ghost'}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() =>
          setDraft(isOpen ? null : { from: selection.from ?? null, to: selection.to ?? null })
        }
      >
        <UIcon name="calendar" size={14} />
        {t('clients.cockpit.timeframe.custom')}
      </Button>
      {draft && (
        <PopoverCard
          anchorRef={anchorRef}
          onClose={close}
          aria-label={t('common.dateRange.title')}
          className="w-68 p-3"
        >
          <div ref={focusEntryDay}>
            <DateRangeCalendar value={draft} onChange={pick} locale={i18n.language} />
          </div>
        </PopoverCard>
      )}
    </>
  );
}

/**
 * Being defined once outside the component, this ref callback keeps its identity, so React calls
 * it when the wrapper mounts and with null when it unmounts. An inline function would run again
 * after each render and pull the focus back while the user is picking. It focuses the day that is
 * in the tab order.
 */
const focusEntryDay = (calendar: HTMLElement | null) =>
  calendar?.querySelector<HTMLElement>('[data-day][tabindex="0"]')?.focus({ preventScroll: true });
