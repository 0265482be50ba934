/*
 * Shows a button that unfolds a line for one day of one feature: the date, a badge and note for
 * its exception, and the ways to change it or to enter a holiday. `Toolbar` holds a `view` that
 * decides which form is open, and the looked-up exception follows from the feature and the shown
 * date. Changes of day and the step into holiday mode pass through the draft guard, which can ask
 * before an unsaved day form is lost. The calendar can open a day from outside through the same
 * path.
 */
import type { DayOverrideFeature } from '@shared/contracts/day-overrides';
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { Badge, Button, ErrorState, Input, UIcon } from '@/components/ui';
import { useActorScope } from '@/hooks/use-actor-scope';
import type { useCalendarNavigation } from '@/hooks/use-calendar-navigation';
import { useChosenDay } from '@/hooks/use-client-day';
import { focusForm } from '@/hooks/use-editor-focus';
import { isWholeDay } from '@/lib/editors/unreadable-entry';
import { isFocusFree } from '@/lib/input/focus-place';
import { useDayOverrides } from '../hooks/use-day-overrides';
import { useDraftGuard } from '../hooks/use-draft-guard';
import { useOverrideState } from '../hooks/use-override-state';
import { DAY_OVERRIDES_UI_ENABLED } from '../lib/ui-switch';
import { DayOverridePanel, type DayOverridePanelProps } from './day-override-panel';
import { VacationModePanel } from './vacation-mode-panel';

/**
 * Badge colour for a state. The keys must cover what `useOverrideState` can return, since the
 * badge looks its variant up by it.
 */
const TONES = {
  skip: 'warning',
  replace: 'info',
  gone: 'danger',
  note: 'default',
  adjusted: 'default',
} as const;

export interface FeatureOverrideToolbarProps {
  feature: DayOverrideFeature;
  clientContractId: string | null;
  /**
   * Stands in the change button in place of the translated name of the feature.
   */
  featureLabel?: string;
  replacePicker?: DayOverridePanelProps['replacePicker'];
  /** Which day's exception the calendar asks to see here. */
  calendar?: ReturnType<typeof useCalendarNavigation>;
  /** What stands before it in its line. */
  children?: ReactNode;
}

/** Starts as a single button. Folding it again keeps the draft. */
export function FeatureOverrideToolbar(props: FeatureOverrideToolbarProps) {
  const scope = useActorScope();
  // The key mounts a new toolbar when the signed-in scope or the contract changes. Without it the
  // chosen day, the open form and its draft would carry over to another client. With the switch
  // off, just the neighbouring content is left.
  return DAY_OVERRIDES_UI_ENABLED ? (
    <Toolbar key={scope + props.clientContractId} {...props} />
  ) : (
    props.children
  );
}

function Toolbar({
  feature,
  clientContractId,
  featureLabel,
  replacePicker,
  calendar,
  children,
}: FeatureOverrideToolbarProps) {
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  const { lookup, today, isLoading, error, refetch } = useDayOverrides({ clientContractId });
  // `idle` shows the day line alone, `day` adds the form below it, and `vacation` puts the holiday
  // form in place of the line.
  const [view, setView] = useState<'idle' | 'day' | 'vacation'>('idle');
  // The second argument holds the chosen day while its form is open, so that the form does not
  // slip to another date when the client's day changes at midnight.
  const [date, choose] = useChosenDay(today, view === 'day');
  // The day panel reports its draft through `guard.control`, `guard.leave` runs a step or asks
  // first, and `guard.dialog` is that question. All three must stay connected for the guard to
  // work.
  const guard = useDraftGuard();
  const override = lookup(feature, date);
  const state = useOverrideState(override);
  const dayField = useRef<HTMLInputElement>(null);
  const form = useRef<HTMLDivElement>(null);
  // A hidden field cannot take the focus, so the unfolding must reach the page before `focus` is
  // called. When folding, the call has no effect and the focus stays on the button.
  function toggle(): void {
    flushSync(() => setOpen(!isOpen));
    dayField.current?.focus();
  }
  // Sets day and view together, so entering a date is enough to open its form.
  function edit(day: string): void {
    choose(day);
    setView('day');
  }
  /** Back to the day: a training that is skipped often moves to another. */
  function close(): void {
    // The form has to be gone, and after a holiday the day line has to be visible again, before
    // the focus can move to its field.
    flushSync(() => setView('idle'));
    if (isFocusFree()) dayField.current?.focus();
  }
  const { navigation, clear } = calendar ?? {};
  // An effect event reads the current `view` and guard without making them dependencies. Otherwise
  // the effect below would run again whenever the view changed and could repeat the jump.
  const show = useEffectEvent((day: string) => {
    setOpen(true);
    // A holiday that is being typed stays.
    if (view !== 'vacation') guard.leave(() => edit(day));
  });
  // Takes a request of the calendar once: shows the day, then clears the request. It is cleared as
  // well when a holiday form stays open and the day is not shown.
  useEffect(() => {
    if (!navigation) return;
    show(navigation.date);
    clear?.();
  }, [navigation, clear]);

  return (
    <div>
      <div className="flex items-center gap-4">
        {children}
        <Button variant="ghost" size="sm" aria-expanded={isOpen} onClick={toggle} className="-ml-2">
          <UIcon name="calendar" size={14} />
          {t('workouts.overrides.title')}
        </Button>
      </div>
      <div hidden={!isOpen} className="pt-2">
        {view === 'vacation' && (
          <VacationModePanel
            clientContractId={clientContractId}
            defaultStart={date}
            defaultEnd=""
            onSaved={(_, firstDay) => choose(firstDay)}
            onClose={close}
          />
        )}
        <div hidden={view === 'vacation'} className="flex flex-wrap items-center gap-2">
          <div className="w-40">
            <Input
              ref={dayField}
              type="date"
              aria-label={t('common.day')}
              value={date}
              onChange={({ target: { value } }) => guard.leave(() => edit(value))}
            />
          </div>
          <Button
            variant="secondary"
            disabled={!isWholeDay(date)}
            onClick={() => {
              // The panel is mounted by this update. Without `flushSync` the query below would
              // find no form on the first click, and the focus would have nowhere to go.
              flushSync(() => edit(date));
              focusForm(form.current?.querySelector('form') ?? null);
            }}
          >
            {t('workouts.overrides.change', {
              feature: featureLabel ?? t(`workouts.overrides.feature.${feature}`),
            })}
          </Button>
          <Button variant="ghost" onClick={() => guard.leave(() => setView('vacation'))}>
            <UIcon name="calendar-minus" size={14} />
            {t('workouts.vacation.title')}
          </Button>
          {state && <Badge variant={TONES[state]}>{t(`workouts.overrides.state.${state}`)}</Badge>}
          <span className="min-w-0 flex-1 truncate text-foreground-muted">{override?.note}</span>
        </div>
        {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
        <div ref={form}>
          {view === 'day' && isWholeDay(date) && (
            <DayOverridePanel
              date={date}
              feature={feature}
              clientContractId={clientContractId}
              existingOverrideId={override?.id}
              initial={override}
              readBlocked={isLoading || error !== null}
              draftControlRef={guard.control}
              replacePicker={replacePicker}
              onClose={close}
            />
          )}
        </div>
        {guard.dialog}
      </div>
    </div>
  );
}
