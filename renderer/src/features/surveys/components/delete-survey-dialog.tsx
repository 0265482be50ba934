/*
 * Asks for confirmation before a survey is deleted, and calls onClose once the deletion has
 * succeeded. After a failure the dialog stays up, so the user can try again or cancel.
 */
import { useTranslation } from 'react-i18next';
import { ConfirmDialog } from '@/components/ui';
import { useAction } from '@/hooks/use-action';
import { useDeleteSurvey } from '../hooks/use-survey-writes';
import type { SurveyListItem } from '../lib/survey-records';

export function DeleteSurveyDialog({
  survey,
  onClose,
}: {
  survey: SurveyListItem;
  onClose: () => void;
}) {
  const { t } = useTranslation();
  const deleteSurvey = useDeleteSurvey();
  const { run, isBusy } = useAction();
  // The dialog is open for as long as it is mounted, so the parent has to unmount it in onClose.
  return (
    <ConfirmDialog
      open
      variant="danger"
      title={t('surveys.row.deleteSurvey')}
      message={t(
        survey.clientContractId ? 'surveys.panel.deleteMessage' : 'surveys.list.deleteMessage',
        { name: survey.name },
      )}
      confirmLabel={t('common.delete')}
      loading={isBusy}
      onCancel={onClose}
      onConfirm={() => run(() => deleteSurvey(survey.id).then(onClose))}
    />
  );
}
