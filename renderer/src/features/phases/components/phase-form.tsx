/*
 * Edits a phase, whether new or existing, as a draft and hands the finished data to the parent.
 * `useDraftForm` holds the values and runs validation, saving and discarding; `phaseProblem` names
 * at most one problem at a time. That problem is stored under a single field and then shown beside
 * the input it concerns. Values pass through `finishPhaseDraft` only on the way out, so half-typed
 * outcomes can exist while editing.
 */
import { isOneOf } from '@shared/core/guards';
import { PHASE_INTENTS } from '@shared/habits/phase-intents';
import { useTranslation } from 'react-i18next';
import { ColorChoice } from '@/components/color-choice';
import { FormButtons } from '@/components/form-buttons';
import { Input, Select, Textarea } from '@/components/ui';
import { Checkbox } from '@/components/ui/checkbox';
import { useDraftForm } from '@/hooks/use-draft-form';
import { enumLabel } from '@/lib/enum-label';
import { finishPhaseDraft, type PhaseDraft, phaseProblem } from '../lib/phase-draft';
import type { PhaseFormData } from '../lib/phase-records';
import { OutcomeFields } from './outcome-fields';

interface PhaseFormProps {
  initial: PhaseFormData;
  submitLabel: string;
  busy: boolean;
  /**
   * Blocks the write itself too, not just the button.
   */
  submitDisabled?: boolean;
  showTemplateToggle?: boolean;
  /** Before its tab or window closes, an edit is saved; `ask` leaves that to the user. */
  guardUnsavedChanges: true | 'ask';
  /** Also gets the form as it was before the edit. Rejects when the write failed, after showing why. */
  onSubmit: (data: PhaseFormData, before: PhaseFormData) => Promise<unknown>;
  onCancel: () => void;
}

export function PhaseForm(props: PhaseFormProps) {
  const { t } = useTranslation();
  const draft = useDraftForm<PhaseDraft>({
    initial: props.initial,
    // Every problem is filed under `name`, whichever field causes it, and `errorOf` below sends it
    // to the right place.
    validate(values) {
      const problem = phaseProblem(values);
      return { name: problem !== null && t(`phases.form.${problem}`) };
    },
    // Saving can also be set off by closing the tab, which no disabled button prevents, hence the
    // rejection here. Both versions are finished in the same way, so the parent compares like with
    // like.
    save: (values, before) =>
      props.submitDisabled
        ? Promise.reject(new Error(t('common.saveFailed')))
        : props.onSubmit(finishPhaseDraft(values), finishPhaseDraft(before)),
    discard: props.onCancel,
    savesOnClose: props.guardUnsavedChanges === true,
  });
  const { values: form, change } = draft;
  // Worked out again at each render, so a message moves on as soon as the values have a different
  // problem.
  const problem = phaseProblem(form);
  // Gives the message only to the input that lists the current problem. With an end before the
  // start, `problem` is `endBeforeStart`: the end date shows the error, and the name field gets
  // undefined.
  const errorOf = (...problems: (typeof problem)[]) =>
    problems.includes(problem) ? draft.errorOf('name') : undefined;
  // Shared props for the plain text and date inputs. The fallback to an empty string keeps an
  // input controlled when its value is missing.
  const text = (name: 'name' | 'startDate' | 'endDate' | 'notes') => ({
    label: t(`phases.form.${name}`),
    value: form[name] ?? '',
    onChange: ({ target }: { target: { value: string } }) => change({ [name]: target.value }),
  });
  // `noValidate` turns off the browser's own checks, which would otherwise stop the submit before
  // `phaseProblem` could explain it. The intent is narrowed by `isOneOf`, because a select only
  // yields a string. Cancelling goes through the draft, not straight to the parent's `onCancel`.
  return (
    <form noValidate className="grid grid-cols-3 items-start gap-4" onSubmit={draft.onSubmit}>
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
        onCancel={draft.cancel}
      />
    </form>
  );
}
