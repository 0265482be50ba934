/*
 * Works out calorie and macro targets from body measures, an activity level and a goal, and hands
 * them to the caller on request. Default values, the client's measures and the user's edits are
 * merged on each render, and validation and calculation both read that merged input. Nothing
 * calculated is kept in state, so the result can't lag behind a field. Measures are held in metric
 * units and converted only for display and entry.
 */
import { percentOf } from '@shared/core/numbers';
import { ENERGY_MACROS, KCAL_PER_GRAM } from '@shared/nutrition/macro-energy';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { NumberInput } from '@/components/number-input';
import { Button, Select } from '@/components/ui';
import { ProgressBar } from '@/components/ui/progress-bar';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { enumLabel } from '@/lib/enum-label';
import { formatNumber, unitScale } from '@/lib/format';
import type { Id } from '@/lib/query/keys/key';
import { useClientMeasures } from '../hooks/use-client-measures';
import {
  ACTIVITY_MULTIPLIERS,
  CALC_BOUNDS,
  type CalcInput,
  type CalcMeasure,
  type CalcResult,
  calculate,
  FORMULA_MEASURES,
  GOAL_ADJUSTMENTS,
  invalidMeasures,
  lacksGender,
  MACRO_SPLITS,
} from '../lib/calorie-calculator';
import { NUTRIENTS } from '../lib/nutrients';

/** Somebody, for a template. */
const START: CalcInput = {
  formula: 'mifflin',
  gender: 'female',
  age: 30,
  weightKg: 70,
  heightCm: 170,
  bodyFat: 25,
  activity: 'moderate',
  goal: 'maintain',
  split: 'balanced',
};

/**
 * The options come from the calculator's own tables, so an entry added there appears here as well;
 * it still needs a label.
 */
const CHOICES = {
  formula: Object.keys(FORMULA_MEASURES),
  gender: ['female', 'male'],
  activity: Object.keys(ACTIVITY_MULTIPLIERS),
  goal: Object.keys(GOAL_ADJUSTMENTS),
  split: Object.keys(MACRO_SPLITS),
};

/** As `unitScale` knows them. */
const UNITS: Readonly<Record<CalcMeasure, string>> = {
  age: '',
  bodyFat: '%',
  weightKg: 'kg',
  heightCm: 'cm',
};

interface CalorieCalculatorPanelProps {
  clientId: Id;
  onApply: (targets: CalcResult['macros'] & { calories: number }) => void;
}

export function CalorieCalculatorPanel({ clientId, onApply }: CalorieCalculatorPanelProps) {
  const { t } = useTranslation();
  const system = useUnitSystem();
  // Holds only what the user has changed, so measures that arrive later still fill the untouched
  // fields.
  const [edits, setEdits] = useState<Partial<CalcInput>>({});
  const { measures, dates } = useClientMeasures(clientId);
  // Later spreads win: a measured weight replaces the default 70 kg, and an edited weight replaces
  // both.
  const input = { ...START, ...measures, ...edits };
  const invalid = invalidMeasures(input);
  const result = calculate(input);
  // An undecided gender hides the result and blocks applying it, whereas an invalid measure only
  // blocks applying.
  const isUndecided = lacksGender(input);

  const choice = (key: keyof typeof CHOICES, span: string, error?: string) => (
    <div className={span}>
      <Select
        density="compact"
        label={t(`nutrition.calculator.${key}`)}
        error={error}
        value={input[key]}
        options={CHOICES[key].map((value) => ({
          value,
          label: enumLabel(t, 'calorieCalculator', value),
        }))}
        onChange={({ target }) => setEdits({ ...edits, [key]: target.value })}
      />
    </div>
  );

  // Builds the field for one measure. The hint with the measure's date goes away once the field is
  // edited, as the date no longer belongs to the value. An emptied field is stored as NaN, not
  // removed from the edits, because removing it would bring the client's measure or the default
  // straight back.
  function measure(key: CalcMeasure) {
    const { label, toShown, toStored } = unitScale(UNITS[key], system);
    const [min, max] = CALC_BOUNDS[key];
    // Rounding goes inward so that the whole numbers shown never lie outside the stored bounds: a
    // minimum of 30 kg, about 66.1 lb, would be shown as 67, since 66 is already too low.
    const range = { min: Math.ceil(toShown(min)), max: Math.floor(toShown(max)) };
    return (
      <div key={key} className="col-span-2">
        <NumberInput
          {...range}
          step="any"
          label={t(`nutrition.calculator.${key}`)}
          unit={label || undefined}
          hint={key in edits ? undefined : dates[key]}
          error={invalid.includes(key) ? t('nutrition.calculator.range', range) : undefined}
          value={toShown(input[key])}
          onChange={(value) =>
            setEdits({ ...edits, [key]: value === null ? Number.NaN : toStored(value) })
          }
          className="figures h-7"
        />
      </div>
    );
  }

  // Only the measures that the chosen formula needs get a field. Edits to the others stay in state
  // and return when the formula is switched back.
  return (
    <section
      aria-label={t('nutrition.calculator.title')}
      className="flex flex-col gap-3 border-hairline border-b pb-3"
    >
      <div className="grid grid-cols-6 gap-2">
        {choice('formula', 'col-span-3')}
        {choice(
          'gender',
          'col-span-3',
          isUndecided ? t('nutrition.calculator.chooseGender') : undefined,
        )}
        {FORMULA_MEASURES[input.formula].map(measure)}
        {choice('activity', 'col-span-full')}
        {choice('goal', 'col-span-full')}
        {choice('split', 'col-span-full')}
      </div>
      {!isUndecided && <CalculatorResult result={result} />}
      <Button
        size="sm"
        className="self-end"
        disabled={isUndecided || invalid.length > 0}
        onClick={() => onApply({ calories: result.targetCalories, ...result.macros })}
      >
        {t('common.apply')}
      </Button>
    </section>
  );
}

/**
 * Shows the three energy figures, then each macro's share of the target calories.
 */
function CalculatorResult({ result }: { result: CalcResult }) {
  const { t } = useTranslation();
  return (
    <>
      <dl className="grid grid-cols-3 gap-2">
        {(['bmr', 'tdee', 'targetCalories'] as const).map((key) => (
          <div key={key}>
            <dt className="text-2xs text-foreground-muted">{t(`nutrition.calculator.${key}`)}</dt>
            <dd className="figures font-semibold">{formatNumber(result[key])} kcal</dd>
          </div>
        ))}
      </dl>
      {ENERGY_MACROS.map((key) => {
        // At 4 kcal per gram, 150 g make 600 kcal, which fills 30 percent of the bar for a 2000
        // kcal target. The bar stops at 100 and is empty when there is no percentage, while the
        // text beside it keeps the full figures.
        const kcal = result.macros[key] * KCAL_PER_GRAM[key];
        const label = t(NUTRIENTS[key].label);
        return (
          <div key={key} className="grid grid-cols-[60px_1fr_108px] items-center gap-2 text-2xs">
            <span className="text-foreground-muted">{label}</span>
            <ProgressBar
              aria-label={label}
              percent={Math.min(100, percentOf(kcal, result.targetCalories) ?? 0)}
            />
            <span className="figures text-right">
              {formatNumber(result.macros[key])}g ({formatNumber(kcal)} kcal)
            </span>
          </div>
        );
      })}
    </>
  );
}
