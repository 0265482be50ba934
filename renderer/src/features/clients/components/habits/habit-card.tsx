/*
 * Shows one habit of a client with its state, schedule and history, and lets the user pause,
 * resume, archive or edit it. Pausing, resuming and archiving go through one shared action runner,
 * whose busy flag disables their controls. Editing is controlled by the parent: the card asks for
 * it through onEdit and shows the editor inline while isEditing is true.
 */
import { isPausedOn } from '@shared/habits/habit-days';
import { PAUSE_LENGTHS } from '@shared/habits/habit-pause';
import { useTranslation } from 'react-i18next';
import { Badge, Button } from '@/components/ui';
import { CustomSelect } from '@/components/ui/custom-select';
import { GlyphButton } from '@/components/ui/glyph-button';
import { HabitInstanceEditor } from '@/features/habits/components/habit-instance-editor';
import { HabitKindBadge } from '@/features/habits/components/habit-kind-badge';
import {
  useArchiveHabit,
  usePauseHabit,
  useResumeHabit,
} from '@/features/habits/hooks/use-habit-writes';
import { habitDisplayName, habitScheduleSummary } from '@/features/habits/lib/habit-labels';
import type { HabitCardVM } from '@/features/habits/lib/habit-records';
import { useAction } from '@/hooks/use-action';
import { useClientDay } from '@/hooks/use-client-day';
import { showSuccessToast } from '@/lib/feedback';
import { formatCalendarDate } from '@/lib/format';
import { HabitHistory } from './habit-history';

interface HabitCardProps {
  habit: HabitCardVM;
  /**
   * Hides the pause menu and also rules out the paused state, so a habit that is over offers
   * neither pause nor resume.
   */
  isOver: boolean;
  /**
   * When empty, the line about the end is left out. It is also passed to the schedule summary.
   */
  lastDay: string | null | undefined;
  phaseName: string | undefined;
  /** Somebody has removed it since its form was opened. */
  isGone: boolean;
  /**
   * Disables the edit and archive buttons too, so the habit can't be archived from this card while
   * its editor is open.
   */
  isEditing: boolean;
  onEdit: (isEditing: boolean) => void;
}

export function HabitCard({
  habit,
  isOver,
  lastDay,
  phaseName,
  isGone,
  isEditing,
  onEdit,
}: HabitCardProps) {
  const { t } = useTranslation();
  // The day is looked up for the habit's owner, so the paused state and the start notice follow
  // the client's day rather than the viewer's. The time zone goes along with a pause.
  const { today, timezone } = useClientDay(habit.userId);
  // The menu holds text, so an open-ended pause is listed as "open". Number("open") is NaN, which
  // the fallback turns into null, while "7" would become 7. The menu's own value stays empty, so
  // it returns to its placeholder after a pick.
  const { pauseHabit } = usePauseHabit();
  const { resumeHabit } = useResumeHabit();
  const { archiveHabit } = useArchiveHabit();
  // One runner serves three actions, so while one is pending the others can't be started from this
  // card.
  const { run, isBusy } = useAction();
  const name = habitDisplayName(t, habit);
  // A pause counts only for a habit that is active and not over; otherwise the badge and the
  // resume button stay away even if isPausedOn would be true.
  const isPaused = habit.isActive && !isOver && isPausedOn(habit, today);
  // The toast appears after the write has resolved, and its text uses the name from this render,
  // so it doesn't depend on the habit still being listed.
  const archive = () =>
    archiveHabit(habit.id).then(() => showSuccessToast(t('clients.habits.archived', { name })));

  // The details line is built from parts that may be false or empty; these are filtered out before
  // joining, so no stray separators appear. The start notice shows only while the start day lies
  // after today: the first ten characters are compared as text, which puts year-month-day dates in
  // calendar order. A habit starting today gets no notice.
  return (
    <article
      aria-label={name}
      className="flex flex-col gap-3 rounded-card border border-hairline px-4 py-3"
    >
      <div>
        <div className="flex h-8 items-center gap-2">
          <h3 title={name} className="truncate font-medium">
            {name}
          </h3>
          <HabitKindBadge kind={habit.kind} />
          {!habit.isActive && <Badge>{t('clients.habits.inactive')}</Badge>}
          {isPaused && (
            <Badge variant="warning">
              {habit.pausedUntil
                ? t('clients.habits.pausedUntil', { date: formatCalendarDate(habit.pausedUntil) })
                : t('common.paused')}
            </Badge>
          )}
          <div className="ml-auto flex shrink-0 items-center gap-1">
            {isPaused ? (
              <Button
                variant="secondary"
                size="sm"
                disabled={isBusy || isGone}
                onClick={() => run(() => resumeHabit(habit.id))}
              >
                {t('clients.habits.resume')}
              </Button>
            ) : (
              !isOver && (
                <CustomSelect
                  value=""
                  aria-label={t('clients.habits.pause')}
                  placeholder={t('clients.habits.pause')}
                  disabled={isBusy || isGone}
                  options={PAUSE_LENGTHS.map((count) => ({
                    value: String(count ?? 'open'),
                    label: count
                      ? t('clients.habits.pauseDays', { count })
                      : t('clients.habits.pauseOpen'),
                  }))}
                  onChange={(days) =>
                    run(() => pauseHabit(habit.id, Number(days) || null, timezone))
                  }
                />
              )
            )}
            <GlyphButton
              icon="edit"
              label={t('clients.habits.edit')}
              disabled={isEditing}
              onClick={() => onEdit(true)}
            />
            <GlyphButton
              icon="archivebox"
              label={t('clients.habits.archive')}
              disabled={isBusy || isEditing}
              onClick={() => run(archive)}
            />
          </div>
        </div>
        <p className="text-foreground-muted">
          {[
            habitScheduleSummary(habit, t, habit.startDate, lastDay),
            habit.scheduledTimes.join(', '),
            phaseName && t('clients.habits.inPhase', { name: phaseName }),
            habit.startDate.slice(0, 10) > today &&
              t('clients.habits.startsOn', { date: formatCalendarDate(habit.startDate) }),
            lastDay && t('clients.habits.endsOn', { date: formatCalendarDate(lastDay) }),
          ]
            .filter(Boolean)
            .join(' · ')}
        </p>
      </div>
      <HabitHistory habit={habit} />
      {isGone && <p role="status">{t('clients.habits.editUnavailable')}</p>}
      {isEditing && <HabitInstanceEditor habit={habit} onClose={() => onEdit(false)} />}
    </article>
  );
}
