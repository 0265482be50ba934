/*
 * Shows a client's calendar as a grid of days with a summary after each week, the agenda of the
 * selected day and a floating layer for details or a day's full list. Mode and shown day fix both
 * the rows drawn and the range loaded; the events come back by day key and feed cells, summaries,
 * agenda and layer alike. What is pressed changes the selection or the layer, and the layer closes
 * before the grid under it changes.
 */
import { isoMonday } from '@shared/days/civil-day';
import { useRef, useState } from 'react';
import { ReadView } from '@/components/read-view';
import { ErrorState } from '@/components/ui';
import type { PanelProps } from '@/features/contribution';
import { useWorkspaceContract } from '@/hooks/use-client-contracts';
import { useChosenDay, useLocalToday } from '@/hooks/use-client-day';
import { useClientSetupIntent, useOncePerRequest } from '@/hooks/use-client-setup-intent';
import { afterPaint } from '@/lib/after-paint';
import { reveal } from '@/lib/input/reveal';
import { CalendarHeader, type CalendarView } from '../components/calendar-header';
import { CalendarLayer, type Layer } from '../components/calendar-layer';
import { CalendarWeeks } from '../components/calendar-weeks';
import { DayAgenda } from '../components/day-agenda';
import { DayCell } from '../components/day-cell';
import type { ChipActions } from '../components/event-chip';
import { WeekSummaryRow } from '../components/week-summary-row';
import { useChosenWindow } from '../hooks/use-calendar-periods';
import { useClientCalendar, usePrepareAdjacentGrids } from '../hooks/use-client-calendar';
import { useEventLinks } from '../hooks/use-event-links';
import { chipLimitFor, gridRange, gridRows, type ViewMode } from '../lib/calendar-grid';

/**
 * The calendar is built inside the read of the contracts, as its links, timeframe and setup
 * request depend on the contract. Without one, contractId is null.
 */
export function ClientCalendarPanel({ clientId }: PanelProps) {
  const { contract, contracts } = useWorkspaceContract(clientId);
  return (
    <ReadView read={contracts}>
      {() => <Calendar clientId={clientId} contractId={contract?.id ?? null} />}
    </ReadView>
  );
}

