/*
 * Assigns a supplement plan to a client in one of three ways: from a template, newly created, or
 * copied from a client's plan. The shared assignment draft holds the mode, the chosen source and
 * the dates, while status and notes are kept here. Both the button and the Enter key lead to
 * submit, which checks the draft and starts assign. That writes the plan, reports the use and
 * tells the parent; a failure is shown in the dialog and as a toast instead.
 */
import { isOneOf } from '@shared/core/guards';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { DialogButtons } from '@/components/dialog-buttons';
import { AssignmentDialog } from '@/components/library/assignment-dialog';
import { Select, Textarea } from '@/components/ui';
import { PlanAssignmentDates } from '@/features/plans/components/client-plan-list';
import {
  type AssignPlanFormProps,
  useAssignmentDraft,
} from '@/features/plans/hooks/use-assignment-draft';
import { useAction } from '@/hooks/use-action';
import { useClientDay } from '@/hooks/use-client-day';
import { type Sentence, useSentence } from '@/hooks/use-sentence';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import { finishBeforeClosing } from '@/lib/editors/finish-before-closing';
import { WordedError } from '@/lib/friendly-error';
import { reportPlanAssigned } from '@/lib/usage/plan-editor-usage';
import { useRefreshingWrite } from '../hooks/use-supplement-plans';
import { copyPlan, createPlan } from '../lib/plan-writes';
import { MAX_NOTES_LENGTH } from '../lib/supplement-forms';
import { PLAN_STATUSES, type PlanStatus } from '../lib/supplement-records';
import { CopyFromClientTab } from './copy-from-client-tab';
import { SupplementTemplateList } from './supplement-template-list';

export function AssignPlanForm({
  clientId,
  contractId,
  initialStartDate,
  onClose,
  onAssigned,
}: AssignPlanFormProps) {
  const { t } = useTranslation();
  const { today } = useClientDay(clientId);
  // Without a start the plan begins today, so an earlier end would leave it without any dose.
  const draft = useAssignmentDraft(initialStartDate, () => today);
  const { mode, templateId, copied, period } = draft;
  // Status and notes live above the part that depends on the mode, so they survive a switch to
  // another mode and back.
  const [status, setStatus] = useState<PlanStatus>('active');
  const [notes, setNotes] = useState('');
  const refreshing = useRefreshingWrite('supplementPlanItems');
  const [failure, sayFailure] = useSentence();
  // An error that brings its own wording is shown as it is, and all others get one general
  // sentence. The dialog is given a function of t instead of finished text, while the toast gets
  // the text in the present language.
  const { run, isBusy } = useAction((error) => {
    const sentence: Sentence = (t) =>
      error instanceof WordedError ? error.message : t('supplements.plan.createFailed');
    sayFailure(sentence);
    toast.error(sentence(t));
  });
  // Of the inputs, just the notes are handed to the guard, as they are the free text of this form.
  useTypedTextGuard([notes], onClose, isBusy);
  // Looks up the condition of the current mode: a template or a plan to copy must be chosen, while
  // a new plan needs no source. In mode 'copy' with no plan picked this gives false.
  const canAssign = { template: templateId !== null, create: true, copy: copied.planId !== null }[
    mode
  ];

  async function assign(): Promise<void> {
    sayFailure();
    // The draft may still hold a template picked before the mode was changed, so the id counts in
    // template mode alone. Otherwise the expression gives false or null, which becomes undefined.
    const sourceTemplateId = (mode === 'template' && templateId) || undefined;
    const form = { ...period, status, notes: notes.trim(), sourceTemplateId };
    // Templates take the createPlan path as well; what sets them apart from an empty plan is the
    // sourceTemplateId in the form.
    const write =
      mode === 'copy' && copied.planId
        ? copyPlan(contractId, copied.planId, form)
        : createPlan(contractId, form);
    // Waits for the write before the two steps below. If it fails, neither the usage report nor
    // onAssigned runs, and the error goes to the handler given to useAction.
    const plan = await refreshing(finishBeforeClosing(write));
    reportPlanAssigned('supplement', mode, plan.id);
    onAssigned(plan.id, mode);
  }
  function submit(): void {
    // Records the attempt before the checks, so it is known even when they stop the assignment.
    draft.setSubmitted(true);
    // canAssign is checked here again because the Enter key calls submit directly and bypasses the
    // disabled button.
    if (canAssign && draft.hasValidPeriod()) void run(assign);
  }

  // One element fills all three slots of the dialog and picks its own parts by mode. The dates
  // appear in each mode, but status and notes are left out when copying.
  const content = (
    <div className="flex flex-col gap-4">
      {mode === 'template' && (
        <SupplementTemplateList selectedId={templateId} onSelect={draft.setTemplateId} />
      )}
      {mode === 'copy' && (
        <CopyFromClientTab currentClientId={clientId} source={copied} onChange={draft.setCopied} />
      )}
      <PlanAssignmentDates {...draft.dates} />
      {mode !== 'copy' && (
        <div className="grid grid-cols-2 items-start gap-4">
          <Select
            label={t('supplements.plan.status')}
            value={status}
            options={PLAN_STATUSES.map((value) => ({
              value,
              label: t(`supplements.planStatus.${value}`),
            }))}
            onChange={({ target }) =>
              isOneOf(PLAN_STATUSES, target.value) && setStatus(target.value)
            }
          />
          <Textarea
            rows={2}
            label={t('supplements.plan.notes')}
            placeholder={t('supplements.plan.notesPlaceholder')}
            maxLength={MAX_NOTES_LENGTH}
            value={notes}
            onChange={({ target }) => setNotes(target.value)}
          />
        </div>
      )}
    </div>
  );

  return (
    <AssignmentDialog
      open
      title={t('supplements.plan.assignTitle')}
      submitting={isBusy}
      onClose={onClose}
      onEnter={submit}
      onModeChange={draft.setMode}
      fromTemplateContent={content}
      createNewContent={content}
      copyFromClientContent={content}
      footerActions={
        <DialogButtons
          label={t(`clients.planList.submit.${mode}`)}
          error={failure}
          isBusy={isBusy}
          disabled={!canAssign}
          onCancel={onClose}
          onConfirm={submit}
        />
      }
    />
  );
}
