/*
 * Creates a survey from a name and a type, then closes itself and opens the new survey in the
 * builder. The name is trimmed once per render, and that trimmed value feeds the check, the guard
 * for unsent text and the request.
 */
import { type FormEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Input } from '@/components/ui';
import { useAction } from '@/hooks/use-action';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import { useCreateSurvey } from '../../hooks/use-survey-writes';
import { createEmptyFormSchema } from '../../lib/form-factories';
import { type SurveyType, surveyNameProblem } from '../../lib/survey-records';
import { openSurveyBuilder } from '../../lib/survey-tabs';
import { SurveyTypeSelect } from '../survey-type-select';

export function CreateSurveyForm({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState('');
  const [surveyType, setSurveyType] = useState<SurveyType>('custom');
  // Holds a name problem back until a submit was tried. Typing resets it, so the error disappears
  // while the name is being corrected.
  const [isChecked, setChecked] = useState(false);
  const createSurvey = useCreateSurvey();
  const { run, isBusy } = useAction();
  // A name of spaces alone becomes empty here, which keeps the create button disabled.
  const name = typed.trim();
  const problem = surveyNameProblem(name);
  useTypedTextGuard([name], onClose, isBusy);

  function submit(event: FormEvent): void {
    event.preventDefault();
    // Must be set before the early return, or a refused name would show no error.
    setChecked(true);
    if (problem) return;
    void run(async () => {
      // The new form starts empty, under a fresh random id and the survey's name. Closing waits
      // for the created row, so a failure leaves the form open with what was typed.
      const row = await createSurvey({
        name,
        surveyType,
        configuration: createEmptyFormSchema(crypto.randomUUID(), name),
      });
      onClose();
      openSurveyBuilder(row);
    });
  }

  return (
    <form
      aria-label={t('surveys.list.new')}
      onSubmit={submit}
      className="grid max-w-160 grid-cols-[2fr_1fr] gap-4 rounded-card border border-hairline p-4"
    >
      <Input
        autoFocus
        label={t('surveys.fields.name')}
        placeholder={t('surveys.fields.namePlaceholder')}
        value={typed}
        error={isChecked && problem ? t(problem) : undefined}
        onChange={({ target }) => {
          setTyped(target.value);
          setChecked(false);
        }}
      />
      <SurveyTypeSelect value={surveyType} onChange={setSurveyType} />
      <FormButtons
        submitLabel={t('common.create')}
        isSaving={isBusy}
        disabled={!name}
        onCancel={onClose}
      />
    </form>
  );
}
