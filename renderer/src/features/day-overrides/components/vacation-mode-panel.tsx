/*
 * Skips the chosen features on the days of a range in one request. The draft form holds the two
 * dates, the features and the note, and a single check of these values gives the message, blocks
 * the button and hides the list of exceptions that would be replaced. If the save succeeds, the
 * caller gets the first day and the form closes; if it fails, the form stays and names the days
 * and features that were refused.
 */
import { DAY_OVERRIDE_FEATURES, MAX_VACATION_DAYS } from '@shared/contracts/day-overrides';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { useLongPastHint } from '@/features/plans/hooks/use-long-past-hint';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useEditorFocus } from '@/hooks/use-editor-focus';
import type { Sentence } from '@/hooks/use-sentence';
import { formatDate } from '@/lib/format';
import { friendlyError } from '@/lib/friendly-error';
import { trackUsage } from '@/lib/usage/reporting';
import { useDayOverrideMutations } from '../hooks/use-day-override-mutations';
import { useDayOverrides } from '../hooks/use-day-overrides';
import { DAY_OVERRIDES_UI_ENABLED } from '../lib/ui-switch';
import {
  type FailedSkip,
  failedSkips,
  type VacationPeriod,
  vacationProblem,
} from '../lib/vacation-period';
import { StandingExceptions } from './standing-exceptions';

export interface VacationModePanelProps {
  clientContractId?: string | null;
  defaultStart?: string;
  /**
   * Left out, it becomes today. An empty text is kept, because `??` replaces just null and
   * undefined; the toolbar passes one so that the last day has to be chosen.
   */
  defaultEnd?: string;
  onClose: () => void;
  /**
   * Called before `onClose`, and not at all when some of the days have failed.
   */
  onSaved?: (created: number, firstDay: string) => void;
}

/** Skips the chosen features on every day of a range. */
export const VacationModePanel = (props: VacationModePanelProps) =>
  DAY_OVERRIDES_UI_ENABLED && <VacationForm {...props} />;

function VacationForm({
  clientContractId = null,
  onClose,
  onSaved,
  ...defaults
}: VacationModePanelProps) {
  const { t } = useTranslation();
  const { bulkSkip } = useDayOverrideMutations();
  // The overrides feed the list of what would be replaced, and `today` fills in for missing
  // default dates.
  const { overrides, today } = useDayOverrides({ clientContractId });
  const [failure, setFailure] = useState<{ reason: Sentence; skips: readonly FailedSkip[] }>();

  // Turns the problem's name into its text, or returns an empty result if the range is fine. The
  // name is part of the key, so each problem needs an entry under `workouts.vacation`.
  const problemOf = (values: VacationPeriod) => {
    const problem = vacationProblem(values);
    return problem && t(`workouts.vacation.${problem}`, { max: MAX_VACATION_DAYS });
  };
  const form = useDraftForm({
    initial: {
      startDate: defaults.defaultStart ?? today,
      endDate: defaults.defaultEnd ?? today,
      features: [...DAY_OVERRIDE_FEATURES],
      note: '',
    },
    // Whatever the problem is, it is filed under `features`. The message on show does not come
    // from here but from `problem` below.
    validate: (values) => ({ features: problemOf(values) }),
    discard: onClose,
    async save(values) {
      // A note of nothing but spaces is sent as null.
      const result = await bulkSkip({
        ...values,
        note: values.note.trim() || null,
        clientContractId,
      });
      // This branch also covers a save that went through for some of the days.
      if (!result.success) {
        // An entry such as `2031-01-02/survey: API 403` yields the day, the feature and the
        // reason. With no such entries, the general error is shown instead.
        const skips = failedSkips(result.errors ?? []);
        // Kept as a function and not as text, so that the message is translated again at each
        // render and follows a change of language.
        const reason: Sentence = (t) =>
          skips.length > 0 ? t('workouts.vacation.failedDays') : friendlyError(result.error, t);
        setFailure({ reason, skips });
        // Throwing ends the save here, so the form is neither reported as saved nor closed.
        throw new Error(reason(t));
      }
      trackUsage('vacation_mode_set', { state: 'on' });
      // The first day is handed over before closing, so the toolbar already has it when its day
      // line comes back.
      onSaved?.(result.created, values.startDate);
      onClose();
    },
  });
  const element = useRef<HTMLFormElement>(null);
  useEditorFocus(element);
  // A checkbox rebuilds `features` from the full list of features, so their order stays fixed
  // whatever the order of the clicks.
  const { startDate, endDate, features } = form.values;
  const problem = problemOf(form.values);
  // Days are compared as texts, which works because year, month and day stand in that order with
  // fixed widths. Both ends count: for 1 to 8 January, an exception on the 8th is listed and one
  // on the 9th is not. While the last day is empty nothing matches. The stored order is turned
  // round, so rows that arrive newest first are shown oldest first.
  const standing = overrides
    .filter(
      ({ overrideDate: day, feature }) =>
        startDate <= day && day <= endDate && features.includes(feature),
    )
    .toReversed();

  return (
    <form
      ref={element}
      aria-label={t('workouts.vacation.title')}
      className="max-w-160 py-3"
      onSubmit={form.onSubmit}
    >
      <fieldset disabled={form.isSaving} className="space-y-4">
        <h4 className="font-semibold">{t('workouts.vacation.title')}</h4>
        <div className="grid grid-cols-2 gap-4">
          <Input
            type="date"
            label={t('common.dateRange.from')}
            hint={useLongPastHint(startDate)}
            {...form.field('startDate')}
          />
          <Input type="date" label={t('common.dateRange.to')} {...form.field('endDate')} />
        </div>
        <div className="flex flex-wrap gap-4">
          {DAY_OVERRIDE_FEATURES.map((feature) => (
            <Checkbox
              key={feature}
              label={t(`workouts.overrides.feature.${feature}`)}
              checked={features.includes(feature)}
              onChange={({ target }) =>
                form.change({
                  features: DAY_OVERRIDE_FEATURES.filter((each) =>
                    each === feature ? target.checked : features.includes(each),
                  ),
                })
              }
            />
          ))}
        </div>
        <p className="text-2xs text-foreground-muted">
          {t('workouts.vacation.everyPlan')} {t('workouts.vacation.habits')}
        </p>
        <Input label={t('common.note')} {...form.field('note')} />
        {!problem && !form.isSaving && standing.length > 0 && (
          <StandingExceptions exceptions={standing} />
        )}
        {problem && (
          <p role="status" className="text-warning-ink">
            {problem}
          </p>
        )}
        {failure && (
          <div role="alert" className="max-h-40 overflow-y-auto text-danger-ink">
            {failure.reason(t)}
            <ul className="text-2xs">
              {failure.skips.map(({ day, feature, reason }) => (
                <li key={`${day} ${feature}`}>
                  {formatDate(day)} · {t(`workouts.overrides.feature.${feature}`)}:{' '}
                  {friendlyError(reason)}
                </li>
              ))}
            </ul>
          </div>
        )}
        <FormButtons
          submitLabel={t('workouts.vacation.save')}
          isSaving={form.isSaving}
          disabled={Boolean(problem)}
          onCancel={onClose}
        />
      </fieldset>
    </form>
  );
}
