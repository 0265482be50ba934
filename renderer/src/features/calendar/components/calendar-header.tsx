/*
 * Draws the bar above the calendar: caption, steps back and forth, view switch, zone note and
 * legend. It keeps no state of its own. Each control builds a whole new CalendarView and passes it
 * to "onChange", and the caller returns it as "view" with a matching "range". The legend takes its
 * icons and colours from the tables CATEGORIES and DAY_TONES, so a change there shows here too.
 */
import { utcMidnight } from '@shared/days/civil-day';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { monthCaption } from '@/components/ui/calendar-names';
import { GlyphButton } from '@/components/ui/glyph-button';
import { Segments } from '@/components/ui/segments';
import { useClockZone, useMachineTimezone } from '@/hooks/use-client-day';
import { cn } from '@/lib/cn';
import { formatDayRange } from '@/lib/period-captions';
import { zoneLabel, zonesBehaveIdentically } from '@/lib/timezones';
import { CATEGORIES, LEGEND_CATEGORIES } from '../lib/calendar-event';
import { stepDay, VIEW_MODES, type ViewMode } from '../lib/calendar-grid';
import type { DayRange } from '../lib/calendar-reads';
import { DAY_TONES } from './day-cell';

/**
 * Selected and shown day are kept apart, because the calendar can move on while no day is
 * selected.
 */
export interface CalendarView {
  readonly mode: ViewMode;
  /** The selected day, whose list is open; empty without one. */
  readonly day: string;
  /** The day whose month or week is shown. */
  readonly shown: string;
}

interface CalendarHeaderProps {
  view: CalendarView;
  /**
   * Has to belong to the same view: outside month mode the caption is made from this range, while
   * in month mode it comes from the shown day.
   */
  range: DayRange;
  today: string;
  clientId: string;
  /**
   * When undefined, the swatch and its period text are left out of the bar.
   */
  timeframe: { start: string; end: string } | undefined;
  onChange: (view: CalendarView) => void;
}

export function CalendarHeader({
  view,
  range,
  today,
  clientId,
  timeframe,
  onChange,
}: CalendarHeaderProps) {
  const { t, i18n } = useTranslation();
  const { language } = i18n;
  const { mode, shown, day } = view;
  // Moving to another period clears the selected day, so no list stays open for a day that may
  // have left the grid. Switching the mode further down does the opposite: it keeps the selection
  // and shows the period around it. With the 1st shown and the 23rd selected, going from month to
  // week brings up the week of the 23rd. With nothing selected, the shown day stays.
  const goTo = (target: string) => onChange({ mode, day: '', shown: target });
  return (
    <>
      <div className="flex flex-wrap items-center gap-2">
        <h3 aria-live="polite" className="min-w-46 font-semibold">
          {mode === 'month'
            ? monthCaption(utcMidnight(shown), language)
            : formatDayRange(range.from, range.to, language)}
        </h3>
        <GlyphButton
          icon="chevron-left"
          label={t('common.pagination.previous')}
          onClick={() => goTo(stepDay(mode, shown, -1))}
        />
        <GlyphButton
          icon="chevron-right"
          label={t('common.pagination.next')}
          onClick={() => goTo(stepDay(mode, shown, 1))}
        />
        <Button type="button" variant="secondary" onClick={() => goTo(today)} className="mr-auto">
          {t('common.today')}
        </Button>
        {timeframe && (
          <span className="mr-2 flex items-center gap-2 text-2xs text-foreground-muted">
            <span className="h-3 w-4 rounded-inner border border-hairline bg-surface-2" />
            {t('common.period')} {formatDayRange(timeframe.start, timeframe.end, language)}
          </span>
        )}
        <Segments
          aria-label={t('common.view')}
          options={VIEW_MODES.map((value) => ({
            value,
            label: t(`clients.calendar.view.${value}`),
          }))}
          value={mode}
          onChange={(next) => onChange({ mode: next, day, shown: day || shown })}
        />
      </div>
      <ZoneNote clientId={clientId} />
      <div className="flex flex-wrap gap-x-3 py-2 text-2xs text-foreground-muted">
        {LEGEND_CATEGORIES.map((category) => (
          <span key={category} className="flex items-center gap-1">
            <UIcon
              name={CATEGORIES[category].icon}
              size={12}
              className={CATEGORIES[category].ink}
            />
            {t(`clients.calendar.category.${category}`)}
          </span>
        ))}
        <span className="ml-auto flex gap-x-3">
          {(['good', 'partial', 'missed', 'excused'] as const).map((tone) => (
            <span key={tone} className="flex items-center gap-1">
              <span className={cn('h-0.5 w-3', DAY_TONES[tone].bar)} />
              <UIcon name={DAY_TONES[tone].icon} size={12} className={DAY_TONES[tone].ink} />
              {t(`clients.calendar.dayTone.${tone}`)}
            </span>
          ))}
        </span>
      </div>
    </>
  );
}

/** Says in whose days the calendar is drawn, where the trainer's are others than the client's. */
function ZoneNote({ clientId }: { clientId: string }) {
  const { t } = useTranslation();
  const own = useMachineTimezone();
  const client = useClockZone(clientId);
  // The zones are compared by how they behave, so two different names alone don't bring up the
  // note. The result is kept until one of the two zones changes.
  const isShared = useMemo(() => zonesBehaveIdentically(client, own), [client, own]);
  if (isShared) return null;
  // The property names are the placeholders of the translated sentence, so they have to match it.
  const zones = { client: zoneLabel(client), own: zoneLabel(own) };
  return (
    <p className="pt-2 text-2xs text-foreground-muted">{t('clients.calendar.zones', zones)}</p>
  );
}
