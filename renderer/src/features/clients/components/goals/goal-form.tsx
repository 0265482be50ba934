/*
 * Shows the form for creating or editing a goal and hands its values back in stored units. The
 * goal's values are converted to the user's units on the way in, edited as a draft in
 * useDraftForm, then converted back before onSave. The metric hook reads the same draft and writes
 * to it through change, so the picker, the prefill and the fields share one set of values. The
 * goal kind decides which value fields appear. The form closes once a save has resolved, or when
 * the user cancels or discards.
 */
import { GOAL_CATEGORY_VALUES } from '@shared/goals/goal-category';
import { type GoalStatus, isGoalConsentLocked } from '@shared/goals/progress';
import { GOAL_REDUCERS } from '@shared/goals/reducers';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input, Select } from '@/components/ui';
import { PhasePicker } from '@/features/phases/components/phase-picker';
import { useDraftForm } from '@/hooks/use-draft-form';
import { useTypedUnits } from '@/hooks/use-unit-system';
import { enumLabel } from '@/lib/enum-label';
import { goalCategoryLabel } from '@/lib/goal-category';
import { useMetricPrefill } from '../../hooks/use-metric-prefill';
import {
  followsMetrics,
  type Goal,
  type GoalValues,
  goalErrors,
  goalValues,
  hasWindow,
  shownGoalValues,
  storedGoalValues,
} from '../../lib/goal-form';
import { RaceFields, ValueFields } from './goal-fields';
import { GoalMetricPicker } from './goal-metric-picker';

/**
 * The select merges this list with the goal's own status in a Set, so a status outside the list
 * still has an option and a listed one doesn't appear twice.
 */
const STATUSES: readonly GoalStatus[] = ['active', 'paused', 'completed', 'abandoned'];

/** The server brings the current value up to date, which is no colleague's edit. */
const MEASURES = ['title', 'start_value', 'target_value', 'unit', 'race_target_time'] as const;

interface GoalFormProps {
  clientId: string;
  /**
   * Left out for a new goal, in which case goalValues(undefined) gives the starting values.
   */
  goal?: Goal | undefined;
  /** The goal is gone, or its list can't be read. */
  unavailable?: boolean;
  /** `toStored` converts an amount that the goal's milestones hold in its former unit. */
  onSave: (
    values: GoalValues,
    initial: GoalValues,
    toStored: (amount: number) => number,
  ) => Promise<unknown>;
  /**
   * Runs after a save resolves, on cancel and on discard. A rejected save skips it, so the draft
   * stays on screen.
   */
  onClose: () => void;
}

