/*
 * Sums up one set in a line of text: the planned figures, a badge for a record and the effective
 * load in the viewer's units.
 */
import type { SessionSetView } from '@shared/training/session-views';
import type { SetPrescription } from '@shared/training/set-prescription';
import { useTranslation } from 'react-i18next';
import { Badge, UIcon } from '@/components/ui';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { kgToInputWeight, NO_VALUE, weightUnitLabel } from '@/lib/format';
import { describePlannedSet, setFigure } from '../lib/planned-set';
import type { SetField } from '../lib/set-fields';

interface PlannedSetProps {
  set: SessionSetView;
  /**
   * Null when the plan has no counterpart for this set.
   */
  planSet: SetPrescription | null;
  fields: readonly SetField[];
  isRecord: boolean;
}

/** What the plan asks for, and what the set has turned out to be. */
export function PlannedSet({ set, planSet, fields, isRecord }: PlannedSetProps) {
  const { t } = useTranslation();
  const units = useUnitSystem();
  const { effectiveLoadKg, loadBasis } = set;
  // The fallback uses || so that an empty description also shows NO_VALUE. The effective load
  // needs both a figure and a known basis; with the basis 'lower_bound' it gets "≥ " in front,
  // since the true load may be higher.
  return (
    <span className="flex min-w-24 flex-1 flex-wrap items-center gap-x-2 text-foreground-muted">
      {describePlannedSet(t, set, planSet, fields) || NO_VALUE}
      {isRecord && (
        <Badge variant="success">
          <UIcon name="trophy" size={12} />
          {t('workouts.session.record')}
        </Badge>
      )}
      {effectiveLoadKg !== null && loadBasis !== 'unknown' && (
        <span className="text-2xs">
          {t('workouts.session.effectiveLoad', {
            load: `${loadBasis === 'lower_bound' ? '≥ ' : ''}${setFigure(kgToInputWeight(effectiveLoadKg, units))} ${weightUnitLabel(units)}`,
          })}
        </span>
      )}
    </span>
  );
}
