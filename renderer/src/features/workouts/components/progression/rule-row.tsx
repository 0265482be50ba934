/*
 * Draws one rule as a list item with its type, name, settings, an on/off button and a delete
 * button. The row keeps no state: clicks go to the callbacks, and the dot and the dimming change
 * when a new `rule` comes in. `ConfigSummary` turns the config into one line of text and converts
 * the weight step alone to the reader's unit system.
 */
import { isKilogramDenominated } from '@shared/training/load-units';
import { useTranslation } from 'react-i18next';
import { DeleteButton } from '@/components/delete-button';
import { Badge } from '@/components/ui';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { cn } from '@/lib/cn';
import { formatUpTo, unitScale } from '@/lib/format';
import type { ProgressionRuleView } from '../../lib/progression-rules';

/**
 * Indexed directly with `rule.type`, so a new type needs an entry here as well as a label under
 * `ruleType`. `as const` keeps the values as literals instead of widening them to `string`.
 */
const TYPE_BADGES = {
  linear: 'info',
  double_progressive: 'success',
  periodized: 'warning',
  rpe: 'accent',
  custom: 'default',
} as const;

interface RuleRowProps {
  rule: ProgressionRuleView;
  /** Without one it applies to every exercise. */
  exerciseName: string | null | undefined;
  /**
   * Missing for a rule that applies to every exercise, whose step is then read in kilograms.
   */
  loadUnit: string | null | undefined;
  onToggle: () => void;
  onDelete: () => unknown;
}

export function RuleRow({ rule, exerciseName, loadUnit, onToggle, onDelete }: RuleRowProps) {
  const { t } = useTranslation();
  // Says what a click will do, not what the state is: an active rule gets the text for disabling.
  // It serves as tooltip and accessible name, because the button itself holds nothing but a dot.
  const toggle = t(
    rule.isActive
      ? 'workouts.progressionRules.disableRule'
      : 'workouts.progressionRules.enableRule',
  );
  return (
    <li className="flex min-h-8 items-center rounded-control border border-hairline px-1.5">
      <div
        title={rule.config.notes}
        className={cn(
          'flex min-w-0 flex-1 flex-wrap items-center gap-x-2 py-1',
          !rule.isActive && 'opacity-50',
        )}
      >
        <Badge variant={TYPE_BADGES[rule.type]}>
          {t(`workouts.progressionRules.ruleType.${rule.type}`)}
        </Badge>
        <span className="truncate font-medium">{rule.name}</span>
        {exerciseName && <span className="text-foreground-muted">({exerciseName})</span>}
        <ConfigSummary rule={rule} loadUnit={loadUnit} />
      </div>
      <button
        type="button"
        title={toggle}
        aria-label={toggle}
        onClick={onToggle}
        className="grid size-6 place-items-center rounded-control hover:bg-surface-2"
      >
        <span
          className={cn(
            'size-2.5 rounded-full',
            rule.isActive ? 'bg-success' : 'border border-edge',
          )}
        />
      </button>
      <DeleteButton
        name={rule.name}
        label={t('workouts.progressionRules.deleteRule')}
        title={t('workouts.progressionRules.deleteRuleTitle')}
        onDelete={onDelete}
      />
    </li>
  );
}

function ConfigSummary({ rule: { config }, loadUnit }: Pick<RuleRowProps, 'rule' | 'loadUnit'>) {
  const { t } = useTranslation();
  const { minReps: min, maxReps: max } = config;
  // The empty string lets a step that isn't in kilograms through unconverted and without a unit: 1
  // level reads “+1”, while 1 kg becomes about 2.2 lb for an imperial reader.
  const loadIn = isKilogramDenominated(loadUnit) ? 'kg' : '';
  const { label: unit, toShown } = unitScale(loadIn, useUnitSystem());
  // Gives an array with one text or none, and `flat` below joins these up, so an absent value
  // leaves no stray separator. Only undefined counts as absent: a 0 is still shown.
  const part = (value: number | undefined, text: (value: number) => string) =>
    value === undefined ? [] : [text(value)];
  // The order here is the order on screen. A step of 1 level, 8 to 12 reps and a deload of 10 read
  // “+1 · 8–12 reps · 10% deload”. The range needs both ends: without `min`, undefined is passed
  // on in place of `max`, and the part drops out.
  const parts = [
    part(config.weightIncrementKg, (kg) => `+${formatUpTo(toShown(kg), 2)}${unit}`),
    part(config.percentStep, (percent) => `+${formatUpTo(percent, 2)}%`),
    part(config.rpeTarget, (rpe) => `RPE ${formatUpTo(rpe, 1)}`),
    part(config.repTarget, (count) => t('workouts.progressionRules.summaryRepTarget', { count })),
    part(min === undefined ? undefined : max, () =>
      t('workouts.progressionRules.summaryRepRange', { min, max }),
    ),
    part(config.deloadPercent, (percent) =>
      t('workouts.progressionRules.summaryDeload', { percent: formatUpTo(percent, 2) }),
    ),
    part(config.deloadFrequencyWeeks, (count) =>
      t('workouts.progressionRules.summaryEveryWeeks', { count }),
    ),
  ].flat();
  // Any other mode, a missing one included, is shown as review.
  const isAuto = config.applyMode === 'auto';
  return (
    <>
      <span className="text-foreground-muted">{parts.join(' · ')}</span>
      <Badge variant={isAuto ? 'success' : 'secondary'}>
        {t(isAuto ? 'workouts.progressionRules.auto' : 'workouts.progressionRules.review')}
      </Badge>
    </>
  );
}