function Calendar({ clientId, contractId }: { clientId: string; contractId: string | null }) {
  const localToday = useLocalToday();
  const [mode, setMode] = useState<ViewMode>('week');
  // An empty string means that no day is selected. Pressing the selected day again returns to it,
  // which closes the agenda.
  const [pressed, select] = useChosenDay('');
  // The day around which the grid is laid out, kept apart from the selection: selecting a day
  // doesn't move the grid.
  const [shown, setShown] = useChosenDay(localToday);
  // In day mode the shown day counts as selected whatever was pressed, so its agenda is open
  // without a press.
  const selected = mode === 'day' ? shown : pressed;
  const view: CalendarView = { mode, day: selected, shown };
  // The three parts of the view are set together, so no render sees a new mode with an old day.
  function setView(next: CalendarView): void {
    setMode(next.mode);
    select(next.day);
    setShown(next.shown);
  }
  // A setup request may name a day: that day is then selected and shown in the current mode.
  // Without one, the selection is cleared and the grid goes to today.
  const setup = useClientSetupIntent('calendar', clientId, contractId);
  useOncePerRequest(setup, ({ startDate = '' }) =>
    setView({ mode, day: startDate, shown: startDate || localToday }),
  );
  const panelRef = useRef<HTMLDivElement>(null);
  // Looks the cell up at the time of the call, by its day key, because the cells change with the
  // view.
  const revealToday = () => reveal(panelRef.current?.querySelector(`[data-day="${localToday}"]`));
  const [layer, setLayer] = useState<Layer>();
  // The Monday is worked out from the row's first day, so it also fits a row that doesn't begin on
  // one. It is what the selected day's Monday is compared with to place the agenda under the right
  // week.
  const weeks = gridRows(mode, shown).map((row) => ({
    monday: isoMonday(row[0] ?? shown),
    days: row,
  }));
  // Comes from the same mode and day as the rows; if the two drifted apart, cells would be drawn
  // for days that were never asked for.
  const range = gridRange(mode, shown);
  const { days, today, error, refetch, reschedule, prepare } = useClientCalendar(clientId, range);
  // Neighbouring grids are prepared once the days of this one are there, so they don't compete
  // with its own loading.
  usePrepareAdjacentGrids(mode, shown, days && prepare);
  const timeframe = useChosenWindow(clientId, contractId);
  const linksOf = useEventLinks(clientId, contractId, today);

  const closeLayer = () => setLayer(undefined);
  // Shared by the cells and the layer, so a chip acts alike in the grid and in the list of a day.
  const actions: ChipActions = {
    // A row of the day's list goes away with it, so its detail attaches to the list's own anchor.
    onDetail: ({ id, dayKey }, chip) =>
      setLayer({
        day: dayKey,
        eventId: id,
        anchor: layer && chip.closest('[role="dialog"]') ? layer.anchor : chip,
      }),
    // An event with a tab of its own opens it, and the layer closes first; one without falls back
    // to its detail.
    onOpen(event, chip) {
      const { tab } = linksOf(event);
      if (!tab) return actions.onDetail(event, chip);
      closeLayer();
      tab.open();
    },
  };
  return (
    <div ref={panelRef} aria-busy={!days && !error} className="contain-inline-size">
      <CalendarHeader
        view={view}
        range={range}
        today={localToday}
        clientId={clientId}
        timeframe={timeframe}
        onChange={(next) => {
          // The layer hangs on an element of the old grid, so it goes first. Revealing today waits
          // until after the paint, as its cell may not exist before the new view is drawn.
          closeLayer();
          setView(next);
          if (next.shown === localToday) afterPaint(revealToday);
        }}
      />
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} className="mb-2" />}
      <CalendarWeeks
        weeks={weeks}
        cellOf={(day) => (
          <DayCell
            key={day}
            day={day}
            content={days?.get(day)}
            mode={mode}
            isToday={day === localToday}
            isSelected={day === selected}
            isOutsideMonth={mode === 'month' && day.slice(0, 7) !== shown.slice(0, 7)}
            inTimeframe={timeframe !== undefined && timeframe.start <= day && day <= timeframe.end}
            isOverflowOpen={layer?.day === day && !layer.eventId}
            actions={actions}
            onSelect={() => select(day === selected ? '' : day)}
            onShowMore={(anchor) => {
              // A layer without an eventId stands for the day's whole list, which is also how
              // isOverflowOpen tells it from a detail. The day is selected outright, not toggled,
              // so the agenda stays open if it already was.
              select(day);
              setLayer({ day, anchor });
            }}
          />
        )}
        summaryOf={(monday) => (
          <>
            <WeekSummaryRow clientId={clientId} range={range} monday={monday} days={days} />
            {days && selected && isoMonday(selected) === monday && (
              // Scrolling holds on to the weeks: one that is pressed below stays in sight as this closes.
              <div className="py-6 [overflow-anchor:none]">
                {/* In a low window, the list would open out of sight. */}
                {mode !== 'day' && <div ref={reveal} className="scroll-mb-16" />}
                <DayAgenda
                  clientId={clientId}
                  day={selected}
                  events={days.get(selected)?.events ?? []}
                  linksOf={linksOf}
                />
              </div>
            )}
          </>
        )}
        onDragStart={closeLayer}
        onMove={reschedule}
      />
      {layer && days && (
        <CalendarLayer
          key={layer.eventId ?? layer.day}
          layer={layer}
          events={days.get(layer.day)?.events ?? []}
          chipLimit={chipLimitFor(mode)}
          clientId={clientId}
          actions={actions}
          linksOf={linksOf}
          onClose={closeLayer}
        />
      )}
    </div>
  );
}
