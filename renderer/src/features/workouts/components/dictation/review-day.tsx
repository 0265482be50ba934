/*
 * Shows one day of the dictated draft with its entries for review. A day that extends one in the
 * editor keeps that day's name and schedule, so both are fixed here; a new day has a name field
 * and shows the schedule that was understood. For each entry the day works out whether it is
 * unresolved or already present, and the entry row turns that into badges.
 */
import type { DictationDay, DictationEntry } from '@shared/training/dictation-draft';
import type { TemplateDayData } from '@shared/training/template-data';
import type { Dispatch } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Input } from '@/components/ui';
import { describeRule } from '@/lib/rrule/rrule-utils';
import { resolvedExerciseId } from '../../lib/dictation/apply-plan';
import type { DictationAction } from '../../lib/dictation/dictation-state';
import { ReviewEntry } from './review-entry';

interface ReviewDayProps {
  day: DictationDay;
  /** The editor's day that this one extends. */
  existing: TemplateDayData | undefined;
  /**
   * Ids of the entries in the whole draft that still need an exercise, not just those of this day.
   */
  unresolved: readonly string[];
  dispatch: Dispatch<DictationAction>;
}

export function ReviewDay({ day, existing, unresolved, dispatch }: ReviewDayProps) {
  const { t } = useTranslation();
  // Compares by exercise id, not by name. An entry without a resolved id is never a duplicate, and
  // for a new day the optional chain gives undefined, which is turned into false where the row is
  // rendered.
  const isThere = (entry: DictationEntry) => {
    const id = resolvedExerciseId(entry);
    return id !== null && existing?.exercises.some(({ exercise_id }) => exercise_id === id);
  };
  // Falsy when the day has no rule. A new day then reads as not scheduled, while an extended day
  // shows nothing; with a rule, the extended day warns that it is not applied.
  const schedule = day.rrule && describeRule(day.rrule, t);
  return (
    <section className="border-hairline border-t pt-3">
      <header className="mb-1 flex min-h-7 items-center gap-2">
        {existing ? (
          <>
            <Badge>{t('workouts.dictation.review.appendTo')}</Badge>
            <h3 className="font-semibold">{existing.name}</h3>
            {schedule && (
              <p className="text-warning-ink">
                {t('workouts.dictation.review.scheduleNotApplied', { schedule })}
              </p>
            )}
          </>
        ) : (
          <>
            <Badge variant="info">{t('workouts.dictation.review.newDay')}</Badge>
            <Input
              aria-label={t('workouts.dictation.review.dayName')}
              placeholder={t('workouts.dictation.review.dayNamePlaceholder')}
              value={day.name ?? ''}
              onChange={({ target }) =>
                dispatch({ type: 'day_renamed', dayId: day.id, name: target.value })
              }
              className="h-7 w-52"
            />
            <p className="text-foreground-muted">
              {schedule || t('workouts.dictation.review.noSchedule')}
            </p>
          </>
        )}
      </header>
      <ul>
        {day.entries.map((entry) => (
          <ReviewEntry
            key={entry.id}
            entry={entry}
            isThere={isThere(entry) ?? false}
            isUnresolved={unresolved.includes(entry.id)}
            dispatch={dispatch}
          />
        ))}
      </ul>
    </section>
  );
}
