/*
 * Assigns a workout plan to a client from a template, from a blank plan or as a copy of another
 * plan. Each tab fills its own part of the state, `sources` turns every part into something that
 * can be assigned or null, and the current mode picks one of them. Submitting sends that source
 * with the period to assignPlan, then hands the new plan's ID to the parent through onAssigned.
 * The three tabs share one set of dates.
 */
import { messageOr } from '@shared/core/failure-text';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DialogButtons } from '@/components/dialog-buttons';
import { AssignmentDialog, type AssignmentMode } from '@/components/library/assignment-dialog';
import { BlankPlanFields, EMPTY_PLAN } from '@/features/plans/components/blank-plan-fields';
import { PlanAssignmentDates } from '@/features/plans/components/client-plan-list';
import { PlansThatGoOn } from '@/features/plans/components/plans-that-go-on';
import {
  type AssignPlanFormProps,
  useAssignmentDraft,
} from '@/features/plans/hooks/use-assignment-draft';
import type { PlanSource } from '@/features/plans/lib/plan-assignment';
import { useClientDay } from '@/hooks/use-client-day';
import { useClientLanguage } from '@/hooks/use-client-language';
import { useLibrarySelection } from '@/hooks/use-library-selection';
import { useSentence } from '@/hooks/use-sentence';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import { useMutation, useQueryClient } from '@/lib/query/view-query';
import { reportPlanAssigned } from '@/lib/usage/plan-editor-usage';
import { assignPlan } from '../../lib/assign-plan';
import { CopyFromClientTab } from './copy-from-client-tab';
import { TemplateList } from './template-list';

const MAX_DESCRIPTION_LENGTH = 500;

export function AssignPlanForm({
  clientId,
  contractId,
  initialStartDate,
  onClose,
  onAssigned,
}: AssignPlanFormProps) {
  const { t } = useTranslation();
  const cache = useQueryClient();
  const { today } = useClientDay(clientId);
  const language = useClientLanguage(clientId);
  // Without a start the plan begins today, so it can't end earlier.
  const draft = useAssignmentDraft(initialStartDate, () => today);
  const { mode, templateId, copied, period, wasSubmitted, setSubmitted } = draft;
  const [blank, setBlank] = useState(EMPTY_PLAN);
  const [error, sayError] = useSentence();
  // The draft holds only the ID of the chosen template, while the source needs its name and
  // description as well. As long as there is no row, the template can't be submitted.
  const template = useLibrarySelection('workoutTemplates', templateId).data;
  const assignment = useMutation({
    mutationFn: (source: PlanSource) => assignPlan(cache, contractId, source, period),
    meta: { silent: true },
  });

  // Trimmed before the check, so a name made of spaces counts as missing.
  const name = blank.name.trim();
  // Null stands for a source that isn't complete yet. All three are worked out on each render, so
  // going back to a tab finds its choice as it was left.
  const sources: Record<AssignmentMode, PlanSource | null> = {
    template: template
      ? {
          mode: 'template',
          id: template.id,
          name: template.name ?? '',
          description: template.description ?? null,
        }
      : null,
    create: name ? { mode: 'create', name, description: blank.description.trim() } : null,
    copy: copied.planId ? { mode: 'copy', id: copied.planId, language } : null,
  };
  const source = sources[mode];
  // Only typed text is passed to the guard; a chosen template, a copy source and the dates are
  // not.
  useTypedTextGuard([blank.name, blank.description], onClose, assignment.isPending);

  // Enter in the dialog gets here without the button, so the source has to be checked again even
  // though the button is disabled without one. In create mode the button stays enabled without a
  // name, since pressing it is what brings up the name error.
  function submit(): void {
    // Set before the check below, or a try without a name would end without any message.
    setSubmitted(true);
    if (!source || !draft.hasValidPeriod()) return;
    // Takes away the message of an earlier failure while the new try runs.
    sayError();
    assignment.mutate(source, {
      onError: (failure) =>
        sayError((t) => messageOr(failure, t('workouts.plans.createPlanFailed'))),
      onSuccess(planId) {
        reportPlanAssigned('workout', mode, planId);
        onAssigned(planId, mode);
      },
    });
  }

  // Puts the same dates and the list of plans that go on under each tab's choice. The fallback
  // uses `||`, so an empty start date also counts as today.
  const withDates = (choice: ReactNode) => (
    <div className="flex flex-col gap-4">
      {choice}
      <PlanAssignmentDates {...draft.dates} />
      <PlansThatGoOn clientId={clientId} from={period.startDate || today} />
    </div>
  );

  return (
    <AssignmentDialog
      open
      title={t('workouts.plans.assignTitle')}
      submitting={assignment.isPending}
      onClose={onClose}
      onEnter={submit}
      onModeChange={(next) => {
        // The submitted flag and the error belong to the tab that is left. Were the flag kept,
        // someone who had tried to submit without a name would find the name error again on coming
        // back to the create tab.
        draft.setMode(next);
        setSubmitted(false);
        sayError();
      }}
      fromTemplateContent={withDates(
        <TemplateList selectedId={templateId} onSelect={draft.setTemplateId} />,
      )}
      createNewContent={withDates(
        <>
          <p className="text-foreground-muted">{t('workouts.plans.createBlankHelp')}</p>
          <BlankPlanFields
            values={blank}
            namePlaceholder={t('workouts.plans.planNamePlaceholder')}
            nameError={wasSubmitted && !name ? t('common.nameRequired') : undefined}
            maxDescriptionLength={MAX_DESCRIPTION_LENGTH}
            onChange={setBlank}
          />
        </>,
      )}
      copyFromClientContent={withDates(
        <CopyFromClientTab currentClientId={clientId} source={copied} onChange={draft.setCopied} />,
      )}
      footerActions={
        <DialogButtons
          label={t(`clients.planList.submit.${mode}`)}
          error={error}
          isBusy={assignment.isPending}
          disabled={!source && mode !== 'create'}
          onCancel={onClose}
          onConfirm={submit}
        />
      }
    />
  );
}
