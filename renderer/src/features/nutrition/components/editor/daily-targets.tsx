/*
 * Edits the daily nutrient targets of a plan or template. Typed amounts go through
 * `useCoupledMacros`, which relates calories and macros, while results of the calculator are
 * merged into the targets directly. Both routes end in the parent's `onChange`, and the parent
 * holds the values. Below the fields, a notice appears when calories are missing or don't match
 * the macros.
 */
import { MACRO_TARGET_KEYS, type MacroTargets } from '@shared/nutrition/macro-targets';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { stepFor } from '@/lib/format/units';
import type { Id } from '@/lib/query/keys/key';
import { useCoupledMacros } from '../../hooks/use-coupled-macros';
import { NUTRIENTS } from '../../lib/nutrients';
import { AmountField } from '../amount-field';
import { CalorieCalculatorPanel } from '../calorie-calculator-panel';
import { RowAction } from '../row-action';
import { ConsistencyNotice } from './consistency-notice';
import { EditorSection } from './editor-section';

interface DailyTargetsProps {
  clientId: Id;
  macros: MacroTargets;
  onChange: (macros: MacroTargets) => void;
}

export function DailyTargets({ clientId, macros, onChange }: DailyTargetsProps) {
  const { t } = useTranslation();
  // The fields and both buttons of the consistency notice use this one object, so they work on the
  // same `macros` and report through the same `onChange`.
  const coupled = useCoupledMacros(macros, onChange);
  const [isCalculating, setCalculating] = useState(false);
  // The hint about missing calories needs `undefined` calories and at least one other target above
  // 0; an explicit 0 doesn't raise it. `ConsistencyNotice` stays hidden without calories, so the
  // two never show together. With 100 g of protein, no calories bring up the hint, and 900 kcal
  // bring up the notice.
  return (
    <EditorSection
      title={t('nutrition.templateEditor.dailyTargets')}
      action={
        <RowAction
          icon={isCalculating ? 'chevron-up' : 'calculator'}
          aria-expanded={isCalculating}
          onClick={() => setCalculating(!isCalculating)}
        >
          {t('nutrition.calculator.calculate')}
        </RowAction>
      }
    >
      {isCalculating && (
        <CalorieCalculatorPanel
          clientId={clientId}
          onApply={(targets) => {
            // The calculator's targets are spread last and replace existing ones, while targets it
            // doesn't supply stay as they were. This bypasses `coupled.set`, so the whole result
            // arrives in one change instead of field by field.
            onChange({ ...macros, ...targets });
            // Closing unmounts the panel, so it starts afresh when opened again.
            setCalculating(false);
          }}
        />
      )}
      <div className="grid grid-cols-4 gap-2">
        {MACRO_TARGET_KEYS.map((key) => (
          <AmountField
            key={key}
            label={
              <span className="block font-normal text-2xs text-foreground-muted">
                {t(NUTRIENTS[key].label)}
              </span>
            }
            unit={key === 'calories' ? undefined : NUTRIENTS[key].unit}
            step={stepFor(NUTRIENTS[key].unit)}
            // 1.250 is then more than a litre.
            max={key === 'water_l' ? 20 : undefined}
            value={macros[key]}
            onChange={(value) => coupled.set(key, value)}
          />
        ))}
      </div>
      {macros.calories === undefined && MACRO_TARGET_KEYS.some((key) => macros[key]) && (
        <p role="status" className="text-2xs text-warning-ink">
          {t('nutrition.templateEditor.caloriesMissing')}
        </p>
      )}
      <ConsistencyNotice
        macros={macros}
        onAdopt={coupled.adopt}
        onScale={coupled.scale}
        className="mt-1"
      />
    </EditorSection>
  );
}
