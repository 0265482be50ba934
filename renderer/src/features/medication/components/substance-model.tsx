/*
 * Keeps what the user has assumed about each substance and lends it to the curve, the scenario
 * rows and the parameter fields. All edits go through change, which replaces the entry of the
 * current substance. The curve itself is drawn by the children function, which gets the completed
 * form and the scenarios to show.
 */
import { dayCount } from '@shared/days/civil-day';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import type { MedicationWindow, Scenario } from '../lib/substance-curve';
import { type ParameterForm, parameterForm, type Substance } from '../lib/substances';
import { ParameterFields } from './parameter-fields';
import { ScenarioEditor } from './scenario-editor';

interface Assumptions {
  /**
   * Only the fields the user has touched; parameterForm supplies the form from these and the
   * substance.
   */
  readonly typed?: Partial<ParameterForm>;
  readonly scenarios?: readonly Scenario[];
}

interface SubstanceModelProps {
  substance: Substance | undefined;
  window: MedicationWindow | null;
  isSimulating: boolean;
  /** Draws the curve. */
  children: (
    substance: Substance,
    form: ParameterForm,
    scenarios: readonly Scenario[],
  ) => ReactNode;
}

/** The amount is left to the trainer: a suggested dose would read as advice. */
const newScenario = ({ fromDay, toDay }: MedicationWindow): Scenario => ({
  id: crypto.randomUUID(),
  label: '',
  amount: '',
  interval: '24',
  start: `${fromDay}T08:00`,
  days: String(dayCount(fromDay, toDay)),
});

/** Parameters and scenarios, kept for each substance: milligrams of one say nothing about another. */
export function SubstanceModel({ substance, window, isSimulating, children }: SubstanceModelProps) {
  const { t } = useTranslation();
  // Lives as long as this component is mounted. It is declared before the early return because
  // hooks must run in the same order on every render.
  const [assumptions, setAssumptions] = useState<Readonly<Record<string, Assumptions>>>({});
  if (!substance) return null;
  const { typed, scenarios = [] } = assumptions[substance.key] ?? {};
  // The part is spread last and replaces just what it names: a change of scenarios leaves typed
  // alone, and the entries of other substances are carried over.
  const change = (part: Assumptions) =>
    setAssumptions({ ...assumptions, [substance.key]: { typed, scenarios, ...part } });
  const form = parameterForm(substance, typed);
  // Leaving the simulation hides the scenarios without deleting them, so they return with it.
  const shown = isSimulating ? scenarios : [];
  return (
    <>
      {children(substance, form, shown)}
      {shown.map((scenario) => (
        <ScenarioEditor
          key={scenario.id}
          scenario={scenario}
          onChange={(id, patch) =>
            change({
              scenarios: scenarios.map((each) => (each.id === id ? { ...each, ...patch } : each)),
            })
          }
          onRemove={(id) => change({ scenarios: scenarios.filter((each) => each.id !== id) })}
        />
      ))}
      {isSimulating && window && (
        <Button
          variant="secondary"
          size="sm"
          className="self-start"
          onClick={() => change({ scenarios: [...scenarios, newScenario(window)] })}
        >
          <UIcon name="plus" size={14} />
          {t('medication.addScenario')}
        </Button>
      )}
      <h4 className="mt-3 font-semibold">{t('medication.parameters')}</h4>
      <ParameterFields
        substance={substance}
        form={form}
        onChange={(patch) => change({ typed: { ...typed, ...patch } })}
      />
    </>
  );
}
