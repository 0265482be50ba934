/*
 * One row of inputs for a dose scenario. It keeps no state: each edit goes up as the scenario's id
 * and a patch of one field, and the parent finds the scenario by that id.
 */
import { useTranslation } from 'react-i18next';
import { Input } from '@/components/ui';
import { RemoveButton } from '@/components/ui/remove-button';
import type { Scenario } from '../lib/substance-curve';

interface ScenarioEditorProps {
  scenario: Scenario;
  onChange: (id: string, patch: Partial<Scenario>) => void;
  onRemove: (id: string) => void;
}

export function ScenarioEditor({ scenario, onChange, onRemove }: ScenarioEditorProps) {
  const { t } = useTranslation();
  // The id is excluded because it identifies the row and is never edited.
  const field = (name: Exclude<keyof Scenario, 'id'>) => ({
    label: t(`medication.scenarioFields.${name}`),
    value: scenario[name],
    // Values stay text, numbers and start time included.
    onChange: ({ target }: { target: { value: string } }) =>
      onChange(scenario.id, { [name]: target.value }),
  });
  // autoFocus acts on mounting, so a newly added scenario, whose amount is blank, takes the cursor
  // there.
  return (
    <div className="grid grid-cols-[2fr_1fr_1fr_auto_1fr_auto] items-end gap-3">
      <Input {...field('label')} placeholder={t('medication.scenario')} />
      <Input {...field('amount')} type="number" step="any" autoFocus={scenario.amount === ''} />
      <Input {...field('interval')} type="number" step="any" />
      <Input {...field('start')} type="datetime-local" step={60} />
      <Input {...field('days')} type="number" step={1} />
      <RemoveButton
        icon="trash"
        className="mb-1"
        label={t('medication.removeScenario')}
        onClick={() => onRemove(scenario.id)}
      />
    </div>
  );
}
