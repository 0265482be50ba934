/*
 * Edits a recurrence rule held as text by the caller. `useRuleDraft` turns that text into a rule
 * for the controls; they send changes back through `edit`, or through `show` when just the
 * controls should change. The summary and the preview are drawn from the same draft, so they
 * follow each edit. The time of day bypasses the draft and goes straight to its own callback.
 */
import { useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useLocalToday } from '@/hooks/use-client-day';
import { cn } from '@/lib/cn';
import {
  buildRRuleString,
  describeRRuleStateI18n,
  dtstartFromDay,
  getUpcomingOccurrences,
  nominalDayKey,
  type RRuleState,
} from '@/lib/rrule/rrule-utils';
import { Button } from '../button';
import { UIcon } from '../uicon';
import { PresetChips } from './preset-chips';
import { Rhythm } from './rhythm';
import { changeEnd } from './rule-edits';
import { SeriesEnd } from './series-end';
import { TimeOfDay } from './time-of-day';
import { UpcomingChips } from './upcoming-chips';
import { useRuleDraft } from './use-rule-draft';

export interface RRuleEditorProps {
  /** Empty: nothing recurs. */
  value: string;
  /**
   * Gets the text of the whole rule, or an empty one when "None" is pressed.
   */
  onChange: (value: string) => void;
  /**
   * Hides the controls of the end, not the end itself: the preview still stops where the rule
   * does.
   */
  showEnd?: boolean;
  /** Whatever is edited has a rhythm, so there is no "None". */
  required?: boolean;
  /**
   * Tightens the gaps between the sections; the controls stay the same.
   */
  compact?: boolean;
  /** The day that the next dates count from, as in `RRuleViewer`; today when absent. */
  dtstart?: string | Date | null;
  /** The last day of the plan or habit that the rule belongs to: no date comes after it. */
  lastDay?: string | null;
  /** Fixed ones, in words: what there is without a rule. */
  dates?: string;
  /** `HH:MM`, kept beside the rule. */
  scheduledTime?: string | null;
  /** The time of day can be edited only when the caller handles it. */
  onScheduledTimeChange?: (time: string | null) => void;
  /** Begins as its summary and opens on demand. */
  collapsible?: boolean;
  className?: string;
}

/**
 * How many dates the preview asks for, before those past the last day are dropped.
 */
const PREVIEWED = 5;

export function RRuleEditor({
  value,
  onChange,
  showEnd = true,
  required = false,
  compact = false,
  dtstart,
  lastDay,
  dates,
  scheduledTime,
  onScheduledTimeChange,
  collapsible = true,
  className,
}: RRuleEditorProps) {
  const { t } = useTranslation();
  const bodyId = useId();
  // Read on the first render alone. Without `collapsible` there is no button to open the body, so
  // it has to start open.
  const [open, setOpen] = useState(!collapsible);
  const { rule, edit, show } = useRuleDraft(value, onChange);
  // Comes from a hook rather than from the clock during render, so that an editor left open past
  // midnight moves on to the new day.
  const today = dtstartFromDay(useLocalToday());
  // The start of the series, which may lie in the past. `SeriesEnd` is told that the series has
  // begun when this is before today.
  const anchor = dtstart ? dtstartFromDay(dtstart) : today;
  // Shown in one place: beside the toggle when collapsible, otherwise at the bottom above the
  // preview. `||` makes empty `dates` fall back to the general text too.
  const summary = (
    <p className="min-w-0 flex-1 font-medium">
      {rule ? describeRRuleStateI18n(rule, t, dtstart, lastDay) : dates || t('rrule.noRecurrence')}
    </p>
  );

  return (
    <div className={className}>
      {collapsible && (
        <div className="relative flex items-center gap-2">
          {summary}
          <Button
            type="button"
            variant="ghost"
            size="icon"
            aria-expanded={open}
            aria-controls={open ? bodyId : undefined}
            aria-label={t(open ? 'rrule.summaryToggleHide' : 'rrule.summaryToggleShow')}
            title={t(open ? 'rrule.summaryToggleHide' : 'rrule.summaryToggleShow')}
            onClick={() => setOpen(!open)}
            // The whole line opens it.
            className="static after:absolute after:inset-0"
          >
            <UIcon name={open ? 'chevron-up' : 'chevron-down'} size={14} />
          </Button>
        </div>
      )}
      {open && (
        <div
          id={bodyId}
          className={cn('flex flex-col', compact ? 'gap-3' : 'gap-4', collapsible && 'mt-2')}
        >
          <PresetChips rule={rule} required={required} onChange={edit} />
          {rule && <Rhythm rule={rule} onChange={edit} onShow={show} />}
          {rule && showEnd && (
            <SeriesEnd
              rule={rule}
              hasBegun={anchor < today}
              onEndTypeChange={(endType) => edit(changeEnd(rule, endType, anchor, today))}
              onChange={edit}
            />
          )}
          {onScheduledTimeChange && (
            <TimeOfDay value={scheduledTime} onChange={onScheduledTimeChange} />
          )}
          {(rule || !collapsible) && (
            <div className="flex flex-col gap-2 border-hairline border-t pt-3">
              {!collapsible && summary}
              {rule && <Preview rule={rule} anchor={anchor} today={today} lastDay={lastDay} />}
            </div>
          )}
        </div>
      )}
    </div>
  );
}

interface PreviewProps extends Pick<RRuleEditorProps, 'lastDay'> {
  rule: RRuleState;
  anchor: Date;
  today: Date;
}

/**
 * The rhythm is counted from `anchor`, yet dates are listed from `today` on.
 */
function Preview({ rule, anchor, today, lastDay }: PreviewProps) {
  const { t } = useTranslation();
  // The filter runs after the dates are fetched, so fewer than five may remain. For TU,TH from
  // 2999-01-01 with the last day 2999-01-07, Jan 1 and 3 stay and Jan 8 goes. Day keys compare
  // correctly as text because year, month and day have fixed widths.
  const next = getUpcomingOccurrences(buildRRuleString(rule), anchor, today, PREVIEWED).filter(
    (at) => !lastDay || nominalDayKey(at) <= lastDay,
  );
  return (
    <div className="flex flex-col gap-1">
      <p className="text-2xs text-foreground-subtle">{t('rrule.nextOccurrences')}</p>
      {next.length > 0 ? (
        <UpcomingChips occurrences={next} />
      ) : (
        <p className="text-foreground-muted">{t('rrule.noUpcomingOccurrences')}</p>
      )}
    </div>
  );
}
