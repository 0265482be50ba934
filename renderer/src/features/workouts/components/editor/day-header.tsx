/*
 * Draws the head of a day: its name, its schedule and the button that deletes it. Changes go
 * through the scope's operations under the day's id. The dates of exceptions that concern this day
 * are looked up once and used twice, for a notice below the header and as a reason to ask before
 * the day is deleted. The schedule is summed up on a button and edited in a popover, which
 * remembers the day as it was when it opened.
 */
import type { TemplateDayData } from '@shared/training/template-data';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { NameField } from '@/components/name-field';
import { Button, ConfirmDialog, UIcon } from '@/components/ui';
import { PopoverCard } from '@/components/ui/popover-card';
import { pressedOnce } from '@/components/ui/remove-button';
import { RRuleEditor } from '@/components/ui/rrule';
import { useReplacedDays } from '@/features/plans/hooks/use-replaced-days';
import { describeFixedDates, describeRule } from '@/lib/rrule/rrule-utils';
import { EntryAction } from '../entry-action';
import { useEditorScope } from './editor-scope';

export function DayHeader({ day, isNew }: { day: TemplateDayData; isNew: boolean }) {
  const { t } = useTranslation();
  const { operations, readOnly, plan } = useEditorScope();
  // A text that names the dates, such as "Mon, Jan 4", and is blank when there are none. A
  // template has no client to look them up for.
  const replaced = useReplacedDays(plan?.clientId, day.id);
  // True while the question is shown. Only a day with entries, or one that exceptions refer to,
  // gets that far; any other is deleted at the first click, as nothing is lost with it but its
  // name and schedule.
  const [isDeleting, setDeleting] = useState(false);
  return (
    <>
      <div className="flex items-center gap-2 border-hairline border-b py-2.5">
        <NameField
          isNew={isNew}
          aria-label={t('workouts.editor.dayName')}
          name={day.name}
          readOnly={readOnly}
          onRename={(name) => operations.renameDay(day.id, name)}
          className="h-7 w-52"
        />
        <DaySchedule day={day} />
        {!readOnly && (
          <EntryAction
            ref={pressedOnce}
            icon="trash"
            className="ml-auto"
            onClick={() =>
              day.exercises.length > 0 || replaced !== ''
                ? setDeleting(true)
                : operations.deleteDay(day.id)
            }
          >
            {t('workouts.editor.deleteDay')}
          </EntryAction>
        )}
        <ConfirmDialog
          open={isDeleting}
          variant="danger"
          title={t('workouts.editor.deleteDay')}
          message={[
            t('workouts.editor.deleteDayMessage', { name: day.name, count: day.exercises.length }),
            replaced && t('workouts.editor.usedByExceptions', { days: replaced }),
          ]
            .filter(Boolean)
            .join(' ')}
          confirmLabel={t('common.delete')}
          onCancel={() => setDeleting(false)}
          onConfirm={() => operations.deleteDay(day.id)}
        />
      </div>
      {replaced && (
        <p className="pt-2 text-2xs text-foreground-muted">
          {t('workouts.editor.exceptionsStay', { days: replaced })}
        </p>
      )}
    </>
  );
}

/**
 * Shows the rule, the fixed dates and the time of a day on one button, and edits them in a popover
 * that the same button opens and closes. A day with neither rule nor dates says that it has no
 * schedule. A time is cut to its first five characters, so 07:30:00 reads 07:30.
 */
function DaySchedule({ day }: { day: TemplateDayData }) {
  const { t } = useTranslation();
  const { operations, readOnly, plan } = useEditorScope();
  const anchor = useRef<HTMLButtonElement>(null);
  /** The day as it was when the editor was opened. */
  const [opened, setOpened] = useState<TemplateDayData>();
  // In a plan, its first and last day go into both descriptions; in a template they are undefined.
  // The finished text is also handed to the rule editor.
  const dates = describeFixedDates(day.specific_dates, plan?.firstDay, plan?.lastDay);
  // Other applications may store both.
  const schedule = [
    day.rrule && describeRule(day.rrule, t, plan?.firstDay, plan?.lastDay),
    dates,
  ].filter(Boolean);
  // While the popover is open, day changes with each edit but opened doesn't. setDayRrule gets
  // both the new rule and that earlier day, so opened must not be refreshed in between. A rule
  // that was cleared is stored as null rather than as a blank text.
  return (
    <>
      <Button
        ref={anchor}
        variant="secondary"
        size="sm"
        title={t('workouts.editor.schedule')}
        aria-haspopup="dialog"
        aria-expanded={Boolean(opened)}
        disabled={readOnly}
        onClick={() => setOpened(opened ? undefined : day)}
        className="min-w-0 shrink"
      >
        <UIcon name="calendar" size={14} />
        <span className="truncate">{schedule.join(' · ') || t('workouts.editor.noSchedule')}</span>
        {day.scheduled_time && (
          <span className="figures font-normal text-foreground-muted">
            {day.scheduled_time.slice(0, 5)}
          </span>
        )}
        <UIcon name="chevron-down" size={14} />
      </Button>
      {opened && (
        <PopoverCard
          anchorRef={anchor}
          onClose={() => setOpened(undefined)}
          aria-label={t('workouts.editor.schedule')}
          className="w-120 p-4"
        >
          <RRuleEditor
            collapsible={false}
            value={day.rrule ?? ''}
            dtstart={plan?.firstDay}
            lastDay={plan?.lastDay}
            dates={dates}
            onChange={(rule) => operations.setDayRrule(day.id, rule || null, opened)}
            scheduledTime={day.scheduled_time}
            onScheduledTimeChange={(time) => operations.setDayScheduledTime(day.id, time)}
          />
        </PopoverCard>
      )}
    </>
  );
}
