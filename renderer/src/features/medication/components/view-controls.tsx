/*
 * The controls above the curve: substance, first and last day, kind of doses and, for documented
 * doses, the assumed time. They hold no state of their own. Every change goes to choose in the
 * workspace as a patch with one field, and the new values come back through the same workspace.
 */
import { isOneOf } from '@shared/core/guards';
import { useTranslation } from 'react-i18next';
import { Input, Select } from '@/components/ui';
import { Segments } from '@/components/ui/segments';
import type { MedicationWorkspaceState } from '../hooks/use-medication-workspace';
import { TIME_ASSUMPTIONS } from '../lib/dose-sources';
import { referenceName } from '../lib/references';
import { MODES } from '../lib/substance-curve';
import type { Substance } from '../lib/substances';

export function ViewControls({ workspace }: { workspace: MedicationWorkspaceState }) {
  const { t, i18n } = useTranslation();
  const { substances, substance, mode, assumption, choose } = workspace;
  // A substance without a reference shows its own name. The formulation is added only where
  // several substances share a name, as the labels would otherwise read the same.
  const labelOf = ({ name, reference }: Substance) => {
    if (!reference) return name;
    const own = referenceName(reference, i18n.language);
    return substances.filter((each) => each.name === name).length > 1
      ? `${own} · ${reference.formulation}`
      : own;
  };
  // With no substance the first select is disabled and its value is empty. A cleared date input
  // passes an empty string to choose. The target of a select is typed as plain string, so isOneOf
  // narrows it before the assumption is accepted.
  return (
    <div className="flex flex-wrap items-end gap-3">
      <div className="w-56">
        <Select
          label={t('medication.shownSubstance')}
          disabled={!substance}
          value={substance?.id ?? ''}
          options={substances.map((each) => ({ value: each.id, label: labelOf(each) }))}
          onChange={({ target }) => choose({ substanceId: target.value })}
        />
      </div>
      {(['fromDay', 'toDay'] as const).map((end) => (
        <div key={end} className="w-36">
          <Input
            type="date"
            label={t(`medication.${end}`)}
            value={workspace[end]}
            onChange={({ target }) => choose({ [end]: target.value })}
          />
        </div>
      ))}
      <Segments
        aria-label={t('medication.doses')}
        value={mode}
        options={MODES.map((value) => ({ value, label: t(`medication.mode.${value}`) }))}
        onChange={(next) => choose({ mode: next })}
      />
      {mode === 'documented' && (
        <div className="w-56">
          <Select
            label={t('medication.timeAssumption')}
            value={assumption}
            options={TIME_ASSUMPTIONS.map((value) => ({
              value,
              label: t(`medication.assumption.${value}`),
            }))}
            onChange={({ target }) =>
              isOneOf(TIME_ASSUMPTIONS, target.value) && choose({ assumption: target.value })
            }
          />
        </div>
      )}
    </div>
  );
}
