/*
 * Warns when a typed calorie target disagrees with the macros and offers two ways out: take over
 * the computed calories or scale the macros. It decides only whether to appear and what to say;
 * the changes themselves are left to the parent's callbacks.
 */
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { cn } from '@/lib/cn';
import { formatNumber } from '@/lib/format';
import {
  type CoupledMacros,
  computedCaloriesOf,
  isCaloriesTypedByHand,
} from '../../lib/macro-coupling';

interface ConsistencyNoticeProps {
  macros: CoupledMacros;
  onAdopt: () => void;
  onScale: () => void;
  className?: string;
}

/** Shown while the calories aren't what the macros add up to. */
export function ConsistencyNotice({ macros, onAdopt, onScale, className }: ConsistencyNoticeProps) {
  // The hook has to run before the early return, because React needs the same hooks on every
  // render.
  const { t } = useTranslation();
  // 0 states that there is no calorie target.
  if (!macros.calories || !isCaloriesTypedByHand(macros)) return null;
  // The message and the first button share this figure. For 100 g of protein alone it is 400,
  // whatever was typed as calories.
  const kcal = formatNumber(computedCaloriesOf(macros));
  return (
    <div
      role="status"
      className={cn('flex gap-2 rounded-control bg-warning-surface px-3 py-2', className)}
    >
      <UIcon name="alert-triangle" className="mt-1.5 text-warning-ink" />
      <div className="flex flex-1 flex-wrap items-center gap-x-2 gap-y-1">
        <p className="mr-auto py-1">{t('nutrition.templateEditor.macrosAddUp', { kcal })}</p>
        <div className="flex flex-wrap gap-2">
          <Button variant="secondary" size="sm" onClick={onAdopt}>
            {t('nutrition.templateEditor.useCalories', { kcal })}
          </Button>
          <Button variant="secondary" size="sm" onClick={onScale}>
            {t('nutrition.templateEditor.scaleMacros')}
          </Button>
        </div>
      </div>
    </div>
  );
}
