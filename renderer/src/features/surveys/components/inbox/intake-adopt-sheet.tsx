/*
 * Turns a submission into a client, or adds it to an existing one, and then shows what was done.
 * useAdoptForm holds the form and runs the adoption; the sheet renders its state and sends edits
 * back through change. The form's mode, new or existing, picks the badge, the hint and the button
 * text. Once there is a result, the form gives way to AdoptSuccess, which can lead on to the
 * client or the chat.
 */
import {
  INTAKE_LIMITS,
  type IntakeAdoptResult,
  type IntakeSubmission,
} from '@shared/surveys/intake';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Button, Dialog, ErrorState, Input, Textarea, UIcon } from '@/components/ui';
import { Disclosure } from '@/components/ui/disclosure';
import { SwitchRow } from '@/components/ui/switch-row';
import { conversationTab } from '@/features/chat/lib/chat-tabs';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import type { TabRequest } from '@/lib/tabs/tab';
import { clientTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';
import { useAdoptForm } from '../../hooks/use-adopt-form';
import { describeAdoptError } from '../../lib/intake-errors';
import { displayNameOf } from '../../lib/intake-inbox-model';
import { TrainersField } from '../trainers-field';

interface IntakeAdoptSheetProps {
  open: boolean;
  submission: IntakeSubmission;
  companyName: string;
  onClose: () => void;
}

/**
 * Mounting the sheet on opening gives each opening a fresh form. Closing it drops unsent entries
 * and an earlier result or failure.
 */
export const IntakeAdoptSheet = ({ open, ...props }: IntakeAdoptSheetProps) =>
  open && <Sheet {...props} />;

/**
 * Works on its own copy of the submission, taken at mounting, and not directly on the prop. The
 * prop can change while the sheet is open, for instance when the detail view reads the submission
 * again.
 */
function Sheet({ companyName, onClose, ...props }: Omit<IntakeAdoptSheetProps, 'open'>) {
  const { t } = useTranslation();
  // A colleague may make the person a client meanwhile. The adoption itself changes nothing here.
  const [submission, setSubmission] = useState(props.submission);
  // Setting state while rendering makes React render again at once with the new copy. It ends
  // there, because prop and copy are then the same object. A prop whose status is no longer 'new'
  // is ignored, so after the adoption the name and the match stay those the trainer has just
  // confirmed.
  if (props.submission !== submission && props.submission.status === 'new')
    setSubmission(props.submission);
  // The matched client's name wins over the one typed into the form. It is used in the hint and,
  // after the adoption, as the title of the tabs.
  const name = submission.match?.client_name ?? displayNameOf(submission);
  // The default message gets the first name with its own leading space: Anna is passed as " Anna",
  // and an empty name stays empty, so the text has no gap where the name would be.
  const { form, result, failure, isBusy, lookup, change, submit } = useAdoptForm(
    submission,
    t('surveys.intake.adopt.defaultMessage', {
      name: submission.first_name && ` ${submission.first_name}`,
      // The prospect's language, not the trainer's.
      lng: submission.lang,
    }),
  );
  const { mode } = form;
  // The hook is called once per render, before map starts, and map then uses the function it
  // returned. Moved into a callback, it would run once per trainer and break React's rule that the
  // number of hook calls must not change between renders.
  const trainers = form.assign_trainer_ids.map(usePersonNameResolver());
  // Couples share an address, and the answers would become those of the other one.
  const person = displayNameOf(submission);
  // Case is ignored: "ANNA BERG" and "Anna Berg" count as one person, while "Tom Berg" and "Anna
  // Berg" bring up the warning. The warning informs and does not block the submit button.
  const isSomebodyElse = mode === 'existing' && name.toLowerCase() !== person.toLowerCase();

  // The paragraph under the badge sums up what submitting will do, so it changes with each edit
  // below it. Its optional sentences start with a space because they follow one another in one
  // paragraph. While the adoption runs, the dialog cannot be dismissed and the fields are
  // disabled, so its outcome is still seen here. Submitting needs lookup to be null: a running
  // lookup shows as loading, and a failed one keeps the button disabled and offers a retry.
  // failure is compared with undefined, so a falsy thrown value would be shown too.
  return (
    <Dialog
      open
      title={t('surveys.intake.adopt.title', { name: person })}
      dismissable={!isBusy}
      onClose={onClose}
    >
      {result ? (
        <AdoptSuccess result={result} name={name} onDone={onClose} />
      ) : (
        <div className="flex flex-col gap-4">
          <div className="flex flex-col items-start gap-2">
            <Badge variant={mode === 'new' ? 'success' : 'info'}>
              {t(`surveys.intake.adopt.${mode}.badge`)}
            </Badge>
            <p className="text-foreground-muted">
              {t(`surveys.intake.adopt.${mode}.hint`, { name })}
              {trainers.length > 0 &&
                ` ${t('surveys.intake.adopt.assigns', { count: trainers.length, names: trainers.join(', ') })}`}
              {mode === 'existing' &&
                form.copy_phone &&
                ` ${t('surveys.intake.adopt.replacesPhone', { phone: submission.phone })}`}
              {form.send_invitation && ` ${t('surveys.intake.adopt.invites')}`}
              {form.first_message.trim() && ` ${t('surveys.intake.adopt.writes')}`}
            </p>
            {isSomebodyElse && (
              <p className="text-warning-ink">
                {t('surveys.intake.adopt.sharedAddress', { name, person })}
              </p>
            )}
          </div>
          <Disclosure title={t('surveys.intake.adopt.advanced')}>
            <fieldset disabled={isBusy} className="flex min-w-0 flex-col gap-4">
              <TrainersField
                value={form.assign_trainer_ids}
                onChange={(assign_trainer_ids) => change({ assign_trainer_ids })}
              />
              <Input
                label={t('surveys.intake.adopt.contractTitle')}
                maxLength={INTAKE_LIMITS.label}
                value={form.contract_title}
                onChange={({ target }) => change({ contract_title: target.value })}
              />
              <SwitchRow
                label={t('surveys.intake.adopt.sendInvitation')}
                checked={form.send_invitation}
                onChange={(send_invitation) => change({ send_invitation })}
              />
              <Textarea
                rows={3}
                label={t('surveys.intake.adopt.firstMessage')}
                hint={t('surveys.intake.adopt.firstMessageHint', { company: companyName })}
                maxLength={INTAKE_LIMITS.message}
                value={form.first_message}
                onChange={({ target }) => change({ first_message: target.value })}
              />
              {submission.phone && (
                <SwitchRow
                  label={t('surveys.intake.adopt.copyPhone')}
                  checked={form.copy_phone}
                  onChange={(copy_phone) => change({ copy_phone })}
                />
              )}
            </fieldset>
          </Disclosure>
          {lookup?.error && (
            <ErrorState variant="compact" error={lookup.error} onRetry={() => lookup.refetch()} />
          )}
          {failure !== undefined && (
            <p role="alert" className="text-danger-ink">
              {t(describeAdoptError(failure).messageKey)}
            </p>
          )}
          <div className="flex justify-end gap-2">
            <Button variant="ghost" disabled={isBusy} onClick={onClose}>
              {t('common.cancel')}
            </Button>
            <Button
              loading={isBusy || lookup?.isFetching}
              disabled={lookup !== null}
              onClick={submit}
            >
              {t(`surveys.intake.adopt.${mode}.submit`)}
            </Button>
          </div>
        </div>
      )}
    </Dialog>
  );
}

/**
 * Lists what the adoption has written. The lines on metrics and invitation and the chat button
 * depend on the result, while the survey line and the client button are there each time.
 */
function AdoptSuccess({
  result,
  name,
  onDone,
}: {
  result: IntakeAdoptResult;
  name: string;
  onDone: () => void;
}) {
  const { t } = useTranslation();
  // metrics_written is renamed because i18next picks the singular or plural text by an option
  // called count. With 0 the line is left out.
  const { client_id, conversation_id, invitation_id, metrics_written: count } = result;

  // Closes the sheet before the tab opens. Without onDone the parent's open flag would stay set,
  // and the sheet would still be there on the way back to the inbox.
  function leaveFor(tab: TabRequest): void {
    onDone();
    openTab(tab);
  }

  return (
    <div className="flex flex-col gap-3">
      <p role="status" className="flex items-center gap-2 font-semibold">
        <UIcon name="check-circle" className="text-success-ink" />
        {t('surveys.intake.adopt.successTitle')}
      </p>
      <ul className="list-disc pl-6 text-foreground-muted">
        <li>{t('surveys.intake.adopt.successSurvey')}</li>
        {count > 0 && <li>{t('surveys.intake.adopt.successMetrics', { count })}</li>}
        {invitation_id && <li>{t('surveys.intake.adopt.successInvitation')}</li>}
      </ul>
      <div className="mt-1 flex justify-end gap-2">
        <Button variant="ghost" onClick={onDone}>
          {t('common.close')}
        </Button>
        {conversation_id && (
          <Button
            variant="secondary"
            onClick={() => leaveFor(conversationTab(conversation_id, name))}
          >
            {t('surveys.intake.adopt.openChat')}
          </Button>
        )}
        <Button autoFocus onClick={() => leaveFor(clientTab(client_id, name))}>
          {t('surveys.intake.adopt.openClient')}
        </Button>
      </div>
    </div>
  );
}