export function GoalForm({ clientId, goal, unavailable = false, onSave, onClose }: GoalFormProps) {
  const { t, i18n } = useTranslation();
  const isLocked = isGoalConsentLocked(goal);
  const units = useTypedUnits();
  // A new goal may be a weight or a length.
  const ownUnits = goal?.unit ? [goal.unit] : ['kg', 'cm'];
  // Runs the values through storedGoalValues once for each unit, each pass taking the result of
  // the one before. A goal in kg gets one pass; a new goal gets two, kg and then cm.
  const stored = (values: GoalValues) =>
    ownUnits.reduce((typed, unit) => storedGoalValues(typed, unit, units), values);
  // Converts by the linked metric's unit first and by the goal's own units after that. It reads
  // metric, which is declared further down, so it may be called from a save but not while this
  // component is still rendering above that declaration.
  const followed = (values: GoalValues) => stored(storedGoalValues(values, metric.unit));
  // The initial values are in display units, so whatever leaves the form has to pass through
  // stored or followed. When the goal is unavailable, save rejects before onSave is called.
  // Otherwise onSave gets the converted draft, the converted initial values and a converter for
  // single amounts. That converter puts the amount into a copy of the draft as target_value, runs
  // followed and reads the number back, so milestones are converted exactly as the goal's own
  // target is.
  const { values, field, change, onSubmit, isSaving } = useDraftForm({
    initial: shownGoalValues(goalValues(goal), units),
    shared: ['race_distance_km', ...MEASURES],
    joined: ['linked_metric_keys', 'current_value', 'race_distance_km', ...MEASURES],
    // The consent lock goes into validation as well as into the value fields and the prefill, so
    // these three must keep getting the same isLocked.
    validate: (draft) => goalErrors(t, draft, isLocked),
    save: (draft, initial) =>
      unavailable
        ? Promise.reject(new Error(t('clients.goals.editUnavailable')))
        : onSave(followed(draft), stored(initial), (amount) =>
            Number(followed({ ...draft, target_value: String(amount) }).target_value),
          ).then(onClose),
    discard: onClose,
  });

  // Needs values and change from the draft form, so it has to come after useDraftForm, although
  // the save path above refers to it.
  const metric = useMetricPrefill({ clientId, values, units, isLocked, change });
  // Taken from the draft, not from the saved goal, so switching the type swaps the fields at once,
  // hides the metric picker and relabels the deadline as the race date.
  const isRace = values.goal_kind === 'race';
  return (
    <form noValidate onSubmit={onSubmit} className="grid grid-cols-3 items-start gap-4 py-2">
      {unavailable && (
        <p role="status" className="col-span-full">
          {t('clients.goals.editUnavailable')}
        </p>
      )}
      {!isRace && (
        <GoalMetricPicker
          keys={values.linked_metric_keys}
          onChange={(keys) => {
            change({ linked_metric_keys: keys });
            // values is still this render's snapshot after change, so this compares the new
            // primary metric with the former one. Going from [a] to [a, b] keeps a first and calls
            // nothing; removing a from [a, b] makes b primary and calls onLinked. Removing the
            // last key also counts, as undefined differs from a.
            if (keys[0] !== values.linked_metric_keys[0]) metric.onLinked();
          }}
        />
      )}
      {followsMetrics(values) && (
        <Select
          label={t('clients.goals.form.reducer')}
          options={[...new Set([...GOAL_REDUCERS, values.reducer])].map((value) => ({
            value,
            label: enumLabel(t, 'goalReducer', value),
          }))}
          {...field('reducer')}
        />
      )}
      {hasWindow(values) && (
        <Input
          type="number"
          label={t('clients.goals.form.window')}
          placeholder={t('clients.goals.form.allReadings')}
          {...field('reducer_window_days')}
        />
      )}
      <div className="col-span-2 col-start-1">
        <Input
          autoFocus
          label={t('clients.goals.form.title')}
          maxLength={200}
          {...field('title')}
        />
      </div>
      <Select
        label={t('common.type')}
        options={(['standard', 'race'] as const).map((value) => ({
          value,
          label: t(`clients.goals.form.${value}`),
        }))}
        {...field('goal_kind')}
      />
      {isRace ? (
        <RaceFields values={values} field={field} change={change} />
      ) : (
        <ValueFields values={values} field={field} isLocked={isLocked} metric={metric} />
      )}
      <Input
        type="date"
        label={t(isRace ? 'clients.goals.form.raceDate' : 'clients.goals.form.deadline')}
        {...field('deadline')}
      />
      <Select
        label={t('clients.goals.form.category')}
        placeholder={goalCategoryLabel('personal', i18n.language)}
        options={[...new Set([...GOAL_CATEGORY_VALUES, values.category])]
          .filter(Boolean)
          .map((value) => ({ value, label: goalCategoryLabel(value, i18n.language) }))}
        {...field('category')}
      />
      <Select
        label={t('common.status')}
        options={[...new Set([...STATUSES, values.status])].map((value) => ({
          value,
          label: enumLabel(t, 'goalStatus', value),
        }))}
        {...field('status')}
      />
      <PhasePicker
        ownerProfileId={clientId}
        value={values.phase_id}
        onChange={(id) => change({ phase_id: id ?? '' })}
      />
      <FormButtons isSaving={isSaving} disabled={unavailable} onCancel={onClose} />
    </form>
  );
}
