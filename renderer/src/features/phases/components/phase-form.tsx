import { isOneOf } from '@shared/core/guards';
import { PHASE_INTENTS } from '@shared/habits/phase-intents';
import { useTranslation } from 'react-i18next';
import { ColorChoice } from '@/components/color-choice';
import { FormButtons } from '@/components/form-buttons';
import { Input, Select, Textarea } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { enumLabel } from '@/lib/enum-label';
import { type PhaseDraftOptions, usePhaseDraft } from '../hooks/use-phase-draft';
import { OutcomeFields } from './outcome-fields';

interface PhaseFormProps extends PhaseDraftOptions {
  submitLabel: string;
  busy: boolean;
  showTemplateToggle?: boolean;
}

export function PhaseForm(props: PhaseFormProps) {
  const { t } = useTranslation();
  const { form, formRef, change, errorOf, submit, cancel } = usePhaseDraft(props);
  const text = (name: 'name' | 'startDate' | 'endDate' | 'notes') => ({
    label: t(`phases.form.${name}`),
    value: form[name] ?? '',
    onChange: ({ target }: { target: { value: string } }) => change({ [name]: target.value }),
  });
  return (
    <form
      ref={formRef}
      noValidate
      className="grid grid-cols-3 items-start gap-4"
      onSubmit={(event) => {
        event.preventDefault();
        // What went wrong is on screen by now.
        submit().catch(() => {});
      }}
    >
      <div className="col-span-2">
        <Input
          {...text('name')}
          autoFocus={props.initial.name === ''}
          maxLength={200}
          error={errorOf('nameRequired')}
        />
      </div>
      <Select
        label={t('phases.form.intent')}
        value={form.intent}
        options={PHASE_INTENTS.map((value) => ({
          value,
          label: enumLabel(t, 'phaseIntent', value),
        }))}
        onChange={({ target }) =>
          isOneOf(PHASE_INTENTS, target.value) && change({ intent: target.value })
        }
      />
      <Input type="date" {...text('startDate')} error={errorOf('startRequired')} />
      <Input type="date" {...text('endDate')} error={errorOf('endBeforeStart')} />
      <div className="col-span-full">
        <Textarea {...text('notes')} />
      </div>
      <div className="col-span-full">
        <ColorChoice
          optional
          label={t('phases.form.colorHint')}
          value={form.colorHint}
          onChange={(colorHint) => change({ colorHint })}
        />
      </div>
      <OutcomeFields
        outcomes={form.targetOutcomes}
        error={errorOf('outcomeIncomplete', 'outcomeRepeated')}
        onChange={(targetOutcomes) => change({ targetOutcomes })}
      />
      {props.showTemplateToggle && (
        <Checkbox
          className="col-span-full"
          label={t('phases.form.isTemplate')}
          checked={form.isTemplate}
          onChange={({ target }) => change({ isTemplate: target.checked })}
        />
      )}
      <FormButtons
        submitLabel={props.submitLabel}
        isSaving={props.busy}
        disabled={props.submitDisabled}
        onCancel={cancel}
      />
    </form>
  );
}
