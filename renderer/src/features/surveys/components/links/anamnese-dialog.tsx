/*
 * Leads from choosing a survey to a public link with its QR code. Steps holds the current step as
 * one state value and renders the matching part, and each part reports its outcome through a
 * callback that sets the next step. Picking a published survey leads to the settings and then to
 * the result. Creating a new intake form ends at a notice instead, and closing that opens the
 * editor.
 */
import type { SurveyPublicLink } from '@shared/surveys/intake';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { ReadView } from '@/components/read-view';
import { Button, Dialog, UIcon } from '@/components/ui';
import { EmptyNote } from '@/components/ui/empty-note';
import { PageNavigation } from '@/components/ui/page-navigation';
import { useAction } from '@/hooks/use-action';
import { useCreateSurvey } from '../../hooks/use-survey-writes';
import { useSurveys } from '../../hooks/use-surveys';
import { anamneseStarterStrings, createAnamneseStarterSchema } from '../../lib/anamnese-starter';
import type { SurveyRow } from '../../lib/survey-records';
import { openSurveyBuilder } from '../../lib/survey-tabs';
import { SurveyChoice } from '../survey-choice';
import { ResultStep } from './result-step';
import { SettingsStep } from './settings-step';

interface AnamneseDialogProps {
  open: boolean;
  onClose: () => void;
  /** With a template, the dialog starts at the link's settings. */
  surveyId?: string;
}

/**
 * Each step carries just the data it needs, so a result without a link or settings without a
 * survey cannot be expressed. 'created' does not go on to 'settings', because the new form is
 * still a draft and has to be published before it gets a link.
 */
type Step =
  | { name: 'template' }
  | { name: 'created'; starter: SurveyRow }
  | { name: 'settings'; surveyId: string }
  | { name: 'result'; link: SurveyPublicLink };

/**
 * Indexed by the step's name, so a new step without a title here fails the type check. as const
 * keeps the exact strings, from which the translation key is put together.
 */
const TITLES = {
  template: 'titleTemplate',
  created: 'titleCreated',
  settings: 'titleSettings',
  result: 'titleResult',
} as const;

/** From a template to a link and its QR code. Every opening starts afresh. */
export const AnamneseDialog = ({ open, ...props }: AnamneseDialogProps) =>
  open && <Steps {...props} />;

function Steps({ onClose, surveyId }: Omit<AnamneseDialogProps, 'open'>) {
  const { t } = useTranslation();
  // Read at mounting only. Another surveyId passed while the dialog is open would not change the
  // step.
  const [step, setStep] = useState<Step>(
    surveyId ? { name: 'settings', surveyId } : { name: 'template' },
  );

  // The editor opens last: in front of this tab it would hide the dialog and its hint.
  function close(): void {
    // step still holds the value of this render after onClose, so the check below works although
    // the dialog is already being closed. The settings and result steps call onClose directly, as
    // they have no editor to open. Cancelling the settings therefore leaves the dialog and does
    // not go back to the choice of templates.
    onClose();
    if (step.name === 'created') openSurveyBuilder(step.starter);
  }

  return (
    <Dialog
      open
      size="wide"
      title={t(`surveys.anamnese.dialog.${TITLES[step.name]}`)}
      onClose={close}
    >
      {step.name === 'template' && (
        <TemplateStep
          onChoose={(id) => setStep({ name: 'settings', surveyId: id })}
          onCreated={(starter) => setStep({ name: 'created', starter })}
        />
      )}
      {step.name === 'created' && (
        <div className="flex flex-col gap-2">
          <p>{t('surveys.anamnese.created.body')}</p>
          <p className="text-foreground-muted">{t('surveys.anamnese.created.hint')}</p>
          <Button className="mt-2 self-end" onClick={close}>
            {t('common.close')}
          </Button>
        </div>
      )}
      {step.name === 'settings' && (
        <SettingsStep
          surveyId={step.surveyId}
          onCancel={onClose}
          onCreated={(link) => setStep({ name: 'result', link })}
        />
      )}
      {step.name === 'result' && <ResultStep link={step.link} onDone={onClose} />}
    </Dialog>
  );
}

/**
 * Offers the two ways to start: choose one of the published surveys, or create the ready-made
 * intake form. The button for the second stays available when the list is empty or could not be
 * read.
 */
function TemplateStep({
  onChoose,
  onCreated,
}: {
  onChoose: (id: string) => void;
  onCreated: (starter: SurveyRow) => void;
}) {
  const { t } = useTranslation();
  const read = useSurveys({ status: 'published', followNavigation: false });
  const createSurvey = useCreateSurvey();
  const { run, isBusy } = useAction(() => toast.error(t('surveys.anamnese.createFailed')));

  async function createStarter(): Promise<void> {
    // Each form gets a new random id. The texts are translated here, so the form is created in the
    // language the interface has at this moment.
    const configuration = createAnamneseStarterSchema(
      crypto.randomUUID(),
      anamneseStarterStrings(t),
    );
    // The step changes once the survey has been created. If that fails, the error goes to run, the
    // toast appears, and the choice of templates stays open for another try.
    onCreated(
      await createSurvey({
        name: t('surveys.anamnese.newSurveyName'),
        surveyType: 'onboarding',
        configuration,
      }),
    );
  }

  return (
    <div className="flex flex-col gap-4">
      <div className="flex items-start gap-6">
        <p className="flex-1 text-foreground-muted">{t('surveys.anamnese.dialog.templateHelp')}</p>
        <Button variant="secondary" loading={isBusy} onClick={() => run(createStarter)}>
          <UIcon name="plus" size={14} />
          {t('surveys.anamnese.newAnamnese')}
        </Button>
      </div>
      <ReadView read={read}>
        {(surveys) => (
          <div className="-mx-2">
            {surveys.length === 0 && (
              <EmptyNote className="p-2">{t('surveys.anamnese.dialog.noPublished')}</EmptyNote>
            )}
            {surveys.map((survey) => (
              <SurveyChoice key={survey.id} survey={survey} onChoose={() => onChoose(survey.id)} />
            ))}
          </div>
        )}
      </ReadView>
      <PageNavigation paging={read.paging} />
    </div>
  );
}
