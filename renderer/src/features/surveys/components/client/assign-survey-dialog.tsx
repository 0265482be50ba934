/*
 * Gives a client a survey in one of three ways: copied from a company survey, copied from another
 * client, or newly created. The dialog holds the state of all three tabs, so switching between
 * them loses no input. The mode picks which state counts, isReady judges it, and assign turns it
 * into a new survey under the contract. The dialog closes once that is written.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { DialogButtons } from '@/components/dialog-buttons';
import { AssignmentDialog, type AssignmentMode } from '@/components/library/assignment-dialog';
import { Input, Textarea } from '@/components/ui';
import { useAction } from '@/hooks/use-action';
import { clientDay } from '@/hooks/use-client-day';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import { WordedError } from '@/lib/friendly-error';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQueryClient } from '@/lib/query/view-query';
import { readCurrentSurvey, useCreateSurvey } from '../../hooks/use-survey-writes';
import { copyForClient, type NewSurvey } from '../../lib/survey-columns';
import { type SurveyType, surveyNameProblem } from '../../lib/survey-records';
import { SurveyTypeSelect } from '../survey-type-select';
import { CompanySurveyList } from './company-survey-list';
import { CopyFromClientTab, type CopySource } from './copy-from-client-tab';

interface AssignSurveyDialogProps {
  clientId: string;
  contractId: string;
  /**
   * Blocks assigning by button and by Enter, while the tabs can still be filled in.
   */
  disabled: boolean;
  onClose: () => void;
}

export function AssignSurveyDialog({
  clientId,
  contractId,
  disabled,
  onClose,
}: AssignSurveyDialogProps) {
  const { t } = useTranslation();
  const cache = useQueryClient();
  const createSurvey = useCreateSurvey();
  const [mode, setMode] = useState<AssignmentMode>('template');
  const [templateId, setTemplateId] = useState<string>();
  // Starts without a client. The survey in it is missing until one is picked, which keeps the copy
  // tab from being ready.
  const [source, setSource] = useState<CopySource>({ clientId: null });
  const [fields, setFields] = useState<NewSurveyFields>({
    name: '',
    description: '',
    surveyType: 'custom',
  });
  // Looks up the source for the current mode alone. A template chosen earlier gives undefined in
  // create mode, so it cannot slip into a survey that is written from scratch.
  const sourceId = { template: templateId, copy: source.surveyId, create: undefined }[mode];
  const isReady = mode === 'create' ? !isTooLong(fields.name) : sourceId !== undefined;
  // A WordedError brings a message fit for display; other errors get the general one.
  const { run, isBusy } = useAction((error) => {
    toast.error(error instanceof WordedError ? error.message : t('surveys.panel.createFailed'));
    // The source may be gone, and then must leave its list.
    void refreshReads(cache, [queryKeys.surveys.all()]);
  });
  useTypedTextGuard([fields.name, fields.description], onClose, isBusy);

  // The button needs no more than this. Enter also wants a name that is not blank in create mode,
  // so that a stray keypress does not create an untitled survey.
  const canAssign = !disabled && isReady;

  async function assign(): Promise<void> {
    // A copy is made from the survey as read at this moment, not from the list entry, which may be
    // out of date. A blank name such as "  " trims to nothing and becomes "Untitled Survey".
    const survey: NewSurvey = sourceId
      ? copyForClient(await readCurrentSurvey(sourceId), clientDay(clientId))
      : { ...fields, name: fields.name.trim() || 'Untitled Survey' };
    // The contract is set last, after the spread, so it wins over one that the survey might carry.
    // If this or the read before it throws, onClose is not reached and the input stays on screen.
    await createSurvey({ ...survey, clientContractId: contractId });
    onClose();
  }

  return (
    <AssignmentDialog
      open
      title={t('surveys.panel.dialogTitle')}
      submitting={isBusy}
      onClose={onClose}
      onModeChange={setMode}
      onEnter={() => canAssign && (mode !== 'create' || fields.name.trim()) && run(assign)}
      fromTemplateContent={<CompanySurveyList chosenId={templateId} onChoose={setTemplateId} />}
      createNewContent={
        <CreateNewSurveyForm
          fields={fields}
          onChange={(part) => setFields({ ...fields, ...part })}
        />
      }
      copyFromClientContent={
        <CopyFromClientTab ownClientId={clientId} source={source} onChange={setSource} />
      }
      footerActions={
        <DialogButtons
          label={t(`surveys.panel.submit.${mode}`)}
          isBusy={isBusy}
          disabled={!canAssign}
          onCancel={onClose}
          onConfirm={() => run(assign)}
        />
      }
    />
  );
}

interface NewSurveyFields {
  readonly name: string;
  readonly description: string;
  readonly surveyType: SurveyType;
}

/**
 * The one name problem that blocks the dialog. A blank name passes, since assign puts a default in
 * its place.
 */
const isTooLong = (name: string) => surveyNameProblem(name) === 'surveys.validation.nameTooLong100';

function CreateNewSurveyForm({
  fields,
  onChange,
}: {
  fields: NewSurveyFields;
  onChange: (part: Partial<NewSurveyFields>) => void;
}) {
  const { t } = useTranslation();
  return (
    <div className="flex max-w-160 flex-col gap-4">
      <Input
        autoFocus
        label={t('surveys.fields.nameRequired')}
        placeholder={t('surveys.fields.namePlaceholder')}
        value={fields.name}
        error={isTooLong(fields.name) ? t('surveys.validation.nameTooLong100') : undefined}
        onChange={({ target }) => onChange({ name: target.value })}
      />
      <Textarea
        rows={2}
        label={t('surveys.fields.description')}
        placeholder={t('surveys.fields.descriptionPlaceholder')}
        value={fields.description}
        onChange={({ target }) => onChange({ description: target.value })}
      />
      <SurveyTypeSelect
        value={fields.surveyType}
        onChange={(surveyType) => onChange({ surveyType })}
      />
    </div>
  );
}
