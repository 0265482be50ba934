/*
 * Assigns a nutrition plan to a client's contract in one of three ways: from a template, blank, or
 * as a copy. The draft hook holds the mode, the selections and the period, while the texts of a
 * blank plan are held here. Each render derives from them the `source` of the current mode; null
 * means that nothing usable is chosen, which disables the button and stops the submit. A submit
 * waits for the new plan's id, then reports the assignment, then calls `onAssigned`.
 */
import { laterDay } from '@shared/days/civil-day';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { DialogButtons } from '@/components/dialog-buttons';
import { AssignmentDialog, type AssignmentMode } from '@/components/library/assignment-dialog';
import { BlankPlanFields, EMPTY_PLAN } from '@/features/plans/components/blank-plan-fields';
import { PlanAssignmentDates } from '@/features/plans/components/client-plan-list';
import {
  type AssignPlanFormProps,
  useAssignmentDraft,
} from '@/features/plans/hooks/use-assignment-draft';
import type { PlanSource } from '@/features/plans/lib/plan-assignment';
import { useAction } from '@/hooks/use-action';
import { useClientDay } from '@/hooks/use-client-day';
import { useClientLanguage } from '@/hooks/use-client-language';
import { useLibrarySelection } from '@/hooks/use-library-selection';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import { isWholeDay } from '@/lib/editors/unreadable-entry';
import { formatCalendarDate } from '@/lib/format';
import { friendlyError } from '@/lib/friendly-error';
import { reportPlanAssigned } from '@/lib/usage/plan-editor-usage';
import { useCreateNutritionPlan, useReplacedPlan } from '../../hooks/use-nutrition-plans';
import { assignNutritionPlan } from '../../lib/assign-plan';
import { CopyFromClientTab } from './copy-from-client-tab';
import { TemplateList } from './template-list';

export function AssignPlanForm({
  clientId,
  contractId,
  initialStartDate,
  isReady,
  onClose,
  onAssigned,
}: AssignPlanFormProps & {
  /** The contract's plans have been read. */
  isReady: boolean;
}) {
  const { t } = useTranslation();
  const { today } = useClientDay(clientId);
  const language = useClientLanguage(clientId);
  const { createPlan } = useCreateNutritionPlan();
  // What `submit` throws ends up in this toast. As the throw leaves `submit` at the `await`, a
  // failed assignment is neither reported nor passed to the host.
  const { run, isBusy } = useAction((error) =>
    toast.error(`${t('common.saveFailed')}: ${friendlyError(error)}`),
  );
  // An active plan without a start begins today, so it can't end earlier.
  const draft = useAssignmentDraft(initialStartDate, (way) => (way === 'copy' ? '' : today));
  const { mode, templateId, copied, period } = draft;
  // Serves the look-up and the notice only; the submit sends the period as it was entered. With a
  // start of 2026-02-15 and today at 2026-03-10, the look-up uses March 10, but the notice names
  // February 15.
  const start = isWholeDay(period.startDate) ? period.startDate : today;
  // Days are compared as text, which works for the year-month-day form: '2026-02-28' <
  // '2026-03-01'. Without an end, today is compared with itself, so the plan isn't over.
  const isOver = (period.endDate || today) < today;
  // A plan that begins in the past replaces the one that runs today, and judges the days since then.
  const other = useReplacedPlan(clientId, contractId, laterDay(start, today));
  // No notice for a copy, nor for a period that ended before today.
  const replaced = mode === 'copy' || isOver ? null : other;
  const [blank, setBlank] = useState(EMPTY_PLAN);
  const template = useLibrarySelection('nutritionTemplates', templateId).data;

  // A template counts only once its record is there, so the id alone doesn't enable the button.
  // `create` is never null: a name of blanks falls back to the untitled one.
  const sources: Record<AssignmentMode, PlanSource | null> = {
    template: template
      ? { mode: 'template', id: template.id, name: template.name ?? '', description: null }
      : null,
    create: {
      mode: 'create',
      name: blank.name.trim() || t('nutrition.plan.untitledPlan'),
      description: blank.description.trim(),
    },
    copy: copied.planId ? { mode: 'copy', id: copied.planId, language } : null,
  };
  const source = sources[mode];
  // Passes on the texts typed for a blank plan; a chosen template or a date is no part of this
  // call.
  useTypedTextGuard([blank.name, blank.description], onClose, isBusy);

  async function submit(): Promise<void> {
    // Set before the checks, so that an attempt they turn down counts as submitted too.
    draft.setSubmitted(true);
    if (!source || !draft.hasValidPeriod()) return;
    const planId = await assignNutritionPlan(createPlan, {
      contractId,
      source,
      today,
      ...period,
    });
    reportPlanAssigned('nutrition', mode, planId);
    onAssigned(planId, mode);
  }

  // A key too many would end the plan that the client follows. The button needs no name.
  const isMeant = mode !== 'create' || blank.name.trim() !== '';
  // Unlike the button, Enter isn't held back by a missing `source`; `submit` checks that itself.
  const onEnter = () => isReady && isMeant && run(submit);

  // Puts the same date fields and the same notice below the choice of each tab, all fed from the
  // one draft.
  const withDates = (choice: ReactNode) => (
    <div className="flex flex-col gap-4">
      {choice}
      <PlanAssignmentDates {...draft.dates} />
      {replaced && (
        <p className="text-foreground-muted">
          {t('nutrition.plan.replaces', {
            date: formatCalendarDate(start),
            name: replaced.name ?? '',
          })}
        </p>
      )}
    </div>
  );

  return (
    <AssignmentDialog
      open
      title={t('nutrition.plan.assignTitle')}
      submitting={isBusy}
      onClose={onClose}
      onEnter={onEnter}
      onModeChange={draft.setMode}
      fromTemplateContent={withDates(
        <TemplateList selectedId={templateId} onSelect={draft.setTemplateId} />,
      )}
      createNewContent={withDates(
        <BlankPlanFields
          values={blank}
          namePlaceholder={t('nutrition.plan.planNamePlaceholder')}
          onChange={setBlank}
        />,
      )}
      copyFromClientContent={withDates(
        <CopyFromClientTab currentClientId={clientId} source={copied} onChange={draft.setCopied} />,
      )}
      footerActions={
        <DialogButtons
          label={t(`clients.planList.submit.${mode}`)}
          isBusy={isBusy}
          disabled={!source || !isReady}
          onCancel={onClose}
          onConfirm={() => run(submit)}
        />
      }
    />
  );
}
