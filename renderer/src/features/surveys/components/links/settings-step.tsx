/*
 * Collects the settings of a new public link for one survey and creates it. The typed values stay
 * together as one settings object, are checked again on each render, and become a request only on
 * submit. The created link is handed to the caller; a refusal is kept in state and takes the place
 * of the list of form gaps until the next attempt. Both of those messages read the survey's form,
 * which is undefined until its detail has loaded.
 */
import { type FormSchema, questionsOf } from '@shared/surveys/form-schema';
import { INTAKE_LIMITS, type SurveyPublicLink } from '@shared/surveys/intake';
import { type FormEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormButtons } from '@/components/form-buttons';
import { Button, Input, UIcon } from '@/components/ui';
import { useAction } from '@/hooks/use-action';
import { useLocalToday } from '@/hooks/use-client-day';
import { useTablePermission } from '@/hooks/use-table-permission';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import { adminTab } from '@/lib/admin-nav';
import { useAuthStore } from '@/stores/auth-store';
import { openTab } from '@/stores/layout-store';
import { useCreateSurveyLink } from '../../hooks/use-intake';
import { useSurveyDetail } from '../../hooks/use-surveys';
import { deriveTrainerIds } from '../../lib/adopt-defaults';
import { describeLinkError } from '../../lib/intake-errors';
import { type LinkSettings, linkSettingsProblems, toLinkRequest } from '../../lib/link-settings';
import { TrainersField } from '../trainers-field';
import { PublicFormGaps } from './public-form-gaps';

interface SettingsStepProps {
  surveyId: string;
  /**
   * Called only after the creation has resolved, so a refused link leaves this step open with its
   * values.
   */
  onCreated: (link: SurveyPublicLink) => void;
  onCancel: () => void;
}

export function SettingsStep({ surveyId, onCreated, onCancel }: SettingsStepProps) {
  const { t } = useTranslation();
  const { userId, role } = useAuthStore();
  // The initial value counts for the first render only: a later change of user or role doesn't
  // touch the chosen trainers. The day and the cap are held as typed text, where an empty string
  // means the field was left blank.
  const [settings, setSettings] = useState<LinkSettings>({
    label: '',
    trainerIds: deriveTrainerIds({ actorUserId: userId, actorIsTrainer: role === 'trainer' }),
    accessCode: '',
    lastDay: '',
    cap: '',
  });
  // Undefined means that nothing has failed, and it is the value the form tests to choose between
  // the gaps and the refusal.
  const [failure, setFailure] = useState<unknown>();
  const { run, isBusy } = useAction(setFailure);
  const createLink = useCreateSurveyLink();
  const schema = useSurveyDetail(surveyId).data?.configuration;
  const problems = linkSettingsProblems(settings, useLocalToday());
  const isValid = !problems.cap && !problems.lastDay;
  // Only the two free-text fields are watched here. A changed day, cap or trainer list alone
  // doesn't count as typed text.
  useTypedTextGuard([settings.label, settings.accessCode], onCancel, isBusy);

  // Builds the shared props of a text input from the setting's name, which also picks its
  // translation: 'cap' reads the label under "surveys.anamnese.settings.cap". The trainers are
  // excluded because their value is a list and has a field of its own.
  const field = (name: Exclude<keyof LinkSettings, 'trainerIds'>) => ({
    label: t(`surveys.anamnese.settings.${name}`),
    value: settings[name],
    onChange: ({ target }: { target: { value: string } }) =>
      setSettings({ ...settings, [name]: target.value }),
  });

  // Without preventDefault the browser would submit the form itself and reload the page. The old
  // failure is cleared first, so the gaps show again while the new attempt runs. Handing the link
  // on happens inside the action, after the await, so a rejected creation skips it and lands in
  // the failure state.
  function submit(event: FormEvent): void {
    event.preventDefault();
    setFailure(undefined);
    void run(async () =>
      onCreated(await createLink.mutateAsync(toLinkRequest(surveyId, settings))),
    );
  }

  return (
    <form onSubmit={submit} className="flex flex-col gap-4">
      <Input
        autoFocus
        {...field('label')}
        maxLength={INTAKE_LIMITS.label}
        placeholder={t('surveys.anamnese.settings.labelPlaceholder')}
      />
      <TrainersField
        value={settings.trainerIds}
        onChange={(trainerIds) => setSettings({ ...settings, trainerIds })}
      />
      <div className="grid grid-cols-3 gap-4">
        <Input
          {...field('accessCode')}
          maxLength={INTAKE_LIMITS.accessCode}
          hint={t('surveys.anamnese.settings.optional')}
        />
        <Input
          {...field('lastDay')}
          type="date"
          hint={t('surveys.anamnese.settings.optional')}
          error={problems.lastDay ? t('surveys.anamnese.settings.pastDay') : undefined}
        />
        <Input
          {...field('cap')}
          inputMode="numeric"
          hint={t('surveys.anamnese.settings.optional')}
          error={problems.cap ? t('surveys.intake.errors.link.max_submissions_range') : undefined}
        />
      </div>
      {failure === undefined ? (
        <PublicFormGaps schema={schema} />
      ) : (
        <Refusal failure={failure} schema={schema} />
      )}
      <FormButtons
        submitLabel={t('surveys.anamnese.settings.create')}
        isSaving={isBusy}
        disabled={!isValid}
        onCancel={onCancel}
      />
    </form>
  );
}

/** The dialog waits in its tab with what was typed, while the company's page is open. */
function Refusal({ failure, schema }: { failure: unknown; schema: FormSchema | null | undefined }) {
  const { t } = useTranslation();
  const { canEdit } = useTablePermission('companies');
  const { messageKey, params, action } = describeLinkError(failure);
  // The error names a question by its internal name, so its title is looked up in the form. If a
  // question 'q1' is titled "Sleep", the message says "Sleep"; with no match or no title, the
  // value from the error stays.
  const refused = questionsOf(schema).find(({ name }) => name === params.question);
  // For this action the reader gets one of two endings: a button to the settings if they may edit
  // companies, otherwise a sentence about whom to ask.
  const isInCompanySettings = action === 'companySettings';
  return (
    <div role="alert" className="flex items-center gap-2">
      <UIcon name="alert-circle" size={14} className="text-danger-ink" />
      <p className="flex-1">
        {t(messageKey, { ...params, ...(refused?.title && { question: refused.title }) })}{' '}
        {isInCompanySettings && !canEdit && t('surveys.anamnese.settings.askManager')}
      </p>
      {isInCompanySettings && canEdit && (
        <Button
          type="button"
          variant="secondary"
          size="sm"
          onClick={() => openTab(adminTab('admin-company'))}
        >
          {t('surveys.anamnese.settings.openCompany')}
        </Button>
      )}
    </div>
  );
}
