/*
 * Provides the two groups of inputs in which a goal's form differs by kind: sport, distance and
 * target time for a race, or start, current and target values with their unit. Neither group keeps
 * state; both read and write the draft that the caller's useDraftForm holds.
 */
import { catalogLanguage } from '@shared/training/activity-catalogue';
import { ACTIVITY_TYPES } from '@shared/training/activity-types';
import { useTranslation } from 'react-i18next';
import { Input } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { SearchableSelect } from '@/components/ui/searchable-select';
import type { useDraftForm } from '@/hooks/use-draft-form';
import type { useMetricPrefill } from '../../hooks/use-metric-prefill';
import { type GoalValues, goalStep } from '../../lib/goal-form';

/**
 * Derived from the hook itself, so these props follow its signature without a second declaration.
 */
type GoalDraft = Pick<ReturnType<typeof useDraftForm<GoalValues>>, 'values' | 'field' | 'change'>;

export function RaceFields({ values, field, change }: GoalDraft) {
  const { t, i18n } = useTranslation();
  const language = catalogLanguage(i18n.language);
  // The sport's onChange stands after the spread of field and so wins over a handler from there. A
  // step of "any" is needed for distances such as 42.195, which the default step of 1 would make
  // invalid.
  return (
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
        step="any"
        // 42.195 and 42,195 are a marathon.
        max={999}
        label={t('clients.goals.form.distance')}
        {...field('race_distance_km')}
      />
      <Input
        label={t('clients.goals.form.targetTime')}
        placeholder="h:mm:ss"
        {...field('race_target_time')}
      />
      <Checkbox
        label={t('clients.goals.primaryRace')}
        checked={values.is_primary_race}
        onChange={({ target }) => change({ is_primary_race: target.checked })}
        className="col-span-full"
      />
    </>
  );
}

interface ValueFieldsProps extends Pick<GoalDraft, 'values' | 'field'> {
  /** Consent withholds the client's own values. */
  isLocked: boolean;
  /**
   * Supplies the unit of the followed readings and, for each prefilled value, the day it was
   * measured.
   */
  metric: ReturnType<typeof useMetricPrefill>;
}

export function ValueFields({ values, field, isLocked, metric }: ValueFieldsProps) {
  const { t } = useTranslation();
  // All three values share one step, recomputed from the draft on each render.
  const step = goalStep(values);
  // The unit input has three states. Without a followed unit it is free and has no hint. If
  // readings arrive in cm while the draft says kg, it stays open and the hint names cm. Once the
  // draft says cm too, the input is disabled, since another unit would no longer fit the readings.
  const { followedUnit: unit } = metric;
  return (
    <>
      {(['start', 'current'] as const).map((cell) => (
        <Input
          key={cell}
          type="number"
          step={step}
          label={t(`clients.goals.trio.${cell}`)}
          hint={metric.dateOf(`${cell}_value`)}
          disabled={isLocked}
          {...field(`${cell}_value`)}
        />
      ))}
      <Input
        type="number"
        step={step}
        label={t('clients.goals.trio.target')}
        {...field('target_value')}
      />
      <Input
        label={t('clients.goals.form.unit')}
        maxLength={30}
        disabled={unit === values.unit}
        hint={unit && unit !== values.unit ? t('clients.goals.form.readIn', { unit }) : undefined}
        {...field('unit')}
      />
    </>
  );
}
