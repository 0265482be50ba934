/*
 * Shows one submission in full and lets the trainer reject or adopt it. SubmissionDetail reads it
 * by id and passes it to Submission, which decides by its status what can be done and whether the
 * answers appear. Adopting happens in a sheet, rejecting behind a confirmation. After a successful
 * rejection onRejected tells the parent, which holds the selection.
 */
import { parseFormSchema } from '@shared/surveys/form-schema';
import type { IntakeSubmissionDetail } from '@shared/surveys/intake';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { ReadView } from '@/components/read-view';
import { Badge, Button, ConfirmDialog, ErrorState } from '@/components/ui';
import { useAction } from '@/hooks/use-action';
import { formatDate, formatDateTime } from '@/lib/format';
import { clientTab } from '@/lib/tabs/tab-requests';
import { trackUsage } from '@/lib/usage/reporting';
import { openTab } from '@/stores/layout-store';
import { useLookupStore } from '@/stores/lookup-store';
import { useIntakeSubmission, useRejectSubmission } from '../../hooks/use-intake';
import { displayNameOf } from '../../lib/intake-inbox-model';
import { FormRenderer } from '../answers/form-renderer';
import { ContactRow } from './contact-row';
import { IntakeAdoptSheet } from './intake-adopt-sheet';

/**
 * An error can stand next to a submission that was loaded earlier. It is then shown above the
 * content with a retry, and the content stays readable.
 */
export function SubmissionDetail({ id, onRejected }: { id: string; onRejected: () => void }) {
  const read = useIntakeSubmission(id);
  return (
    <ReadView read={read}>
      {(submission) => (
        <div className="flex max-w-172 flex-col gap-4">
          {read.error && (
            <ErrorState variant="compact" error={read.error} onRetry={() => read.refetch()} />
          )}
          <Submission submission={submission} onRejected={onRejected} />
        </div>
      )}
    </ReadView>
  );
}

interface SubmissionProps {
  submission: IntakeSubmissionDetail;
  onRejected: () => void;
}

/**
 * A 'new' submission has the buttons to reject and adopt, and no status badge. An adopted one
 * shows a note in place of its answers. With another status the answers stay visible, but neither
 * action is offered. The button to the client depends on the adopted record, since that holds the
 * client_id.
 */
function Submission({ submission, onRejected }: SubmissionProps) {
  const { t } = useTranslation();
  // Empty while the lookup store has no company; the mail subject and the hint in the sheet then
  // go without a name.
  const companyName = useLookupStore((state) => state.company?.name) ?? '';
  // Kept apart from the status on purpose: the sheet is rendered outside the check for 'new'. When
  // the adoption changes the status, the button that opened the sheet goes, but the sheet stays
  // and can show its success.
  const [isAdopting, setAdopting] = useState(false);
  const { status, adopted, consent, purge_at, configuration_snapshot } = submission;
  // The questions come from the snapshot stored with the submission, so the answers are shown
  // against that and not against a separate read of the survey. Memoised, because opening or
  // closing the sheet renders this again with the same snapshot.
  const schema = useMemo(() => parseFormSchema(configuration_snapshot), [configuration_snapshot]);
  const name = displayNameOf(submission);
  return (
    <>
      <header className="flex flex-wrap items-start gap-2">
        <div className="wrap-anywhere min-w-48 flex-1">
          <h2 className="flex items-center gap-2 font-semibold text-base">
            {name}
            {status !== 'new' && (
              <Badge variant={status === 'adopted' ? 'success' : 'default'}>
                {t(`surveys.intake.filter.${status}`)}
              </Badge>
            )}
          </h2>
          <p className="text-foreground-muted">
            {[submission.email, submission.phone].filter(Boolean).join(' · ')}
          </p>
          <p className="text-2xs text-foreground-subtle">
            {[formatDateTime(submission.created_at), submission.link_label, submission.survey_name]
              .filter(Boolean)
              .join(' · ')}
          </p>
        </div>
        {status === 'new' && (
          <div className="flex gap-2">
            <RejectButton submission={submission} onRejected={onRejected} />
            <Button onClick={() => setAdopting(true)}>{t('surveys.intake.adopt.open')}</Button>
          </div>
        )}
        {adopted && (
          <Button variant="secondary" onClick={() => openTab(clientTab(adopted.client_id, name))}>
            {t('surveys.intake.adopt.openClient')}
          </Button>
        )}
      </header>
      <ContactRow submission={submission} companyName={companyName} />
      <div className="border-hairline border-b pb-4 text-2xs text-foreground-muted">
        {(['privacy', 'health'] as const).map((kind) => (
          <p key={kind}>
            {t(`surveys.intake.consent.${kind}`, {
              version: consent[kind].version,
              at: formatDateTime(consent[kind].accepted_at),
            })}
          </p>
        ))}
        {purge_at && <p>{t('surveys.intake.purgeOn', { date: formatDate(purge_at) })}</p>}
      </div>
      {status === 'adopted' ? (
        <p className="text-foreground-muted">{t('surveys.intake.adoptedNote')}</p>
      ) : (
        <FormRenderer schema={schema} answers={submission.answers} />
      )}
      <IntakeAdoptSheet
        open={isAdopting}
        submission={submission}
        companyName={companyName}
        onClose={() => setAdopting(false)}
      />
    </>
  );
}

/**
 * Button and confirmation in one. It is rendered for a 'new' submission, so it disappears along
 * with that status.
 */
function RejectButton({ submission, onRejected }: SubmissionProps) {
  const { t } = useTranslation();
  const [isAsking, setAsking] = useState(false);
  const rejection = useRejectSubmission();
  // This callback reports a failed rejection, which is why reject lets its error pass through to
  // run.
  const { run, isBusy } = useAction(() => toast.error(t('surveys.intake.reject.failed')));

  async function reject(): Promise<void> {
    // finally closes the confirmation after success and failure alike, but does not swallow the
    // error. After a failure the next two lines are skipped: nothing is counted as rejected, and
    // the parent keeps the submission selected.
    await rejection.mutateAsync(submission.id).finally(() => setAsking(false));
    trackUsage('intake_rejected');
    onRejected();
  }

  return (
    <>
      <Button variant="ghost" onClick={() => setAsking(true)}>
        {t('surveys.intake.reject.action')}
      </Button>
      <ConfirmDialog
        open={isAsking}
        variant="danger"
        title={t('surveys.intake.reject.title')}
        message={t('surveys.intake.reject.message', { name: displayNameOf(submission) })}
        confirmLabel={t('surveys.intake.reject.action')}
        loading={isBusy}
        onCancel={() => setAsking(false)}
        onConfirm={() => run(reject)}
      />
    </>
  );
}
