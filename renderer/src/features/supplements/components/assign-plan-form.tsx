import { isOneOf } from '@shared/core/guards';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DialogButtons } from '@/components/dialog-buttons';
import { AssignmentDialog } from '@/components/library/assignment-dialog';
import { Select, Textarea } from '@/components/ui';
import { PlanAssignmentDates } from '@/features/plans/components/client-plan-list';
import { useAssignmentDraft } from '@/features/plans/hooks/use-assignment-draft';
import { useClientDay } from '@/hooks/use-client-day';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import type { PlanAssignment } from '../hooks/use-plan-assignment';
import { MAX_NOTES_LENGTH } from '../lib/supplement-forms';
import { PLAN_STATUSES, type PlanStatus } from '../lib/supplement-records';
import { CopyFromClientTab } from './copy-from-client-tab';
import { SupplementTemplateList } from './supplement-template-list';

interface AssignPlanFormProps {
  clientId: string;
  initialStartDate: string;
  assignment: PlanAssignment;
  onClose: () => void;
}

export function AssignPlanForm({
  clientId,
  initialStartDate,
  assignment,
  onClose,
}: AssignPlanFormProps) {
  const { t } = useTranslation();
  const { today } = useClientDay(clientId);
  // Without a start the plan begins today, so an earlier end would leave it without any dose.
  const draft = useAssignmentDraft(initialStartDate, () => today);
  const { mode, templateId, copied, period } = draft;
  const [status, setStatus] = useState<PlanStatus>('active');
  const [notes, setNotes] = useState('');
  useTypedTextGuard([notes], onClose, assignment.isBusy);
  const canAssign = { template: templateId !== null, create: true, copy: copied.planId !== null }[
    mode
  ];

  function submit(): void {
    draft.setSubmitted(true);
    if (!canAssign || !draft.hasValidPeriod()) return;
    const sourceTemplateId = (mode === 'template' && templateId) || undefined;
    void assignment.assign({
      mode,
      formData: { ...period, status, notes: notes.trim(), sourceTemplateId },
      sourcePlanId: (mode === 'copy' && copied.planId) || undefined,
    });
  }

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
      submitting={assignment.isBusy}
      onClose={onClose}
      onEnter={submit}
      onModeChange={draft.setMode}
      fromTemplateContent={content}
      createNewContent={content}
      copyFromClientContent={content}
      footerActions={
        <DialogButtons
          label={t(`clients.planList.submit.${mode}`)}
          error={assignment.failure}
          isBusy={assignment.isBusy}
          disabled={!canAssign}
          onCancel={onClose}
          onConfirm={submit}
        />
      }
    />
  );
}
