import { isOneOf } from '@shared/core/guards';
import { PHASE_INTENTS } from '@shared/habits/phase-intents';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ColorChoice } from '@/components/color-choice';
import { FormButtons } from '@/components/form-buttons';
import { NumberInput } from '@/components/number-input';
import { AddRowButton, Input, Select, Textarea } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { GlyphButton } from '@/components/ui/glyph-button';
import { refuseToClose } from '@/hooks/use-unsent-guard';
import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { enumLabel } from '@/lib/enum-label';
import { finishPhaseDraft, type PhaseDraft, phaseProblem } from '../lib/phase-draft';
import type { PhaseFormData } from '../lib/phase-records';

interface PhaseFormProps {
  /** Followed until the first edit. */
  initial: PhaseFormData;
  submitLabel: string;
  busy: boolean;
  submitDisabled?: boolean;
  /** Rejects when the write failed, after showing why; the form then keeps its input. */
  onSubmit: (data: PhaseFormData) => Promise<unknown>;
  onCancel: () => void;
  /** Before its tab or window closes, an edit is saved; `ask` leaves that to the user. */
  guardUnsavedChanges?: boolean | 'ask';
  showTemplateToggle?: boolean;
}

function usePhaseDraft({
  initial,
  submitDisabled,
  onSubmit,
  onCancel,
  guardUnsavedChanges = false,
}: PhaseFormProps) {
  const { t } = useTranslation();
  const [edit, setEdit] = useState<PhaseDraft>();
  const [wasSubmitted, setSubmitted] = useState(false);
  const saving = useRef<Promise<unknown>>(null);
  const form = edit ?? initial;
  const problem = phaseProblem(form);

  async function submit(): Promise<void> {
    setSubmitted(true);
    if (submitDisabled) throw new Error(t('common.saveFailed'));
    if (problem) throw new Error(t(`phases.form.${problem}`));
    saving.current ??= onSubmit(finishPhaseDraft(form)).finally(() => {
      saving.current = null;
    });
    await saving.current;
    // What was typed during the save is still unsaved.
    setEdit((latest) => (latest === edit ? undefined : latest));
  }
  function cancel(): boolean {
    setEdit(undefined);
    setSubmitted(false);
    onCancel();
    return true;
  }
  useWindowCloseSave(
    () => guardUnsavedChanges !== false && edit !== undefined,
    guardUnsavedChanges === 'ask' ? () => refuseToClose() : submit,
    { getDraft: () => JSON.stringify(form, null, 2), discard: cancel },
  );
  return {
    form,
    submit,
    cancel,
    change: (part: Partial<PhaseDraft>) => setEdit({ ...form, ...part }),
    errorOf: (...problems: (typeof problem)[]) =>
      wasSubmitted && problem && problems.includes(problem)
        ? t(`phases.form.${problem}`)
        : undefined,
  };
}

export function PhaseForm(props: PhaseFormProps) {
  const { t } = useTranslation();
  const { form, change, errorOf, submit, cancel } = usePhaseDraft(props);
  const outcomes = form.targetOutcomes;
  const text = (name: 'name' | 'startDate' | 'endDate' | 'notes') => ({
    label: t(`phases.form.${name}`),
    value: form[name] ?? '',
    onChange: ({ target }: { target: { value: string } }) => change({ [name]: target.value }),
  });
  return (
    <form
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
      <fieldset className="col-span-full flex flex-col gap-2">
        <legend className="mb-2 font-semibold">{t('phases.form.outcomes')}</legend>
        {outcomes.map((outcome, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the key is what is being typed
          <div key={index} className="grid grid-cols-[2fr_1fr_auto] items-center gap-2">
            <Input
              aria-label={t('phases.form.outcomeKey')}
              placeholder={t('phases.form.outcomeKey')}
              value={outcome.key}
              onChange={({ target }) =>
                change({ targetOutcomes: outcomes.with(index, { ...outcome, key: target.value }) })
              }
            />
            <NumberInput
              aria-label={t('phases.form.outcomeValue')}
              placeholder={t('phases.form.outcomeValue')}
              value={outcome.value}
              onChange={(value) =>
                change({ targetOutcomes: outcomes.with(index, { ...outcome, value }) })
              }
            />
            <GlyphButton
              type="button"
              icon="trash"
              label={t('phases.form.removeOutcome')}
              onClick={() => change({ targetOutcomes: outcomes.toSpliced(index, 1) })}
            />
          </div>
        ))}
        <p role="alert" className="text-2xs text-danger-ink empty:hidden">
          {errorOf('outcomeIncomplete', 'outcomeRepeated')}
        </p>
        <AddRowButton
          onClick={() => change({ targetOutcomes: [...outcomes, { key: '', value: null }] })}
        >
          {t('phases.form.addOutcome')}
        </AddRowButton>
      </fieldset>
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
