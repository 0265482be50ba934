/*
 * Creates or edits a goal, which is either a standard one with start, current and target values or
 * a race with sport, distance and time. useDraftForm holds the draft, and the inputs reach it
 * through field or change. Linking a metric opens a second path into the same draft: the picker
 * sets linkedKey, the effect reads the latest value of that metric, and prefill writes what
 * follows from it.
 */
import { GOAL_CATEGORY_VALUES } from '@shared/goals/goal-category';
import { isGoalConsentLocked } from '@shared/goals/progress';
import { GOAL_REDUCERS } from '@shared/goals/reducers';
import { catalogLanguage } from '@shared/training/activity-catalogue';
import { ACTIVITY_TYPES } from '@shared/training/activity-types';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input, Select } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { SearchableSelect } from '@/components/ui/searchable-select';
import { PhasePicker } from '@/features/phases/components/phase-picker';
import { useDraftForm } from '@/hooks/use-draft-form';
import { enumLabel } from '@/lib/enum-label';
import { showErrorToast } from '@/lib/feedback';
import { goalCategoryLabel } from '@/lib/goal-category';
import { readLatestMetricValue, useAvailableMetricKeys } from '../hooks/use-client-goals';
import {
  type Derived,
  followsMetrics,
  type Goal,
  type GoalValues,
  goalErrors,
  goalValues,
  hasWindow,
  type LinkedMetric,
  prefillFromMetric,
} from '../lib/goal-form';
import { GoalMetricPicker } from './goal-metric-picker';

/**
 * A stored status outside this list is added to the options below, so that such a goal can be
 * opened and saved without losing it.
 */
const STATUSES = ['active', 'paused', 'completed', 'abandoned'];

interface GoalFormProps {
  clientId: string;
  goal?: Goal | undefined;
  /** The goal is gone, or its list can't be read. */
  unavailable?: boolean;
  /**
   * The form closes once this promise resolves; a rejection leaves it open with its draft.
   */
  onSave: (values: GoalValues) => Promise<unknown>;
  onClose: () => void;
}

export function GoalForm({ clientId, goal, unavailable = false, onSave, onClose }: GoalFormProps) {
  const { t, i18n } = useTranslation();
  // The lock reaches everything here that touches the client's values: the start and current
  // inputs are disabled, and both goalErrors and prefillFromMetric are told of it.
  const isLocked = isGoalConsentLocked(goal);
  const { values, field, change, onSubmit, isSaving } = useDraftForm({
    initial: goalValues(goal),
    validate: (draft) => goalErrors(t, draft, isLocked),
    // Rejecting instead of returning quietly makes the attempt count as a failed save, so onClose
    // isn't reached and the draft isn't lost.
    save: (draft) =>
      unavailable
        ? Promise.reject(new Error(t('clients.goals.editUnavailable')))
        : onSave(draft).then(onClose),
    discard: onClose,
  });

  // Stays undefined until the first linked metric is changed in this form. Opening a goal that
  // already follows a metric therefore fills in nothing and leaves its stored values alone.
  const [linkedKey, setLinkedKey] = useState<string>();
  // Undefined as well while the available metrics don't contain the key; the effect runs again as
  // soon as they do.
  const metric = useAvailableMetricKeys().find(({ metric_key }) => metric_key === linkedKey);
  // Remembers what earlier prefills wrote, which prefillFromMetric receives next to the draft. It
  // is a ref because nothing on screen depends on it.
  const derived = useRef<Derived>({});
  // As an effect event this sees the draft at the moment the reading arrives, including what was
  // typed during the read. It also keeps values out of the effect's dependencies, where each
  // keystroke would start another read.
  const prefill = useEffectEvent((linked: LinkedMetric) => {
    const filled = prefillFromMetric(values, derived.current, linked, isLocked);
    // Merged rather than replaced, so that fields which this metric doesn't fill keep their
    // earlier record.
    derived.current = { ...derived.current, ...filled };
    change(filled);
  });
  useEffect(() => {
    if (!metric?.metric_key) return;
    // The cleanup clears this when the metric or client changes or the form closes. If the user
    // switches from one metric to another during the first read, its late answer is dropped
    // instead of overwriting the values of the second.
    let isCurrent = true;
    readLatestMetricValue(clientId, metric.metric_key).then(
      (latest) => isCurrent && prefill({ ...metric, latest }),
      showErrorToast,
    );
    return () => {
      isCurrent = false;
    };
  }, [clientId, metric]);

  const isRace = values.goal_kind === 'race';
  const language = catalogLanguage(i18n.language);
  // With noValidate the browser leaves checking to goalErrors. Reducer, category and status
  // options pass through a Set together with the draft's own value: a known value isn't listed
  // twice, and an unknown one remains selectable. An empty category is filtered out, so it adds no
  // blank option. In the sport select, onChange must follow the spread of field to take precedence
  // over a handler from there.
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
            // Only the first key leads the values. Going from [weight] to [weight, waist] fills in
            // nothing, while removing weight makes waist the first and starts its read. The
            // comparison works after change because values still belongs to this render.
            if (keys[0] !== values.linked_metric_keys[0]) setLinkedKey(keys[0]);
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
        label={t('clients.goals.form.kind')}
        options={(['standard', 'race'] as const).map((value) => ({
          value,
          label: t(`clients.goals.form.${value}`),
        }))}
        {...field('goal_kind')}
      />
      {isRace ? (
        <>
          <SearchableSelect
            {...field('race_sport')}
            label={t('clients.goals.form.sport')}
            options={ACTIVITY_TYPES.map((type) => ({ value: type.key, label: type[language] }))}
            onChange={(race_sport) => change({ race_sport })}
          />
          <Input
            type="number"
            unit="km"
            label={t('clients.goals.form.distance')}
            {...field('race_distance_km')}
          />
          <Input
            label={t('clients.goals.form.targetTime')}
            placeholder="h:mm"
            {...field('race_target_time')}
          />
          <Checkbox
            label={t('clients.goals.primaryRace')}
            checked={values.is_primary_race}
            onChange={({ target }) => change({ is_primary_race: target.checked })}
            className="col-span-full"
          />
        </>
      ) : (
        <>
          <Input
            type="number"
            label={t('clients.goals.trio.start')}
            disabled={isLocked}
            {...field('start_value')}
          />
          <Input
            type="number"
            label={t('clients.goals.trio.current')}
            disabled={isLocked}
            {...field('current_value')}
          />
          <Input type="number" label={t('clients.goals.trio.target')} {...field('target_value')} />
          <Input label={t('clients.goals.form.unit')} maxLength={30} {...field('unit')} />
        </>
      )}
      <Input
        type="date"
        label={t(isRace ? 'clients.goals.form.raceDate' : 'clients.goals.form.deadline')}
        {...field('deadline')}
      />
      <Select
        label={t('clients.goals.form.category')}
        options={[...new Set([...GOAL_CATEGORY_VALUES, values.category])]
          .filter(Boolean)
          .map((value) => ({ value, label: goalCategoryLabel(value, i18n.language) }))}
        {...field('category')}
      />
      <Select
        label={t('clients.goals.form.status')}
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
